#include "engine/scene/RectTransform.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/features/tutorial/api/TemplatePaths.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "tests/support/GameTest.h"

namespace {

using Steps = PoolFTUEManager;

class FirstSteps : public GameTest {
protected:
    void SetUp() override {
        replaceTemplate(TemplatePaths::MainMenuScreen, R"(object Menu
  RectTransform  anchor=fill
  UIScreen
  use widgets/MainButton as Play  at=(0, -400)  size=(600, 150)  text=Play
  use widgets/PlainButton as Other  at=(-300, 600)  size=(300, 120)  text=Other)");
        boot("beginner", [](User& user) { user.clientSettings->isTutorialFinished = false; });
    }
    static Steps& steps() { return *Steps::instance(); }
    ClientSettings stored() {
        frames(30);
        return *server.user(player.id).clientSettings;
    }
    static Ref<RectTransform> rectOf(const char* name) { return findObject(name)->getComponent<RectTransform>(); }
};

TEST_F(FirstSteps, OnlyTheControlThatIsPointedAtTakesTapsUntilItsStepIsComplete) {
    steps().openFtueStep(Steps::TAP_PLAY_POOL, {.tutorialTarget = rectOf("Play")});
    ASSERT_TRUE(waitToSee("All kinds of games begin here"));
    frames(60);
    picture("step-pointer-above");
    EXPECT_FALSE(tryPress("Other"));
    EXPECT_TRUE(tryPress("Play"));

    const UIView* const overlay = layer(LayerType::FTUE).getCurrentView();
    steps().openFtueStep(Steps::TAP_PLAY_POOL, {.tutorialTarget = rectOf("Other"), .instructions = "Now this one"});
    ASSERT_TRUE(waitToSee("Now this one"));
    frames(60);
    picture("step-pointer-below");
    EXPECT_EQ(layer(LayerType::FTUE).getCurrentView(), overlay);
    EXPECT_FALSE(tryPress("Play"));
    EXPECT_TRUE(tryPress("Other"));

    steps().markTutorialStepComplete(Steps::TAP_PLAY_POOL, true);
    settle();
    EXPECT_TRUE(tryPress("Play"));

    steps().openFtueStep(Steps::tapMainMenuStep, {.tutorialTarget = rectOf("Play")});  // it is in no sequence
    EXPECT_TRUE(waitToSee("Back to the tables"));
}

TEST_F(FirstSteps, APopupHasTheScreenToItself) {
    tellPlayer("cueschool.welcome-message").done();
    settle();
    steps().openFtueStep(Steps::TAP_PLAY_POOL, {.tutorialTarget = rectOf("Play")});
    settle();
    EXPECT_FALSE(sees("All kinds of games begin here"));
    press("OK");
    EXPECT_TRUE(waitToSee("All kinds of games begin here"));
    EXPECT_FALSE(tryPress("Other"));
}

TEST_F(FirstSteps, ATapCompletesTheWelcomeButOnlyDismissesTheLastWord) {
    steps().openNextFtueStep();
    ASSERT_TRUE(waitToSee("Welcome to Corvane"));
    waitAndPress("Tap");
    waitUntil("the welcome is complete", [] { return steps().isTutorialStepComplete(Steps::WELCOME_TO_KRELL); });

    steps().openFtueStep(Steps::ZOOM_IN_SF);
    ASSERT_TRUE(waitToSee("zoom in on it"));
    settle();
    EXPECT_TRUE(tryPress("Other"));

    const Promise<> dismissed;
    steps().openFtueStep(Steps::PLAY_H2H_SF, {.instructions = "On we go", .dismissPromise = dismissed});
    ASSERT_TRUE(waitToSee("On we go"));
    waitAndPress("Tap");
    await(dismissed);
    EXPECT_FALSE(steps().isTutorialStepComplete(Steps::PLAY_H2H_SF));
}

TEST_F(FirstSteps, StepsAreStoredAtTheEndOfTheirSequence) {
    steps().markTutorialStepComplete(Steps::WELCOME_TO_KRELL, false);
    EXPECT_TRUE(stored().tutorialStepData.empty());
    steps().markTutorialStepComplete(Steps::PLAY_H2H_SF, false);
    EXPECT_EQ(stored().tutorialStepData.size(), 2u);

    await(steps().markAllButLastTutorialStepsComplete());
    reload();
    EXPECT_EQ(steps().getFirstIncompleteTutorialStep()->id, Steps::TAP_PLAY_POOL);
    EXPECT_TRUE(steps().isTutorialStepComplete(Steps::EQUIP_CUE));

    steps().markTutorialStepComplete(Steps::ON_H2H_COMPLETE, false);
    EXPECT_TRUE(stored().isTutorialFinished);
    EXPECT_FALSE(steps().anyIncompleteTutorialSteps());
    EXPECT_FALSE(await(steps().markTutorialAndAllRemainingStepsComplete()));
}

TEST_F(FirstSteps, TheQuestionAfterAMissIsAnsweredWhenItHasGone) {
    for (const bool again : {true, false}) {
        const Promise<bool> answer;
        openModal(TemplatePaths::FtueSkipTryAgain, answer);
        press(again ? "Try again" : "Skip");
        EXPECT_EQ(await(answer), again);
        settle();
    }
}

}  // namespace
