/*
 * Boots the game to its menu and drives the scene behind it, checking which parts of the table
 * picture are live in which state. The fixture brings the scene to a known start: home state with
 * a loaded table. From there the tests change the state or the table, let time run, and look at
 * cameras, objects and loaded scenes. All of them go through the one scene manager instance.
 */
#include "engine/graphics/Camera.h"
#include "engine/graphics/Quality.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Transform.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/models/TableItem.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/ui/framework/TemplatePaths.h"
#include "tests/support/GameTest.h"

namespace {

class MenuTableScene : public GameTest {
protected:
    // The order matters: the loader is looked up and dereferenced in the wait, so the background
    // view has to be there first. Each test then begins with a table already loaded.
    MenuTableScene() {
        boot("veteran");
        waitForView(TemplatePaths::BackgroundTables);
        scene().gotoHomeState();
        waitUntil("the table stands", [] { return TableLoader::findTableLoader()->tableIsLoaded(); });
    }
    static CustomTablesSceneManager& scene() { return *CustomTablesSceneManager::instance(); }
    static std::shared_ptr<TableItem> table(const std::string& id) {
        return service<InventoryServiceApi>().getTableItem(id);
    }
    bool showsPlainRoom() const { return findObject("PlainRoom"); }
};

TEST_F(MenuTableScene, IsDrawnInEveryStateButBehindAFullScreen) {
    // Home stands at both ends of the list, so coming back out of backgroundOnly, where the camera
    // is off, is checked too.
    for (const std::string state : {"home", "modeSelect", "tourSelect", "match", "selectTable", "felt", "frames",
                                    "cornerPockets", "sidePockets", "bumpers", "bonus", "backgroundOnly", "home"}) {
        scene().setState(state);
        pictureAfter(2, "menu-table-" + state);
        EXPECT_EQ(scene().tableCamera()->isActiveAndEnabled(), state != "backgroundOnly") << state;
        const auto rings = findAll<TargetRingController>();
        // Having no ring at all counts as the target being off, which keeps front() away from an
        // empty list.
        EXPECT_EQ(!rings.empty() && rings.front()->isTargetOn(), state == "bonus") << state;
    }
}

TEST_F(MenuTableScene, TheCameraCirclesTheTableButStaysWithItsParts) {
    const Transform& carousel = findObject("Carousel")->transform();
    const auto turned = [&] { return angle(carousel.localRotation(), {}); };
    // quality() hands out a reference to shared settings, so a copy is kept here and written back
    // at the end. The checks between are EXPECTs, which do not leave the test early.
    const Quality before = quality();
    quality().isSoftware = false;
    scene().setState("selectTable");
    headless.run(2);
    EXPECT_GT(turned(), 2);
    scene().setState("cornerPockets");
    headless.run(2);
    EXPECT_LT(turned(), 0.1f);
    quality() = before;
}

TEST_F(MenuTableScene, OfTwoQuickChoicesTheLaterGetsItsRoomUntilThePlayerGoesHome) {
    // The two handlers turn the outcome around: a resolved choice gives false and a failed one
    // true, so awaiting true means the first choice was rejected by the second.
    const auto first = scene()
                           .setTable(table("table_3"), false)
                           .then(scene(), [](const std::string&) { return false; })
                           .fail(scene(), [](std::exception_ptr) { return true; });
    const auto second = scene().setTable(table("table_2"), false);
    EXPECT_TRUE(await(first)) << "it is interrupted";
    EXPECT_EQ(await(second), "table_2");
    await(Promise<>(scene().setDefaultTableParts(table("table_2"))));
    settle();
    picture("menu-table-own-room");
    EXPECT_TRUE(scenes().find(table("table_2")->asset));
    EXPECT_FALSE(scenes().find(table("table_3")->asset));
    EXPECT_FALSE(showsPlainRoom());

    scene().gotoHomeState();
    headless.run(4);
    EXPECT_TRUE(showsPlainRoom());
    EXPECT_FALSE(scenes().find(table("table_2")->asset));
}

}  // namespace
