// Cases, videos and promo codes: what is paid, how often, and at which odds.
#include <gtest/gtest.h>
#include <set>

#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/features/rewards/api/ClaimWatchAndEarnRewardCommand.h"
#include "game/features/rewards/api/PromoCodeCommands.h"
#include "game/features/rewards/api/RewardCommands.h"
#include "game/features/rewards/api/WatchAndEarnUserData.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/MysteryBagConfig.h"
#include "server/features/Rewards.h"
#include "tests/support/TestServer.h"

namespace {

// Each test starts with a server and a veteran of its own. It acts through the commands a client
// would send, and reads the outcome from their answers or from the user as the server holds him.
// Where a state would take long to reach, the test edits the stored user or moves the clock.
class ServerCasesTest : public testing::Test {
protected:
    // Must stay above peer, whose initializer uses it: members are initialized in the order of
    // their declaration.
    TestServer server;
    Peer peer = server.peer({}, "veteran");  // an amber case in slot 0, an amethyst one in slot 1

    User user() { return server.user(peer.id()); }
    // Gives the number of rewards, whether still to be claimed or already paid, so 0 means that
    // the case did not open. Cases outside the slots are opened with slot -1.
    std::size_t open(MysteryBoxType type, int slot = -1) {
        const auto result = peer.run<ClaimMysteryBoxRewardCommand>({type, slot});
        return result.rewardsToClaim.size() + result.rewardedItems.size();
    }
    // A video that may not be paid yet is no refusal: the answer then holds an item with nothing
    // in it, which is what the tests look for. The prize id matters where a video belongs to an
    // opened case.
    RewardedItem watch(const std::string& placement, const std::string& prizeId = "") {
        return peer.run<ClaimWatchAndEarnRewardCommand>({placement, server.now(), {"", prizeId, ""}})
            .response.rewardedItem;
    }
    // An empty answer means that the code was accepted.
    std::string redeem(const std::string& code) {
        const auto answer = peer.run<RedeemPromoCodeCommand>({code});
        return answer.promoCodeError ? answer.promoCodeError->errorCode : "";
    }
};

TEST_F(ServerCasesTest, APinCaseThatIsFullWithTheSeasonsPassStaysFullWithoutIt) {
    // Six is the telling number: full with the pass, but short of 8 without it. Five is too few
    // either way, and eight is enough either way.
    for (const int pins : {5, 6, 8}) {  // with the pass it takes 6, without it 8
        server.edit(peer.id(), [=](User& user) {
            user.rewardSeason->activeEntry->boughtSeasonPass = true;
            user.numberOfPinsEarned = pins;
        });
        server.jump(Duration::fromDays(14));
        peer.restart();
        const bool isFull = pins >= 6;
        EXPECT_EQ(open(MysteryBoxType::PINS_EARNED) > 0, isFull) << pins;
        // Opening takes the pins back to 0, while a case that stays shut keeps them.
        EXPECT_EQ(user().numberOfPinsEarned, isFull ? 0 : pins);
    }
}

TEST_F(ServerCasesTest, OneCaseUnlocksAtATimeAndIsPaidOnce) {
    // A case in a slot gives nothing before it has been unlocked.
    EXPECT_EQ(open(MysteryBoxType::SLOT, 0), 0u);
    peer.run<UnlockMysteryBoxCommand>({0});
    EXPECT_EQ(peer.refusalOf<UnlockMysteryBoxCommand>({1}), "ANOTHER_CASE_IS_UNLOCKING");
    EXPECT_EQ(peer.refusalOf<SpeedUpMysteryBoxCommand>({1, 1}), "PRICE_CHANGED");
    // Half of 45 minutes is 1350 seconds. After 1320 the case is still shut; the 60 that follow
    // make 1380 and open it.
    server.run(22 * 60);  // his pass halves the 45 minutes
    EXPECT_EQ(open(MysteryBoxType::SLOT, 0), 0u);
    server.run(60);
    // The base type does not have numberOfRewards, which is compared with the paid item below.
    const auto grant = std::dynamic_pointer_cast<MysteryBoxRewardGrant>(
        peer.run<ClaimMysteryBoxRewardCommand>({MysteryBoxType::SLOT, 0}).rewardsToClaim.at(0));
    EXPECT_EQ(open(MysteryBoxType::SLOT, 0), 0u);

    // Opening only grants; the payment comes with the claim. Restarting both sides in between
    // shows that the grant outlives the server's run.
    server.restart();
    peer.restart();
    const std::int64_t coins = user().globalProgress->virtualCoins;
    // The same grant stands twice in one request, and the whole request is then sent twice. It
    // must be paid once in all.
    const ClaimGlobalRewardGrantsParams twice{GrantReason::mysteryBox, {grant->grantId, grant->grantId}};
    const auto claimed = peer.run<ClaimGlobalRewardGrantsCommand>(twice).claimedRewardGrants;
    // An assertion that ends the test here, because the first element is used below.
    ASSERT_EQ(claimed.size(), 1u);
    EXPECT_TRUE(peer.run<ClaimGlobalRewardGrantsCommand>(twice).claimedRewardGrants.empty());
    const RewardedItem& won = claimed[0].rewardedItem;
    EXPECT_EQ(won.getNumberOfRewards(), grant->numberOfRewards + 1) << "and the offer of a video";
    EXPECT_EQ(user().globalProgress->virtualCoins, coins + won.virtualCoins);

    // The order counts: a wrong prize id pays nothing and must not use up the offer, the right one
    // then pays its two cards, and a repetition pays nothing.
    EXPECT_TRUE(watch("mysteryBag", "prize.other").cueCardPacks.empty());
    EXPECT_EQ(watch("mysteryBag", won.mysteryRewardId).cueCardPacks.at(0).count, 2);
    EXPECT_TRUE(watch("mysteryBag", won.mysteryRewardId).cueCardPacks.empty());
}

TEST_F(ServerCasesTest, TheFreeCaseComesSoonerForWhoIsBroke) {
    // This first opening starts the wait that the rest of the test measures.
    const auto grant = peer.run<ClaimMysteryBoxRewardCommand>({MysteryBoxType::BRONZE_BAG, -1}).rewardsToClaim.at(0);
    peer.run<ClaimGlobalRewardGrantsCommand>({GrantReason::mysteryBox, {grant->grantId}});
    server.run(4 * 60);
    EXPECT_EQ(open(MysteryBoxType::BRONZE_BAG), 0u);
    // No time is run between the two attempts, so the purse alone makes the difference: four
    // minutes are too few for the veteran's coins and enough with 49.
    server.edit(peer.id(), [](User& user) { user.globalProgress->virtualCoins = 49; });
    EXPECT_EQ(open(MysteryBoxType::BRONZE_BAG), 1u);
    // Being broke does not open the pin case as well.
    EXPECT_EQ(open(MysteryBoxType::PINS_EARNED), 0u);
}

TEST_F(ServerCasesTest, VideosKeepTheirCooldownsAndTheTrackItsEnd) {
    EXPECT_EQ(watch("store").virtualCoins, 6250);
    EXPECT_EQ(watch("store").virtualCoins, 0);
    server.run(600);
    EXPECT_EQ(watch("store").virtualCoins, 6250);

    // The steps of the track follow one another without a wait. The sixth video finds the track at
    // its end, and four hours later it pays again.
    for (int step = 0; step < 5; ++step) EXPECT_GT(watch("progressiveRewards").getNumberOfRewards(), 0);
    EXPECT_EQ(watch("progressiveRewards").getNumberOfRewards(), 0);
    server.run(4 * 3600);
    EXPECT_EQ(watch("progressiveRewards").virtualCoins, 6250);
}

TEST_F(ServerCasesTest, PromoCodesKeepTheirRules) {
    // Accepted in small letters and then refused in capitals as already claimed, so both spellings
    // are one code.
    EXPECT_EQ(redeem("welcome"), "");
    EXPECT_EQ(redeem("WELCOME"), "MAX_USER_CLAIMS_REACHED");
    EXPECT_EQ(redeem("CHALKUP"), "");
    EXPECT_EQ(redeem("CHALKUP"), "COOLDOWN_TIMER_NOT_EXPIRED");
    EXPECT_EQ(redeem("NO SUCH"), "UNKNOWN_PROMO_CODE");
    // Eight days are enough for the cooldown of CHALKUP to pass.
    server.jump(Duration::fromDays(8));
    peer.restart();
    EXPECT_EQ(redeem("CHALKUP"), "");
    EXPECT_EQ(redeem("FIRSTRACK"), "MAX_ACCOUNT_AGE_EXCEEDED");
}

TEST_F(ServerCasesTest, CardsAndBonusPointsGoWhereHeCanUseThem) {
    const GlobalGameData& global = server.catalogue().global();
    server.transact([&](server::Transaction& tx) {
        User& user = tx.user(peer.id());
        for (const auto& [id, levels] : global.cueProgressionConfig) {
            // With the other cues at their highest level, cue_6 is the one that can still use
            // cards.
            const int level = id == "cue_6" ? 1 : levels.back()->level;
            user.inventory->cues.set(id, std::make_shared<InventoryCue>(InventoryCue{id, level, 0, nullptr}));
        }
        // The same for the bonuses: felt alone is left below its highest level.
        for (const auto& [type, bonus] : user.inventory->tableBonuses)
            bonus->level = type == TableBonusType::felt ? 1 : global.tableBonusProgressionConfig.at(type).back()->level;
        const RewardItem& freeCase = *global.rewards.at(server::Catalogue::caseId({BagType::free, 4}));
        std::set<std::string> cues;
        std::set<TableBonusType> bonuses;
        // Paid directly through server::pay, so no waiting time stands between the 30 openings.
        for (int i = 0; i < 30; ++i) {
            const RewardedItem won = server::pay(tx, user, freeCase);
            // Cards of other rarities are left out of the comparison.
            for (const CueCardPack& pack : won.cueCardPacks)
                if (global.cueProgressionConfig.at(pack.cue)[0]->cardType == CardType::common) cues.insert(pack.cue);
            for (const TablePack& pack : won.tablePacks)
                if (pack.tableBonusType) bonuses.insert(*pack.tableBonusType);
        }
        // Equality checks both ways: a card for a finished cue would add a name, and no common
        // card at all would leave the set empty.
        EXPECT_EQ(cues, std::set<std::string>{"cue_6"});
        EXPECT_EQ(bonuses, std::set{TableBonusType::felt});
    });
}

// Tour 1 has neither an epic cue nor a table yet. Two points are four standard deviations.
TEST_F(ServerCasesTest, TheOddsThatAreShownAreThoseOfTenThousandOpenings) {
    constexpr int openings = 10000;
    const GlobalGameData& global = server.catalogue().global();
    for (const server::CaseKind kind :
         {server::CaseKind{BagType::free, 4}, {BagType::gold, 12}, {BagType::platinum, 1}, {BagType::silver, 2}}) {
        const std::string id = server::Catalogue::caseId(kind);
        SCOPED_TRACE(id);
        const RewardItem& item = *global.rewards.at(id);
        const MysteryBagDistribution& shown = *global.mysteryBagDistribution.at(id);
        std::map<CardType, std::int64_t> cards;
        double balls = 0, tables = 0, bonuses = 0;
        int leastCoins = INT_MAX, mostCoins = 0;
        server.transact([&](server::Transaction& tx) {
            for (int i = 0; i < openings; ++i) {
                User& user = tx.user(peer.id());
                user.inventory->tables = {};  // who has every shard is given no more
                const RewardedItem won = server::pay(tx, user, item);
                for (const CueCardPack& pack : won.cueCardPacks)
                    cards[global.cueProgressionConfig.at(pack.cue)[0]->cardType] += pack.count;
                // Counts openings with at least one ball pack, however many packs there are, since
                // the shown number is a chance per opening.
                balls += !won.cueBallCardPacks.empty();
                // A pack with a bonus type counts as a bonus, and one without as a table.
                for (const TablePack& pack : won.tablePacks) ++(pack.tableBonusType ? bonuses : tables);
                leastCoins = std::min(leastCoins, won.virtualCoins);
                mostCoins = std::max(mostCoins, won.virtualCoins);
            }
        });
        // On top of the shown cards come common ones, on average 0.24 for each card shown. With 8
        // common and 2 rare cards that would be 2.4 more, so 10.4 common cards per opening.
        const double ofHisDivision = 0.24 * (shown.cueCommonNum + shown.cueRareNum + shown.cueEpicNum);
        EXPECT_NEAR(static_cast<double>(cards[CardType::common]) / openings, shown.cueCommonNum + ofHisDivision, 0.02);
        // Rare and epic cards are a fixed number per opening, so their sums must match exactly and
        // get no tolerance.
        EXPECT_EQ(cards[CardType::rare], shown.cueRareNum * openings);
        EXPECT_EQ(cards[CardType::epic], shown.cueEpicNum * openings);
        // The deviation is largest at a chance of one half: the root of 0.25 / 10000 is 0.005, or
        // half a point, and four times that gives the tolerance of 2.
        EXPECT_NEAR(100 * balls / openings, item.metadata.ballPercentage, 2);
        EXPECT_NEAR(100 * tables / openings, shown.tablePercentage, 2);
        EXPECT_NEAR(100 * bonuses / openings, shown.tableBonusPercentage, 2);
        // Checks that no opening left the shown range, not that its ends were reached.
        EXPECT_GE(leastCoins, item.metadata.virtualRange->min);
        EXPECT_LE(mostCoins, item.metadata.virtualRange->max);
    }
}

}  // namespace
