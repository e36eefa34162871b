// The cues: their grid, their cards and the modal that upgrades and equips them.
#include "game/app/SelfPlay.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/features/inventory/api/InventoryCommands.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/inventory/widgets/CueItemController.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "tests/game/features/inventory/InventoryTest.h"

namespace {

using State = CueItemController::State;

class Cues : public InventoryTest {
protected:
    // Looks at active cards only: the grid reuses a few cards, and a resting one may still hold a
    // cue. Gives null for a cue that has no card on show, so scroll to it first; compare() follows
    // the result unchecked.
    CueItemController* card(const std::string& cueId) const {
        for (CueItemController* const found : findAll<CueItemController>())
            if (found->object().isActive() && found->progressionItem()->cueId == cueId) return found;
        return nullptr;
    }
    void openCues() {
        // The link opens the tab of the cues. The tab bar's "Inventory" would open at the cue
        // balls if they are open to him.
        followLink("cues", TemplatePaths::InventoryScreen);
        headless.run(1);
    }
    void compare(const std::string& cueId) {
        press(card(cueId)->object());
        waitForView(TemplatePaths::CueInfoModal);
        settle();
    }
    // Returns a copy as of now, so ask again after each change. at() throws for a cue he has no
    // entry of.
    InventoryCue cueOnServer(const std::string& cueId) { return *stored().cues.at(cueId); }
};

TEST_F(Cues, EachCardShowsHowFarItsCueHasCome) {
    boot("beginner", [](User& user) {
        // The numbers are the level and the cards collected. cue_6 starts at level 0 with 3 cards:
        // one is spent on unlocking it, which leaves 2 of the 4 for the next level. cue_5 isn't
        // given at all and shows 0/1.
        giveCue(user, "cue_2", 6, 0);
        giveCue(user, "cue_3", 3, 10);
        giveCue(user, "cue_4", 4, 21);
        giveCue(user, "cue_6", 0, 3);
    });
    openCues();
    picture("inventory-cues");
    const std::tuple<const char*, State, const char*> cards[] = {{"cue_1", State::Starter, "Starter cue"},
                                                                 {"cue_2", State::FullyUpgraded, "Maxed"},
                                                                 {"cue_3", State::UpgradeAvailable, "10/10"},
                                                                 {"cue_4", State::InProgress, "21/35"},
                                                                 {"cue_5", State::Locked, "0/1"},
                                                                 {"cue_6", State::InProgress, "2/4"}};
    for (const auto& [id, state, words] : cards) {
        EXPECT_EQ(card(id)->state(), state) << id;
        EXPECT_TRUE(sees(words)) << id;
    }
    EXPECT_EQ(cueOnServer("cue_6").level, 1) << "its first card has unlocked it";
    EXPECT_TRUE(card("cue_1")->selected());

    // Counts the four cues given above that he hasn't looked at. Comparing the locked cue_5
    // changes nothing, comparing cue_4 takes one off, so 3 are left.
    EXPECT_EQ(wordsOn("Tabs/Cues/Badge"), "4");
    compare("cue_5");
    EXPECT_TRUE(sees("Collect 1 more to use it"));
    // A press on the button of a locked cue must come to nothing: the test ends with no
    // SelectCueCommand sent.
    press("Equip");
    closeModal();
    compare("cue_4");
    closeModal();
    EXPECT_EQ(wordsOn("Tabs/Cues/Badge"), "3");
    EXPECT_EQ(server.count<SelectCueCommand>(), 0);
}

TEST_F(Cues, AFewCardsServeTheWholeGrid) {
    boot("veteran", [](User& user) { user.inventory->selectedBag().selectedCueId = "cue_17"; });
    openCues();
    EXPECT_TRUE(sees("Firefly")) << "it opens at the cue in use";
    EXPECT_FALSE(sees("Landlord"));
    scrollTo("Polar Crown");
    pictureAfter(1, "inventory-last-cues");
    // Counts every card that exists, not just those in view. The whole list has been scrolled
    // through by now, so cards made for each cue would exceed the 15.
    EXPECT_LE(findAll<CueItemController>().size(), 15u);

    goTo("Home", TemplatePaths::MainMenuScreen);
    // The cards go with the screen, so coming back has to build the grid again and find the cue in
    // use once more.
    EXPECT_TRUE(findAll<CueItemController>().empty());
    goTo("Inventory", TemplatePaths::InventoryScreen);
    EXPECT_TRUE(sees("a gauge to see")) << "without a link it opens at the cue balls";
    press("Cues");
    EXPECT_TRUE(waitToSee("Firefly"));
}

TEST_F(Cues, TwoUpgradesInARowCostTheirCardsAndCoinsOnce) {
    boot("beginner", [](User& user) { giveCue(user, "cue_2", 1, 15); });
    openCues();
    compare("cue_2");
    picture("cue-comparison");
    press("Upgrade");
    headless.run(0.1f);
    // Comes while the first upgrade is still under way and must not buy a second: the level is 2
    // afterwards, not 3.
    tryPress("Upgrade");
    headless.run(4);
    EXPECT_EQ(cueOnServer("cue_2").level, 2);
    press("Upgrade");
    EXPECT_TRUE(waitToSee("Collect 19 more to upgrade"));
    // Two levels have used 14 of the 15 cards. With the 1 left, 19 more make the 20 of the next
    // level.
    EXPECT_EQ(cueOnServer("cue_2").upgradePoints, 1);
    EXPECT_EQ(coins(), 500 - 50 - 100);
    EXPECT_EQ(wordsOn("Right/Card/Stats/Power/Head/Value"), "56");
}

TEST_F(Cues, AnUpgradeThatIsNotPaidOrNotGrantedGivesTheButtonsBack) {
    // Set up before boot(), so that both commands get an answer without the data they ask for.
    answerEmptily<UpgradeCueCommand>();
    answerEmptily<SelectCueCommand>();
    boot("beginner", [](User& user) {
        giveCue(user, "cue_2", 1, 4);
        user.globalProgress->virtualCoins = 49;
    });
    openCues();
    compare("cue_2");
    press("Upgrade");
    waitForView(TemplatePaths::OOCModal);
    closeModal();
    server.edit(player.id, [](User& user) { user.globalProgress->virtualCoins = 50; });
    // Each round can only press its button if the empty answer before has given it back. Two
    // commands of each kind arrive; the very first "Upgrade", one coin short, was stopped before
    // it reached the server.
    for (const char* const button : {"Upgrade", "Equip", "Upgrade", "Equip"}) {
        headless.run(1);
        press(button);
    }
    headless.run(1);
    EXPECT_EQ(server.count<UpgradeCueCommand>(), 2);
    EXPECT_EQ(server.count<SelectCueCommand>(), 2);
    EXPECT_EQ(wordsOn("Right/Card/Level/Number"), "1");
}

TEST_F(Cues, WhatHeHasUpgradedAndEquippedIsWhatHePlaysWithAfterARestart) {
    boot("veteran", [](User& user) { giveCue(user, "cue_7", 0, 3); });
    openCues();
    compare("cue_7");
    press("Upgrade");
    ASSERT_TRUE(waitToSee("Collect 5 more"));
    press("Equip");
    ASSERT_TRUE(waitUntilGone("Compare cues"));
    settle();
    EXPECT_TRUE(card("cue_7")->selected());
    EXPECT_FALSE(card("cue_1")->selected());
    tap("Tabs/CueBalls");
    waitAndPress("Longshot");
    tap("Buttons/Equip");
    ASSERT_TRUE(waitToSee("In use"));

    // Starts again from what was saved, so the match below can't profit from anything the
    // inventory screen still held.
    reload();
    await(SelfPlay::enterMatch(currentGameData()->h2hConfigs.at(TourType::eightball).at(1)).toPromise());
    // initialized() is asked first, because there is no main player before the table is set up.
    waitUntil("his turn", [] { return RuzuDuzuPlayer::initialized() && RuzuDuzuPlayer::mainPlayer()->myTurn; }, 12000);
    headless.run(6);
    const RuzuDuzuPlayer& me = *RuzuDuzuPlayer::mainPlayer();
    // Power enters as a share of 100: 4.1 + 2.1 × 0.68 = 5.528. With the house cue it would be 4.1
    // + 2.1 × 0.45 = 5.045, so the check tells the two cues apart.
    EXPECT_FLOAT_EQ(me.getMaxCueBallAccel(false), 4.1f + 2.1f * 0.68f) << "the house cue has a power of 45";
    EXPECT_EQ(me.cueBallProgressionItem->targetLineLength, 45) << "the standard ball has 25";
    picture("match-with-new-equipment");

    press("Longshot");
    waitForView(TemplatePaths::CueBallEquipModal);
    settle();
    picture("cue-balls-in-a-match");
    waitAndPress("Marksman");
    tap("Buttons/Equip");
    ASSERT_TRUE(waitUntilGone("a gauge to see"));
    // Read through the same player as before: the change takes hold within the running match, from
    // 45 to 65.
    EXPECT_EQ(me.cueBallProgressionItem->targetLineLength, 65);
}

TEST_F(Cues, LinksLeadToTheTabsThatAreOpen) {
    boot("beginner");
    followLink("cueballs", TemplatePaths::InventoryScreen);
    // The cue balls are still closed to a beginner, so their link falls back to the cues.
    EXPECT_TRUE(sees("House Cue"));
    tap("Tabs/CueBalls");
    waitForView(TemplatePaths::CueSchoolFeatureLocked);
    closeModal();
    // The tap on the closed tab must not keep the selection once the explanation is gone.
    EXPECT_TRUE(part("Tabs/Cues")->getComponent<Toggle>()->isOn());
    EXPECT_FALSE(sees("a gauge to see"));
}

TEST_F(Cues, TheHintAtABetterCueLeadsToItAndGoesOnceItWasRead) {
    boot("veteran", [](User& user) { user.h2hUserData->getTour(TourType::eightball).getTourEntry(1).wins = 2; });
    press("Home");
    ASSERT_TRUE(waitToSee("better cue"));
    picture("better-cue-hint");
    goTo("Inventory", TemplatePaths::InventoryScreen);
    // Opened without a link, the inventory would start at the cue balls; the hint is what turns it
    // to the cues.
    EXPECT_TRUE(part("Tabs/Cues")->getComponent<Toggle>()->isOn());
    goTo("Home", TemplatePaths::MainMenuScreen);
    EXPECT_FALSE(sees("better cue"));
    // Saved under its key on the server, exactly once, which is what keeps the hint from coming
    // back.
    EXPECT_THAT(server.user(player.id).clientSettings->shownToolTips, testing::ElementsAre("upgrade-cue"));
}

}  // namespace
