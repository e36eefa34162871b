// From the lesson through the menus to the first matches, and the aids that come and go in them.
#include <set>

#include "engine/base/Random.h"
#include "game/app/SelfPlay.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/tutorial/api/TrainingWheelsSupport.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HUserData.h"
#include "tests/support/Lesson.h"

namespace {

class FirstMatches : public Lesson {
protected:
    using Aids = std::set<std::string>;
    FirstMatches() { sharedRandom().seed(7); }

    // Gives the aids that showed.
    Aids playToResults() {
        Aids seen;
        const auto isOver = [this] { return findView(TemplatePaths::MatchResultsScreen) != nullptr; };
        while (waitUntil("his turn", [&] { return SelfPlay::isOwnTurnOpen() || isOver(); }, 36'000), !isOver()) {
            const Promise<> shot = SelfPlay::playEasiestShot(2).toPromise();
            headless.run(1.9f);
            for (const char* aid : {"tap any ball", "pause menu", "finer aim", "Tap this ball"})
                if (sees(aid) && seen.insert(aid).second) picture(std::string("aid ") + aid);
            if (sees("Tap this ball")) swipe({{270, 900}, {271, 900}});  // whoever aims sends it away
            await(shot);
            if (seen.contains("Tap this ball"))
                EXPECT_TRUE(server.user(player.id).clientSettings->keyValues.contains(
                    "TapToAimToolTipUIWidget.IsCompleted"))
                    << "he may close the window at any time";
            waitUntil("his shot", [] { return !SelfPlay::isOwnTurnOpen(); });
        }
        waitForView(TemplatePaths::MatchResultsScreen);
        headless.run(1);
        for (const std::string& aid : seen) EXPECT_FALSE(sees(aid)) << "it belongs to the table";
        return seen;
    }

    Aids playMatch() {
        await(SelfPlay::enterMatch(currentGameData()->h2hConfigs.at(TourType::eightball).at(1)).toPromise());
        const Aids seen = playToResults();
        reload();
        return seen;
    }
};

TEST_F(FirstMatches, ANewPlayerIsLedFromTheSplashScreenToTheEndOfHisFirstMatch) {
    startClient();
    waitForFirstScreen();
    goPastWelcome();
    lineUp();
    finishLesson();
    const std::pair<const char*, const char*> way[] = {{"closer to something new", "Continue"},
                                                       {"Time to play", "Play Pool"},
                                                       {"Head to head", "HeadToHead"},
                                                       {"Your first tour", "Play"}};
    for (const auto& [words, button] : way) {
        ASSERT_TRUE(waitToSee(words, 1800));
        pictureAfter(1.5f, std::string("way to ") + button);
        waitAndPress(button);
    }
    waitForView(TemplatePaths::LoadingVsMatch);
    EXPECT_FALSE(sees("Your first tour"));
    waitUntil("his turn", [] { return SelfPlay::isOwnTurnOpen(); }, 36'000);
    press("Pause");
    EXPECT_TRUE(waitToSee("Finish this match first"));
    waitAndPress("OK");
    EXPECT_EQ(playToResults(), Aids());
    waitAndPress("Continue");
    waitForView(TemplatePaths::CueSchoolFeatureUnlocked);
    waitAndPress("Continue");
    waitForView(TemplatePaths::MainMenuScreen);
    EXPECT_TRUE(server.user(currentUser()->id).clientSettings->isTutorialFinished);
}

TEST_F(FirstMatches, WhoFollowedALinkToHisCuesIsLedBackToTheTables) {
    headless.application.facts.launchLink = "corvane://cues";
    boot("beginner", [](User& user) { user.clientSettings->isTutorialFinished = false; });
    waitAndPress("House Cue");
    waitForView(TemplatePaths::CueInfoModal);
    headless.run(1);
    waitAndPress("Close");
    ASSERT_TRUE(waitToSee("Back to the tables"));
    headless.run(1.5f);
    picture("way to Home");
    waitAndPress("Home");
    ASSERT_TRUE(waitUntilGone("Back to the tables"));
    waitForView(TemplatePaths::MainMenuScreen);
    waitAndPress("Continue");
    EXPECT_TRUE(waitToSee("Time to play"));
}

TEST_F(FirstMatches, AidsComeWhenTheyAreDueAndThenStopForGood) {
    boot("beginner", [](User& user) {
        user.h2hUserData->getTour(TourType::eightball).getTourEntry(1).losses = 1;
        user.clientSettings->tooltipValues.set("adjustSensitivityShowCount", "2");
    });
    EXPECT_EQ(playMatch(), (Aids{"tap any ball", "pause menu", "finer aim", "Tap this ball"}));

    editableClientSettings().keyValues.set("ZoomToolTipUIWidget.SHOTS_TAKEN_ZOOMED", JsonValue(std::int64_t{3}));
    editableClientSettings().keyValues.set("TapToAimToolTipUIWidget.ShotsTaken", JsonValue(std::int64_t{30}));
    EXPECT_EQ(playMatch(), Aids());
    EXPECT_GT(currentClientSettings().perspectiveTutorialShowCount, 0);
}

TEST_F(FirstMatches, TrainingWheelsComeOffWithTrophies) {
    boot();
    const auto wheels = makeOwner<TrainingWheelsSupport>();
    const auto ticksAt = [&](int trophies) {
        currentUser()->h2hUserData->getTour(TourType::eightball).getTourEntry(1).maxTrophies = trophies;
        return wheels->getSweetSpotForgiveness().value_or(-1);
    };
    EXPECT_EQ((std::vector{ticksAt(5), ticksAt(6), ticksAt(100), ticksAt(101)}), (std::vector{20, 15, 10, -1}));
}

}  // namespace
