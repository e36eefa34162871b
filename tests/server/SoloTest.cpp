// The server's half of the campaign and the lucky shot.
#include <gmock/gmock.h>

#include "game/features/campaign/api/CampaignCommands.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/luckyshot/api/LuckyShotCommands.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/online/models/RewardGrant.h"
#include "tests/support/TestServer.h"

namespace {

// Only the stars differ between the reports; the fields left empty don't matter to these tests.
UpdateActiveChallengeParams completion(int stars) {
    return {ChallengeUpdateType::challengeComplete, {}, {}, stars, {}};
}

class SoloTest : public testing::Test {
protected:
    TestServer server;
    // The list of rewards is emptied, so that whatever it holds later was earned in the test.
    Peer peer = server.peer([](User& user) { user.rewards->rewardsToClaim.clear(); }, "veteran");
    LuckyShotUserData shots() { return *server.user(peer.id()).luckyShotUserData; }
};

}  // namespace

TEST_F(SoloTest, OnlyAPaidPlayOfAnOpenChallengeEarnsAndNewStarsPayMore) {
    EXPECT_EQ(peer.refusalOf<UpdateActiveChallengeCommand>(completion(3)), "NO_ACTIVE_CHALLENGE");
    EXPECT_EQ(peer.refusalOf<PlayChallengeCommand>({"c-2-1-6"}), "CHALLENGE_LOCKED");
    EXPECT_EQ(server.peer().refusalOf<PlayChallengeCommand>({"c-1-1-1"}), "CHALLENGE_LOCKED");  // by the cue school
    EXPECT_EQ(peer.refusalOf<PlayChallengeCommand>({"c-2-1-4"}), "");
    // Four stars are out of range. The refusal doesn't use up the play, as the same challenge can
    // still be completed below.
    EXPECT_EQ(peer.refusalOf<UpdateActiveChallengeCommand>(completion(4)), "INVALID_REQUEST");
    EXPECT_EQ(peer.refusalOf<UpdateActiveChallengeCommand>(completion(2)), "INVALID_REQUEST") << "before a ball rolls";
    server.run(0.5);
    EXPECT_EQ(peer.refusalOf<UpdateActiveChallengeCommand>(completion(2)), "");
    // The accepted report has closed the play; another reward needs another paid one.
    EXPECT_EQ(peer.refusalOf<UpdateActiveChallengeCommand>(completion(2)), "NO_ACTIVE_CHALLENGE");

    std::vector<std::string> granted;
    const User user = server.user(peer.id());
    for (const auto& grant : user.rewards->rewardsToClaim) granted.push_back(grant->rewardItem.id);
    EXPECT_THAT(granted, testing::ElementsAre("reward.coins.5", "reward.coins.tier-2.fifthFee"));

    // The challenge is open to him, so only the missing ticket can be the reason for the refusal.
    server.edit(peer.id(), [](User& user) { user.globalProgress->tickets = 0; });
    EXPECT_EQ(peer.refusalOf<PlayChallengeCommand>({"c-2-1-4"}), "NOT_ENOUGH_CURRENCY");
}

TEST_F(SoloTest, ARunOfLuckyShotsEndsOnlyWhenHeIsNotAtTheTable) {
    peer.run<SetLuckyShotSessionStateCommand>({true});
    EXPECT_EQ(peer.refusalOf<TakeLuckyShotCommand>({4}), "INVALID_REQUEST");
    EXPECT_EQ(peer.refusalOf<TakeLuckyShotCommand>({2}), "");
    // A ring already hit can't be hit again, and the refused try costs no shot.
    EXPECT_EQ(peer.refusalOf<TakeLuckyShotCommand>({2}), "INVALID_REQUEST");
    EXPECT_FALSE(shots().eventEndTime);
    // Without a ring the shot is a miss, told as -1. It was the second of two free shots, so the
    // end time appears now and not after the first.
    EXPECT_EQ(peer.run<TakeLuckyShotCommand>().reward.ringIndex, -1);
    EXPECT_TRUE(shots().eventEndTime);

    server.jump(Duration::fromMinutes(31));
    peer.restart();  // he was at the table when the game ended
    // With the waiting time over, the new login brings both shots back and forgets the ring he had
    // hit.
    EXPECT_EQ(shots().freeShotsRemaining, 2);
    EXPECT_TRUE(shots().targetIndexesAchieved.empty());

    peer.run<SetLuckyShotSessionStateCommand>({true});
    for (int shot = 0; shot < 2; ++shot) peer.run<TakeLuckyShotCommand>();
    // A number one behind marks the run as out of date. While he is at the table it is still not
    // replaced, so he has no shots; leaving brings the new run with two.
    server.edit(peer.id(), [](User& user) { --user.luckyShotUserData->sequenceNumber; });
    EXPECT_EQ(peer.refusalOf<TakeLuckyShotCommand>(), "NO_SHOTS_LEFT");
    peer.run<SetLuckyShotSessionStateCommand>({false});
    EXPECT_EQ(shots().freeShotsRemaining, 2);
}
