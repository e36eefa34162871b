/*
 * Sends requests for a match to the game server and settles the promise of a join when the answer
 * with the same request id arrives. A waiting join sits in pendingJoin, from which either
 * answerJoin() or abandonJoin() takes it before settling it, so it is settled once and the place
 * is free again. The opponent's rematch status has no promise and goes out on the event bus
 * instead.
 */
#include "game/features/h2h/service/H2HTopic.h"

#include "engine/base/Exception.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/errors/ServiceException.h"
#include "game/core/events/EventBusRef.h"
#include "game/features/h2h/api/H2HEvents.h"
#include "game/features/h2h/api/H2HTopicMessages.h"
#include "game/features/match/api/MatchInfo.h"

Promise<std::shared_ptr<MatchInfo>> H2HTopic::joinMatch(std::shared_ptr<JoinH2HMatchRequest> request) {
    const Promise<std::shared_ptr<MatchInfo>> promise;
    // The second request is never sent, and the first goes on waiting undisturbed.
    if (pendingJoin) {
        promise.reject(std::make_exception_ptr(Exception("Match join already in progress")));
        return promise;
    }
    sendMessage(request);
    // Copies of a promise share one outcome, so settling this one settles the one returned.
    pendingJoin = PendingJoin{request->id, promise};
    return promise;
}

void H2HTopic::cancelMatch() {
    // pendingJoin stays filled, so a new join is refused until the old one has been answered or
    // abandoned.
    if (pendingJoin) sendMessage(std::make_shared<CancelH2HMatchRequest>());
}

// Does nothing when no join waits, which lets the destructor call it in any state.
void H2HTopic::abandonJoin() {
    if (const auto join = std::exchange(pendingJoin, std::nullopt))
        join->promise.reject(
            std::make_exception_ptr(NonFatalException("The connection ended before a match was made")));
}

void H2HTopic::rejectRematch(const std::string& matchId) {
    const auto request = std::make_shared<RejectH2HRematchMatchRequest>();
    request->matchId = matchId;
    sendMessage(request);
}

bool H2HTopic::handleApplicationMessage(const Message& message) {
    if (const auto* const response = dynamic_cast<JoinH2HMatchResponse*>(message.get())) {
        // Handled even if answerJoin() ignores it as out of date.
        answerJoin(*response);
        return true;
    }
    const auto* const status = dynamic_cast<H2HOpponentRematchStatusMessage*>(message.get());
    if (status) EventBusRef::instance()->eventBus().publish(H2HOpponentRematchStatusEvent{*status});
    return status != nullptr;
}

void H2HTopic::answerJoin(const JoinH2HMatchResponse& response) {
    // Drops late answers: if the join "a" was abandoned and "b" waits now, the answer to "a" must
    // not settle "b".
    if (!pendingJoin || pendingJoin->requestId != response.requestId) return;
    const auto join = std::exchange(pendingJoin, std::nullopt);  // first: a handler may ask for the next match
    if (response.matchInfo) {
        join->promise.resolve(response.matchInfo);
    } else {
        // An answer with neither a match nor an exception still rejects, with a default exception,
        // so no caller is left waiting.
        join->promise.reject(
            std::make_exception_ptr(ServiceApiException(response.exception.value_or(ServiceException()))));
    }
}
