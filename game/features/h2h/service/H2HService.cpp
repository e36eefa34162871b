/*
 * Takes the player into head-to-head matches, follows their events, sends his actions and counts
 * what he wins. Joining, rematching and resuming all lead to beginSession, which builds the single
 * session and subscribes to its match; from then on handleMatchEvents stores and sorts what
 * arrives and publishes it. The service works on session, while subscribers are handed
 * sessionCopy, a shallow copy. Actions sent during play need a session, and a new match is refused
 * while the present one is unfinished.
 */
#include "game/features/h2h/service/H2HService.h"

#include <algorithm>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/data/Instant.h"
#include "engine/data/NumberText.h"
#include "game/core/collections/Collections.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/errors/Rejected.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HCommands.h"
#include "game/features/h2h/api/H2HMatchEvents.h"
#include "game/features/h2h/api/H2HMatchResults.h"
#include "game/features/h2h/api/H2HShotResult.h"
#include "game/features/h2h/api/H2HTopicMessages.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/features/h2h/service/H2HTopic.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/match/api/MatchPlayerStateUpdate.h"
#include "game/features/match/api/MatchServiceApi.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/online/UserServiceApi.h"
#include "game/online/config/VantelServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardDefns.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/TourEntry.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "game/online/net/ServerProxy.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

namespace {

constexpr const char* sessionInProgress = "There is already a session in progress!";
constexpr const char* noMatch = "No match is in progress";

bool isShotEvent(const std::shared_ptr<MatchEvent>& event) { return dynamic_cast<H2HPlayerShotEvent*>(event.get()); }

std::shared_ptr<JoinH2HMatchRequest> requestPaidIn(CurrencyType currencyType) {
    const auto request = std::make_shared<JoinH2HMatchRequest>();
    request->currencyType = currencyType;
    return request;
}

// Goes through the tours of each type in turn and returns the first with this matchConfigId, or
// nullptr, which resumeMatch turns into a rejection. A type absent from h2hConfigs counts as
// having no tours.
std::shared_ptr<H2HConfigItem> tourOf(const GlobalGameData& data, const std::string& matchConfigId) {
    for (const TourType type : {TourType::eightball, TourType::nineball, TourType::fastbreak})
        for (const auto& [number, tour] : getOrDefault(data.h2hConfigs, type))
            if (tour->matchConfigId == matchConfigId) return tour;
    return nullptr;
}

const char* logPrefix(const H2HPlayerShotEvent& event) {
    if (dynamic_cast<const H2HInputStartedEvent*>(&event)) return "Ise:";
    // "Ice:" is the fallback, so a shot event of any further class would be logged under it as
    // well.
    return dynamic_cast<const H2HInputTimerStartedEvent*>(&event) ? "Itse:" : "Ice:";
}

}  // namespace

H2HService::H2HService(bool hasDeveloperTools) : hasDeveloperTools(hasDeveloperTools), h2hTopic(&topic<H2HTopic>()) {
    publishes<TourEntriesUpdatedEvent>();
    publishes<H2HMatchSessionUpdatedEvent>([this] { return sessionSoFar(); });
    publishes<H2HChatMessagesUpdatedEvent>();
    publishes<H2HEvent>([this] { return h2hEvents; });
    onSideband(&SidebandData::updatedTourEntries, [this](User& user, const auto& updated) {
        for (const auto& [tourType, entries] : updated) {
            // All entries of a type are stored under their tour numbers before its event goes out,
            // so listeners that look at the user find the new state.
            for (const TourEntry& entry : entries) user.h2hUserData->getTour(tourType).entries[entry.tour] = entry;
            publish(TourEntriesUpdatedEvent{{}, entries, tourType});
        }
    });
    // The whole record is swapped, so code that held on to the old pointer goes on reading the old
    // data.
    onSideband(&SidebandData::h2hUserData,
               [](User& user, const std::shared_ptr<H2HUserData>& data) { user.h2hUserData = data; });
    onSideband(&SidebandData::rewardsAdded, [this](User&, const auto& grants) {
        for (const auto& grant : grants)
            if (const auto* const ofMatch = dynamic_cast<H2HMatchRewardGrant*>(grant.get())) track(*ofMatch);
    });
    if (auto* const texts = LocManager::instance())
        texts->onLocalizationUpdated.add(*this, [this] { clearInGameChatCache(); });
    subscribe<VantelUpdatedEvent>([this](const VantelUpdatedEvent& event) {
        // A configured 0 or a negative number still gives 1, so the multiplier can't wipe out or
        // reverse a reward.
        coinMultiplier = std::max(1, static_cast<int>(event["h2hCoinRewardMultiplier"].intVal));
        watchZeroTrophiesLost(ZeroTrophiesLost::from(event));
    });
}

void H2HService::destroy() {
    if (h2hTopic) h2hTopic->abandonJoin();
    FeatureService::destroy();
}

// ---- getting into a match ----

H2HService::MatchPromise H2HService::joinMatch(Tour tour, CurrencyType currencyType,
                                               std::optional<std::string> checkpointChallengeId) {
    const auto request = requestPaidIn(currencyType);
    request->matchConfigId = tour->matchConfigId;
    // Set for this request alone; a rematch and a lobby name a particular opponent or lobby and
    // leave allowBot as constructed.
    request->allowBot = true;
    request->checkpointChallengeId = std::move(checkpointChallengeId);
    return join(std::move(tour), request);
}

H2HService::MatchPromise H2HService::rematch(Tour tour, const std::string& matchId, CurrencyType currencyType) {
    const auto request = requestPaidIn(currencyType);
    request->matchIdForRematch = matchId;
    return join(std::move(tour), request);
}

H2HService::MatchPromise H2HService::joinMatchByUserLobbyId(Tour tour, const std::string& userLobbyId,
                                                            CurrencyType currencyType) {
    const auto request = requestPaidIn(currencyType);
    request->userLobbyId = userLobbyId;
    return join(std::move(tour), request);
}

H2HService::MatchPromise H2HService::join(Tour tour, std::shared_ptr<JoinH2HMatchRequest> request) {
    // A finished session doesn't stand in the way. It is dropped before the request goes out, so
    // between the request and its answer there is no session at all.
    if (isMatchUnfinished()) return rejectedWith<std::shared_ptr<MatchInfo>>(sessionInProgress);
    dropSession();
    return beginSessionWith(std::move(tour), h2hTopic->joinMatch(std::move(request)));
}

H2HService::MatchPromise H2HService::resumeMatch() {
    if (isMatchUnfinished()) return rejectedWith<std::shared_ptr<MatchInfo>>(sessionInProgress);
    const auto active = currentUser()->h2hUserData->activeMatch;
    if (!active) return rejectedWith<std::shared_ptr<MatchInfo>>("There is no active match to resume");
    const Tour tour = tourOf(*currentGameData(), active->matchConfigId);
    if (!tour) return rejectedWith<std::shared_ptr<MatchInfo>>("No MatchConfig associated with that MatchConfigId");
    // The refusals above come first, so after one of them a finished session can still be read.
    dropSession();
    // Rethrowing keeps the promise rejected, so beginSession doesn't run, but the caller receives
    // a NonFatalException with the original failure inside.
    const auto asNonFatal = [](std::exception_ptr failure) -> std::shared_ptr<MatchInfo> {
        throw NonFatalException(describeFailure(failure), failure);
    };
    return beginSessionWith(tour,
                            service<MatchServiceApi>().getMatchInfoByToken(active->matchToken).fail(*this, asNonFatal));
}

Promise<std::string> H2HService::initiateFriendMatch(Tour tour, const std::string& friendId, CurrencyPrice entryCost,
                                                     const std::string& status) {
    if (isMatchUnfinished()) return rejectedWith<std::string>(sessionInProgress);
    // Posted before the command runs, so challenges that the server then turns down are counted
    // too.
    postAnalytics(AnalyticsName::H2H_CHALLENGE_INITAITED,
                  {{AnalyticsKey::SENT_BY, currentUser()->id},
                   {AnalyticsKey::SENT_TO, friendId},
                   {AnalyticsKey::TOUR_LEVEL, tour->tour},
                   {AnalyticsKey::HOST_DIVISION_ID, GameAnalyticsUtils::getPlayerCurrentDivision()},
                   {AnalyticsKey::GUEST_PRESENCE, status}});
    const InitiateFriendMatchCommand command({tour->matchConfigId, friendId, entryCost});
    dropSession();
    // No session begins here. The caller gets the lobby's id, which is what joinMatchByUserLobbyId
    // takes.
    return runCommand(command).then(*this, [](const InitiateFriendMatchResult& result) { return result.userLobbyId; });
}

void H2HService::cancelMatch() {
    // Meant for the wait before a match; once there is a session, the way out is
    // sendForfeitMatchAction.
    if (!session) h2hTopic->cancelMatch();
}

void H2HService::rejectRematch(const std::string& matchId) { h2hTopic->rejectRematch(matchId); }

// ---- the session ----

bool H2HService::isMatchUnfinished() const { return session && !session->matchOver(); }

H2HService::MatchPromise H2HService::beginSessionWith(Tour tour, const MatchPromise& match) {
    // The session exists before the info is passed on, so a caller may send actions as soon as the
    // promise resolves. An exception from beginSession reaches him as a rejection.
    return match.then(*this, [this, tour](const std::shared_ptr<MatchInfo>& info) {
        beginSession(tour, info);
        return info;
    });
}

void H2HService::beginSession(Tour tour, const std::shared_ptr<MatchInfo>& info) {
    const std::shared_ptr<User> user = currentUser();
    const MatchPlayerInfo* const local = firstWhere(info->players, &MatchPlayerInfo::userId, user->id);
    // The index arithmetic below relies on exactly two players, one of them local. Throwing at
    // this point leaves the previous state untouched.
    if (!local || info->players.size() != 2)
        throw Exception("the match " + info->id + " isn't one of the player and an opponent");
    // Repeated here because another session may have begun while this match's info was on its way.
    dropSession();
    // dropSession leaves sessionCopy in place, so the previous match can still be given to
    // leaveChat.
    if (sessionCopy) leaveChat(sessionCopy);
    session = std::make_shared<H2HMatchSession>();
    session->h2hConfig = std::move(tour);
    session->matchInfo = info;
    session->isInTutorial = info->ftueMatch;
    session->localUser = user;
    session->localUserId = user->id;
    // local points into the players' array, so its distance from the start is the index: the
    // second entry gives 1, and the opponent is then 1 - 1 = 0.
    session->localPlayerIndex = static_cast<int>(local - info->players.data());
    session->opponentPlayerIndex = 1 - session->localPlayerIndex;
    session->opponentUserId = info->players[session->opponentPlayerIndex].userId;
    session->isOpponentABot = info->players[session->opponentPlayerIndex].botConfig != nullptr;
    for (const int index : {session->localPlayerIndex, session->opponentPlayerIndex}) {
        const MatchPlayerInfo& player = info->players[index];
        // Both directions are needed: shot events carry a user id, while outgoing actions start
        // from a player's index.
        session->userIdToPlayerIndex[player.userId] = index;
        session->playerIndexToUserId[index] = player.userId;
        if (player.inventory) service<InventoryServiceApi>().updateInventoryReferences(*player.inventory);
        if (player.userId == info->hostPlayerId) session->hostPlayersInventory = player.inventory;
    }
    // The list opens with a null entry, so whoever walks through it must expect one. The loops
    // here pass over it because a dynamic_cast of null gives null.
    session->receivedMatchEvents().push_back(nullptr);
    sessionCopy = session->shallowCopy();
    republish<H2HMatchSessionUpdatedEvent>();
    // Subscribing comes last, since handleMatchEvents needs a complete session from the first
    // event on, and listeners have heard of the session by then.
    service<MatchServiceApi>().addMatchEventsSubscriber(
        info->id, *this, [this](const MatchEvents& events) { handleMatchEvents(events); });
}

void H2HService::dropSession() {
    // Needs the match id, so it goes before the session is let go. After a completed match
    // handleMatchComplete has already unsubscribed, and this is a second removal for the same id.
    if (session) service<MatchServiceApi>().removeMatchEventsSubscriber(session->matchInfo->id, *this);
    session = nullptr;
    h2hEvents.clear();
    // Otherwise mustReturnBy would measure the next match by the connection status of the last
    // one.
    ownConnection = nullptr;
}

void H2HService::clearMatchData(const std::shared_ptr<H2HMatchSession>& matchSession) {
    const bool isCurrent =
        session && matchSession && matchSession->matchInfo && matchSession->matchInfo->id == session->matchInfo->id;
    // A late call for an earlier match, or one made while play goes on, changes nothing; a null
    // argument is accepted too.
    if (isCurrent && session->matchOver()) dropSession();
}

std::optional<H2HMatchSessionUpdatedEvent> H2HService::sessionSoFar() const {
    if (!session) return std::nullopt;
    MatchEvents events = session->receivedMatchEvents();
    // Shots travel as H2HEvent, so the history given out here matches what handleMatchEvents
    // publishes as it goes. The opening null isn't a shot and stays in.
    std::erase_if(events, isShotEvent);
    return H2HMatchSessionUpdatedEvent{{}, sessionCopy, std::move(events)};
}

// He was told how long he may be away. That counts from the cut, unless it counts already: he loads the table again.
std::optional<Instant> H2HService::mustReturnBy() {
    const ServerProxy& server = service<ConnectionServiceApi>().serverProxy();
    // A deadline exists only when an unfinished match that nobody has forfeited meets a lost
    // connection, and both the player's last status and the moment the server was last heard are
    // known.
    if (!isMatchUnfinished() || session->wasMatchForfeited() || !ownConnection || server.connected() ||
        !server.lastHeard())
        return std::nullopt;
    // Without an expiry time the allowance is zero, because the end falls on the status event's
    // own timestamp.
    const Instant end = ownConnection->reconnectExpireTime.value_or(ownConnection->timestamp);
    if (!ownConnection->connected) return end;
    // lastHeard is on the system clock, so its age is taken off TimeUtil::now() to place the cut
    // on the other clock. The allowance is then added: a status stamped 100 that expires at 160
    // allows 60 seconds, and if the server was last heard 10 seconds ago, 50 remain.
    return TimeUtil::now() - (TimeUtil::systemNow() - *server.lastHeard()) + (end - ownConnection->timestamp);
}

std::optional<std::string> H2HService::getShotEventLog() {
    if (!session) return std::nullopt;
    std::string log;
    for (const auto& event : session->receivedMatchEvents()) {
        // Each shot event adds one entry: the local player's started input at stage 0, shot 2
        // becomes "Ise:uid:L:I:0-2;", and the opponent's has O in place of L.
        if (const auto* const shot = dynamic_cast<H2HPlayerShotEvent*>(event.get()))
            log += formatText("{0}uid:{1}:I:{2}-{3};", logPrefix(*shot),
                              shot->userId == session->localUserId ? "L" : "O", shot->stageIndex, shot->shotIndex);
    }
    return log;
}

// ---- the match's events ----

void H2HService::handleMatchEvents(const MatchEvents& events) {
    // Events take one of three ways: those passOn handles go out at once and aren't stored, shots
    // are stored and published singly, and the rest are stored and gathered here for one session
    // update.
    MatchEvents sessionEvents;
    for (const auto& event : events) {
        if (passOn(event)) continue;
        if (!session) return;  // a listener of the bus has let go of it
        session->receivedMatchEvents().push_back(event);
        if (const auto shot = std::dynamic_pointer_cast<H2HPlayerShotEvent>(event)) {
            handleShotEvent(shot);
            continue;
        }
        sessionEvents.push_back(event);
        // Done before the copy is made, so the published session already names the winner and the
        // forfeiter.
        if (const auto* const complete = dynamic_cast<H2HMatchCompleteEvent*>(event.get()))
            handleMatchComplete(*complete);
    }
    // A listener to the batch's last shot may have dropped the session, so it is checked once
    // more. A batch of nothing but shots publishes no session update.
    if (!session || sessionEvents.empty()) return;
    // This holds for each later batch during play too, so joinChat is called again and again and
    // not just at the start.
    if (session->getLastH2HMatchEvent<H2HMatchStartedEvent>() && !session->matchOver()) joinChat();
    sessionCopy = session->shallowCopy();
    publish(H2HMatchSessionUpdatedEvent{{}, sessionCopy, std::move(sessionEvents)});
}

// For the events that the session doesn't keep; false for all others.
bool H2HService::passOn(const std::shared_ptr<MatchEvent>& event) {
    if (const auto* const state = dynamic_cast<MatchPlayerStateUpdatedEvent*>(event.get())) {
        passOn(state->update);
    } else if (const auto status = std::dynamic_pointer_cast<UserConnectionStatusEvent>(event)) {
        // Only the player's own status is kept, for mustReturnBy; the opponent's is merely
        // published.
        if (session && status->userId == session->localUserId) ownConnection = status;
        publishH2HEvent({{}, event->matchId, nullptr, nullptr, status});
    } else if (const auto relayed = std::dynamic_pointer_cast<UserMatchActionEvent>(event)) {
        // A refused table, like a relayed event without an action, still counts as handled, so it
        // never gets into the session's list.
        if (!hasDeveloperTools && dynamic_cast<H2HDebugSetStateAction*>(relayed->action.get())) {
            logWarning("H2HService: ignored a table forced by the other player");
        } else if (relayed->action) {
            publishH2HEvent({{}, event->matchId, nullptr, relayed, nullptr});
        }
    } else {
        return false;
    }
    return true;
}

// The server passes these on unread, so what the other client got wrong must not end this one.
void H2HService::passOn(const MatchPlayerStateUpdate& update) {
    try {
        // Unpacked only to see that it can be. An update holding some other state is dropped
        // silently, one that throws is logged, and the announced update is still packed, so
        // listeners unpack it themselves.
        if (!update.getUpdatedState<H2HPlayerStateUpdate>()) return;
    } catch (const Exception& failure) {
        return logWarning("H2HService: ignored the other player's controls: " + failure.message());
    }
    announce(update);
}

void H2HService::handleShotEvent(const std::shared_ptr<H2HPlayerShotEvent>& event) {
    // Just the newest event of each kind is kept for each player. The reference points into the
    // session, so it must be used up before publishing, when a listener may drop that session.
    PlayerEvents& latest = session->getPlayerEvents(session->getPlayerIndex(event->userId));
    if (auto started = std::dynamic_pointer_cast<H2HInputStartedEvent>(event)) latest.shotInputStartedEvent = started;
    if (auto timer = std::dynamic_pointer_cast<H2HInputTimerStartedEvent>(event)) latest.shotTimerStartedEvent = timer;
    if (auto complete = std::dynamic_pointer_cast<H2HInputCompleteEvent>(event))
        latest.shotInputCompleteEvent = complete;
    publishH2HEvent({{}, event->matchId, event, nullptr, nullptr});
}

void H2HService::handleMatchComplete(const H2HMatchCompleteEvent& event) {
    // With nobody eliminated it is a tie; otherwise the first row not eliminated wins. Rows of
    // true and false give the second player, while two of false or two of true leave winningUserId
    // empty.
    const bool isTie = std::ranges::none_of(event.results, &MatchResultRow::eliminated);
    const auto* const winner = isTie ? nullptr : firstWhere(event.results, &MatchResultRow::eliminated, false);
    session->winningUserId = winner ? std::optional(winner->userId) : std::nullopt;
    // Stays null unless some row is marked forfeited. With a winner, the marked row's user is
    // recorded; without one, the local player is, whichever row was found.
    const auto* const forfeiter = firstWhere(event.results, &MatchResultRow::forfeited, true);
    // When it was called off, both have left.
    session->forfeitUserId =
        forfeiter ? std::optional(winner ? forfeiter->userId : session->localUserId) : std::nullopt;
    const H2HUserData& tours = *currentUser()->h2hUserData;
    postAnalytics(AnalyticsName::PLAYED_H2H,
                  {{AnalyticsKey::COUNT, static_cast<int>(tours.getTour(TourType::eightball).entries.size())}});
    // Only the subscription ends. The session stays for those who show the result, until
    // clearMatchData or the next match drops it.
    service<MatchServiceApi>().removeMatchEventsSubscriber(session->matchInfo->id, *this);
    service<UserServiceApi>().invalidateUserSummaryCache(session->opponentUserId);  // it has other figures now
}

void H2HService::publishH2HEvent(H2HEvent event) {
    // Recorded before it is published, so a listener that asks for the events so far finds this
    // one among them. dropSession empties the list.
    h2hEvents.push_back(event);
    publish(std::move(event));
}

// ---- playing ----

template<class Action, class... A>
std::shared_ptr<Action> H2HService::actionOf(const RuzuDuzuPlayer& player, A... indexes) const {
    // The player's index decides in whose name the action goes, which need not be the local
    // user's. The session is read unchecked, so callers test it first.
    return std::make_shared<Action>(session->getUserId(player.matchPlayerIndex), session->matchInfo->id, indexes...);
}

Promise<bool> H2HService::send(std::shared_ptr<UserMatchAction> action) {
    return service<MatchServiceApi>().sendUserMatchAction(std::move(action));
}

Promise<bool> H2HService::sendStageReadyAction(const RuzuDuzuPlayer& player, int stageIndex) {
    if (!session) return rejectedWith<bool>(noMatch);
    return send(actionOf<H2HUserStageReadyAction>(player, stageIndex));
}

Promise<bool> H2HService::sendShotReadyAction(std::shared_ptr<UserShotReadyAction> action) {
    if (!session) return rejectedWith<bool>(noMatch);
    // Recorded before sending, and it remains recorded if the sending fails. The pointer is copied
    // here because the next line moves it away.
    session->getPlayerEvents(session->getPlayerIndex(action->userId)).shotReadyAction = action;
    return send(std::move(action));
}

Promise<bool> H2HService::sendStartAimAction(const RuzuDuzuPlayer& player, int stageIndex) {
    if (!session) return rejectedWith<bool>(noMatch);
    return send(actionOf<H2HUserStartAimAction>(player, stageIndex, player.shotIndex()));
}

Promise<bool> H2HService::sendCallShotAction(const RuzuDuzuPlayer& player, int stageIndex, int pocketIndex) {
    if (!session) return rejectedWith<bool>(noMatch);
    const auto action = actionOf<H2HCallShotAction>(player, stageIndex, player.shotIndex());
    action->pocketIndex = pocketIndex;
    return send(action);
}

Promise<bool> H2HService::sendCueBallPlacedAction(const RuzuDuzuPlayer& player, int stageIndex,
                                                  const EndState& endState) {
    if (!session) return rejectedWith<bool>(noMatch);
    const auto action = actionOf<H2HCueBallPlacedAction>(player, stageIndex, player.shotIndex());
    action->endState = endState;
    return send(action);
}

void H2HService::fillShotTakenAction(H2HUserShotTakenAction& action, const FastBreakShotInfo* fastBreakShotInfo) {
    // With no promise to reject, a missing session is reported by throwing.
    if (!session) throw Exception(noMatch);
    action.matchId = session->matchInfo->id;
    // Overwritten even when no info is given, so an action that already carried some doesn't keep
    // it.
    action.fastbreakShotInfo = fastBreakShotInfo ? std::optional(*fastBreakShotInfo) : std::nullopt;
}

Promise<std::shared_ptr<H2HUserShotTakenAction>> H2HService::sendShotTakenAction(
    std::shared_ptr<H2HUserShotTakenAction> action, const RuzuDuzuPlayer& player) {
    if (!session) return rejectedWith<std::shared_ptr<H2HUserShotTakenAction>>(noMatch);
    session->getPlayerEvents(player.matchPlayerIndex).shotTakenAction = action;
    // Announced before the server has answered, so local listeners needn't wait for the round
    // trip.
    announce(PoolH2HUserShotEvent{action});
    // A shot the server didn't process resolves to nullptr and isn't a rejection, so callers have
    // to check for both.
    return send(action).then(*this, [action](bool processed) { return processed ? action : nullptr; });
}

Promise<bool> H2HService::sendForfeitMatchAction() {
    if (!session) return rejectedWith<bool>(noMatch);
    // Set without waiting for the server. The copy is renewed but not published, so subscribers
    // learn of it with the next session update.
    session->forfeitUserId = session->localUserId;
    sessionCopy = session->shallowCopy();
    return send(std::make_shared<UserForfeitMatchAction>(session->localUserId, session->matchInfo->id));
}

void H2HService::sendUserStateUpdate(const RuzuDuzuPlayer& player, const H2HPlayerStateUpdate& stateUpdate) {
    if (!session) return;
    MatchPlayerStateUpdate update;
    update.userId = session->getUserId(player.matchPlayerIndex);
    update.setUpdatedState(stateUpdate);
    service<MatchServiceApi>().sendPlayerStateUpdate(session->matchInfo->id, update);
}

Promise<bool> H2HService::sendDebugSetStateAction(const RuzuDuzuPlayer& player, int stageIndex,
                                                  const EndState& endState) {
    if (!session) return rejectedWith<bool>(noMatch);
    // The outgoing half of the rule that passOn applies to tables from the other side. The answer
    // is a resolved false, so callers see an action not carried out and no failure.
    if (!hasDeveloperTools) {
        logWarning("H2HService: only the developer's tools may force a table");
        return Promise<bool>::resolved(false);
    }
    // Comes from the events recorded in the session, unlike the other actions, which ask
    // player.shotIndex().
    const int shotIndex = session->getPlayerEvents(player.matchPlayerIndex).getShotIndex();
    const auto action = actionOf<H2HDebugSetStateAction>(player, stageIndex, shotIndex);
    action->endState = endState;
    return send(action);
}

void H2HService::forceGameOver(bool localWinner) {
    if (!hasDeveloperTools) return logWarning("H2HService: only the developer's tools may end a match");
    if (!session) return;
    // Nothing ends locally: a shot at stage 0, index 0 with the wanted result is sent, neither
    // recorded nor announced, and the session learns its winner only through handleMatchComplete.
    const auto action = std::make_shared<H2HUserShotTakenAction>(session->localUserId, session->matchInfo->id, 0, 0);
    action->result = localWinner ? H2HShotResult::WIN_GAME : H2HShotResult::LOSE_GAME;
    send(action).done();
}

// ---- tours ----

bool H2HService::isTourEntryLocked(const User& user, const H2HConfigItem& tour) {
    const H2HUserData& tours = *user.h2hUserData;
    // The lock on the whole mode comes before the tour's number, so it closes even tour 1 of
    // eight-ball. A trophy count of 0 in the configuration turns this lock off.
    if (tour.tourType == TourType::eightball && !tours.eightballModeUnlocked &&
        currentGameData()->lockModeConfig.eightballTrophyCount != 0)
        return true;
    // Past the mode's lock, tour 1 is open without an entry of its own; the others go by their
    // entry's flag, or a default entry's if there is none.
    return tour.tour != 1 && !getOrDefault(tours.getTour(tour.tourType).entries, tour.tour).unlocked;
}

int H2HService::getHighestUserTourUnlock(std::optional<TourType> tourType) {
    // The number of open tours stands for the highest one, which is right while tours are numbered
    // from 1 and open in order. With 3 open for eight-ball and 5 for Fast Break this gives 5. It
    // is never below 1, whereas asking for a single type can give 0.
    if (!tourType) return std::max({countOpenTours(TourType::eightball), countOpenTours(TourType::fastbreak), 1});
    return tourType == TourType::nineball ? 1 : countOpenTours(*tourType);
}

int H2HService::countOpenTours(TourType tourType) {
    const std::shared_ptr<User> user = currentUser();
    // Held for the whole call because tours points into this data. If the user, the data or the
    // type is missing, the count is 0.
    const std::shared_ptr<const GlobalGameData> data = currentGameData();
    const auto* const tours = user && data ? data->h2hConfigs.find(tourType) : nullptr;
    return tours ? sumOf(*tours, [&](const Tour& tour) { return !isTourEntryLocked(*user, *tour); }) : 0;
}

// A tour's trophies stay between none and its most.
void H2HService::track(const H2HMatchRewardGrant& grant) {
    // A grant delivered twice counts once, since its id can be inserted only the first time. The
    // session is tested first, so a grant arriving without one isn't marked as counted.
    if (!session || !trackedGrantIds.insert(grant.grantId).second) return;
    const h2HRewardsDefn& outcome = grant.h2HRewardsDefn;
    // Taken from the info the match began with, so it is the figure before this result.
    const int before =
        session->matchInfo->players[session->localPlayerIndex].getTrophiesForTour(session->h2hConfig->tour);
    ++tracking.numGames;
    // A placement that is neither WON nor LOST adds to numGames and nothing else.
    if (outcome.placementType == h2HRewardsDefn::PlacementType::WON) {
        ++tracking.wins;
        tracking.coins += outcome.purse;
        // With a most of 100 and 95 before, a win worth 10 adds min(5, 10) = 5.
        tracking.trophies += std::min(session->h2hConfig->maxTrophies - before, outcome.possibleTrophiesEarned);
    } else if (outcome.placementType == h2HRewardsDefn::PlacementType::LOST) {
        ++tracking.losses;
        // With 4 before, an outcome of -10 takes off only 4, as max(-4, -10) is -4; with none
        // before, nothing is lost.
        tracking.trophies += std::max(-before, outcome.possibleTrophiesEarned);
    }
}

bool H2HService::isZeroTrophiesLostInEffect() { return zeroTrophiesLost.isInEffect(TimeUtil::now()); }

// At the window's next edge all readers of the configuration look again, this one among them.
void H2HService::watchZeroTrophiesLost(const ZeroTrophiesLost& rule) {
    zeroTrophiesLost = rule;
    // Each new configuration raises the count, so a timer set under an earlier one finds a
    // different number and does nothing.
    const int count = ++configurationCount;
    const Instant now = TimeUtil::now();
    if (!rule.window || now > rule.window->end) return;
    // Waits for the start if it is still ahead, otherwise for the end. For a window from 100 to
    // 160 seen at 70, the first wait is 30; the event published then comes back through the
    // constructor's handler, which calls this again and waits 60 more.
    after((now < rule.window->start ? rule.window->start : rule.window->end) - now, [this, count] {
        if (count == configurationCount) service<VantelServiceApi>().publishVantelUpdatedEvent();
    });
}
