/*
 * Checks how unclaimed grants are kept and announced, how reward ids are read, and how rewards are
 * turned into cells and prices. The service tests log in with a scripted answer, push further data
 * through sideband() and count the events that follow; a claim takes effect in two steps, when it
 * is sent and when answerNext() delivers its answer. The tests of cells and of the price call
 * plain functions and need no login.
 */
#include "engine/types/EnumName.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/api/SpeedUpCost.h"
#include "game/features/rewards/service/GiftService.h"
#include "game/features/rewards/service/RewardService.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using testing::SizeIs;

class RewardServiceTest : public ScriptedServiceTest {
protected:
    // Members are built before this body runs, so the service already exists when the login data
    // comes in. Grant 7 waits from the start.
    RewardServiceTest() {
        logInWith(
            R"({"rewards": {"rewardsToClaim": [{"type": "DefaultRewardGrant", "grantId": 7}]}})",
            R"({"rewards": {"reward.mysterybox.tier-4.pins": {"id": "pins"}, "reward.store.cuePack.tier-2.gold": {"id": "sold"}}})");
    }
    RewardServiceApi& rewards = link->add<RewardServiceApi, RewardService>();
};

TEST_F(RewardServiceTest, AGrantIsAddedOnceAndHiddenFromTheMomentItIsClaimed) {
    const auto& updates = listenTo<GlobalRewardsToClaimUpdatedEvent>();
    const std::string both =
        R"({"rewardsAdded": [{"type": "DefaultRewardGrant", "grantId": 7}, {"type": "DefaultRewardGrant", "grantId": 8}]})";
    // Sent twice on purpose: each message raises an event, but the list ends with two grants.
    // Grant 7 was there since the login, and 8 is not added again.
    sideband(both);
    sideband(both);
    ASSERT_THAT(updates, SizeIs(2));
    EXPECT_THAT(updates.back().rewardsToClaim, SizeIs(2));

    // Grant 7 leaves the list as soon as the claim is sent, before there is an answer, so it
    // cannot be offered twice meanwhile.
    rewards.claimGlobalRewardGrants({7}, GrantReason::levelUp).done();
    ASSERT_THAT(rewards.rewardsToClaim(), SizeIs(1));
    answerNext(R"({"claimedRewardGrants": [{"grantId": 7}]})");
    // The claim and its answer together raise one event, not two.
    EXPECT_THAT(updates, SizeIs(3));
    EXPECT_EQ(rewards.rewardsToClaim().front()->grantId, 8);
}

TEST_F(RewardServiceTest, IdsNameToursAndCases) {
    // The tour is the number between "tier-" and the next dot. If that part is no number the
    // result is 0; if there is no such part, or no dot after it, the result is -1.
    const std::pair<const char*, int> tours[] = {{"reward.mysterybox.tier-3.gold", 3},
                                                 {"reward.store.cuePack.tier-12.diamond", 12},
                                                 {"reward.tier-top.gold", 0},
                                                 {"reward.tier-3", -1},
                                                 {"", -1}};
    for (const auto& [id, tour] : tours) EXPECT_EQ(rewards.getTourFromRewardId(id), tour) << id;
    // The case is named by what follows the last dot. Capitals, blanks at the end and a trailing
    // digit do not matter, "pins" counts as diamond, and an empty id falls back to gold.
    const std::pair<const char*, BagType> cases[] = {{"", BagType::gold},
                                                     {"a.Silver ", BagType::silver},
                                                     {"a.bronze2", BagType::bronze},
                                                     {"a.pins", BagType::diamond},
                                                     {"platinum", BagType::platinum}};
    for (const auto& [id, bag] : cases) EXPECT_EQ(RewardUtil::bagTypeFromRewardId(id), bag) << id;
    EXPECT_TRUE(rewards.rewardItemFromBagTypeAndTour(BagType::pin, 4, false));
    // The catalogue has gold for tour 2 only under a store id. The last argument decides whether
    // that id is looked up, so the same question fails with false.
    EXPECT_TRUE(rewards.rewardItemFromBagTypeAndTour(BagType::gold, 2, true));
    EXPECT_FALSE(rewards.rewardItemFromBagTypeAndTour(BagType::gold, 2, false));
}

TEST_F(RewardServiceTest, AGiftIsAnnouncedAgainWhenItsTimeHasCome) {
    link->add<GiftServiceApi, GiftService>();
    const auto& updates = listenTo<UserGiftDataUpdatedEvent>();
    // The one message raises two events at once. The third comes when claimTime, two seconds
    // ahead, has passed, with no further word from the server.
    sideband(R"({"giftUserData": {"pendingGifts": [{"claimTime": )" +
             toJson(TimeUtil::now() + Duration::fromSeconds(2)) + "}]}}");
    EXPECT_THAT(updates, SizeIs(2));
    frames(300);
    EXPECT_THAT(updates, SizeIs(3));
}

// Writes each reward as its kind and amount followed by a semicolon. A null reward becomes "none"
// without one; dynamic_cast gives null for it too, so all the branches are skipped.
std::string summary(const DisplayRewards& rewards) {
    std::string text;
    for (const auto& reward : rewards) {
        if (const auto* const money = dynamic_cast<CurrencyReward*>(reward.get()))
            text += enumName(money->currencyType) + ' ' + std::to_string(money->amount);
        if (const auto* const bag = dynamic_cast<CaseReward*>(reward.get())) text += enumName(bag->bagType);
        if (const auto* const ball = dynamic_cast<CueBallItemReward*>(reward.get()))
            text += ball->cueBallPack.cueBall + ' ' + std::to_string(ball->cueBallPack.count);
        if (const auto* const table = dynamic_cast<TableItemReward*>(reward.get()))
            text += table->tablePack.table + ' ' + std::to_string(table->tablePack.count);
        text += reward ? ";" : "none";
    }
    return text;
}

TEST(RewardCells, ShowWhatAnItemHolds) {
    // GetRewards gives the cells of all contents, GetReward the single one that stands for the
    // item. Two cue packs make one case, that of the first. A mystery box among the cue balls
    // becomes a case only if the item's own id names one: with "r.gold" it is gold, with "r.balls"
    // it is read as three balls called "mysterybox".
    const struct {
        const char *item, *all, *single;
    } cases[] = {{R"({"virtual": 100, "premium": 5})", "Premium 5;Virtual 100;", "Premium 5;"},
                 {R"({"guildPoints": 2, "ticketsBattle": 1})", "GuildPoints 2;", "none"},
                 {R"({"cuePackIds": ["p.a.silver", "p.b.gold"]})", "silver;", "silver;"},
                 {R"({"tablePackIds": ["p.Table_2.x", "p.mysterybox.tier-1"]})", "Table_2 0;bronze;", "diamond;"},
                 {R"({"id": "r.gold", "cueBallPackIds": ["p.cueball_2.5", "p.mysterybox.3"]})", "cueball_2 5;gold;",
                  "cueball_2 5;"},
                 {R"({"id": "r.balls", "cueBallPackIds": ["p.mysterybox.3"]})", "mysterybox 3;", "mysterybox 3;"}};
    for (const auto& [json, all, single] : cases) {
        const auto item = fromJson<RewardItem>(json);
        EXPECT_EQ(summary(RewardUtil::GetRewards(item)), all) << json;
        EXPECT_EQ(summary({RewardUtil::GetReward(item)}), single) << json;
    }
}

TEST(RewardCells, AllButCasesAreSummed) {
    // Cue "a" adds up to 2 + 3 = 5, and "b", which has no count, is dropped. Table "t" and its
    // felt stay apart, as they are different goods. The third item is a case by its id, so its 4
    // coins are left out and 1 + 2 = 3 remain.
    const RewardedItem sum = RewardUtil::getAggregatedNonBagReward(fromJson<std::vector<RewardedItem>>(R"([
        {"virtual": 1, "cueCardPacks": [{"cue": "a", "count": 2}, {"cue": "b"}], "tablePacks": [{"table": "t", "count": 1}]},
        {"virtual": 2, "cueCardPacks": [{"cue": "a", "count": 3}], "tablePacks": [{"table": "t", "tablePartType": "felt", "count": 1}]},
        {"id": "r.gold", "virtual": 4}])"));
    EXPECT_EQ(sum.virtualCoins, 3);
    ASSERT_THAT(sum.cueCardPacks, SizeIs(1));
    EXPECT_EQ(sum.cueCardPacks[0].count, 5);
    EXPECT_THAT(sum.tablePacks, SizeIs(2));
}

TEST(SpeedUpCost, FallsEvenlyToOne) {
    // The price is the full one times the share of time left, rounded up: 30 × 179 / 180 = 29.8
    // gives 30, and 90 minutes give 15. It never drops below 1, not even when the time has run
    // out.
    const std::pair<int, int> prices[] = {{180, 30}, {179, 30}, {90, 15}, {1, 1}, {-5, 1}};
    for (const auto& [minutesLeft, price] : prices)
        EXPECT_EQ(getSpeedUpCost(30, 180, minutesLeft), price) << minutesLeft;
    // A total of zero minutes must not end in a division by zero.
    EXPECT_EQ(getSpeedUpCost(30, 0, 0), 1);
}

}  // namespace
