// Runs a controller on its object: states with clips, and parameters that lead from one to another.
#pragma once
#include <optional>
#include <unordered_map>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/motion/AnimatedComponent.h"
#include "engine/motion/AnimatorController.h"
#include "engine/scene/ChecksWires.h"

class ClipRun;

// By name, or by its hash.
struct Parameter {
    Parameter(int hash) : hash(hash) {}
    Parameter(std::string_view name) : hash(parameterHash(name)), name(name) {}
    Parameter(const std::string& name) : Parameter(std::string_view(name)) {}
    Parameter(const char* name) : Parameter(std::string_view(name ? name : "")) {}
    int hash;
    std::optional<std::string_view> name;
};

class Animator : public AnimatedComponent, public ChecksWires {
public:
    static void describe(TypeDescription<Animator>& type);
    Animator();
    ~Animator() override;

    const std::shared_ptr<AnimatorController>& controller() const { return machine; }
    void setController(std::shared_ptr<AnimatorController> controller);  // begins anew

    // Kept while the animator doesn't run. They count in its next step, also when they are set by its own events. An
    // empty name does nothing, an unknown one is logged once.
    void setBool(Parameter parameter, bool value) { set(parameter, value); }
    void setInt(Parameter parameter, int value) { set(parameter, value); }
    void setFloat(Parameter parameter, float value) { set(parameter, static_cast<double>(value)); }
    void setTrigger(Parameter parameter);                                // stays set until a transition uses it
    void setTriggerNamed(const std::string& name) { setTrigger(name); }  // for templates and clips
    void setOn(const std::string& name) { setBool(name, true); }
    void setOff(const std::string& name) { setBool(name, false); }
    void resetTrigger(Parameter parameter) { set(parameter, 0); }
    bool getBool(Parameter parameter) const { return get(parameter) != 0; }
    int getInt(Parameter parameter) const { return static_cast<int>(get(parameter)); }
    float getFloat(Parameter parameter) const { return static_cast<float>(get(parameter)); }
    std::vector<std::string> parameterNames() const;
    bool hasParameter(std::string_view name) const;

    int layerIndex(std::string_view name) const;  // -1: there is none
    float layerWeight(int layer) const;
    // A layer of weight 0 runs and writes nothing. All layers then write their present values once more.
    void setLayerWeight(int layer, float weight);
    const std::string& stateName(int layer = 0) const;  // empty before its first step
    // Ends when a layer is in that state, or when the animator no longer runs: nobody waits for ever.
    Task<> reached(std::string state);

    // Otherwise disabling it returns it to the first state and the default parameters.
    bool keepState = false;

    // For this animator alone: wherever the controller plays the old clip.
    void overrideClip(const AnimationClip& old, std::shared_ptr<const AnimationClip> clip);
    // Controller, overrides, time and whether it keeps its state.
    void copySetupFrom(const Animator& other);
    void restartClip();   // of each layer, from its beginning; also after `stopPlayback`
    void stopPlayback();  // everything stays as it is

    // Names of triggers and states, in order: for screens that wait, and for tests.
    Event<std::string> onTrigger, onState;

    void checkWire(std::string_view call) const override;

protected:
    void animate(float deltaTime) override;
    void onDisabled() override;
    void onTemplateLoaded() override;

private:
    struct Layer;
    using Behaviours = std::vector<std::shared_ptr<StateBehaviour>>;

    void set(const Parameter& parameter, double value);
    double get(const Parameter& parameter) const;
    bool isKnown(const Parameter& parameter) const;
    void begin();
    const AnimatorTransition* choose(const Layer& layer) const;
    bool fits(const AnimatorTransition& transition, const Layer& layer) const;
    void enter(std::size_t layer, int state);
    template<class Tell>
    void tell(const Behaviours& behaviours, const Tell& tell);

    std::shared_ptr<AnimatorController> machine;
    std::unordered_map<int, double> values;  // by hash; parameters that aren't in here have their default
    std::unordered_map<const AnimationClip*, std::shared_ptr<const AnimationClip>> overrides;
    std::vector<std::unique_ptr<Layer>> layers;
    std::vector<std::unique_ptr<Layer>> retired;  // until the next step
    std::unordered_map<int, float> weights;       // those that were set
    bool isStopped = false;
    unsigned era = 0;  // changes when the running step must not go on
};
