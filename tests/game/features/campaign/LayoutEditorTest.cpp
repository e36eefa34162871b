// The layout editor, worked by finger.
#include <filesystem>

#include "engine/canvas/Dropdown.h"
#include "engine/canvas/InputField.h"
#include "engine/data/Files.h"
#include "engine/graphics/Camera.h"
#include "game/features/campaign/api/TemplatePaths.h"
#include "game/features/campaign/editor/ChallengeEditorAdapter.h"
#include "game/features/campaign/editor/ChallengeEditorModeController.h"
#include "game/features/campaign/editor/LayoutFiles.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/shot/InputOutput.h"
#include "game/ui/toolkit/TavButton.h"
#include "tests/support/SoloTableTest.h"

namespace {

// Opens the challenge editor on a folder of its own and offers the gestures the tests share. Edits
// go through presses and swipes on the screen, while results are read back from the saved JSON
// files.
class LayoutEditorTest : public SoloTableTest {
protected:
    LayoutEditorTest() {
        boot();
        flow().loadGameMode(TemplatePaths::ChallengeEditorMode, ChallengeEditorModeController::LoadData{folder});
        waitForView(TemplatePaths::ChallengeEditorMode);
        settle();
    }
    // Runs before the base class is torn down and before folder itself is destroyed, so the path
    // is still valid here.
    ~LayoutEditorTest() override { std::filesystem::remove_all(folder); }

    void openLayout(const std::string& name) {
        press(*find(name).findChild("Open"));
        frames(90);
    }
    // Moves something by its place on the table: points along the line are projected through the
    // camera in use and swiped on the screen. For a drag from the origin to (-0.75, 0, -0.25), the
    // share 0.6 gives (-0.45, 0, -0.15). The end comes twice, so the last step covers no distance.
    void drag(Vec3 from, Vec3 to) {
        std::vector<Vec2> way;
        for (const float share : {0.f, 0.3f, 0.6f, 1.f, 1.f}) {
            const Vec3 onScreen = InputOutput::usedCamera()->worldToScreen(from + (to - from) * share);
            way.push_back({onScreen.x, onScreen.y});
        }
        swipe(way);
        frames(2);
    }
    bool canSave() const { return find<TavButton>("Save").isInteractable(); }
    GameLayout saved(const std::string& name) const {
        return fromJson<GameLayout>(readFile(folder + "/" + name + ".json"));
    }

    // Initialised before the constructor's body, which hands it to the editor. The fresh id keeps
    // runs from sharing files.
    const std::string folder = testing::TempDir() + "layouts-" + newGuid();
};

}  // namespace

TEST_F(LayoutEditorTest, ALayoutIsChangedTriedAndSaved) {
    openLayout("c-1-1-1");
    EXPECT_FALSE(canSave());
    press("Add");
    press("Ball_9");
    picture("editor-add");
    EXPECT_TRUE(canSave());
    // Taking the new ball away again leaves the layout as it was opened, so Save must be off: what
    // counts is a difference from the file, not that something was touched.
    press("Delete");
    EXPECT_FALSE(canSave());

    press("Ball_9");
    press("Add");
    // A ball just added is the last in the table's list, so back() is the one to drag.
    drag(table().poolBalls.back()->position(), {-0.5f, 0.035f, 0.25f});
    press("Balls");
    press(find<Dropdown>("Type").object());
    frames(20);
    picture("editor-balls");
    press("ObstacleBall");
    frames(20);
    press("Add");
    press("Ring_0");
    press("Add");
    // Starts at the table's origin, so it relies on a new ring lying there.
    drag({}, {-0.75f, 0, -0.25f});
    press("Rules");
    press(*find("PocketRule").findChild("Toggle"));
    // With the pocket rule switched on, this press takes pocket 0 out, leaving 1 to 5 in the saved
    // file.
    press("P0");
    frames(30);
    picture("editor-rules");
    press("Rules");
    frames(30);
    picture("editor-table");

    press("Play");
    waitAndPress("Continue");
    waitForTurn();
    frames(90);
    picture("editor-play");
    // Playing moves the balls for real. The checks after saving show that the layout keeps its
    // starting positions and not where the shot left them.
    playBestShot();
    ASSERT_TRUE(waitToSee("3 stars", 1800));
    settle();
    press("Edit");
    waitAndPress("Save");
    waitAndPress("Yes");
    settle();
    EXPECT_FALSE(canSave());

    const GameLayout layout = saved("c-1-1-1");
    ASSERT_EQ(layout.mPoolBalls.size(), 3);
    EXPECT_NEAR(layout.mPoolBalls[1].position.x, 0.5f, 1e-4f);  // back from its pocket
    // The tolerance of 0.03 allows for the way through screen coordinates and back.
    EXPECT_LT(distance(layout.mPoolBalls[2].position, {-0.5f, 0.035f, 0.25f}), 0.03f);
    EXPECT_EQ(layout.mPoolBalls[2].challengeBallConfig->ballType, ChallengeBall::BallType::ObstacleBall);
    ASSERT_EQ(layout.mTargetRings.size(), 1);
    EXPECT_LT(distance(layout.mTargetRings[0].position, {-0.75f, 0, -0.25f}), 0.03f);
    EXPECT_THAT(*layout.challengeMetaInfo->validPocketIds, testing::ElementsAre(1, 2, 3, 4, 5));
}

TEST_F(LayoutEditorTest, ACopyStaysInTheFolderAndCantBePlayedWithoutAChallenge) {
    // The query is in capitals while layout names are in lower case, so finding the layout shows
    // that case is ignored.
    find<InputField>("Search").setText("C-2-1-4");
    frames(2);
    EXPECT_FALSE(sees("Straight in"));
    press("Copy");
    waitForView(TemplatePaths::SaveAsModal);
    InputField& name = *findView(TemplatePaths::SaveAsModal)->object().getComponentInChildren<InputField>();
    // An empty or blank name, a path leading out of the folder and a name with a dot must all
    // leave the modal open, with no copy made under them.
    for (const char* const bad : {"", " ", "../outside", "/tmp/outside", "a.b"}) {
        name.setText(bad);
        waitAndPress("Duplicate");
        EXPECT_TRUE(findView(TemplatePaths::SaveAsModal)) << bad;
    }
    name.setText("c-2-1-4_Copy");
    waitAndPress("Duplicate");
    ASSERT_TRUE(waitToSee("No challenge uses it"));
    settle();
    EXPECT_EQ(saved("c-2-1-4_Copy").mPoolBalls.size(), 3);

    openLayout("c-2-1-4_Copy");
    press("Play");
    // Play looks for a challenge that uses the layout. The copy has none, so the message appears
    // and the editor stays in editing mode.
    EXPECT_TRUE(waitToSee("can't find challenge config which uses c-2-1-4_Copy"));
    EXPECT_TRUE(find<ChallengeEditorModeController>("ChallengeEditorMode").isInEditingMode());
}

TEST(LayoutRandomizer, OnlyTheFlipsGoTogether) {
    using enum ChallengeMetaInfo::RandomType;
    // Takes the current type, the type being switched and whether it goes on. X plus Y becomes
    // FlipOverXAndY, whereas Default replaces both flips, and switching the current type off
    // leaves None.
    const auto with = ChallengeEditorAdapter::withRandomizer;
    EXPECT_EQ(with(FlipOverX, FlipOverY, true), FlipOverXAndY);
    EXPECT_EQ(with(FlipOverXAndY, Default, true), Default);
    EXPECT_EQ(with(Default, Default, false), None);
    EXPECT_EQ(with(Default, NoRandomization, true), NoRandomization);
}
