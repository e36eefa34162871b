/*
 * Checks that free tickets which are due arrive without a tap, and that the "+1 in" clock is shown
 * only below ticketMax. The player starts with three tickets and a timer an hour overdue, is
 * filled up, then loses one on the server.
 */
#include "game/online/models/TimedRewardData.h"
#include "game/online/models/User.h"
#include "tests/support/GameTest.h"

namespace {

using FreeTicketTest = GameTest;

TEST_F(FreeTicketTest, TicketsThatCameDueAreFetchedAndTheClockRunsOnlyWhileThereIsRoomForMore) {
    boot("beginner", [this](User& user) {
        user.rewardTimers->timers[TimedRewardType::FREE_TICKET].nextClaimTime =
            server.now() - Duration::fromMinutes(60);
        user.globalProgress->tickets = 3;
    });
    waitUntil("tickets have come", [] { return currentUser()->globalProgress->tickets > 3; });
    EXPECT_EQ(currentUser()->globalProgress->tickets, currentUser()->globalProgress->ticketMax);
    EXPECT_TRUE(waitUntilGone("+1 in"));

    server.edit(player.id, [](User& user) { --user.globalProgress->tickets; });
    EXPECT_TRUE(waitToSee("+1 in"));
    // Long enough for the missing ticket to come; the count must stop at the maximum.
    headless.run(121);
    EXPECT_EQ(currentUser()->globalProgress->tickets, currentUser()->globalProgress->ticketMax);
}

}  // namespace
