/*
 * Checks how the inventory ties what a player owns to the catalogue, and how his choices and
 * upgrades travel to the server and back. A scripted link stands in for the server: a test calls
 * the service, answers or refuses the waiting commands in their order, or pushes sideband data,
 * and then reads the user, the commands sent and the events told. The user and the catalogue from
 * the login are shared by the tests' calls, and answers change them in place. The last test covers
 * the separate rules for quick selection.
 */
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/service/CueballQuickSelectService.h"
#include "game/features/inventory/service/InventoryService.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/User.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class InventoryServiceTest : public ScriptedServiceTest {
protected:
    InventoryServiceTest() {
        // Bag 1 is the one in use, and bag 0 is there to show what isn't announced. "gone" has no
        // entry in the catalogue, "lucky" stands in a table of its own, and cue_2 is one card
        // short of the 10 for level 1.
        logInWith(R"({"inventory": {"selectedBagIndex": 1, "bags": [{}, {"selectedCueId": "cue_2"}],
                  "cues": {"gone": {"cueId": "gone"}, "cue_2": {"cueId": "cue_2", "upgradePoints": 9}},
                  "cueBalls": {"lucky": {"cueBallId": "lucky"}}, "tables": {"oak": {"tableId": "oak"}}}})",
                  R"({"cueProgressionConfig": {"cue_2": [{"level": 0, "power": 20, "metadata": {"name": "Ash"}},
                                                    {"level": 1, "power": 35, "instances": 10}]},
                  "cueBallProgressionConfig": {"cueball_0": {"cueBallId": "cueball_0", "targetLineLength": 5},
                      "a": {"targetLineLength": 20}, "b": {"targetLineLength": 20}, "c": {"targetLineLength": 30}},
                  "luckyShotCueBallProgressionConfig": {"lucky": {"targetLineLength": 99}},
                  "tables": {"oak": {"configurable": true}},
                  "tableParts": [{"tableId": "oak", "tablePartType": "felt", "level": 1},
                                 {"tableId": "oak", "tablePartType": "felt", "level": 2, "instances": 3, "purchaseCost": {}}],
                  "tableBonusProgressionConfig": {"felt": [{"level": 1}, {"level": 2, "instances": 4}]}})");
    }

    // Runs before the body of the constructor, so the service is already there when the login's
    // data arrives.
    InventoryServiceApi& inventory = link->add<InventoryServiceApi, InventoryService>();
};

TEST_F(InventoryServiceTest, AnItemThatTheCatalogueLacksDoesNotStopTheLogin) {
    EXPECT_TRUE(inventory.isValid());
    // The cue stays in the inventory with an empty config. Whoever reads a config has to expect
    // that.
    EXPECT_FALSE(inventory.getUserInventoryCue(user(), "gone")->config);
    EXPECT_EQ(inventory.getSelectedCue(user())->config->power, 20);
    EXPECT_EQ(inventory.getUserInventoryCueBall(user(), "lucky")->config->targetLineLength, 99);
}

TEST_F(InventoryServiceTest, ACueUnlocksItselfOnceWithItsLastCard) {
    inventory.unlockCueIfLocked(inventory.getSelectedCue(user()));
    EXPECT_THAT(takeCommands(), IsEmpty());

    sideband(R"({"updatedInventoryCues": [{"cueId": "cue_2", "upgradePoints": 10}]})");
    const auto& updates = listenTo<InventoryCuesUpdatedEvent>();
    // Called twice with no answer in between: the second call must see that the unlocking is under
    // way and send nothing.
    inventory.unlockCueIfLocked(inventory.getSelectedCue(user()));
    inventory.unlockCueIfLocked(inventory.getSelectedCue(user()));
    // Answers go to the commands in the order they were sent: first the note of the new cue, then
    // the upgrade.
    answerNext();
    answerNext(R"({"updatedInventoryCue": {"cueId": "cue_2", "level": 1}})");
    EXPECT_THAT(takeCommands(), ElementsAre(HasSubstr(R"("firstTimeCueUnlock":["cue_2"])"),
                                            R"(UpgradeCueCommand {"cueId":"cue_2","level":1})"));
    const auto cue = inventory.getSelectedCue(user());
    // Element 0 was there from the start of listening, with the sideband data from above; element
    // 1 is the unlocking.
    EXPECT_THAT(updates.at(1).inventoryCues, ElementsAre(cue));
    EXPECT_EQ(cue->config->getName(), "Ash");
    // The catalogue ends at level 1, so the unlocked cue has nothing further to upgrade to.
    EXPECT_FALSE(cue->isLocked() || cue->isUpgradeAvailable());
    EXPECT_TRUE(cue->isNew(*user().clientSettings));
}

TEST_F(InventoryServiceTest, SidebandDataIsLinkedAndOnlyTheBagInUseIsAnnounced) {
    const auto before = inventory.getUserInventoryTable(user(), "oak");
    const auto& tablesSelected = listenTo<InventoryTableSelectedEvent>();
    const auto& ballsSelected = listenTo<InventoryCueBallSelectedEvent>();
    // Bag 0 is changed silently, as he doesn't use it, and bag 7 doesn't exist and is passed over.
    // The single event counted below is the one that listening itself delivers.
    sideband(R"({"updatedSelectedTableIds": {"0": "oak"}, "updatedSelectedCueIds": {"7": "in no bag"}})");
    EXPECT_EQ(user().inventory->bags[0].selectedTableId, "oak");
    EXPECT_EQ(tablesSelected.size(), 1u);

    sideband(R"({"updatedSelectedTableIds": {"1": "oak"}, "updatedSelectedCueBallIds": {"1": "c"},
        "updatedInventoryCueBalls": [{"cueBallId": "c"}],
        "updatedInventoryTables": [{"tableId": "oak", "tableParts": {"felt": {"levels": [{}, {"tablePartShards": 3}, {}]}}}],
        "updatedInventoryTableBonuses": [{"tableBonusType": "felt", "level": 1, "upgradePoints": 4}]})");
    // Still the table fetched at the start: the update is written into it, so pointers held
    // elsewhere stay good.
    EXPECT_EQ(tablesSelected.at(1).inventoryTable, before);
    EXPECT_EQ(ballsSelected.at(1).inventoryCueBall->config->targetLineLength, 30);
    const InventoryTablePart& felt = inventory.getSelectedTable(user())->tableParts.at(TablePartType::felt);
    // Levels count from 1. The first costs nothing, the second has the 3 shards it needs, and the
    // third is unknown to the catalogue and has no config.
    EXPECT_TRUE(felt.getLevelInfo(1)->canBeEquipped());
    EXPECT_TRUE(felt.getLevelInfo(2)->canBePurchased());
    EXPECT_FALSE(felt.getLevelInfo(3)->config);
    EXPECT_TRUE(inventory.getUserInventoryTableBonus(user(), TableBonusType::felt)->canBeUpgraded());
}

TEST_F(InventoryServiceTest, OnlyTheServersAnswerChangesTheBag) {
    const auto refused = inventory.selectTable(currentUser(), "oak");
    refuseNext();
    const auto empty = inventory.selectTable(currentUser(), "oak");
    answerNext();
    // An empty answer fails just like a refusal, since it doesn't bring the changed bag. Neither
    // touches the bag in use.
    EXPECT_NE(failureOf(refused), "not rejected");
    EXPECT_THAT(failureOf(empty), HasSubstr("lacks what it has changed"));
    EXPECT_EQ(user().inventory->selectedBag().selectedCueId, "cue_2");

    inventory.selectTable(currentUser(), "oak").done();
    answerNext(R"({"updatedBag": {"selectedTableId": "oak"}})");
    EXPECT_EQ(user().inventory->bags[1].selectedTableId, "oak");
}

TEST_F(InventoryServiceTest, InTheTutorialAnOwnedCueBallIsSelectedWithoutTheServer) {
    struct Tutorial : Owner {};
    auto tutorial = makeOwner<Tutorial>();
    // Tied to the life of the owner: once it is gone, the same call for "lucky" waits for the
    // server again.
    inventory.selectCueBallsLocallyDuring(*tutorial);
    EXPECT_EQ(inventory.selectCueBall(currentUser(), "lucky").value().selectedCueBallId, "lucky");
    // He doesn't own "c", so even in the tutorial the server has to decide.
    EXPECT_TRUE(inventory.selectCueBall(currentUser(), "c").isPending());
    tutorial = nullptr;
    EXPECT_TRUE(inventory.selectCueBall(currentUser(), "lucky").isPending());
}

TEST_F(InventoryServiceTest, AttributesAreComparedOverTheCatalogue) {
    using enum CueBallAttributes;
    EXPECT_EQ(inventory.getHighestCueAttribute(CueAttributes::Power), 35);
    // Neither the 5 of cueball_0 nor the 99 of "lucky" counts here, so the range is 20 to 30.
    EXPECT_EQ(inventory.getLowestCueBallAttribute(TargetLineLength), 20);
    EXPECT_EQ(inventory.getHighestCueBallAttribute(TargetLineLength), 30);
    EXPECT_EQ(inventory.getCueBallAttributeLevel("b", TargetLineLength), 1);
    // Levels rank the different values: a and b share 20 and level 1, so 30 is level 2 and not 3.
    EXPECT_EQ(inventory.getCueBallAttributeLevel("c", TargetLineLength), 2);
}

TEST_F(InventoryServiceTest, QuickSelectIsOnUntilRulesSayOtherwise) {
    link->add<CueballQuickSelectServiceApi, CueballQuickSelectService>();
    EXPECT_TRUE(user().isCueballQuickSelectEnabled("solo"));
    sideband(R"({"cueballQuickSelectRules": {"solo": true}})");
    // The new rules replace the old ones as a whole. "solo" is no longer named, and once there are
    // rules, what they don't name is off.
    sideband(R"({"cueballQuickSelectRules": {"battle": true}})");
    EXPECT_FALSE(user().isCueballQuickSelectEnabled("solo"));
    EXPECT_TRUE(user().isCueballQuickSelectEnabled("battle"));
    const auto& told = listenTo<UserCueballQuickSelectRulesUpdatedEvent>();
    // Listening late brings the latest rules only, not one event for each change.
    ASSERT_EQ(told.size(), 1u);
    EXPECT_TRUE(told[0].cueballQuickSelectRules.contains("battle"));
}

}  // namespace
