/*
 * Checks when local reminders are planned, withdrawn and shown, and how a message is removed from
 * the inbox. One test runs the whole game through pause and resume, and another calls remindersFor
 * directly with a hand-made user and facts, so that exact minutes can be compared. The last one
 * goes through the message service and then looks at the current user.
 */
#include "engine/async/RealTime.h"
#include "engine/data/DateText.h"
#include "engine/device/Device.h"
#include "game/features/battles/api/BattleInfo.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/features/news/api/UserMessageServiceApi.h"
#include "game/features/tournaments/api/TournamentInfo.h"
#include "game/features/tournaments/api/TournamentUserData.h"
#include "game/flow/notifications/Reminders.h"
#include "game/online/models/BattleConfig.h"
#include "game/online/models/Store.h"
#include "game/online/models/User.h"
#include "tests/support/GameTest.h"

namespace {

using testing::ElementsAre, testing::IsEmpty;
using enum NotificationType;

class NotificationsTest : public GameTest {};

TEST_F(NotificationsTest, RemindersExistOnlyWhileTheGameIsInTheBackground) {
    boot("beginner");
    const Notifications& notifications = device().notifications;
    for (int round = 0; round < 2; ++round) {
        headless.pause();
        frames(2);
        // An ASSERT, because front() on the next line needs a non-empty list.
        ASSERT_GE(notifications.scheduled().size(), 3u);
        EXPECT_EQ(notifications.scheduled().front().badgeNumber, 1);
        // The second round ends while still paused, so the reminders planned in it remain for the
        // check after the loop.
        if (round == 1) break;
        headless.resume();
        frames(2);
        EXPECT_THAT(notifications.scheduled(), IsEmpty());
    }
    // Three and a half days lie between the first two COME_BACK times in the next test, 4320 and
    // 8640 minutes, or three and six days. The text must have been shown exactly once.
    headless.setWallTime(systemNow() + Duration::fromDays(3.5));
    frames();
    EXPECT_EQ(
        std::ranges::count(notifications.shown(), "The balls are racked. Come and break!", &LocalNotification::body),
        1);
}

TEST_F(NotificationsTest, EachReminderHasItsTime) {
    // A fixed moment makes the results exact; in() gives times as minutes from it, negative ones
    // lying in the past.
    const Instant now = Instant::fromUnixSeconds(1'800'000'000);
    const auto in = [&](double minutes) { return now + Duration::fromMinutes(minutes); };
    User user;
    ReminderFacts facts{now, 10};
    for (const int minutes : {30, 50, 200}) {
        const auto battle = facts.scheduledBattles.emplace_back(std::make_shared<BattleInfo>());
        (battle->config = std::make_shared<BattleConfig>())->startTime = in(minutes);
    }
    const auto tournament = facts.scheduledTournaments.emplace_back(std::make_shared<TournamentInfo>());
    // The entry and the tournament share the id "t", which links the user's progress to the
    // schedule. The first stage is already running and ends at 240, the second ends at 600.
    tournament->id = user.tournamentUserData->activeEntries["t"].tournamentId = "t";
    (tournament->config = std::make_shared<TournamentConfigItem>())->stages = {{in(-10), in(240)}, {in(240), in(600)}};
    // Each offer starts 600 minutes before the given minute and lasts ten hours, so the two end at
    // 119 and 180.
    for (const int minutes : {119, 180})
        user.store->offers[std::to_string(minutes)] = {
            Store::OfferState::EligibilityState::ACTIVE, {}, in(minutes - 600), {}, parsePeriod("PT10H")};
    for (const char* id : {"a", "b"}) user.checkpointChallenges->activeCheckpointChallenges[id].expirationTime = in(90);
    user.luckyShotUserData->cooldownEndTime = in(-1);

    // The reminders are computed anew on each call, so a change to the user between two checks
    // takes effect.
    const auto minutesOf = [&](NotificationType type) {
        std::vector<int> minutes;
        for (const Reminder& reminder : remindersFor(user, facts))
            if (reminder.type == type) minutes.push_back(reminder.inSeconds / 60);
        return minutes;
    };
    EXPECT_THAT(minutesOf(COME_BACK), ElementsAre(4320, 8640, 12960));
    // Of battles at 30, 50 and 200 minutes only the one at 50 gives a reminder, two minutes ahead
    // of it.
    EXPECT_THAT(minutesOf(BATTLE_STARTING_SOON), ElementsAre(48));
    EXPECT_THAT(minutesOf(TOURNAMENT_COMPLETE), ElementsAre(603));
    // With no round completed, the reminder comes 180 minutes before the stage ends at 240. Once a
    // round is completed, below, the other type comes at the end itself.
    EXPECT_THAT(minutesOf(TOURNAMENT_STAGE_NO_SUBMIT), ElementsAre(60));
    // One hour before the offer ending at 180. The one ending at 119 would come at 59 and gives
    // none.
    EXPECT_THAT(minutesOf(CONTEXTUAL_OFFER), ElementsAre(120));
    // Both challenges expire at 90, yet they share a single reminder an hour earlier.
    EXPECT_THAT(minutesOf(CHECKPOINT_CHALLENGE), ElementsAre(30));
    EXPECT_THAT(minutesOf(LUCKY_SHOT_AVAILABLE), IsEmpty());
    user.tournamentUserData->activeEntries["t"].stages[0].roundsCompleted = 1;
    EXPECT_THAT(minutesOf(TOURNAMENT_STAGE_COMPLETE), ElementsAre(240));
}

TEST_F(NotificationsTest, AMessageLeavesTheInboxByWayOfTheServer) {
    boot("veteran", [](User& user) {
        user.userMessageData->messages.resize(2);
        user.userMessageData->messages[0].id = "m1";
        user.userMessageData->messages[1].id = "m2";
    });
    await(service<UserMessageServiceApi>().clearUserMessage("m1"));
    frames(2);
    EXPECT_THAT(currentUser()->userMessageData->messages, ElementsAre(testing::Field(&UserMessageItem::id, "m2")));
}

}  // namespace
