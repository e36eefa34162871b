// The state machine of the game modes, and the states that show a message.
#include "engine/async/Clock.h"
#include "game/flow/modes/MessageStates.h"
#include "game/table/modes/AdapterUtils.h"
#include "tests/support/UITest.h"

namespace {

// The hooks and listeners of the state tests append here in the order they run. It outlives a
// single test, so the fixture empties it.
std::string story;

// Writes "+name" on entry and "-name" on exit, after the base class has done its own part. The
// using line makes raiseDoneEvent callable from a test.
class Told : public GameModeState {
public:
    std::string name;
    using GameModeState::raiseDoneEvent;

    void onEnterState(const Box& data) override {
        GameModeState::onEnterState(data);
        story += " +" + name;
    }
    void onExitState() override {
        GameModeState::onExitState();
        story += " -" + name;
    }
};

class GameStates : public UITest {
protected:
    GameStates() {
        machine.doneEvent.add(machine, [](GameModeState&) { story += " done"; });
        story.clear();
    }

    // Its screen loads with the view around it.
    template<class T>
    T& stateWithScreen() {
        // The template has to be registered before a view can be made from its path. The state is
        // then created on the view before loading starts, and the method returns only once the
        // load has finished and things have settled.
        addTemplate("Mode", "object Mode\n  RectTransform anchor=fill\n  UIScreen");
        UIView& mode = *layer(LayerType::Gameplay).createViewFromPath("Mode");
        T& state = *machine.createGameState<T>(mode);
        headless.runUntil(layer(LayerType::Gameplay).loadView(&mode));
        settle();
        return state;
    }
    // Measures in unscaled time. If the condition is never met the expectation fails, but the time
    // spent is still returned.
    float secondsUntil(const std::function<bool()>& condition) {
        const double start = gameClock().unscaledTime();
        EXPECT_TRUE(headless.runUntil(condition));
        return static_cast<float>(gameClock().unscaledTime() - start);
    }

    GameStateManager& machine = managers().addComponent<GameStateManager>();
};

TEST_F(GameStates, RunTheirHooksInOrderAndAreDoneOnceAnEntry) {
    Told &a = *machine.createGameState<Told>(machine), &b = *machine.createGameState<Told>(machine);
    a.name = "a", b.name = "b";
    machine.onGameStateChanged.add(machine,
                                   [](GameModeState* from, GameModeState&) { story += from ? " change" : " begin"; });
    machine.onGameStateCancelled.add(machine, [](GameModeState&) { story += " cancel"; });

    machine.setGameState(a);
    a.raiseDoneEvent();
    a.raiseDoneEvent();
    machine.setGameState(a);
    machine.setGameState(b);
    a.raiseDoneEvent();
    machine.cancelCurrentGameState();
    b.raiseDoneEvent();
    // Step by step: the first state has no predecessor, hence " begin +a". Only the first of two
    // raises gives " done". Setting the same state again leaves and re-enters it, " change -a +a".
    // After the change to b, a raise from a is silent. Cancelling writes " cancel" without " -b",
    // and b can no longer raise either.
    EXPECT_EQ(story, " begin +a done change -a +a change -a +b cancel");
    EXPECT_FALSE(machine.getCurrentState() || machine.getPreviousState());
}

TEST_F(GameStates, CountDownAlsoWhenEnteredAgainAtOnce) {
    PreAimState& state = stateWithScreen<PreAimState>();
    state.preShotMessage() = {PreShotMessage::MessageType::readySetGo, ""};
    state.preShotMessage().holdTime = 4;
    machine.setGameState(state);
    // The second call re-enters the state before any time has passed; the countdown must still run
    // once with its normal timing.
    machine.setGameState(state);
    headless.run(1);
    EXPECT_TRUE(sees("Ready"));
    // One second has already been run above, so it is added to the measured rest: about 1.3 more
    // seconds until "Go!". The next check starts from there and expects another 2.3 until
    // completion.
    EXPECT_NEAR(1 + secondsUntil([&] { return static_cast<bool>(sees("Go!")); }), 2.3f, 0.2f);
    EXPECT_NEAR(secondsUntil([&] { return state.isComplete(); }), 2.3f, 0.2f);
    EXPECT_FALSE(state.preShotMessage().hasMessage());
}

TEST_F(GameStates, TimesUpLastsFiveSecondsUnlessLessIsAllowed) {
    TimesUpState& state = stateWithScreen<TimesUpState>();
    for (const auto& [allowed, waits] : {std::pair(10.f, 3.f), {1.f, 0.9f}}) {
        machine.setGameState(state);
        // Two of the five seconds are used up here. With 10 allowed the remaining 3 are waited
        // out; with only 1 allowed the promise settles after about 0.9, just inside the limit.
        headless.run(2);
        const Promise<> mayLeave = state.prepareToExit(allowed, {});
        EXPECT_NEAR(secondsUntil([&] { return !mayLeave.isPending(); }), waits, 0.05f);
    }
}

}  // namespace
