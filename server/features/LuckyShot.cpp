// The lucky shot: each run brings free shots and a full target. A ring that is won leaves the target, until the last
// one brings all of them back.
#include "game/features/luckyshot/api/LuckyShotCommands.h"
#include "game/features/luckyshot/api/LuckyShotTopic.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/features/rewards/api/WatchAndEarnUserData.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/RankedEvents.h"
#include "server/features/Rewards.h"
#include "server/features/Solo.h"

namespace server {

namespace {

// The ids of the runs are made from this.
constexpr const char* eventName = "luckyShot";

const LuckyShotRules& rulesOf(const Transaction& tx) { return tx.catalogue().data<LuckyShotRules>(); }
int ringCount(const LuckyShotRules& rules) { return static_cast<int>(rules.ringRadiusSizes.size()); }

// The wait for the next run shows only when he has no free shot.
void showWait(LuckyShotUserData& shots, const LuckyShotRules& rules) {
    // Cleared first, so that an old time doesn't stay when a new run brings free shots. The end is
    // that of the run in his record, which can differ from the clock's run while he is at the
    // table.
    shots.eventEndTime.reset();
    if (shots.freeShotsRemaining == 0) shots.eventEndTime = rules.schedule.numbered(shots.sequenceNumber).end;
}

// While he is at the table, his run goes on.
void joinCurrentRun(Transaction& tx, User& user) {
    // Safe to call again within a run: the shots and the target are renewed when the number of the
    // run changes, and otherwise just the wake-up and the wait are set. Paid shots aren't touched,
    // so they carry over to the next run.
    const LuckyShotRules& rules = rulesOf(tx);
    const Occurrence run = rules.schedule.at(tx.now());
    LuckyShotUserData& shots = *user.luckyShotUserData;
    tx.wakeAt(user.id, run.end);
    if (shots.sequenceNumber != run.number && !shots.isInActiveSession) {
        shots.eventId = run.id(eventName);
        shots.instanceId = shots.eventId + "." + user.id;
        shots.sequenceNumber = static_cast<int>(run.number);
        shots.freeShotsRemaining = rules.freeShots;
        shots.shotsTaken = 0;
        shots.targetIndexesAchieved.clear();
        // The ads that he may watch for shots are counted by run as well.
        user.watchAndEarnUserData->luckyShotAdsWatched = 0;
        user.watchAndEarnUserData->enabledOnLuckyShotScreen = true;
    }
    showWait(shots, rules);
}

template<class WithUser>
void catchUp(Transaction& tx, const WithUser& event) {
    joinCurrentRun(tx, event.user);
}

// The flag is set before joining. On leaving, a run that began meanwhile is therefore taken up at
// once; on entering, he keeps the run that he has.
Empty setSession(Transaction& tx, const SetLuckyShotSessionStateParams& asked) {
    tx.user().luckyShotUserData->isInActiveSession = asked.isInActiveSession;
    joinCurrentRun(tx, tx.user());
    return {};
}

// A game that was ended at the table hasn't said that he left it.
void leaveTable(Transaction& tx, const UserLoggedIn&) { setSession(tx, {false}); }

TopicState runningEvent(Transaction& tx, const User& user) {
    const LuckyShotRules& rules = rulesOf(tx);
    const LuckyShotUserData& shots = *user.luckyShotUserData;
    // The layouts take turns: with 4 of them, run 6 shows the one at index 2.
    const std::string& layoutId = rules.layoutIds.at(shots.sequenceNumber % rules.layoutIds.size());
    const auto message = std::make_shared<LuckyShotDataUpdatedMessage>();
    message->updatedLuckyShotData = std::make_shared<LuckyShotData>(
        LuckyShotData{{shots.eventId, shots.sequenceNumber, highestTour(user), layoutId, rules.ringRadiusSizes},
                      ringCount(rules),
                      need(tx.catalogue().findLayout(layoutId))});
    return {message};
}

// Cases are told apart from the rest, since the client opens them on a screen of their own.
void payRing(Transaction& tx, User& user, LuckyShotReward& reward) {
    // Free and paid shots have prizes of their own for each ring. The index is one that takeShot
    // has checked.
    const Prize& prize = rulesOf(tx).prizes.at(reward.shotType).at(reward.ringIndex);
    const RewardedItem won = pay(tx, user, prize);
    if (prize.bag)
        reward.rewardedBagItems = {won};
    else
        reward.rewardedItem = won;
}

TakeLuckyShotResult takeShot(Transaction& tx, const TakeLuckyShotParams& asked) {
    User& user = tx.user();
    const LuckyShotRules& rules = rulesOf(tx);
    LuckyShotUserData& shots = *user.luckyShotUserData;
    require(isUnlocked(tx, user, CueSchoolUnlock::LuckyShot), "FEATURE_LOCKED");
    // Free shots go first. This is fixed before the count falls, or the last free shot would be
    // taken for a paid one and get its prize.
    const bool isFree = shots.freeShotsRemaining > 0;
    // The test sees the count before it falls, so with 1 left the shot is allowed and 0 remain.
    require((isFree ? shots.freeShotsRemaining : shots.paidShotsRemaining)-- > 0, "NO_SHOTS_LEFT");
    ++shots.shotsTaken;
    // Comes after the count, so that the last free shot makes the wait appear.
    showWait(shots, rules);

    const std::optional<int> ring = asked.targetIndexAchieved;
    TakeLuckyShotResult result;
    // A miss has no ring and is sent as -1. It still uses up the shot.
    result.reward.ringIndex = ring.value_or(-1);
    result.reward.shotType = isFree ? LuckyShotType::free : LuckyShotType::paid;
    if (ring) {
        // The range is tested before the insertion, which keeps a wrong index out of the set. A
        // ring that he has already won isn't inserted again and is refused.
        require(*ring >= 0 && *ring < ringCount(rules) && shots.targetIndexesAchieved.insert(*ring).second,
                "INVALID_REQUEST");
        // With 5 rings, the fifth win empties the set, and all of them can be won again.
        if (std::ssize(shots.targetIndexesAchieved) == ringCount(rules)) shots.targetIndexesAchieved.clear();
        payRing(tx, user, result.reward);
        leaveNote(user, "lucky-shot-won", shots.prizeNoteId(), tx.now());
    }
    // Raised for misses too, which therefore count for the mission of taking lucky shots.
    tx.raise(LuckyShotTaken{user, ring, isFree});
    return result;
}

}  // namespace

void addLuckyShot(Routes& routes) {
    routes.on<UserCreated>(catchUp<UserCreated>);
    routes.on<UserLoaded>(catchUp<UserLoaded>);
    // Comes at login, so a flag left over from an earlier session doesn't hold him in an old run.
    routes.on<UserLoggedIn>(leaveTable);
    routes.topic("luckyshot", runningEvent);
    routes.command<SetLuckyShotSessionStateCommand>(setSession);
    routes.command<TakeLuckyShotCommand>(takeShot);
}

}  // namespace server
