/*
 * Plays one side of a match by sending requests and commands and reading what the server answers.
 * After a join, `response()` has to return "match" before anything else, because it fills `info`,
 * whose id goes into the subscription, every action and a rematch. `events()` then turns the
 * messages that have arrived into a short line for comparison, and keeps the events themselves in
 * `seen`, where `last()` searches from the newest backwards.
 */
#include "tests/support/MatchPeer.h"

#include "engine/types/EnumName.h"
#include "engine/types/Json.h"
#include "game/features/match/api/MatchTopicMessages.h"

void MatchPeer::sendJoin(JoinH2HMatchRequest request) { send("h2h", request); }

void MatchPeer::join(const std::string& matchConfigId, CurrencyType currency,
                     const std::string& checkpointChallengeId) {
    JoinH2HMatchRequest request;
    request.matchConfigId = matchConfigId;
    request.allowBot = true;
    request.currencyType = currency;
    // An empty id leaves the field unset instead of sending an empty string.
    if (!checkpointChallengeId.empty()) request.checkpointChallengeId = checkpointChallengeId;
    sendJoin(request);
}

void MatchPeer::joinLobby(const std::string& lobbyId) {
    JoinH2HMatchRequest request;
    request.userLobbyId = lobbyId;
    request.currencyType = CurrencyType::Virtual;
    sendJoin(request);
}

void MatchPeer::askRematch() {
    JoinH2HMatchRequest request;
    // Needs an earlier match in `info`, which stays there until another one is accepted.
    request.matchIdForRematch = info.id;
    request.currencyType = CurrencyType::Virtual;
    sendJoin(request);
}

std::string MatchPeer::response() {
    const auto responses = take<JoinH2HMatchResponse>();
    // Nothing yet gives "waiting". More than one answer gets words of its own, so a doubled
    // response can't pass for a match.
    if (responses.size() != 1) return responses.empty() ? "waiting" : "several responses";
    // A refusal leaves `info` as it was.
    if (!responses[0]->matchInfo) return responses[0]->exception->errorCode;
    info = *responses[0]->matchInfo;
    return "match";
}

void MatchPeer::sitDown() {
    // Subscribing comes first, so that events set off by the readiness reach this peer.
    run<StartMatchSubscriptionCommand>({info.id});
    act(action<H2HUserStageReadyAction>());
}

H2HUserShotTakenAction MatchPeer::shot(int shotIndex, H2HShotResult result, const std::string& userId) {
    auto made = action<H2HUserShotTakenAction>(shotIndex, userId);
    made.result = result;
    made.shotData = H2HUserShotTakenAction::ShotData();
    // Differs for each player and shot, so a test can tell whose end state it gets back: player
    // "u1" with shot 2 gives "u1 2" as a JSON string. It uses `made.userId`, since the parameter
    // may be empty.
    made.endState.text = toJson(made.userId + " " + std::to_string(shotIndex));
    made.shotSettleTime = 2;
    if (result == H2HShotResult::CONTINUE_TURN) made.shotStats = {.solidsPocketed = 1};
    return made;
}

std::string MatchPeer::events() {
    std::string line;
    for (const auto& message : take<MatchEventsMessage>()) {
        std::string words;
        for (const auto& event : message->events) {
            // Each event is kept, even one without a word, so `last()` finds those too.
            const std::string word = wordFor(*seen.emplace_back(event));
            words += (words.empty() || word.empty() ? "" : " ") + word;
        }
        // Messages without words leave no divider. Three messages with a start, only his own
        // connection, and a timer give "started | timer".
        line += (line.empty() || words.empty() ? "" : " | ") + words;
    }
    return line;
}

std::string MatchPeer::wordFor(const MatchEvent& event) const {
    const auto who = [&](const std::string& userId) { return userId == id() ? std::string("me") : "other"; };
    if (const auto* input = dynamic_cast<const H2HInputStartedEvent*>(&event))
        return "input(" + who(input->userId) + " " + std::to_string(input->shotIndex) +
               (input->ballInHand ? " hand)" : ")");
    if (const auto* complete = dynamic_cast<const H2HInputCompleteEvent*>(&event))
        return complete->receivedShot ? "done" : "missed";
    // The empty word for his own connection is what `events()` skips.
    if (const auto* status = dynamic_cast<const UserConnectionStatusEvent*>(&event))
        return status->userId == id() ? "" : status->connected ? "back" : "away";
    if (const auto* relayed = dynamic_cast<const UserMatchActionEvent*>(&event))
        return dynamic_cast<H2HUserShotTakenAction*>(relayed->action.get()) ? "shot" : "action";
    // Names the user of the first result and the status of the second; `at()` throws when there
    // are fewer than two.
    if (const auto* end = dynamic_cast<const H2HMatchCompleteEvent*>(&event))
        return "end(" + who(end->results.at(0).userId) + " " + enumName(end->results.at(1).matchStatus) + ")";
    if (dynamic_cast<const H2HInputTimerStartedEvent*>(&event)) return "timer";
    if (dynamic_cast<const H2HMatchStartedEvent*>(&event)) return "started";
    if (dynamic_cast<const H2HStageStartedEvent*>(&event)) return "stage";
    // Whatever matched no case reads "aim", so a new kind of event needs its case above this line.
    return dynamic_cast<const H2HStageCompleteEvent*>(&event) ? "stageEnd" : "aim";
}
