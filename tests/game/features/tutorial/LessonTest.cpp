// A new player at the table, who does what the screen says, or doesn't.
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/tutorial/api/TemplatePaths.h"
#include "game/online/accounts/FtueServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/Inventory.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "tests/support/Lesson.h"

namespace {

TEST_F(Lesson, LeadsFromTheWelcomeToTheMenuAndLeavesTheInventoryAndTheCameraAsTheyWere) {
    boot("new", [](User& user) { user.clientSettings->perspectiveState = CamMode::ThreeD; });
    const std::string inventory = toJson(server.user(player.id).inventory);
    goPastWelcome();
    pressBack();
    pull(1);  // too early: nothing happens
    lineUp();
    pull(0.06f);
    ASSERT_TRUE(waitToSee("Try again", 1200));
    headless.run(0.5f);
    picture("lesson-missed");

    lineUp();
    pullAndTakeBack();
    ASSERT_TRUE(waitToSee("Take the shot"));
    finishLesson();
    waitForView(TemplatePaths::MainMenuScreen);
    EXPECT_EQ(toJson(currentUser()->inventory), inventory);
    EXPECT_EQ(currentClientSettings().perspectiveState, CamMode::ThreeD);
    EXPECT_TRUE(server.user(player.id).ftueStages.contains(FtueServiceApi::H2H_STAGE_COMPLETE));
}

TEST_F(Lesson, BeginsAnewAfterARestartAndSpeaksOfTheMouseWhereThereIsOne) {
    boot("new");
    goPastWelcome();
    lineUp();
    gameInput().setTouchSupported(false);
    reload();
    ASSERT_TRUE(waitToSee("Click to continue"));
    goPastWelcome();
    ASSERT_TRUE(dragUntil("roll the wheel", 1));
    pictureAfter(1, "lesson-mouse");
    gameInput().moveMouse(Screen::size() / 2);
    gameInput().scroll(1);
    EXPECT_TRUE(waitToSee("Line up the pocket"));
}

TEST_F(Lesson, TheLongOneHasTwoStagesAndLetsHimGoAfterThreeMisses) {
    replaceTemplate(TemplatePaths::TutorialGameMode,
                    "use tutorial/Lesson as TutorialGameMode\n  TutorialGameModeController  useShortFTUE=false");
    boot("new");
    goPastWelcome("Pick a ball");
    tapBall();
    ASSERT_TRUE(waitToSee("glowing pocket"));
    ASSERT_TRUE(dragUntil("Lined up", -1) || dragUntil("Lined up", 1));
    headless.run(1.5f);
    pull(0.5f);
    for (int miss = 0; miss < 3; ++miss) {
        if (miss > 0) {
            ASSERT_TRUE(waitToSee("Another view", 1200));
            headless.run(1);
            swipe({Screen::size() * 0.55f});
            headless.run(1);
            EXPECT_FALSE(PoolCameraManager::instance()->isInTargetCam()) << "not yet";
            waitAndPress("2D");
        }
        ASSERT_TRUE(waitToSee("Look closer", 1200));
        headless.run(2);
        tapBall();
        ASSERT_TRUE(waitToSee("Line up the pocket"));
        headless.run(1);
        ASSERT_TRUE(dragUntil("Take the shot", 1) || dragUntil("Take the shot", -1));
        pull(0.06f);
    }
    waitAndPress("Skip", 1200);
    ASSERT_TRUE(waitToSee("ready for a real match"));
    waitAndPress("Tap");
    waitUntil("the first match", [this] { return findView(TemplatePaths::H2HPoolGameMode) != nullptr; }, 3600);
    EXPECT_TRUE(server.user(player.id).ftueStages.contains(FtueServiceApi::TUTORIAL_STAGE_COMPLETE));
}

}  // namespace
