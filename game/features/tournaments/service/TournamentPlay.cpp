// Starting a play of a tournament, following its events, and reporting its shots.
#include "engine/types/EnumName.h"
#include "game/features/match/api/MatchServiceApi.h"
#include "game/features/tournaments/api/TournamentCommands.h"
#include "game/features/tournaments/api/TournamentMatchSession.h"
#include "game/features/tournaments/service/TournamentAnalytics.h"
#include "game/features/tournaments/service/TournamentService.h"
#include "game/online/CommandResults.h"
#include "game/online/models/User.h"

namespace {

using TournamentAnalytics::Start;

// Wraps each event that is set, in the order of the arguments, and skips the null ones: with a
// started event and no complete event the result has one element.
template<class E, class... Latest>
std::vector<E> eventsOf(const Latest&... latest) {
    std::vector<E> events;
    ((latest ? events.push_back({{}, latest}) : void()), ...);
    return events;
}

// Keeps the event if it is of the slot's class.
template<class E>
bool keepIn(std::shared_ptr<E>& slot, const std::shared_ptr<MatchEvent>& event) {
    // For an event of another class the slot keeps its earlier value and the answer is false. That
    // lets handleMatchEvent try one slot after another with ||, ending at the first that fits.
    const auto known = std::dynamic_pointer_cast<E>(event);
    if (known) slot = known;
    return known != nullptr;
}

// Afterwards the session and the event hold the same scorecard, so a score written through one
// shows in the other. A card that came with the event is used as it is, which keeps the scores in
// it.
void takeScorecard(TournamentMatchSession& session, TournamentMatchStartedEvent& started) {
    if (!started.scorecard) started.scorecard = std::make_shared<TournamentScorecard>();
    session.tournamentScorecard = started.scorecard;
    auto& scores = started.scorecard->playerScorecard.challengeScores;
    // Gives each challenge of the stage a place without dropping a score: 2 scores in a stage of 5
    // challenges become 5, and 6 stay 6.
    scores.resize(std::max(scores.size(), session.getDivisionStageConfig().challengeInfo.size()));
}

// The action is stamped with the challenge and shot index of this moment, so it has to be made
// before the turn moves on. The session needs its matchInfo by then.
template<class Action>
std::shared_ptr<Action> actionOf(const TournamentMatchSession& session, const std::string& cueBallId) {
    const TournamentPlayerEvents& turn = session.getPlayerEvents();
    const auto action = std::make_shared<Action>(session.localUserId, session.matchInfo->id, turn.getChallengeIndex(),
                                                 turn.getShotIndex());
    action->cueBallId = cueBallId;
    return action;
}

}  // namespace

// Each function reads the current session when it is called, not when it is registered. It gives
// no events before a first session, and still gives them when a match is no longer followed,
// because the session is kept.
void TournamentService::publishPlays() {
    publishes<TournamentMatchSessionUpdatedEvent>([this] {
        const auto& play = currentMatchSession;
        if (!play) return eventsOf<TournamentMatchSessionUpdatedEvent>();
        // TournamentMatchStartedEvent is not among these, as the session keeps only its scorecard.
        return eventsOf<TournamentMatchSessionUpdatedEvent>(play->lastChallengeStartedEvent,
                                                            play->lastChallengeCompleteEvent, play->matchCompleteEvent);
    });
    publishes<TournamentShotEvent>([this] {
        if (!currentMatchSession) return eventsOf<TournamentShotEvent>();
        const TournamentPlayerEvents& turn = currentMatchSession->getPlayerEvents();
        return eventsOf<TournamentShotEvent>(turn.shotInputStartedEvent, turn.shotInputCompleteEvent);
    });
}

// ---- getting in ----

std::pair<TournamentService::Config, TournamentService::Division> TournamentService::scheduledDivision(
    const std::string& tournamentId, DivisionType type) const {
    // Looks in the filtered schedule only, so a tournament withheld from the player counts as
    // unknown. playEvent and resumeEvent turn the exceptions into rejected promises.
    const Info tournament = firstWhere(scheduledTournaments, &TournamentInfo::id, tournamentId);
    if (!tournament) throw Exception("Unknown tournament ID " + tournamentId);
    const Division division =
        firstWhere(tournament->config->divisions, &TournamentConfigItem::DivisionConfig::divisionType, type);
    if (!division) throw Exception("Unknown division " + enumName(type));
    return {tournament->config, division};
}

Promise<> TournamentService::rejoinTournament(const std::string& tournamentId) {
    if (!doesTournamentExist(tournamentId)) return rejectedWith("Unknown tournament ID " + tournamentId);
    return act(*this, RejoinTournamentCommand({tournamentId}));
}

// The try block around the whole function turns an exception thrown before there is a promise, as
// by scheduledDivision, into a rejection, so callers have one way of failing to deal with.
Promise<PlayTournamentResult> TournamentService::playEvent(const std::string& tournamentId, DivisionType division,
                                                           int replayNumber, bool useTicket, int stageSelected,
                                                           bool isBuyingBack) try {
    // Looked up before the command is sent, so a wrong id or division costs no request. The
    // callback has its own copy and doesn't depend on the schedule still listing the tournament
    // when the answer comes.
    const auto played = scheduledDivision(tournamentId, division);
    return ask(*this, PlayTournamentCommand({tournamentId, division, stageSelected, replayNumber, useTicket}))
        .then(*this, [=, this](const PlayTournamentAnswer& answer) {
            if (!answer.matchInfo) throw Exception("The server has made no match for " + tournamentId);
            // The session is set up before the result is handed on, so whoever waits for the
            // result can already ask for getCurrentMatchSession.
            startSession(answer.matchInfo, played.first, played.second, stageSelected,
                         isBuyingBack ? Start::boughtBack : Start::anew);
            return PlayTournamentResult{answer.tournamentInstanceId, answer.matchInfo};
        });
} catch (const Exception&) {
    return Promise<PlayTournamentResult>::rejected(std::current_exception());
}

Promise<PlayTournamentResult> TournamentService::resumeEvent(const std::string& tournamentId, DivisionType division,
                                                             int stageIndex) try {
    const auto played = scheduledDivision(tournamentId, division);
    const Entry entry = getActiveUserTournamentEntry(tournamentId);
    // Resuming needs an entry in this very division with a match still open, whose token then
    // finds the match.
    if (!entry || entry->division != division || !entry->activeMatch)
        throw Exception("User not in tournament or division");
    return service<MatchServiceApi>()
        .getMatchInfoByToken(entry->activeMatch->matchToken)
        .then(*this, [=, this](const std::shared_ptr<MatchInfo>& matchInfo) {
            startSession(matchInfo, played.first, played.second, stageIndex, Start::resumed);
            return PlayTournamentResult{entry->tournamentInstanceId, matchInfo};
        });
} catch (const Exception&) {
    return Promise<PlayTournamentResult>::rejected(std::current_exception());
}

// A match that was followed already is subscribed anew, so that the server tells how it stands.
void TournamentService::startSession(std::shared_ptr<MatchInfo> matchInfo, Config config, Division division,
                                     int stageIndex, Start how) {
    // Has to come first: unsubscribing needs the match id of the old session, which the next line
    // replaces.
    stopFollowingMatch();
    const auto session = currentMatchSession = std::make_shared<TournamentMatchSession>();
    session->seatLocalPlayer(std::move(matchInfo), currentUser()->id);
    session->tournamentConfig = std::move(config);
    session->division = std::move(division);
    session->stageIndex = stageIndex;
    // A snapshot of the entry as it is now; user data that arrives later doesn't change it.
    session->activeUserEntry = getActiveUserTournamentEntry(session->tournamentId());
    // This flag and the start below are set before subscribing, so that events delivered during
    // the subscription already find them.
    isFollowingMatch = true;
    unreportedStart = how;
    // The start is reported once the whole batch is taken in, so that the report reflects all its
    // events. For later batches reportStart finds nothing left to do.
    const auto handleAll = [this](const MatchEvents& events) {
        for (const auto& event : events) handleMatchEvent(event);
        reportStart();
    };
    service<MatchServiceApi>().addMatchEventsSubscriber(session->matchInfo->id, *this, handleAll);
}

// Not before the server has told how the play stands: the report says which table he comes to.
void TournamentService::reportStart() {
    if (!unreportedStart) return;
    // Emptied as it is read, so a session is reported once at most, even if the tournament isn't
    // found on the schedule below.
    const Start how = *std::exchange(unreportedStart, std::nullopt);
    if (const Info tournament = getTournamentFromUnfilteredSchedule(currentMatchSession->tournamentId()))
        TournamentAnalytics::sendStart(*tournament, *currentUser()->tournamentUserData, how);
}

// ---- following it ----

std::shared_ptr<TournamentMatchSession> TournamentService::getCurrentMatchSession() const {
    // Callers get a copy and can't replace the service's own session or its slots. Being shallow,
    // it still points to the same events and scorecard.
    return currentMatchSession ? currentMatchSession->shallowCopy() : nullptr;
}

// Relies on a session being there, which startSession ensures before it subscribes. An event goes
// to the first branch whose class fits, and one that fits none is ignored.
void TournamentService::handleMatchEvent(const std::shared_ptr<MatchEvent>& event) {
    TournamentMatchSession& session = *currentMatchSession;
    TournamentPlayerEvents& turn = session.getPlayerEvents();
    if (const auto started = std::dynamic_pointer_cast<TournamentMatchStartedEvent>(event)) {
        takeScorecard(session, *started);
        publish(TournamentMatchSessionUpdatedEvent{{}, started});
    } else if (keepIn(session.lastChallengeStartedEvent, event) || keepIn(session.lastChallengeCompleteEvent, event) ||
               keepIn(session.matchCompleteEvent, event)) {
        // keepIn has just confirmed the class, so a static cast is enough. The slot is filled
        // before publishing, so listeners that ask for the session find the new event in it.
        publish(TournamentMatchSessionUpdatedEvent{{}, std::static_pointer_cast<TournamentMatchEvent>(event)});
        if (session.receivedMatchCompleteEvent()) stopFollowingMatch();
    } else if (keepIn(turn.shotInputStartedEvent, event) || keepIn(turn.shotInputCompleteEvent, event)) {
        publish(TournamentShotEvent{{}, std::static_pointer_cast<TournamentChallengePlayerShotEvent>(event)});
    } else if (const auto action = std::dynamic_pointer_cast<UserMatchActionEvent>(event)) {
        announce(GameUserMatchActionEvent{action});
    }
}

void TournamentService::stopFollowingMatch() {
    // The flag is cleared as it is tested, so a second call does nothing. The session itself
    // stays, and its last events can still be asked for.
    if (std::exchange(isFollowingMatch, false))
        service<MatchServiceApi>().removeMatchEventsSubscriber(currentMatchSession->matchInfo->id, *this);
}

void TournamentService::exitEvent(const std::string& tournamentId) {
    // A completed match is no longer followed, so leaving it is not reported as a pause. The id of
    // another tournament is ignored too.
    if (!isFollowingMatch || currentMatchSession->tournamentId() != tournamentId) return;
    TournamentAnalytics::sendPause(*currentMatchSession->tournamentConfig);
    stopFollowingMatch();
}

Promise<bool> TournamentService::forfeitTournamentMatch(const std::string& tournamentId) {
    return resultOf(*this, ForfeitTournamentMatchCommand({tournamentId}), &ForfeitTournamentMatchResult::success);
}

// ---- his shots ----

std::shared_ptr<TournamentService::Shot> TournamentService::getShotTakenAction(
    const std::string& cueBallId, Shot::ShotResult result, Shot::ShotData shotData, Shot::ShotScore shotScore,
    const Shot::EndState& endState, double shotSettleTime, const Shot::ShotStats& shotStats) const {
    // Without a session there is no shot to describe. The null can be passed on to
    // sendShotTakenAction, which then answers false before it uses the shot.
    if (!currentMatchSession) return nullptr;
    const auto shot = actionOf<Shot>(*currentMatchSession, cueBallId);
    shot->result = result;
    shot->shotData = std::move(shotData);
    shot->shotScore = shotScore;
    shot->endState = Encoded<Shot::EndState>(endState);
    shot->shotSettleTime = shotSettleTime;
    shot->shotStats = shotStats;
    return shot;
}

Promise<bool> TournamentService::sendShotTakenAction(std::shared_ptr<Shot> shotTakenAction) {
    if (!currentMatchSession) return Promise<bool>::resolved(false);
    // Stored first, since the pointer is moved away on the next line; both places then refer to
    // the same action.
    currentMatchSession->playerEvents->shotTakenAction = shotTakenAction;
    return service<MatchServiceApi>().sendUserMatchAction(std::move(shotTakenAction));
}

Promise<bool> TournamentService::sendAimOrCueBallUpdatedActionIfNeeded(const std::string& cueBallId) {
    // Read from the user's data and not from the session's snapshot, which would not show a cue
    // ball consumed since the start.
    const Entry entry =
        currentMatchSession ? getActiveUserTournamentEntry(currentMatchSession->tournamentId()) : std::nullopt;
    if (!entry || !entry->activeMatch) return Promise<bool>::resolved(false);
    const auto& known = *entry->activeMatch;
    // Nothing is sent if this ball is already recorded for this challenge or a later one. With a
    // ball recorded for challenge 2, the same ball is skipped at 2 and sent at 3, and a different
    // ball is sent at either.
    if (known.consumedCueBallChallengeIndex >= currentMatchSession->playerEvents->getChallengeIndex() &&
        known.consumedCueBallId == cueBallId)
        return Promise<bool>::resolved(false);
    return service<MatchServiceApi>().sendUserMatchAction(
        actionOf<TournamentAimOrCueBallUpdatedAction>(*currentMatchSession, cueBallId));
}
