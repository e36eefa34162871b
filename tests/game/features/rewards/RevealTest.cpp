// How rewards that the player has got are shown: the case on its stage, the modal of items, and flying currencies.
#include "engine/graphics/Camera.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/home/widgets/HudController.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/IReward.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/api/WantedItems.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/rewards/widgets/MultiRewardClaimer.h"
#include "game/features/rewards/widgets/RewardItemController.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/StoreItemDefn.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "server/features/Rewards.h"
#include "tests/support/GameTest.h"

namespace {

using namespace TemplatePaths;

RewardedItem coinReward(int count, std::string id = {}) {
    RewardedItem item;
    item.id = std::move(id);
    item.virtualCoins = count;
    return item;
}

class RevealTest : public GameTest {
protected:
    // The item is only shown, not paid: it goes to the screen as load data and the server hears
    // nothing of it. A test that needs the goods in the inventory must put them there itself.
    void openCase(const RewardedItem& item, BagType type = BagType::gold) {
        openModal(OpenMysteryRewards, OpenMysteryRewardsLoadData{type, {}, {item}});
        waitForView(OpenMysteryRewards);
    }
    void tapFor(const std::string& name) {
        // One tap brings one card, so calls must follow the order in which the case deals them. A
        // failed ASSERT leaves only this helper, and the test goes on.
        waitAndPress("Tap");
        ASSERT_TRUE(waitToSee(name));
    }
    void leave(const char* path) {
        waitAndPress("Continue");
        waitUntil("it has closed", [&] { return !findView(path); });
    }
    // Opens a new view on each call, so two cells never share an image. The reference belongs to
    // that view and must not be used once the view is gone.
    GlobalRewardImage& cell(std::shared_ptr<IReward> reward) {
        auto& image = *open("views/RewardImage").getComponent<GlobalRewardImage>();
        image.setData(std::move(reward));
        return image;
    }
};

TEST_F(RevealTest, EachTapBringsOneCardAndOpenAllTheRest) {
    boot("veteran");
    RewardedItem item = coinReward(300);
    item.premium = 5;
    item.cueCardPacks = {{"cue_7", 2}, {"cue_9", 1}, {"cue_2", 8}};
    item.cueBallCardPacks = {{"cueball_3", 4}};
    item.tablePacks = {{"", {}, TableBonusType::felt, 0, 4}, {"table_3", TablePartType::felt, {}, 1, 2}};
    openCase(item);
    // Entries are counted, not the cards in them: cash, coins, three cues, one cue ball and two
    // table packs make 8.
    EXPECT_TRUE(sees("You received 8 rewards"));
    pictureAfter(0.35f, "case-closed");

    // Cash is dealt before coins, and both before the cards.
    tapFor("Cash");
    tapFor("Coins");
    EXPECT_TRUE(waitToSee("×300"));
    // 8 entries less the two just shown.
    EXPECT_TRUE(sees("6\nleft"));
    tapFor("Tailfin");
    pictureAfter(2, "case-card");
    press("Tap");  // its card is still in the case when all are opened
    press("Open all");
    // The five entries behind cash, coins and Tailfin. The one that the last tap had set going
    // must be among them and not get lost.
    for (const char* name : {"Clockwork", "Landlord", "Homebody", "Cloth Bonus", "Penny Oak"})
        EXPECT_TRUE(waitToSee(name));
    pictureAfter(2, "case-summary");
    leave(OpenMysteryRewards);
    // Once the case has left, the table's camera must be on, or the menu would come back without
    // its table.
    EXPECT_TRUE(CustomTablesSceneManager::instance()->tableCamera()->enabled());
}

TEST_F(RevealTest, WhatWasUnlockedIsShownBeforeHeLeaves) {
    boot("beginner");
    RewardedItem item;
    item.cueCardPacks = {{"cue_5", 1}};
    item.tablePacks = {{"table_2", {}, {}, 1, 3}, {"table_2", TablePartType::cornerPocket, {}, 2, 2}};
    // Puts into the stored inventory what the item will show: three shards of table_2, two for its
    // corner pockets, and a card of cue_5. The table's shards are paid first, because the line for
    // the corner pockets looks up table_2 with at(), which throws if it is not there.
    server.transact([&](server::Transaction& tx) {
        User& user = tx.user(player.id);
        RewardItem shards;
        shards.tablePackIds = {"tablepack.table_2.3"};
        server::pay(tx, user, shards);
        user.inventory->tables.at("table_2")->tableParts[TablePartType::cornerPocket].levels.at(1).tablePartShards = 2;
        user.inventory->cues.set("cue_5", std::make_shared<InventoryCue>(InventoryCue{"cue_5", 0, 1, nullptr}));
    });
    // The change reaches the client a little later. The case and the "Equip" button work on cue_5,
    // so the client has to own it first.
    waitUntil("he has the card", [] { return currentUser()->inventory->cues.contains("cue_5"); });
    openCase(item, BagType::diamond);
    pictureAfter(0.35f, "case-crown");
    tapFor("Lighthouse");
    EXPECT_TRUE(waitToSee("New find"));
    pictureAfter(0.75f, "case-rare-find");
    tapFor("Harbourmaster Shards");
    tapFor("Harbourmaster Brass Corners");

    // After the cards come the pages of what was unlocked, one for each "Continue": first the cue,
    // then the table part, then the table.
    waitAndPress("Continue");
    EXPECT_TRUE(waitToSee("Cue unlocked"));
    pictureAfter(2, "case-new-cue");
    press("Equip");
    waitForView(CueInfoModal);
    pictureAfter(1, "case-new-cue-compared");
    waitAndPress("Equip");
    waitUntil("it has closed", [&] { return !findView(CueInfoModal); });
    settle();
    EXPECT_TRUE(sees("In use"));
    // The cue is already in use, so a second press must do nothing. The second that follows gives
    // a wrongly opened comparison time to show up.
    press("Equip");
    headless.run(1);
    EXPECT_FALSE(findView(CueInfoModal));
    waitAndPress("Continue");
    EXPECT_TRUE(waitToSee("Table part ready to buy"));
    pictureAfter(2, "case-new-part");
    waitAndPress("Continue");
    EXPECT_TRUE(waitToSee("Table ready to buy"));
    pictureAfter(3.5f, "case-new-table");
    leave(OpenMysteryRewards);
    EXPECT_EQ(server.user(player.id).inventory->cues.at("cue_5")->level, 1);

    // Without the table packs only the cue could bring a page of its own. leave() presses
    // "Continue" once and expects the case to be gone, so such a page would make it fail.
    item.tablePacks.clear();
    openCase(item, BagType::platinum);
    pictureAfter(0.35f, "case-amethyst");
    tapFor("Lighthouse");
    leave(OpenMysteryRewards);  // a cue is new only once
}

TEST_F(RevealTest, APurchaseShowsItsCasesLastAndOneThingAtATime) {
    boot("veteran");
    StoreItemDefn bought;
    // The second id names a silver pack, so the second reward, 70 coins, is shown as a Steel Case.
    // Though it stands in the middle, it must come after the coins and the cue ball.
    bought.rewardIds = {"reward.coins", "reward.store.cuePack.tier-1.silver"};
    RewardedItem balls;  // it has no id in the store's list
    balls.cueBallCardPacks = {{"cueball_4", 10}};
    // The claimer is a temporary that is gone at the end of this line, while the show runs on. The
    // promise is what tells when the last modal has closed.
    const Promise<> shown = MultiRewardClaimer(bought, {coinReward(1500), coinReward(70), balls}).run();

    EXPECT_TRUE(waitToSee("×1,500"));
    waitAndPress("Continue");
    EXPECT_TRUE(waitToSee("Rebound"));
    EXPECT_FALSE(findView(OpenMysteryRewards));
    pictureAfter(2, "purchased-cue-ball");
    // "Equip" does two things: it puts the cue ball in the bag, checked at the end, and moves on
    // to the next reward as "Continue" would.
    waitAndPress("Equip");
    waitForView(OpenMysteryRewards);
    EXPECT_TRUE(sees("Steel Case"));
    pictureAfter(0.35f, "case-steel");
    EXPECT_TRUE(shown.isPending());
    pressBack();
    await(shown);
    // The lock that covers the gaps between modals must be given back at the end, or the player
    // could not tap any more.
    EXPECT_FALSE(InputLockManager::hasLock(MultiRewardClaimer::betweenModalsLock));
    EXPECT_EQ(server.user(player.id).inventory->selectedBag().selectedCueBallId, "cueball_4");
}

TEST_F(RevealTest, CoinsFlyOnceAndWhatHasNoCounterComesInTheModal) {
    boot("beginner");
    const auto coinCell = [&] { return &cell(std::make_shared<CurrencyReward>("", 500, CurrencyType::Virtual)); };
    // Two cells show coins, yet the amount won must reach the bar only once. Season points have no
    // counter to fly to, so they are shown in the modal.
    const PoolUIUtil::RewardImages cells{
        coinCell(), coinCell(), &cell(std::make_shared<CurrencyReward>("", 20, CurrencyType::RewardSeasonPoints))};
    RewardedItem won = coinReward(700);
    won.rewardSeasonPoints = 20;
    {
        const CurrencyBarPause pause;
        // One coin more than he won, so that the two sources can be told apart. While the pause
        // lasts, the bar shows his 500 plus the 700 that flew, 1,200; when it ends with this
        // block, the bar takes the server's 1,201.
        server.edit(player.id, [](User& user) { user.globalProgress->virtualCoins += 701; });
        const Promise<> shown = PoolUIUtil::playAwardAnimations(cells, won);
        waitForView(PurchasedItemModal);
        EXPECT_TRUE(sees("1,200"));
        EXPECT_TRUE(waitToSee("Season Points"));
        for (const auto& image : cells) image->object().setActive(false);
        leave(PurchasedItemModal);
        await(shown);
    }
    EXPECT_TRUE(waitToSee("1,201"));
}

TEST_F(RevealTest, ACellOfAnOfferExplainsItsReward) {
    using Info = RewardItemController::ItemInfo;
    // Each line holds a reward, the name and amount its cell must show, the modal a tap must open,
    // and a text to be found there. The last one is a case, whose cell shows the tour in place of
    // an amount.
    const struct {
        Info info;
        const char *name, *amount, *modal, *explanation;
    } lines[] = {
        {{Info::ItemType::Virtual, "", 500, {}, ""}, "Coins", "500", CurrencyInfoModal, "×500"},
        {{Info::ItemType::Table, "", 2, {}, "table_4"}, "Night Shift", "2", TableInfoModal, "×2"},
        {{{}, "", 0, BagType::gold, "", true}, "Amber Case", "Tour 12", MysteryBagInfoModal, "70% chance"},
    };
    boot("veteran");
    Object& item = open("views/RewardItem");
    for (const auto& line : lines) {
        item.setActive(true);
        item.getComponent<RewardItemController>()->setData(line.info);
        EXPECT_TRUE(waitToSee(line.name));
        EXPECT_TRUE(sees(line.amount));
        // The cell has only just been shown again, and a press may not get through at once, so it
        // is tried until it does.
        waitUntil("it takes the tap", [&] { return tryPress(item); });
        // Hidden, so that the explanation is looked for in the modal and not found on the cell.
        item.setActive(false);
        waitForView(line.modal);
        EXPECT_TRUE(sees(line.explanation));
        pressBack();
        waitUntil("it has closed", [&] { return !findView(line.modal); });
    }
}

TEST_F(RevealTest, NoShardsArePromisedToWhoHasThemAll) {
    boot("veteran", [this](User& user) {
        const GlobalGameData& global = server.catalogue().global();
        // What is wanted depends on what is owned, so the question is put again after the first
        // shards are in. The first round completes the tables, the second the parts.
        for (int tablesThenParts = 0; tablesThenParts < 2; ++tablesThenParts) {
            RewardedItem all;
            all.tablePacks = wantedShards(global, *user.inventory, 12, 3);
            server::addToInventory(*user.inventory, global, all);
        }
    });
    openModal(MysteryBagInfoModal, MysteryBagInfoLoadData{BagType::gold, 12, false});
    waitForView(MysteryBagInfoModal);
    // Exactly one kind of content has dropped to zero; the other chances must not be affected.
    EXPECT_EQ(std::ranges::count(visibleTexts(), "0% chance"), 1);
}

}  // namespace
