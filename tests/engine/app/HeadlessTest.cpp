// The application as a device and its clocks drive it.
#include "tests/support/HeadlessTest.h"

#include <filesystem>

#include "engine/async/Clock.h"
#include "engine/async/RealTime.h"
#include "engine/base/Exception.h"
#include "engine/preferences/Preferences.h"
#include "engine/scene/Fire.h"
#include "engine/types/TypeDescription.h"

namespace {

// Gives the tests a component whose events and operation can be reached by name, from template
// text as well as from fire(). The application tests run on the fixture's Headless, where time
// passes and pauses are heard as frames are run. The preferences test instead starts two
// applications one after the other on one folder, to see what the second finds.
class Counter : public Component {
public:
    static void describe(TypeDescription<Counter>& type) {
        type.name("Test.Counter")
            .base<Component>()
            .field("onCount", &Counter::onCount)
            .field("onEven", &Counter::onEven)
            .operation("count", &Counter::count);
    }
    void count(int number) {
        last = number;
        if (number % 2 == 0) onEven.raise();
    }
    Event<int> onCount;
    Event<> onEven;
    int last = 0;
};

using AppTest = HeadlessTest;

TEST_F(AppTest, TimeMovesOnlyInFrames) {
    headless.setWallTime(Instant::fromUnixSeconds(1000));
    gameClock().timeScale = 0.5f;
    Stopwatch watch;
    watch.start();
    // These are 60 frames of 1/60 s; the long one below makes 61.
    headless.run(1);
    watch.stop();
    // The unscaled and real clocks gain all 10 s of it, the scaled one just 5/60 s. The stopwatch
    // was stopped before.
    headless.longFrame(10);
    EXPECT_EQ(gameClock().frameCount(), 61);
    EXPECT_NEAR(gameClock().unscaledTime(), 11, 1e-4);
    EXPECT_NEAR(gameClock().time(), 0.5 + 5.0 / 60, 1e-4) << "a hang is cut to the longest step";
    EXPECT_NEAR(realTimeSinceStart().totalSeconds(), 11, 1e-4);
    EXPECT_NEAR(watch.elapsed().totalSeconds(), 1, 1e-4);
    EXPECT_EQ((systemNow() - Instant::fromUnixSeconds(1000)).wholeSeconds(), 11);
}

TEST_F(AppTest, EventsAreFiredByNameAndRecordedInOrder) {
    registerTypes<Counter>();
    Object& panel = make("object Panel\n  Counter  onCount -> Inner.count\n  object Inner\n    Counter");
    headless.events().start();
    // The even 4 goes through the binding to Inner.count, which raises onEven, so that is recorded
    // between the two calls. The odd 5 raises nothing more.
    fire(panel, "onCount", 4);
    fire(panel, "onCount", 5);
    EXPECT_EQ(headless.events().take(),
              (std::vector<std::string>{"Panel.onCount(4)", "Inner.onEven", "Panel.onCount(5)"}));
    EXPECT_EQ(find<Counter>("Inner").last, 5);
    // An unknown event and an argument of the wrong type both throw.
    EXPECT_THROW(fire(panel, "onClick"), Exception);
    EXPECT_THROW(fire(panel, "onCount", std::string("x")), Exception);
}

TEST_F(AppTest, AFailingListenerKeepsNoOtherEventBack) {
    std::string trace;
    headless.application.onPause.add(headless.application, [](bool) { throw Exception("no"); });
    headless.application.onDeepLink.add(headless.application, [&](const std::string& link) { trace = link; });
    headless.pause();
    headless.openLink("corvane://club");
    EXPECT_FALSE(headless.application.isPaused()) << "it hears of it in the next frame";
    frames();
    EXPECT_TRUE(headless.application.isPaused());
    EXPECT_EQ(trace, "corvane://club");
    EXPECT_EQ(headless.takeFailures().size(), 1u);
}

TEST(PreferencesTest, OutliveTheApplicationWhateverEndsIt) {
    const std::string folder = testing::TempDir() + "corvane-preferences";
    // Values left by an earlier run would otherwise pass for saved ones.
    std::filesystem::remove_all(folder);
    std::string device;
    {
        Headless first({.dataFolder = folder});
        device = first.application.facts.deviceId;
        preferences().setString("name", "Ann");
        preferences().setFloat("volume", 0.1f);
        first.pause();
        first.frames();
        EXPECT_TRUE(std::filesystem::exists(folder + "/preferences.json")) << "a paused program may never go on";
        // Set after the pause had written the file, so it lasts only if the end of the application
        // writes too. It also replaces the float under the same key, which is why getFloat falls
        // back to 7 below.
        preferences().setInt("volume", 3);
    }
    Headless second({.dataFolder = folder});
    EXPECT_EQ(second.application.facts.deviceId, device);
    EXPECT_EQ(preferences().getString("name"), "Ann");
    EXPECT_EQ(preferences().getInt("volume"), 3);
    EXPECT_EQ(preferences().getFloat("volume", 7), 7) << "a key has one kind";
    EXPECT_EQ(preferences().getInt("name", 5), 5);
}

}  // namespace
