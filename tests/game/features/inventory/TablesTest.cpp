// The tables screen: choosing, trying and buying tables and parts, and the table bonuses.
#include "engine/canvas/Canvas.h"
#include "engine/scene/Scenes.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryCommands.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/inventory/screens/TablesItemController.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/render/parts/TableComponent.h"
#include "tests/game/features/inventory/InventoryTest.h"

namespace {

// Plays the tables' screen against a test server, from the first download to refusals and hasty
// exits. start() sets what he owns, openTables() enters and waits for the Arena, and choose()
// picks a card and waits for its room. The checks compare two states: what the server has stored,
// through equipped() and stored(), and what stands in the scene, through standing(). These may
// differ for a while, since locked tables and unbought parts can be tried on without a command.
class Tables : public InventoryTest {
protected:
    // He owns the first two, has the shards of the third and one of the fourth, and nothing of the others.
    void start() {
        boot("veteran", [](User& user) {
            auto& tables = user.inventory->tables;
            // An erased table has no record, whereas the third and fourth keep theirs with
            // purchased set to false, as shards need a record to be counted in.
            tables.erase("table_5");
            tables.erase("table_6");
            tables.at("table_3")->purchased = tables.at("table_4")->purchased = false;
            tables.at("table_3")->tableShards = 3;
            tables.at("table_4")->tableShards = 1;
        });
    }
    void openTables() {
        goTo("Tables", TemplatePaths::TablesScreen);
        waitForRoom("Arena");
    }
    void waitForRoom(const std::string& room) {
        // The room may be found while the curtain still shows its spinner, so both conditions must
        // hold before the table is looked at.
        waitUntil(room, [&] { return scenes().find(room) && !part("Curtain/Spinner"); });
        settle();
        headless.run(1);
    }
    void choose(const std::string& name, const std::string& room) {
        scrollTo(name, "Shelf");
        headless.run(1);
        press(name);
        waitForRoom(room);
    }
    // The part that stands on the table.
    static std::string standing(TablePartType type) {
        // Gives the folder and stage of the first part of that type, such as "BlackAsh8Foot 2". A
        // table without such a part gives "of one piece", as Old Faithful does.
        for (const TableComponent* part : TableLoader::findTableObject()->getComponentsInChildren<TableComponent>())
            if (part->id.type == type) return part->id.tableFolderName + " " + std::to_string(part->id.stage);
        return "of one piece";
    }
    std::string equipped() { return stored().selectedBag().selectedTableId; }
};

TEST_F(Tables, AnOwnedTableIsDownloadedShownAndEquippedAndALockedOneOnlyShown) {
    start();
    openTables();
    picture("tables");
    press("Harbourmaster");
    waitUntil("the download", [this] { return findView(TemplatePaths::DownloadDLCModal) != nullptr; });
    waitForRoom("BlackAsh");
    EXPECT_EQ(equipped(), "table_2");
    EXPECT_EQ(standing(TablePartType::felt), "BlackAsh8Foot 0");
    picture("tables-chosen");

    choose("Night Shift", "Neon");
    EXPECT_TRUE(sees("Found in Tour 6"));
    EXPECT_TRUE(sees("1/3"));
    EXPECT_EQ(wordsOn("Name/Title"), "Night Shift");
    // The one command is Harbourmaster's; showing the locked Night Shift must not add a second.
    EXPECT_EQ(server.count<SelectTableCommand>(), 1);
    picture("tables-locked");
    press("Parts");
    // A cloth is tried on a table he does not own. Back in the menu the equipped table must stand
    // again with its own cloth, hence stage 0 below.
    waitAndPress("Magenta Cloth");
    goTo("Home", TemplatePaths::MainMenuScreen);
    headless.run(2);
    EXPECT_EQ(standing(TablePartType::felt), "BlackAsh8Foot 0");
}

TEST_F(Tables, ABoughtTableIsPaidOnceAndEquipped) {
    start();
    const std::int64_t before = coins();
    openTables();
    press("Buy");
    // The second press follows at once, before the purchase can be answered. If it counted, 2400
    // coins would be gone instead of 1200.
    tryPress("Buy");
    waitForRoom("Arcade");
    EXPECT_EQ(equipped(), "table_3");
    EXPECT_EQ(coins(), before - 1200);
}

TEST_F(Tables, AChoiceThatIsNotGrantedAndAFailedDownloadLeaveTheFormerTable) {
    answerEmptily<SelectTableCommand>();
    start();
    openTables();
    press("Harbourmaster");
    // The Arena is also the room he starts from, so waitForRoom() alone could be satisfied before
    // the choice was even sent.
    waitUntil("he has asked", [this] { return server.count<SelectTableCommand>() == 1; });
    headless.run(3);
    waitForRoom("Arena");
    EXPECT_EQ(standing(TablePartType::felt), "of one piece");

    server.cut();
    press("Penny Oak");
    // The long limit leaves the download time to give up before its message appears.
    waitAndPress("OK", 3600);
    headless.run(1);
    // A failed download must raise the curtain again, or the former table would stand behind it
    // unseen.
    EXPECT_EQ(find("Curtain").getComponent<CanvasGroup>()->alpha, 0);
    EXPECT_EQ(wordsOn("Name/Title"), "Old Faithful");
}

TEST_F(Tables, PartsAreTriedOnBoughtAndTakenOff) {
    start();
    openTables();
    press("Parts");
    EXPECT_TRUE(waitToSee("stays as it was built"));
    tap("Tabs/Tables");
    choose("Harbourmaster", "BlackAsh");
    press("Parts");
    waitAndPress("Slate Cloth");
    headless.run(2);
    // The cloth stands on the table at stage 2 although no command has gone out: trying on changes
    // the scene alone.
    EXPECT_EQ(standing(TablePartType::felt), "BlackAsh8Foot 2");
    EXPECT_EQ(server.count<SelectTablePartCommand>(), 0);
    picture("tables-parts");

    press("Corners");
    headless.run(1);
    // Turning to another kind of part takes the unbought cloth off again.
    EXPECT_EQ(standing(TablePartType::felt), "BlackAsh8Foot 0");
    press("Buy");
    EXPECT_TRUE(waitToSee("In use"));
    pictureAfter(1, "tables-gold-corners");
    // Each call asks the server anew, so the same lambda serves after the purchase and after the
    // return to the original, where the level goes from 3 to 0.
    const auto corners = [this] { return stored().tables.at("table_2")->tableParts.at(TablePartType::cornerPocket); };
    EXPECT_EQ(corners().selectedLevel, 3);
    EXPECT_EQ(standing(TablePartType::cornerPocket), "BlackAsh8Foot 3");
    press("Original");
    EXPECT_TRUE(waitUntilGone("In use"));
    EXPECT_EQ(corners().selectedLevel, 0);
}

TEST_F(Tables, PartsShowWhenTheirTableHasCome) {
    start();
    openTables();
    press("Harbourmaster");
    // There is no wait between the two presses, so the list of parts is opened while the table may
    // still be on its way and has to fill in later.
    press("Parts");
    waitUntil("a part", [] { return part("Levels/Level1"); });
    EXPECT_TRUE(part("Levels/Level1")->getComponent<TablesItemController>()->part());
}

TEST_F(Tables, WhatHeTakesJustBeforeHeLeavesStandsBehindTheMenu) {
    start();
    server.edit(player.id, [](User& user) {
        // The index operator makes the felt entry if he has none. Owning this level lets the press
        // on Slate Cloth below equip it instead of merely trying it on.
        user.inventory->tables.at("table_2")->tableParts[TablePartType::felt].levels.at(1).purchased = true;
    });
    openTables();
    choose("Harbourmaster", "BlackAsh");
    press("Parts");
    waitToSee("Slate Cloth");
    // With answers two seconds late, he can change the tab before his choice is granted. The cloth
    // is therefore off after one second and must be back, at stage 2, once the answer has come.
    server.delay(Duration::fromSeconds(2));
    press("Slate Cloth");
    press("Corners");
    headless.run(1);
    EXPECT_EQ(standing(TablePartType::felt), "BlackAsh8Foot 0");
    headless.run(5);
    EXPECT_EQ(standing(TablePartType::felt), "BlackAsh8Foot 2");

    tap("Tabs/Tables");
    scrollTo("Old Faithful", "Shelf");
    headless.run(1);
    press("Old Faithful");
    // He leaves for the menu while the choice is still under way; the wait of 8 afterwards
    // outlasts the server's delay.
    headless.run(0.6f);
    press("Home");
    headless.run(8);
    EXPECT_EQ(equipped(), "table_1");
    EXPECT_EQ(standing(TablePartType::felt), "of one piece");

    openTables();
    scrollTo("Harbourmaster", "Shelf");
    headless.run(1);
    press("Harbourmaster");
    headless.run(0.1f);  // the curtain is still falling
    press("Home");
    headless.run(8);
    EXPECT_EQ(equipped(), "table_2");
    // The stage shows that the cloth saved with this table came back too, not just the table.
    EXPECT_EQ(standing(TablePartType::felt), "BlackAsh8Foot 2");
}

TEST_F(Tables, ABonusIsUpgradedAndSwitchedOff) {
    start();
    const std::int64_t before = coins();
    const auto pocket = [this] { return *stored().tableBonuses.at(TableBonusType::pocket); };
    openTables();
    press("Bonuses");
    pictureAfter(3, "tables-bonuses");
    goTo("Pocket bonus", TemplatePaths::TableBonusModal);
    press("Upgrade");
    EXPECT_TRUE(waitToSee("2/8"));
    EXPECT_EQ(pocket().level, 2);
    // One step, from level 1 to 2, costs 200 coins.
    EXPECT_EQ(coins(), before - 200);
    settle();
    tap("Row/Toggle");
    headless.run(1);
    EXPECT_TRUE(pocket().disabled);
}

// The message that ends in a reload is taken away, to see what lies under it.
TEST_F(Tables, ARefusedCommandShowsNothingAsDone) {
    const auto steps = [this](std::vector<std::string> buttons) {
        for (const std::string& button : buttons) {
            waitAndPress(button);
            headless.run(3);
        }
    };
    // Each row holds the presses that lead to a button, the button itself and the member function
    // that makes the server refuse the command behind it. The template argument ties a refusal to
    // one command, so others on the way still succeed.
    const struct {
        std::vector<std::string> way;
        const char* button;
        void (TestServer::*refuse)(std::string);
    } cases[] = {
        {{"Inventory", "Cues", "Dartboard"}, "Upgrade", &TestServer::refuseNext<UpgradeCueCommand>},
        {{"Inventory", "Cues", "Dartboard"}, "Equip", &TestServer::refuseNext<SelectCueCommand>},
        {{"Inventory", "Longshot"}, "Equip", &TestServer::refuseNext<SelectCueBallCommand>},
        {{"Tables"}, "Buy", &TestServer::refuseNext<PurchaseTableCommand>},
        {{"Tables", "Harbourmaster", "Parts"}, "Buy", &TestServer::refuseNext<PurchaseTablePartCommand>},
        {{"Tables", "Bonuses", "Pocket bonus"}, "Upgrade", &TestServer::refuseNext<UpgradeTableBonusCommand>},
    };
    start();
    for (const auto& row : cases) {
        steps(row.way);
        const std::vector<std::string> before = visibleTexts();
        // Both pictures of the state are taken before the refused press: the texts on screen and
        // the whole inventory as JSON.
        const std::string inventory = toJson(stored());
        (server.*row.refuse)("NO");
        steps({row.button});
        // Without the message there would have been no refusal, and the comparisons below would
        // prove nothing.
        ASSERT_TRUE(layer(LayerType::FatalMessage).getCurrentView()) << row.button;
        layer(LayerType::FatalMessage).object().setActive(false);
        // Texts may vanish but no new one may appear, as "In use" would after a premature success.
        // Countdowns starting with "+1 in" change by themselves and are left out.
        for (const std::string& text : visibleTexts())
            if (!text.starts_with("+1 in")) EXPECT_THAT(before, testing::Contains(text)) << row.button;
        EXPECT_EQ(toJson(stored()), inventory);
        // The next row needs a client that has started afresh, as its way begins at the menu.
        reload();
    }
}

TEST_F(Tables, BadgesCountWhatCanBeHadNow) {
    start();
    EXPECT_EQ(wordsOn("Nav/Tables/Badge"), "5") << "a table, three parts and a bonus";
    goTo("Tables", TemplatePaths::TablesScreen);
    EXPECT_FALSE(part("Nav/Tables/Badge")) << "he has seen them";
    // Pairs of points and the levels they pay for, set on both sides of each step: 2 points buy
    // none, 3 buy one, 10 still one and 11 two. Even 1000 buy no more than four. The badge adds 1
    // for another bonus that is ready, so 11 points show "3".
    const std::pair<int, int> levelsByPoints[] = {{2, 0}, {3, 1}, {10, 1}, {11, 2}, {1000, 4}};
    for (const auto& [points, levels] : levelsByPoints) {
        server.edit(player.id, [&](User& user) {
            user.inventory->tableBonuses.at(TableBonusType::bumper)->upgradePoints = points;
        });
        headless.run(0.5f);
        EXPECT_EQ(wordsOn("Tabs/Bonuses/Badge"), std::to_string(1 + levels)) << points;
    }
}

TEST_F(Tables, FreeTablesOpenOneAfterTheOther) {
    start();
    server.edit(player.id, [](User& user) { user.inventory->tables.at("table_4")->tableShards = 3; });
    headless.run(0.5f);
    // The prices are changed in the client's own items, after the edit has arrived; both tables
    // now have their shards and cost nothing.
    for (const char* const id : {"table_3", "table_4"}) inventoryService().getTableItem(id)->purchaseCost->price = 0;
    goTo("Tables", TemplatePaths::TablesScreen);
    // Just one purchase has gone out so far; the second table must wait its turn and is bought by
    // the time the run below ends.
    EXPECT_EQ(server.count<PurchaseTableCommand>(), 1);
    headless.run(5);
    EXPECT_TRUE(stored().tables.at("table_4")->purchased);
    // Four are the two he owned and the two just opened.
    EXPECT_EQ(std::ranges::count_if(findAll<TablesItemController>(), &TablesItemController::canEquip), 4);
}

// Here the controller gets just a title, a card template and a scroll strip, so it must manage
// without tabs, parts or bonuses.
TEST_F(Tables, ThePlainScreenAndThePreviewBuildTheirTables) {
    start();
    addTemplate("Plain", R"(use widgets/ScreenFrame as Plain
  TablesController  titleField=Safe/Head/Title  tableItemTemplate="inventory/TableCard"  tablesScrollRect=Safe/Content/Strip
  object Safe/Content
    use widgets/ScrollStrip as Strip
)");
    addTemplate("Preview", R"(use widgets/ModalFrame as Preview
  TablePreviewModalController  tableLoader=PreviewedTable
  use table/TableLoader as PreviewedTable
    Transform
)");
    openScreen("Plain");
    press("Harbourmaster");
    waitForRoom("BlackAsh");
    EXPECT_EQ(equipped(), "table_2");
    EXPECT_EQ(standing(TablePartType::frame), "BlackAsh8Foot 0");
    const auto& loader = *openModal("Preview").getComponentInChildren<TableLoader>();
    waitUntil("the preview stands", [&] { return loader.tableIsLoaded(); });
}

}  // namespace
