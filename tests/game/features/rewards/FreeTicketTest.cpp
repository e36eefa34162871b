#include "game/online/models/TimedRewardData.h"
#include "game/online/models/User.h"
#include "tests/support/GameTest.h"

namespace {

using FreeTicketTest = GameTest;

TEST_F(FreeTicketTest, TicketsThatCameDueAreFetchedUpToTheLimitAndTheTimerRunsAgain) {
    boot("beginner", [](User& user) {
        auto& next = user.rewardTimers->timers[TimedRewardType::FREE_TICKET].nextClaimTime;
        next = *next - Duration::fromMinutes(60);
        user.globalProgress->tickets = 3;
    });
    waitUntil("tickets have come", [] { return currentUser()->globalProgress->tickets > 3; });
    EXPECT_EQ(currentUser()->globalProgress->tickets, currentUser()->globalProgress->ticketMax);
    EXPECT_TRUE(currentUser()->rewardTimers->timers.at(TimedRewardType::FREE_TICKET).nextClaimTime);
}

}  // namespace
