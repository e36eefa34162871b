// A state machine for a state that stands in another object. A subclass says which state follows and what to do on the
// way.
#pragma once
#include <optional>

template<class StateType>
class Stateful {
public:
    virtual ~Stateful() = default;
    virtual std::optional<StateType> getState() const = 0;
    virtual void setState(StateType state) = 0;
};

template<class StateType, class InstanceType>
class FSM {
public:
    static constexpr int DEEFAULT_MAX_ITERATIONS = 100;

    explicit FSM(InstanceType& instance) : instance(instance) {}
    virtual ~FSM() = default;

    // Goes on while there is something to do, but not for ever. Returns whether there was.
    bool process() {
        bool anyStep = false;
        for (int i = 0; i < getMaxIterations() && processStep(); ++i) anyStep = true;
        return anyStep;
    }
    bool processStep() {
        const std::optional<StateType> state = instance.getState();
        if (!state) {
            enter(getInitialState());
            return true;
        }
        const Next next = updateState(*state);
        if (next.state == *state) return next.goOn;
        onExit(*state);
        enter(next.state);
        return true;
    }

protected:
    struct Next {
        StateType state;
        bool goOn = false;  // another step at once, though the state is the same
    };
    virtual StateType getInitialState() = 0;
    virtual Next updateState(StateType state) = 0;
    virtual void onEnter(StateType /*state*/) {}
    virtual void onExit(StateType /*state*/) {}
    virtual int getMaxIterations() const { return DEEFAULT_MAX_ITERATIONS; }

    InstanceType& instance;

private:
    void enter(StateType state) {
        instance.setState(state);
        onEnter(state);
    }
};
