// Tweens, sequences and delayed calls, frame by frame.
#include "engine/async/Promise.h"
#include "engine/base/Exception.h"
#include "engine/math/Curve.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/TransformTweens.h"
#include "tests/support/HeadlessTest.h"

using testing::ElementsAre;

namespace {

// Callbacks leave their words in one string, so a single comparison checks which ran, how often
// and in what order.
class Tweens : public HeadlessTest {
protected:
    Tweens() { gameClock().largestFrameStep = 1; }
    void step(float seconds = 0.1f) { headless.longFrame(seconds); }
    void steps(int count) {
        for (int i = 0; i < count; ++i) step();
    }
    // The getter and the setter capture the fixture, so a tween made here reads and writes the one
    // value that the tests look at.
    Tween to(float end, float seconds, TweenOptions options = {}) {
        return tween(app, [this] { return value; }, [this](float v) { value = v; }, end, seconds, std::move(options));
    }
    std::function<void()> say(std::string text) {
        return [this, text] { said += text + " "; };
    }
    // Reading also empties the text, so each expectation sees only what was said since the last
    // one.
    std::string heard() { return std::exchange(said, {}); }

    std::string said;
    float value = 0;
    Application& app = headless.application;
    Transform& place = createObject("moved")->transform();
};

TEST_F(Tweens, BeginInTheNextFrameAndEndExactly) {
    const Tween moved = to(0.3f, 0.2f,
                           {.delay = 0.1f,
                            .ease = Ease::Linear,
                            .onStart = say("start"),
                            .onUpdate = say("step"),
                            .onComplete = say("end")});
    value = 7;  // read when the delay has passed
    EXPECT_EQ(heard(), "");
    step(0.05f);
    EXPECT_EQ(heard(), "");
    step(0.15f);
    // 0.2 s have passed, 0.1 of them as delay, so the tween is half-way from 7 to 0.3: 7 - 3.35 =
    // 3.65.
    EXPECT_FLOAT_EQ(value, 3.65f);
    EXPECT_EQ(heard(), "start step ");
    EXPECT_TRUE(moved.isPlaying());
    step();
    EXPECT_EQ(value, 0.3f);
    EXPECT_EQ(heard(), "step end ");
    EXPECT_TRUE(moved.isComplete());
    EXPECT_FALSE(moved.isActive());
    moved.restart();
    steps(5);
    EXPECT_EQ(heard(), "") << "a finished handle does nothing";
}

TEST_F(Tweens, WithoutAnyTimeShowTheirEndAtOnce) {
    // Without a duration the end is written inside the call itself, but the callbacks still wait
    // for the next frame. The 6 set below would be overwritten if that frame wrote the value
    // again.
    to(5, 0, {.onStart = say("start"), .onComplete = say("end")});
    EXPECT_EQ(value, 5);
    EXPECT_EQ(heard(), "");
    value = 6;
    delayedCall(app, 0, say("call"));
    step(0.001f);
    EXPECT_EQ(heard(), "start end call ");
    EXPECT_EQ(value, 6) << "it is written once";
}

TEST_F(Tweens, LoopThereAndBackOrOnAndOn) {
    // Incremental loops each start where the last one ended: 0.5 s are two and a half loops of 0.2
    // s, which gives 2.5, and the third loop ends at 3.
    to(1, 0.2f, {.ease = Ease::Linear, .loops = 3, .loopType = LoopType::Incremental});
    step(0.5f);
    EXPECT_FLOAT_EQ(value, 2.5f);
    step();
    EXPECT_EQ(value, 3);
    // This one starts from 3. After 0.3 s it has gone up to 4 and half-way back, hence 3.5; the
    // loop that endAfterThisLoop() lets finish is the way back, so it ends at 3 and not at 4.
    const Tween endless = to(4, 0.2f, {.ease = Ease::Linear, .loops = -1, .loopType = LoopType::Yoyo});
    step(0.3f);
    EXPECT_FLOAT_EQ(value, 3.5f);
    endless.complete();
    EXPECT_FLOAT_EQ(value, 3.5f) << "there is no end to complete";
    endless.endAfterThisLoop();
    steps(3);
    EXPECT_EQ(value, 3);
    EXPECT_TRUE(endless.isComplete());
}

TEST_F(Tweens, AreKilledCompletedPausedAndRewound) {
    const Tween killed = to(1, 1, {.onComplete = say("end"), .onKill = say("killed")});
    step(0.5f);
    // Killing leaves the value where it is and skips onComplete, and the second call reports
    // nothing more. At half time out-quad gives 1 - 0.5 * 0.5 = 0.75.
    killed.kill();
    killed.kill();
    EXPECT_EQ(value, 0.75f) << "out-quad is the default";
    EXPECT_EQ(heard(), "killed ");

    const Tween moved = to(10, 1, {.onComplete = say("end")});
    step();
    // Rewinding puts back the first value, 0.75, and also pauses, so the next frame changes
    // nothing until play().
    moved.rewind();
    step();
    EXPECT_EQ(value, 0.75f);
    EXPECT_FALSE(moved.isPlaying());
    moved.play();
    step();
    EXPECT_GT(value, 1);
    // Completing writes the end and runs onComplete within the call, without a frame.
    moved.complete();
    EXPECT_EQ(value, 10);
    EXPECT_EQ(heard(), "end ");
}

TEST_F(Tweens, KeepRealTimeUnlessAskedOtherwise) {
    // A stopped game clock holds back only the call that asked for scaled time; the tween reaches
    // its end meanwhile.
    gameClock().timeScale = 0;
    to(1, 0.2f);
    delayedCall(app, 0.1f, say("scaled"), TimeKind::scaled);
    steps(3);
    EXPECT_EQ(value, 1);
    EXPECT_EQ(heard(), "");
    gameClock().timeScale = 1;
    steps(2);
    EXPECT_EQ(heard(), "scaled ");
}

TEST_F(Tweens, EndSilentlyWithTheirOwners) {
    Object* const other = createObject("other");
    tweenPosition(place, {1, 0, 0}, 1, {.onComplete = say("a"), .onKill = say("b"), .alsoOwnedBy = other});
    delayedCall(*other, 0.1f, say("c"));
    // This tween belongs to the application and to the other object. Losing one owner is enough to
    // end it, without callbacks, and its promise then fails as cancelled.
    const Promise<> end = to(1, 1, {.alsoOwnedBy = other}).finished();
    killTweensOf(place);
    EXPECT_EQ(heard(), "b ");
    destroy(other);
    steps(12);
    EXPECT_EQ(heard(), "");
    EXPECT_EQ(value, 0);
    EXPECT_TRUE(failureAs<CancelledException>(end.failure()));
}

TEST_F(Tweens, CallbacksMayActOnTheirOwnTween) {
    int rounds = 0;
    // Declared before it is assigned, because the callbacks refer to the handle by reference and
    // use it later.
    Tween again;
    again = to(1, 0.1f,
               {.onUpdate = [&] { again.complete(); },
                .onComplete =
                    [&] {
                        // Inside onComplete a restart still works, unlike on a handle that has
                        // already finished. Rounds 1 and 2 restart, the third lets it end.
                        if (++rounds < 3) again.restart();
                    }});
    steps(10);
    EXPECT_EQ(rounds, 3);
    EXPECT_TRUE(again.isComplete());

    // A callback that throws ends its tween: five frames yield one failure, not one per frame, and
    // onComplete stays silent.
    const Tween failing = to(5, 0.3f, {.onUpdate = [] { throw Exception("no"); }, .onComplete = say("end")});
    steps(5);
    EXPECT_FALSE(failing.isActive());
    EXPECT_EQ(headless.takeFailures().size(), 1u);
    EXPECT_EQ(heard(), "");
}

TEST_F(Tweens, MoveObjects) {
    place.setEulerAngles({0, 350, 0});
    // From 350 to 10 degrees the short way is 20 degrees through zero, so half-way is no rotation
    // at all; the long way would be at 180.
    tweenRotation(place, euler(0, 10, 0), 0.2f, {.ease = Ease::Linear});
    step();
    EXPECT_LT(angle(place.rotation(), Quat()), 0.1f) << "the short way";
    step();
    place.setEulerAngles({});

    // Relative moves of the same object add up instead of overwriting each other. After 0.4 s both
    // are at their far end; after 0.8 s the second has taken back its 3.
    moveBy(place, {2, 0, 0}, 0.2f);
    moveBy(place, {0, 3, 0}, 0.4f, {.loops = 2, .loopType = LoopType::Yoyo});
    steps(4);
    EXPECT_TRUE(equal(place.position(), {2, 3, 0}));
    steps(4);
    EXPECT_TRUE(equal(place.position(), {2, 0, 0}));

    const Vec3 before = place.localPosition();
    punchPosition(place, {1, 0, 0}, 0.5f);
    shakeScale(place, {0.5f, 0.5f, 0}, 0.5f);
    float widest = 0;
    for (int i = 0; i < 60; ++i) {
        step(0.01f);
        widest = std::max(widest, place.localPosition().x - before.x);
        EXPECT_EQ(place.localScale().z, 1);
        // The shake is bounded as a whole, not by axis: 0.5 on both axes at once would be a length
        // of 0.71.
        EXPECT_LT(length(place.localScale() - Vec3::one()), 0.51f);
    }
    EXPECT_NEAR(widest, 1, 0.02f);
    // Compared exactly, so punch and shake must leave no rounding error behind.
    EXPECT_EQ(place.localPosition(), before);
    EXPECT_EQ(place.localScale(), Vec3::one());

    tweenLocalPath(place, {{4, 0, 0}, {4, 4, 0}}, 0.4f, {.ease = Curve::linear(0, 0, 1, 1)});
    step();
    EXPECT_GT(place.position().x, 2.5f);
    steps(3);
    EXPECT_EQ(place.position(), Vec3(4, 4, 0));
}

TEST_F(Tweens, SequencesRunTheirStepsInOrderHoweverLongTheFrame) {
    // Before the last call, "early" is at 0.1, "one" at 0.2, "late" at 0.25 + 0.05 = 0.3 and
    // "five" at 0.4. The prepended interval then moves them all on by 0.1, so the line lasts 0.5
    // s.
    const auto build = [&] {
        value = 0;
        Sequence line(app, {.onComplete = say("end")});
        line.append(to(1, 0.2f, {.onComplete = say("one")}))
            .appendCallback([&] { said += std::to_string(static_cast<int>(value)) + " "; })
            .append(to(5, 0.2f, {.onStart = say("up"), .onComplete = say("five")}))
            .insertCallback(0.1f, say("early"))
            .insert(0.25f, delayedCall(app, 0.05f, say("late")))
            .prependInterval(0.1f);
        return line;
    };
    const std::string order = "early one 1 up late five end ";
    // The handle is dropped at once; the sequence runs on without it.
    build();
    step(10);
    EXPECT_EQ(heard(), order);
    EXPECT_EQ(value, 5);
    build();
    step();
    EXPECT_EQ(value, 0);
    steps(3);
    EXPECT_EQ(heard(), "early one 1 up late ");
    steps(2);
    EXPECT_EQ(heard(), "five end ");
    build().complete();
    EXPECT_EQ(heard(), order);
    EXPECT_EQ(value, 5);

    // At 0.4 s the second tween is half-way, so the value has moved, yet the callbacks passed over
    // are lost. Its "up" still comes, once it really plays.
    const Sequence sought = build().seek(0.4f);
    EXPECT_GT(value, 1);
    EXPECT_EQ(heard(), "");
    steps(2);
    EXPECT_EQ(heard(), "up five end ") << "seeking ran nothing";
}

TEST_F(Tweens, SequencesLoop) {
    Sequence colours(app, {.loops = 2});
    colours.append(to(1, 0.1f, {.ease = Ease::Linear})).append(to(2, 0.1f, {.ease = Ease::Linear}));
    colours.appendCallback(say("turn"));
    // One round lasts 0.2 s, so this is 0.05 s into the second: half-way from 0 to 1, not from the
    // 2 that the first round left.
    step(0.25f);
    EXPECT_FLOAT_EQ(value, 0.5f) << "from its first value again";
    step();
    step();
    EXPECT_EQ(value, 2);
    EXPECT_EQ(heard(), "turn turn ");

    value = 0;
    Sequence back(app, {.loops = 2, .loopType = LoopType::Yoyo, .onComplete = say("end")});
    back.append(to(1, 0.1f)).appendCallback(say("middle")).append(to(3, 0.1f)).appendCallback(say("turn"));
    // 0.2 s forward and 0.1 s back lead to the joint between the tweens. The callback there runs
    // in both directions, the one at the turn once.
    step(0.3f);
    EXPECT_FLOAT_EQ(value, 1) << "half-way back";
    EXPECT_EQ(heard(), "middle turn middle ");
    step();
    EXPECT_EQ(value, 0);
    EXPECT_EQ(heard(), "end ");

    Sequence endless(app, {.loops = -1});
    endless.append(to(1, 0.1f, {.loops = 2147483647})).appendCallback(say("never"));
    Sequence pulse(app, {.loops = -1});
    pulse.appendInterval(10).appendCallback(say("pulse"));
    // In 36000 s the pulse would be due 3600 times; at six characters each, the bound lets through
    // no more than 1100.
    step(36000);
    EXPECT_LT(heard().size(), 6u * 1100) << "a night's sleep isn't made up for";
    pulse.kill();
    endless.complete();
    step(1);
    EXPECT_TRUE(endless.isActive());
    EXPECT_EQ(heard(), "");
}

}  // namespace
