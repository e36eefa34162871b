// The season and the missions: what counts, what is paid and how often, and what becomes of both when their time is up.
#include <gmock/gmock.h>

#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/season/api/AchievementCommands.h"
#include "game/features/season/api/RewardSeasonCommands.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/season/api/SeasonTopics.h"
#include "game/online/models/GameplayStats.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/UserMessageData.h"
#include "server/features/Friends.h"
#include "server/features/RankedEvents.h"
#include "server/features/Rewards.h"
#include "server/features/Solo.h"
#include "tests/support/MatchPeer.h"
#include "tests/support/Standings.h"
#include "tests/support/TestServer.h"

namespace {

using Claim = ClaimRewardSeasonRewardCommand;
using ClaimStep = ClaimAchievementRewardCommand;

// The veteran has the pass and 56 of 80 points towards stage 8; stages 5 to 7 wait.
class ServerSeasonTest : public testing::Test {
protected:
    TestServer server;
    MatchPeer peer{server.peer({}, "veteran")};

    // Asks the server each time, so the helpers built on it see the state after the latest
    // command.
    User user() { return server.user(peer.id()); }
    std::int64_t cash() { return user().globalProgress->premium; }
    std::string seasonId() { return user().rewardSeason->activeEntry->seasonId; }
    std::pair<int, int> place() {
        return {user().rewardSeason->activeEntry->getCurrentStageIndex(), user().rewardSeason->points};
    }
    // The flag chooses between the two rewards of a stage. With false it is the one that needs the
    // pass.
    RewardedItem claim(const std::string& season, int stage, bool standard) {
        return peer.run<Claim>({season, stage, standard}).rewardedItem;
    }
    // Gives a prize directly, without the match or claim that would normally bring it, so a test
    // can choose its exact size.
    void pay(const char* prizeJson) {
        const auto prize = fromJson<server::Prize>(prizeJson);
        server.transact([&](server::Transaction& tx) { server::pay(tx, tx.user(peer.id()), prize); });
    }
    // Raises an event as a feature would, with the user as its first member. This shows what the
    // missions count without playing the feature itself.
    template<class E, class... Members>
    void raise(Members... members) {
        server.transact([&](server::Transaction& tx) { tx.raise(E{tx.user(peer.id()), members...}); });
    }
    // Takes the waiting messages and keeps the last, the newest state. At least one must have come
    // since the last call, as back on an empty list is undefined.
    AchievementData missions() { return *peer.take<AchievementDataUpdatedMessage>().back()->updatedAchievementData; }
    // The jump alone moves the server's clock. The new login then brings the player up to date and
    // pushes the topics that the tests read.
    void later(Duration time) {
        server.jump(time);
        peer.restart();
    }

    // With a special cue ball. The other player gives up; in 8-ball after a break that does everything.
    void winMatch(const std::string& config) {
        // Chosen anew before each match, since the mission useCueBall needs a special ball.
        server.edit(peer.id(), [](User& user) { user.inventory->selectedBag().selectedCueBallId = "cueball_2"; });
        MatchPeer other{server.peer({}, "veteran")};
        peer.join(config);
        other.join(config);
        // Both answers are checked at once: each has to be the word match.
        ASSERT_EQ(peer.response() + other.response(), "matchmatch");
        peer.sitDown();
        other.sitDown();
        server.run(1);
        if (config.starts_with("eightball")) {
            peer.act(peer.action<H2HUserStartAimAction>());
            // The turn continues after this shot, so the match is still open when the other player
            // gives up. Potted balls, a bank shot and a combination in one shot serve several
            // missions.
            auto shot = peer.shot(0, H2HShotResult::CONTINUE_TURN);
            shot.shotStats = {.ballsPocketed = 7, .solidsPocketed = 7, .bankShots = 1, .comboShots = 1};
            ASSERT_TRUE(peer.act(shot));
        }
        other.act(other.action<UserForfeitMatchAction>());
        server.run(10);
    }
};

TEST_F(ServerSeasonTest, AStageIsPaidOnceAndOnlyWhenItIsReached) {
    const std::int64_t before = cash();
    EXPECT_EQ(claim(seasonId(), 6, true).premium, 5);
    // The second claim is answered with an empty reward and not refused, so a client that repeats
    // itself sees no error.
    EXPECT_EQ(claim(seasonId(), 6, true).getNumberOfRewards(), 0);
    EXPECT_EQ(claim(seasonId(), 6, false).premium, 15);
    // 5 for the standard reward and 15 for the pass's, with nothing added by the repeated claim.
    EXPECT_EQ(cash(), before + 20);
    EXPECT_EQ(peer.refusalOf<Claim>({seasonId(), 8, true}), "STAGE_LOCKED");
    // Stage 7 has been reached and not been claimed, which leaves the missing pass as the reason
    // to refuse it.
    server.edit(peer.id(), [](User& user) { user.rewardSeason->activeEntry->boughtSeasonPass = false; });
    EXPECT_EQ(peer.refusalOf<Claim>({seasonId(), 7, false}), "PASS_REQUIRED");
}

TEST_F(ServerSeasonTest, PointsComeFromMatchesPrizesAndCashAndEndWithTheVault) {
    winMatch("eightball-1");
    // The match brought 20 points: 56 and 20 make 76 of 80.
    EXPECT_EQ(place(), std::pair(8, 76));
    const std::int64_t before = cash();
    // 24 was the price before the match, for 80 less 56 points, and 4 is the price for those still
    // missing. The three requests together cost 4 and open one stage, so neither the outdated
    // price nor the repetition is charged.
    for (const float price : {24.f, 4.f, 4.f})
        peer.run<PurchaseRewardSeasonStageUnlockCommand>({seasonId(), 8, {price, CurrencyType::Premium}});
    EXPECT_EQ(place(), std::pair(9, 0));
    EXPECT_EQ(cash(), before - 4);

    pay(R"({"seasonPoints": 90, "seasonStages": 21})");
    // From stage 9 with no points, 21 stages lead to 30. Of the 90 points 80 fill one more stage,
    // which gives 31 with 10 left over.
    EXPECT_EQ(place(), std::pair(31, 10));
    // This stage has nothing on the standard side, so the empty reward here doesn't mean that it
    // was claimed before.
    EXPECT_EQ(claim(seasonId(), 30, true).getNumberOfRewards(), 0);
    EXPECT_EQ(claim(seasonId(), 30, false).virtualCoins, server.catalogue().fees(1, 12));
    // Far more than the remaining stages need. The progress stops at 39 and the surplus is
    // dropped, not kept as points.
    pay(R"({"seasonPoints": 5000})");
    EXPECT_EQ(place(), std::pair(39, 0));
}

TEST_F(ServerSeasonTest, WhatIsLeftOfASeasonWaitsForOneSeasonMore) {
    // Kept because seasonId gives the next season's id after the jump.
    const std::string first = seasonId();
    later(Duration::fromDays(14));
    EXPECT_EQ(place(), std::pair(0, 0));
    EXPECT_FALSE(user().rewardSeason->activeEntry->boughtSeasonPass);
    const auto told = peer.take<RewardSeasonDataUpdatedMessage>().back()->updatedRewardSeasonData;
    EXPECT_EQ(std::pair(told->prevConfig->id, told->currentConfig->id), std::pair(first, seasonId()));
    // The new season begins without a pass, but the old one's reward is judged by the pass that
    // was bought for it.
    EXPECT_EQ(claim(first, 6, false).premium, 15);
    later(Duration::fromDays(14));
    // The standard reward of stage 6 was never claimed. Two seasons on it is gone, and the claim
    // is answered with nothing rather than refused.
    EXPECT_EQ(claim(first, 6, true).getNumberOfRewards(), 0);
}

TEST_F(ServerSeasonTest, BothBeginWhenTheCueSchoolOpensThemWithMissionsThatHeCanDo) {
    Peer beginner = server.peer();
    const auto own = [&] { return server.user(beginner.id()); };
    // Clears what the login pushed, so that the loop below reads the groups that came after the
    // opening.
    beginner.take<AchievementDataUpdatedMessage>();
    for (int tier = 0; tier < 4; ++tier) {
        // Checked before each match, so the season must still be closed after three of them and
        // open with the fourth.
        EXPECT_FALSE(own().rewardSeason->activeEntry);
        endMatch(server, beginner.id(), 0);
    }
    ASSERT_TRUE(own().rewardSeason->activeEntry);
    for (int days = 0; days < 6; ++days) {
        const auto groups = beginner.take<AchievementDataUpdatedMessage>().back()->updatedAchievementData->configs;
        EXPECT_EQ(groups.size(), 2u);
        // A beginner can't enter battles or tournaments yet, and a mission asking for one would
        // block its group. Six days are looked at because the groups change from day to day.
        for (const auto& group : groups)
            for (const auto& step : group->items)
                EXPECT_THAT(step->action, testing::Not(testing::AnyOf("playBattle", "playTournament")));
        server.jump(Duration::fromDays(1));
        beginner.restart();
    }
}

TEST_F(ServerSeasonTest, EveryMissionOfTheCatalogueCanBeFinished) {
    const auto eightBall = [&] { winMatch("eightball-1"); };
    // Each action of the catalogue with something that achieves it. Actions that a won match
    // covers share one deed, and the others raise their event or pay a prize.
    const std::map<std::string, std::function<void()>> deeds = {
        {"winMatches", eightBall},
        {"playMatches", eightBall},
        {"potBalls", eightBall},
        {"bankShots", eightBall},
        {"useCueBall", eightBall},
        {"playFastBreak", [&] { winMatch("fastbreak-1"); }},
        {"comboShots", [&] { raise<server::ChallengeShotPlayed>(GameplayStats{.comboShots = 1}); }},
        {"earnStars", [&] { raise<server::ChallengeCompleted>("challenge", 2, 0); }},
        {"openCases", [&] { pay(R"({"case": "bronze"})"); }},
        {"playBattle", [&] { raise<server::RankedEventEntered>(GameType::BATTLE, "battle"); }},
        {"playTournament", [&] { raise<server::RankedEventEntered>(GameType::TOURNAMENT, "open"); }},
        {"takeLuckyShots", [&] { raise<server::LuckyShotTaken>(std::nullopt, true); }},
        {"sendGifts", [&] { raise<server::GiftsSent>(1); }},
    };
    std::set<std::string> done;
    // Not every action is offered on the same day, so the days go on until each has had its turn.
    // Thirty days is the limit, and the count at the end fails if some action never came.
    for (int days = 0; days < 30 && done.size() < deeds.size(); ++days) {
        later(Duration::fromDays(1));
        for (const auto& group : missions().configs) {
            for (const auto& step : group->items) {
                // Read again at each call, because the deed changes the item between the two
                // checks.
                const auto own = [&] {
                    return user().achievements->activeAchievements.at(group->id).items[step->itemIndex];
                };
                // Also catches an action that was added to the catalogue without a deed here.
                ASSERT_TRUE(deeds.contains(step->action)) << step->action;
                // The order of the two conditions matters. An item that isn't available yet is
                // passed over without being marked as done, so its action can still be tried on a
                // later day.
                if (!own().isAvailable() || !done.insert(step->action).second) continue;
                // Some steps want more than one. Three times must be enough for each, or the next
                // check fails.
                for (int times = 0; times < 3; ++times) deeds.at(step->action)();
                EXPECT_TRUE(own().isAchieved()) << step->action;
            }
        }
    }
    EXPECT_EQ(done.size(), deeds.size());
}

TEST_F(ServerSeasonTest, AGroupPaysEachStepOnceAndItsCaseWithTheLast) {
    const std::string group = missions().configs.front()->id;
    const int quarter = server.catalogue().fees(0.25, 12);
    // The veteran starts with step 0 achieved and step 1 still open.
    EXPECT_EQ(peer.refusalOf<ClaimStep>({group, 1}), "NOT_ACHIEVED");
    EXPECT_EQ(peer.run<ClaimStep>({group, 0}).achievementReward.rewardedItem->virtualCoins, quarter);
    EXPECT_FALSE(peer.run<ClaimStep>({group, 0}).achievementReward.rewardedItem);
    // The step brings 20 season points besides its coins, from 56 to 76. The repeated claim adds
    // none.
    EXPECT_EQ(place(), std::pair(8, 76));

    const std::int64_t before = cash();
    // Step 1 is skipped twice and the same group upgraded three times. Six commands lead to three
    // charges, 5, 5 and 10, so what is already skipped or upgraded costs nothing more.
    for (const int step : {1, 1, 2}) {
        peer.run<SkipAchievementItemCommand>({group, step});
        peer.run<UpgradeAchievementRewardsCommand>({group});
    }
    EXPECT_EQ(cash(), before - 5 - 5 - 10);
    const AchievementReward second = peer.run<ClaimStep>({group, 1}).achievementReward;
    EXPECT_EQ(second.rewardedItem->virtualCoins, 2 * quarter);
    // The case waits for the last step, so this one pays coins alone.
    EXPECT_FALSE(second.rewardedBagItem);
    EXPECT_EQ(peer.run<ClaimStep>({group, 2}).achievementReward.bagReward.value().bagType, BagType::silver);
    // Without a step the claim is for the group as a whole. Its case went out with the last step,
    // so nothing is left to give.
    EXPECT_FALSE(peer.run<ClaimStep>({group, std::nullopt}).achievementReward.rewardedBagItem);
    // With everything paid, the group leaves the active ones and is listed as completed.
    EXPECT_EQ(missions().completedConfigs.at(0)->id, group);
    EXPECT_FALSE(user().achievements->activeAchievements.contains(group));
}

TEST_F(ServerSeasonTest, AGroupThatHasEndedCountsNoMoreButStillPays) {
    const std::string group = missions().configs.front()->id;
    // Eight hours, enough for this group to end while the player stays connected. No new login is
    // needed to hear of the next one.
    server.run(8 * 3600);
    EXPECT_EQ(missions().configs.size(), 3u) << "the next group is pushed at its start";
    // A step that wasn't finished in time has failed, but step 0 had been achieved before and can
    // still be claimed.
    EXPECT_TRUE(user().achievements->activeAchievements.at(group).items[1].isFailed());
    EXPECT_TRUE(peer.run<ClaimStep>({group, 0}).achievementReward.rewardedItem);
    // Once that reward is paid the group has nothing more to give and is removed.
    EXPECT_FALSE(user().achievements->activeAchievements.contains(group));
}

TEST_F(ServerSeasonTest, WhatHeNeverClaimsIsClaimedForHim) {
    const std::int64_t coins = user().globalProgress->virtualCoins;
    // Two logins, two days apart, and yet the one achieved step is paid a single time: a quarter
    // of the fee is the whole difference in coins.
    later(Duration::fromDays(2));
    later(Duration::fromDays(2));
    EXPECT_EQ(user().globalProgress->virtualCoins, coins + server.catalogue().fees(0.25, 12));
    // The player is told by a message, as he did nothing himself that would explain the coins.
    EXPECT_EQ(user().userMessageData->messages.at(0).category, "AutoClaimedAchievementReward");
}

}  // namespace
