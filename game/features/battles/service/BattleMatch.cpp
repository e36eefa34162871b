// Following the battle that the player is in: its events, whether he is still in it, and his shots.
#include "game/features/battles/api/BattleActions.h"
#include "game/features/battles/api/BattleCommands.h"
#include "game/features/battles/api/BattleMatchSession.h"
#include "game/features/battles/api/BattleShotReport.h"
#include "game/features/battles/api/BattleTopic.h"
#include "game/features/battles/service/BattleService.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/online/CommandResults.h"
#include "game/online/models/User.h"
#include "game/table/physics/ShotSimResults.h"

namespace {

// The link itself tells the player of a refused command.
constexpr auto toldElsewhere = [] {};

// 0 without a row or a rank.
int rankIn(const BattleStageLeaderboard& leaderboard, const BattleMatchSession& session) {
    const auto* const row = session.rowIn(leaderboard);
    return row ? row->rank.value_or(0) : 0;
}

// Rank 0 stands for no rank and never passes. With a cut of 8, rank 8 passes and 9 does not.
bool isWithin(int rank, int cut) { return rank > 0 && rank <= cut; }

// Takes the first prize whose maxRank reaches the rank, so the list has to run from the best ranks
// down. With maxRank 1, 3 and 10, rank 2 gets the second prize, rank 11 none, and rank 0 none.
std::optional<BagRewardPreview::RewardDefn> prizeFor(int rank, const BattleConfig& battle, DivisionType type) {
    const auto division = firstWhere(battle.divisions, &BattleConfig::DivisionConfig::divisionType, type);
    if (!division) return std::nullopt;
    for (const auto& prize : division->rewardPreview.rewards)
        if (isWithin(rank, prize.maxRank)) return prize;
    return std::nullopt;
}

// Fills the fields that all actions of a match share. The session must already have its matchInfo.
template<class Action>
std::shared_ptr<Action> actionOf(const BattleMatchSession& session, int stageIndex, const std::string& cueBallId) {
    const auto action = std::make_shared<Action>();
    action->matchId = session.matchInfo->id;
    action->userId = session.localUserId;
    action->stageIndex = stageIndex;
    action->cueBallId = cueBallId;
    return action;
}

void fill(PoolBattleUserShotAction& shot, const BattleShotReport& report, const ShotSimResults* results) {
    shot.score = report.score;
    shot.pocketedBallsCount = report.pocketedBalls;
    shot.fouled = report.fouled;
    shot.krellShot = report.krellShot;
    shot.userClientState = report.clientProgress;
    shot.shotStats = report.shotStats;
    // Without simulation results shotData keeps its default.
    if (results)
        shot.shotData = {results->ballsStateBeforeShot, results->ballsStateAfterShot, results->fImpulse,
                         shot.shotIndex};
}

}  // namespace

void BattleService::followMatches() {
    // Supplies all events received so far, while handleMatchEvents publishes only the newest
    // batch. Without a session there is nothing to supply.
    publishes<BattleMatchSessionUpdatedEvent>([this]() -> std::optional<BattleMatchSessionUpdatedEvent> {
        if (!currentMatchSession) return std::nullopt;
        return BattleMatchSessionUpdatedEvent{{}, getCurrentMatchSession(), *currentMatchSession->receivedMatchEvents};
    });
    // Unlike the session event this one always has a value; its pointer is null until a ranking is
    // known.
    publishes<BattleUserStageRankingUpdatedEvent>([this] {
        return BattleUserStageRankingUpdatedEvent{
            {}, currentMatchSession ? currentMatchSession->lastBattleStageRankingUpdatedEvent : nullptr};
    });
    onPush<BattleTopic, MatchEventsMessage>([this](const auto& message) { matchSubscribers.deliver(message.events); });
}

// The server is asked to subscribe only when add returns true, and to unsubscribe only when remove
// does, so the commands follow matchSubscribers and not the number of calls.
void BattleService::addBattleMatchEventsSubscriber(const std::string& matchId, const Owner& subscriber,
                                                   MatchServiceApi::EventHandler handler) {
    if (matchSubscribers.add(matchId, subscriber, std::move(handler)))
        runCommand(SubscribeBattleEventsCommand({matchId})).fail(*this, toldElsewhere);
}

void BattleService::removeBattleMatchEventsSubscriber(const std::string& matchId, const Owner& subscriber) {
    if (matchSubscribers.remove(matchId, subscriber))
        runCommand(UnsubscribeBattleEventsCommand({matchId})).fail(*this, toldElsewhere);
}

// The function-level try turns an exception thrown before the request into a rejected promise, so
// callers have one way to handle failure.
Promise<PlayBattleResult> BattleService::playJoinedEvent(const std::string& battleId) try {
    const Entry entry = getActiveUserBattleEntry(battleId);
    if (!entry || !entry->activeMatch) throw Exception("User not in battle or its not active");
    const auto session = std::make_shared<BattleMatchSession>();
    session->division = scheduledDivision(battleId, entry->division);
    // The division points to its configuration weakly. The session holds the locked pointer, so
    // the configuration survives a schedule that no longer lists the battle.
    session->battleConfig = session->division->battleConfig.lock();
    return service<MatchServiceApi>()
        .getMatchInfoByToken(entry->activeMatch->matchToken)
        .then(*this, [=, this](const std::shared_ptr<MatchInfo>& matchInfo) {
            // The old match is left only after the new one's info has arrived; if that request
            // fails, the old session goes on.
            if (currentMatchSession) exitMatch(currentMatchSession->matchInfo->id);
            session->seatLocalPlayer(matchInfo, currentUser()->id);
            // Must be set before subscribing, because handleMatchEvents uses currentMatchSession
            // without checking it.
            currentMatchSession = session;
            addBattleMatchEventsSubscriber(matchInfo->id, *this,
                                           [this](const MatchEvents& events) { handleMatchEvents(events); });
            return PlayBattleResult{battleId, matchInfo};
        });
} catch (const Exception&) {
    return Promise<PlayBattleResult>::rejected(std::current_exception());
}

// Callers get a copy, so later changes to fields such as isEliminated reach them only through the
// next published session.
std::shared_ptr<BattleMatchSession> BattleService::getCurrentMatchSession() const {
    return currentMatchSession ? currentMatchSession->shallowCopy() : nullptr;
}

// He may leave while his last shot still rolls: it counts.
void BattleService::exitMatch(const std::string& matchId) {
    // The exchange empties rollingShot, so leaving twice cannot send the same shot twice.
    if (rollingShot)
        service<MatchServiceApi>().sendUserMatchAction(std::exchange(rollingShot, nullptr)).fail(*this, toldElsewhere);
    removeBattleMatchEventsSubscriber(matchId, *this);
}

// ---- the server's events ----

void BattleService::handleMatchEvents(const MatchEvents& events) {
    // Splits a batch three ways. Shots are announced at once, rankings are stored and republished,
    // and everything else joins the session's list and is passed on in kept.
    MatchEvents kept;
    for (const auto& event : events) {
        if (const auto action = std::dynamic_pointer_cast<UserMatchActionEvent>(event)) {
            announce(GameUserMatchActionEvent{action});
        } else if (const auto ranking = std::dynamic_pointer_cast<BattleStageRankingUpdatedEvent>(event)) {
            // Stored first, because the provider set up in followMatches reads it from the session
            // when the event is republished.
            currentMatchSession->lastBattleStageRankingUpdatedEvent = ranking;
            republish<BattleUserStageRankingUpdatedEvent>();
        } else {
            kept.push_back(event);
            // Added before the handlers run, so they work on a session that already includes the
            // event.
            currentMatchSession->receivedMatchEvents->push_back(event);
            if (const auto* const match = dynamic_cast<BattleMatchStartedEvent*>(event.get()))
                handleMatchStarted(*match);
            if (const auto* const stage = dynamic_cast<BattleStageStartedEvent*>(event.get()))
                handleStageStarted(*stage);
            if (const auto* const results = dynamic_cast<BattleStageResultsEvent*>(event.get()))
                handleStageResults(*results);
        }
    }
    // Published once, after the whole batch, so subscribers see the session with all its events
    // applied. A batch of only shots and rankings publishes nothing here.
    if (!kept.empty()) publish(BattleMatchSessionUpdatedEvent{{}, getCurrentMatchSession(), std::move(kept)});
}

// Rebuilds the standing from the stages already completed, which matters when the player comes in
// after the first stage.
void BattleService::handleMatchStarted(const BattleMatchStartedEvent& event) {
    BattleMatchSession& session = *currentMatchSession;
    const auto& boards = event.completedStageLeaderboards;
    session.lastBattleStageLeaderboard.reset();
    if (boards.empty()) return;
    session.lastBattleStageLeaderboard = boards.back();
    if (!session.getCurrentStageLBEntry()) {
        session.isEliminated = true;
        return;
    }
    // After the last stage there is no cut. With three stages, three boards let any rank go on;
    // with one board and a maxAdvancingRank of 8, rank 8 goes on and rank 9 is eliminated.
    eliminateUnless(std::ssize(boards) == session.numStages() ||
                    isWithin(rankIn(boards.back(), session), boards.back().maxAdvancingRank));
}

void BattleService::handleStageStarted(const BattleStageStartedEvent& event) {
    BattleMatchSession& session = *currentMatchSession;
    const auto started = session.getBattleMatchStartedEvent();
    // The boards in the start event are fixed when it arrives, so they are used only if they end
    // right before this stage. For stage 2 there must be two boards, of stages 0 and 1, and the
    // last is compared with the places in stage 2. For stage 3 the same two boards would be out of
    // date and are ignored.
    if (started && event.stageIndex > 0 && event.stageIndex == std::ssize(started->completedStageLeaderboards))
        eliminateUnless(isWithin(rankIn(started->completedStageLeaderboards.back(), session),
                                 session.maxPlayersForStage(event.stageIndex)));
    // Without a row for the player the previous ranking stays.
    if (!event.userLeaderboardRow) return;
    // A new object is made because the old one may already have been handed out in an event.
    const auto ranking = session.lastBattleStageRankingUpdatedEvent =
        std::make_shared<BattleStageRankingUpdatedEvent>();
    ranking->rank = event.userLeaderboardRow->rank;
    ranking->points = event.userLeaderboardRow->points;
}

void BattleService::handleStageResults(const BattleStageResultsEvent& event) {
    // Holds the session itself, since the prize may arrive after another match has replaced
    // currentMatchSession.
    const auto session = currentMatchSession;
    session->lastBattleStageLeaderboard = event.stageLeaderboard;
    // A player eliminated earlier still gets the new leaderboard, but no prize is worked out for
    // him again.
    if (session->isEliminated) return;
    const int rank = rankIn(event.stageLeaderboard, *session);
    // Stage indexes start at 0, so with three stages index 2 is the last and cuts nobody. A player
    // cut here still goes on to the prize below.
    eliminateUnless(event.stageIndex + 1 == session->numStages() ||
                    isWithin(rank, event.stageLeaderboard.maxAdvancingRank));

    const auto takePrize = [session, rank](const std::shared_ptr<const BattleConfig>& battle) {
        session->rewardToClaim = prizeFor(rank, *battle, session->division->divisionType);
    };
    // Prizes already in the configuration are used at once; otherwise they are fetched, and a
    // failure leaves rewardToClaim as it was.
    if (session->battleConfig->hasRewardsDefined()) return takePrize(session->battleConfig);
    getBattleRewardsAndUpdateConfigIfNeeded(session->battleConfig->id).done(*this, takePrize, [] {
    });  // it is only a preview
}

void BattleService::eliminateUnless(bool goesOn) {
    currentMatchSession->isEliminated = !goesOn;
    // The set belongs to the service and not to the session, so isUserEliminated can still answer
    // after another match has begun.
    if (!goesOn) eliminatedBattleIds.insert(currentMatchSession->battleConfig->id);
}

// ---- his shots ----

std::shared_ptr<PoolBattleUserShotAction> BattleService::shotOf(const std::string& cueBallId, int stageIndex,
                                                                const BattleShotReport& report,
                                                                const ShotSimResults* simulationResults) const {
    // The stage's configuration picks the action type; a target ring stage needs the two extra
    // counts. Callers must make sure there is a session.
    if (!currentMatchSession->getStageConfig(stageIndex)->isTargetRingConfig()) {
        const auto shot = actionOf<PoolBattleUserShotAction>(*currentMatchSession, stageIndex, cueBallId);
        fill(*shot, report, simulationResults);
        return shot;
    }
    const auto shot = actionOf<TargetChallengeUserShotAction>(*currentMatchSession, stageIndex, cueBallId);
    fill(*shot, report, simulationResults);
    shot->targetsHitCount = report.targetHitCount;
    shot->bullsEyeCount = report.bullsEyeCount;
    return shot;
}

Promise<bool> BattleService::sendShotTakenAction(const std::string& cueBallId, int stageIndex,
                                                 const BattleShotReport& report,
                                                 const ShotSimResults* simulationResults) {
    // Without a session the answer is false and nothing is sent.
    if (!currentMatchSession) return Promise<bool>::resolved(false);
    const auto shot = shotOf(cueBallId, stageIndex, report, simulationResults);
    if (!currentMatchSession->getStageConfig(stageIndex)->isTargetRingConfig()) announce(PoolBattleUserShotEvent{shot});
    // The real shot replaces the one foreseen by keepShot; if it stayed, exitMatch would send the
    // shot a second time.
    rollingShot = nullptr;
    return service<MatchServiceApi>().sendUserMatchAction(shot);
}

// Builds the shot from its foreseen result while the balls still roll. It is sent from here only
// if exitMatch comes before sendShotTakenAction.
void BattleService::keepShot(const std::string& cueBallId, int stageIndex, const BattleShotReport& foreseen,
                             const ShotSimResults& simulationResults) {
    if (!currentMatchSession) return;
    rollingShot = shotOf(cueBallId, stageIndex, foreseen, &simulationResults);
    service<MatchServiceApi>().keepUserMatchAction(rollingShot);
}

Promise<bool> BattleService::sendAimOrCueBallUpdatedActionIfNeeded(const std::string& cueBallId, int stageIndex) {
    auto* const reported = activeMatchOfSession();
    // Skips what has been reported already. After stage 1 with ball "a", another call for stage 1
    // and "a" sends nothing, while stage 2 or ball "b" does. An empty stage index compares less
    // than any number, so the first call always sends.
    if (!reported || (reported->consumedCueBallStageIndex >= stageIndex && reported->consumedCueBallId == cueBallId))
        return Promise<bool>::resolved(false);
    // Noted before sending, so a second call during the request does not send again.
    reported->consumedCueBallStageIndex = stageIndex;
    reported->consumedCueBallId = cueBallId;
    return service<MatchServiceApi>().sendUserMatchAction(
        actionOf<PoolBattleAimOrCueBallUpdatedAction>(*currentMatchSession, stageIndex, cueBallId));
}

void BattleService::resetConsumedCueBallStage() {
    // With the index empty, the next update is sent even for the same stage and ball.
    if (auto* const reported = activeMatchOfSession()) reported->consumedCueBallStageIndex.reset();
}

// Points into the user's own data so that callers can write to it. Use it at once and do not store
// it: a sideband update replaces that data.
BattleUserData::ActiveMatchData* BattleService::activeMatchOfSession() const {
    if (!currentMatchSession) return nullptr;
    auto* const entry = currentUser()->battleUserData->activeEntries.find(currentMatchSession->battleConfig->id);
    return entry && entry->activeMatch ? &*entry->activeMatch : nullptr;
}
