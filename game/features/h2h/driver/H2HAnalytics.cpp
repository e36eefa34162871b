/*
 * Gathers the figures of the running head-to-head match and posts them when a match is entered or
 * left, when a shot ends and when the shot clock runs out. The functions after the unnamed
 * namespace are the way in: they fetch the session through currentSession, let the small add and
 * fill helpers write into one Parameters object, and post it. Figures are worked out afresh from
 * the session's events and from the shots the turn driver has recorded. Without a session the shot
 * reports are dropped, while entering and leaving are still posted with what is known.
 */
#include "game/features/h2h/api/H2HAnalytics.h"

#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/ShotAnalytics.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/driver/H2HPoolGameModeController.h"
#include "game/online/Current.h"
#include "game/online/models/AttributionData.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/online/models/User.h"
#include "game/online/models/UserSummary.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"

namespace GameAnalyticsUtils {

namespace {

using Session = H2HMatchSession;
using TurnDriver = H2HPoolGameModeController;

// Hands out a session only when both matchInfo and h2hConfig are present, which is why the helpers
// below dereference them without a check. A missing service, no session and a half-filled one all
// come out as null. The caller's shared pointer keeps the session alive while its figures are
// read.
std::shared_ptr<const Session> currentSession() {
    auto* const service = ServiceLocator::safeGetService<H2HServiceApi>();
    const auto session = service ? service->getCurrentMatchSession() : nullptr;
    return session && session->matchInfo && session->h2hConfig ? session : nullptr;
}

// Null when the current game mode is of another kind; callers then leave out whatever needs
// recorded shots.
const TurnDriver* turnDriver() { return dynamic_cast<const TurnDriver*>(GameModeManager::getCurrentGameMode()); }
TourType tourTypeOf(bool fastbreak) { return fastbreak ? TourType::fastbreak : TourType::eightball; }

// ---- figures of the match ----

template<class T>
std::vector<const T*> eventsOf(const Session& session, const std::string& userId) {
    // Keeps the order in which the session lists its events. The pointers are borrowed from the
    // session, so the result must not outlive it.
    std::vector<const T*> found;
    for (const auto& event : session.receivedMatchEvents())
        if (const auto* const own = dynamic_cast<const T*>(event.get()); own && own->userId == userId)
            found.push_back(own);
    return found;
}

// Counts completed inputs, so a turn that has started but not ended is not in the number.
int getTurnsTaken(const Session& session, const std::string& userId) {
    return static_cast<int>(eventsOf<H2HInputCompleteEvent>(session, userId).size());
}

// Pairs each start of the local player's turns with the completion of the same stage and shot. A
// turn without a completion adds nothing: turns of 12 and 8 seconds and a third still running give
// 20.
double getTotalPlayTime(const Session& session) {
    double seconds = 0;
    for (const auto* const start : eventsOf<H2HInputStartedEvent>(session, session.localUserId))
        if (const auto end =
                session.getH2HMatchShotEvent<H2HInputCompleteEvent>(start->stageIndex, start->userId, start->shotIndex))
            seconds += (end->timestamp - start->timestamp).totalSeconds();
    return seconds;
}

// Runs from the start event to the completion event, or to the newest event received while the
// match has no completion yet. Without a start event the duration is 0.
double getMatchDuration(const Session& session) {
    const auto start = session.getFirstH2HPlayerEvent<H2HMatchStartedEvent>();
    if (!start) return 0;
    const auto end = session.matchCompleteEvent();
    return ((end ? end->timestamp : session.receivedMatchEvents().back()->timestamp) - start->timestamp).totalSeconds();
}

// The balls of his group, and the black for the winner.
int getPlayerScore(const TurnDriver& driver, const std::string& userId) {
    const auto player = std::dynamic_pointer_cast<AightRuzuDuzuPlayer>(SyncH2HPoolPlayer::getPlayer(userId));
    // Until a group has been assigned there is nothing to count by, so the score is 0 even for a
    // winner.
    if (!player || !player->hasTypeAssigned()) return 0;
    // The winner's extra point stands for the black: seven balls of his group and the win make 8.
    int score = player->isWinner ? 1 : 0;
    // Either flag is enough, so a player whose isStripes() is false still counts as stripes when
    // wasStripes is set. Everyone else is scored by solids.
    const bool hasStripes = player->isStripes() || player->wasStripes;
    for (const auto& [input, shot] : driver.getShotTakenActions())
        if (shot->userId == userId && shot->shotStats)
            score += hasStripes ? shot->shotStats->stripesPocketed : shot->shotStats->solidsPocketed;
    return score;
}

// Returns the first recorded shot of this player that sank the black, or null. The action stays
// owned by the driver's records.
const H2HUserShotTakenAction* shotThatSank8Ball(const TurnDriver& driver, const std::string& userId) {
    for (const auto& [input, shot] : driver.getShotTakenActions())
        if (shot->userId == userId && shot->shotStats && shot->shotStats->sunk8Ball) return shot.get();
    return nullptr;
}

// Sinking the black is not enough, as the winning shot does that too; the same shot must also have
// lost him the game.
bool didPlayerScratch8Ball(const TurnDriver& driver, const std::string& userId) {
    const H2HUserShotTakenAction* const shot = shotThatSank8Ball(driver, userId);
    return shot && shot->result == H2HShotResult::LOSE_GAME;
}

// Works from the surest evidence down. A forfeit comes first because it settles the match whatever
// lies on the table. In 8-ball the reason then follows from who sank the black and who won: if the
// opponent sank it and the local player won, the opponent's shot was a losing one; if the local
// player lost, it was the winning one. This doesn't check that the match has ended, so callers
// must.
std::string getMatchEndReason(const Session& session) {
    if (session.forfeitUserId)
        return session.forfeitUserId == session.localUserId ? MatchEndReason::FORFEIT
                                                            : MatchEndReason::OPPONENT_FORFEIT;
    const bool hasWon = session.didLocalUserWinMatch();
    if (session.h2hConfig->tourType == TourType::fastbreak) return hasWon ? MatchEndReason::WON : MatchEndReason::LOST;
    // Without the turn driver there are no recorded shots to tell who sank the black, so the
    // reason stays unknown, as it does for other kinds of tour.
    if (session.h2hConfig->tourType != TourType::eightball || !turnDriver()) return MatchEndReason::UNKNOWN;
    if (shotThatSank8Ball(*turnDriver(), session.opponentUserId))
        return hasWon ? MatchEndReason::OPPONENT_SCRATCHED : MatchEndReason::OPPONENT_SUNK_8_BALL;
    return hasWon ? MatchEndReason::SUNK_8_BALL : MatchEndReason::LOST;
}

// ---- parameters ----

void addOpponent(Parameters& data, const Session& session) {
    // An empty id means that neither the id nor the friend flag is reported.
    if (const std::string& id = session.opponentUserId; !id.empty())
        data.addDictionary({{Key::OPPONENT_ID, id},
                            {Key::FRIEND, std::ranges::count(currentClientSettings().oldFriendsList, id) > 0}});
    // at() throws for an index outside the list; a negative index turns into a huge size_t and
    // throws as well, instead of reading out of bounds.
    if (const auto& bot =
            session.matchInfo->players.at(static_cast<std::size_t>(session.opponentPlayerIndex)).botConfig)
        data.addIfMissing(Key::BOT_TIER, bot->aiRulesConfig.tier);
}

void addTurns(Parameters& data, const Session& session, const TurnDriver& driver) {
    data.addDictionary({{Key::OWN_SUNK, getPlayerScore(driver, session.localUserId)},
                        {Key::OPPONENT_SUNK, getPlayerScore(driver, session.opponentUserId)},
                        {Key::TOTAL_FOULS, driver.getPlayerFouls(session.localUserId)},
                        {Key::SCRATCHED_8_BALL, didPlayerScratch8Ball(driver, session.localUserId)},
                        {Key::LONGEST_STREAK, driver.getLongestStreak(session.localUserId)}});
    // The opponent's rating and trophies are taken from his 8-ball record and left out when there
    // is no summary or no such record.
    const auto& summary = driver.getOpponentUserSummary();
    if (const auto* const stats = summary ? summary->tourStats.find(TourType::eightball) : nullptr)
        data.addDictionary(
            {{Key::OPPONENT_ELO, stats->h2hCurrentEloRating}, {Key::OPPONENT_TROPHIES, stats->totalTrophies()}});
}

void fillAnalyticsH2HCommonData(Parameters& data, const Session& session, bool fastbreak) {
    const MatchInfo& match = *session.matchInfo;
    addMatchId(data, match.id);
    data.addDictionary(
        {{Key::MODE, (match.isFriendMatch ? "friend " : "") + getH2HGameMode(session.h2hConfig->tourType)},
         {Key::TOTAL_PLAY_TIME, getTotalPlayTime(session)},
         {Key::TOTAL_EVENT_TIME, getMatchDuration(session)},
         {Key::TURNS_TAKEN, getTurnsTaken(session, session.localUserId)},
         {Key::OPPONENT_TYPE, session.isOpponentABot ? OpponentType::BOT : OpponentType::HUMAN},
         {Key::MATCH_STATUS, match.hostPlayerId.empty()                  ? MatchStatus::UNKNOWN
                             : match.hostPlayerId == session.localUserId ? MatchStatus::HOME
                                                                         : MatchStatus::AWAY}});
    // Asked only once the match is over, because getMatchEndReason would name a reason for a
    // running match too.
    if (session.matchOver()) data.addIfMissing(Key::MATCH_SESSION_END_REASON, getMatchEndReason(session));
    const auto& attribution = currentUser()->attributionData;
    data.addDictionary({{Key::FASTBREAK, fastbreak}, {Key::GRANDPRIX, attribution && !attribution->campaign.empty()}});
    addOpponent(data, session);
    if (const TurnDriver* const driver = turnDriver()) addTurns(data, session, *driver);
    // The table reported is the one selected in the host's bag, also when the local player is the
    // visitor.
    if (const auto& host = session.hostPlayersInventory; host && !host->selectedBag().selectedTableId.empty())
        data.addIfMissing(Key::TABLE, host->selectedBag().selectedTableId);
    // Fastbreak reports round 1 whatever the stage and adds the layout's name. Other matches
    // report the last started stage, counted from one: stageIndex 0 becomes round 1. With no stage
    // started the round is left out.
    if (fastbreak)
        data.addDictionary(
            {{Key::ROUND, 1},
             {Key::LAYOUT, match.defaultGameLayoutInfo() ? match.defaultGameLayoutInfo()->name : Word::UNKNOWN}});
    else if (const auto stage = session.lastStageStartedEvent())
        data.addIfMissing(Key::ROUND, stage->stageIndex + 1);
}

void fillAnalyticsH2HTourData(Parameters& data, const Session& session, bool fastbreak) {
    // as_const picks the const overload of getTour, so that reading figures for a report doesn't
    // go through the mutable one.
    const H2HUserData::TourData& tour = std::as_const(*currentUser()->h2hUserData).getTour(tourTypeOf(fastbreak));
    data.addDictionary(
        {{Key::IN_FTUE_MATCHES, AnalyticsEvent::boolToString(session.isLocalPlayersIntroMatch())},
         {Key::TOTAL_H2H_TOURS_ATTEMPTED, tour.getNumberOfToursAttempted()},
         {Key::TOTAL_H2H_TOURS_COMPLETED, service<H2HServiceApi>().getHighestUserTourUnlock(tourTypeOf(fastbreak))},
         {Key::TOTAL_H2H_WINS, tour.getTotalWins()},
         {Key::TOTAL_H2H_LOSSES, tour.getTotalLosses()},
         {Key::TOTAL_H2H_TROPHIES, tour.getTotalTrophies()},
         {Key::TOUR_LEVEL, session.h2hConfig->tour},
         {Key::TROPHIES_EARNED, session.h2hConfig->trophiesEarned},
         {Key::MAX_TROPHIES, session.h2hConfig->maxTrophies}});
    fillCheckpointChallengeFields(session.checkpointChallengeMatchId(), data);
}

void addMatch(Parameters& data, const Session& session, bool fastbreak) {
    fillAnalyticsH2HCommonData(data, session, fastbreak);
    fillAnalyticsH2HTourData(data, session, fastbreak);
}

// Turns the index into a number that starts at one, so shotIndex 0 is reported as 1. Before the
// local player's first turn has started, no number is added.
void addShotNumber(Parameters& data, const Session& session) {
    if (const auto& turn = session.getPlayerEvents(session.localPlayerIndex).shotInputStartedEvent)
        data.addIfMissing(Key::SHOT_NUM, turn->shotIndex + 1);
}

// ---- the end ----

const FastbreakStageResults* lastStageOf(const H2HMatchCompleteEvent& end, const std::string& userId) {
    // Ends up with the last stage in the order of the container, or null when the user has no
    // stage in the results. The pointer leads into the event, which must outlive it.
    const FastbreakStageResults* last = nullptr;
    for (const MatchLeaderboardEntry& entry : end.results)
        for (const auto& [index, stage] : entry.fastbreakStageResults)
            if (entry.userId == userId) last = &stage;
    return last;
}

// The tie-break flag is added in every case, as false when there is no completion event. The
// distances follow only if the local player's last stage was a tie-break.
void addTieBreak(Parameters& data, const Session& session, const H2HMatchCompleteEvent* end) {
    const FastbreakStageResults* const own = end ? lastStageOf(*end, session.localUserId) : nullptr;
    data.addIfMissing(Key::TIE_BREAKER_SHOT, own && own->tiebreaker);
    if (!own || !own->tiebreaker) return;
    data.addIfMissing(Key::USER_TIE_BREAKER_DISTANCE, own->tieBreakerDistance);
    // end can be dereferenced here because own is non-null only when end was given.
    if (const FastbreakStageResults* const other = lastStageOf(*end, session.opponentUserId))
        data.addIfMissing(Key::OPPONENT_TIE_BREAKER_DISTANCE, other->tieBreakerDistance);
}

void addOutcome(Parameters& data, const Session& session, bool fastbreak) {
    data.addDictionary({{Key::USER_SHOTS, getTurnsTaken(session, session.localUserId)},
                        {Key::OPPONENT_SHOTS, getTurnsTaken(session, session.opponentUserId)}});
    const auto end = session.matchCompleteEvent();
    const auto* const stats = end ? end->playerStats.find(session.localUserId) : nullptr;
    // The reason stays empty without statistics of the local player. The block below is therefore
    // entered only when stats is non-null, and its use of stats relies on that.
    const std::string reason = stats ? getMatchEndReason(session) : "";
    if (reason == MatchEndReason::LOST || reason == MatchEndReason::FORFEIT ||
        reason == MatchEndReason::OPPONENT_SUNK_8_BALL) {
        const MatchInfo::LayoutInfo* const rack = fastbreak ? session.matchInfo->defaultGameLayoutInfo() : nullptr;
        // A fastbreak layout brings its own number of balls to sink. Otherwise it is 8, the seven
        // of a group and the black: a loser who sank 5 has 3 remaining.
        const int toSink = rack ? rack->layout.targetBallCount() : 8;
        // In 8-ball the server can't tell whose group a ball of the break belongs to.
        const bool hasGroups = session.h2hConfig->tourType == TourType::eightball && turnDriver();
        const int sunk = hasGroups ? getPlayerScore(*turnDriver(), session.localUserId) : stats->totalBallsSunk;
        data.addIfMissing(Key::BALLS_REMAINING, std::to_string(toSink - sunk));
    }
    if (fastbreak) addTieBreak(data, session, stats ? end.get() : nullptr);
}

// The totals don't yet contain the match being entered, hence the + 1. With a threshold of 5, the
// event goes out on entering with 4 matches played. The comparison is for equality, so later
// matches don't post it again.
void postMilestones(const Parameters& data, bool fastbreak) {
    const H2HUserData& own = *currentUser()->h2hUserData;
    const char* const ofGame = fastbreak ? Name::ENTERED_FASTBREAK_X : Name::ENTERED_8BALL_X;
    if (own.getTour(tourTypeOf(fastbreak)).getTotalMatchesPlayed() + 1 == getEventThreshold(ofGame, 5))
        postAnalytics(ofGame, data.getDictionary());
    constexpr const char *onFirstDay = Name::ENTERED_H2H_X_D1, *ever = Name::ENTERED_H2H_X;
    // Adds up wins and losses over all tours, so 3 wins and 4 losses make this the eighth match.
    const int number = own.getAllTourWins() + own.getAllTourLosses() + 1;
    if (number == getEventThreshold(onFirstDay, 8)) sendUniqueTimeBasedAnalyticsEventIfNecessary(onFirstDay);
    if (number == getEventThreshold(ever, 8)) postAnalytics(ever, data.getDictionary());
}

}  // namespace

void sendAnalyticsH2HEvent(bool isEntering, const std::string& resultString, bool fastbreak,
                           const AnalyticsParameters& own) {
    // Cleared before anything is gathered, so that the id of an earlier match isn't carried over
    // into this one.
    if (isEntering) context().lastMatchId.clear();
    guarded([&] {
        Parameters data;
        data.addDictionary(own);
        const auto session = currentSession();
        if (session) addMatch(data, *session, fastbreak);
        if (session && !isEntering) addOutcome(data, *session, fastbreak);
        fillAnalyticsCommonData(data, resultString);
        // Serves the case in which no session was there to supply the mode; it then follows from
        // the fastbreak flag alone.
        if (!isEntering) data.addIfMissing(Key::MODE, getH2HGameMode(tourTypeOf(fastbreak)));
        postAnalytics(isEntering ? Name::START_H2H : Name::EXIT_H2H, data.getDictionary());
        // Milestones count real starts only: the result must be START, and the introductory match
        // is passed over. They reuse the parameters gathered above.
        if (isEntering && resultString == Word::START && session && !session->isLocalPlayersIntroMatch())
            postMilestones(data, fastbreak);
    });
}

void sendAnalyticsH2HEndOfShotData(const ShotSimResults& results, bool fastbreak) {
    const auto session = currentSession();
    if (!session) return;
    sendAnalyticsEndOfShotData(&results, [&](Parameters& data) {
        const char* result = Word::NONE;
        // Only an 8-ball state says anything about fouls and pockets; for other games the result
        // stays NONE and no foul is reported.
        if (const auto* const state = dynamic_cast<const AightRuzuDuzuGameState*>(results.gameState.get())) {
            const bool isScratch = state->cueBallInPocket() || state->cueBallJumpedOutOfTable;
            // The order decides between overlapping cases: a cue ball that hit the wrong ball and
            // then dropped is "scratched", not "foul". The black leaving the table is "scratched"
            // here as well, but doesn't count as isScratch in the result below.
            data.addIfMissing(Key::FOUL, isScratch || state->blackBallJumpedOutOfTable ? "scratched"
                                         : state->cueBallHasHitRightBall               ? Word::NONE
                                                                                       : "foul");
            result = shotResultOf(isScratch, state->hasRightBallInPocket, state->blackBallInPocket);
        }
        addShotNumber(data, *session);
        addGamePlayCueBall(&results, data);
        addMatch(data, *session, fastbreak);
        fillAnalyticsCommonData(data, result);
    });
}

// Reports the expiry twice: as an event of its own with the use of the camera, and as the end of a
// shot, so that the turn also appears among the shots. The second passes null results because
// nothing was simulated.
void sendAnalyticsH2HShotTimerExpired(bool fastbreak) {
    const auto session = currentSession();
    if (!session) return;
    const auto addTurn = [&](Parameters& data, const char* result) {
        addShotNumber(data, *session);
        addMatch(data, *session, fastbreak);
        fillAnalyticsCommonData(data, result);
    };
    report(Name::SHOT_TIMER_EXPIRED, [&](Parameters& data) {
        addTurn(data, Name::SHOT_TIMER_EXPIRED);
        // The camera manager may be absent; the event then goes out without the camera fields.
        if (const PoolCameraManager* const cameras = PoolCameraManager::instance()) {
            const CamUsageInfo& use = cameras->camUsageInfo;
            data.addDictionary(
                {{Key::USED_ZOOM, use.usedZoom}, {Key::USED_THREE_D, use.used3D}, {Key::ZOOM, use.inZoomView}});
        }
    });
    sendAnalyticsEndOfShotData(nullptr, [&](Parameters& data) { addTurn(data, "timed_out"); });
}

}  // namespace GameAnalyticsUtils
