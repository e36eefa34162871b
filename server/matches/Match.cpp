/*
 * Opens matches, answers the clients' commands about them, and carries their events to those who
 * listen. A command first looks up the match and goes on only if the caller plays in it.
 * Subscribing puts the match's channel into his session, and Batch::sendTo delivers only to
 * sessions that have it. An action isn't judged here: it is raised as an event, and whoever
 * handles it reports back through a flag.
 */
#include "server/matches/Match.h"

#include "engine/types/TypeDescription.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/match/api/MatchUserData.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/core/Sessions.h"
#include "server/features/Chat.h"
#include "server/features/Features.h"

namespace server {

namespace {

constexpr std::string_view chatPrefix = "match:";

// Null both for an unknown match and for one that he doesn't play in, so a caller can't tell the
// two apart.
const Match* matchOfCaller(Transaction& tx, const std::string& matchId) {
    const Match* const match = tx.find<Match>(matchId);
    return match && match->player(tx.userId()) ? match : nullptr;
}

// Besides himself, a caller may act for a bot of the match, whose shots are played by a person's
// client.
bool mayActFor(Transaction& tx, const Match& match, const std::string& userId) {
    const MatchPlayerInfo* const player = match.player(userId);
    return player && (userId == tx.userId() || player->botConfig);
}

MatchInfo matchInfo(Transaction& tx, const MatchIdParams& asked) { return need(matchOfCaller(tx, asked.matchId)).info; }

MatchProcessedResult subscribe(Transaction& tx, const MatchIdParams& asked) {
    const Match* const match = matchOfCaller(tx, asked.matchId);
    if (!match) return {false};
    tx.session().channels.insert(channelOfMatch(match->id));
    tx.raise(MatchSubscribed{*match});
    return {true};
}

MatchProcessedResult unsubscribe(Transaction& tx, const MatchIdParams& asked) {
    // Needs no check of the match: it only takes a channel from the caller's own session.
    tx.session().channels.erase(channelOfMatch(asked.matchId));
    return {true};
}

MatchProcessedResult act(Transaction& tx, const ProcessUserMatchActionParams& asked) {
    const Match* const match = asked.action ? matchOfCaller(tx, asked.action->matchId) : nullptr;
    bool isProcessed = false;
    if (!match || !mayActFor(tx, *match, asked.action->userId)) return {false};
    // The server's time replaces whatever the client has sent.
    asked.action->createdTime = asked.action->processedTime = tx.now();
    // isProcessed goes along by reference, and stays false if no handler takes the action.
    tx.raise(MatchActionCame{*match, asked.action, isProcessed});
    return {isProcessed};
}

void answerChat(Transaction& tx, const ChatChannelAsked& asked) {
    // For "match:ab12" the match "ab12" is looked up. Otherwise the right is left as it was.
    if (asked.channelId.starts_with(chatPrefix) && matchOfCaller(tx, asked.channelId.substr(chatPrefix.size())))
        asked.right = ChatRight::cannedItems;
}

}  // namespace

void Match::describe(TypeDescription<Match>& type) { type.field("id", &Match::id).field("info", &Match::info); }

Match& openMatch(Transaction& tx, MatchInfo info) {
    Match& match = tx.open<Match>(tx.newId());
    match.info = std::move(info);
    // Replaces any id that came with the info, so document, info and chat channel agree.
    match.info.id = match.id;
    match.info.chatChannelId = std::string(chatPrefix) + match.id;
    for (const MatchPlayerInfo& player : match.info.players) {
        // A bot has no user record to note the match in.
        if (!player.botConfig)
            tx.user(player.userId).matchUserData->activeMatches.set(match.id, {match.id, match.id, tx.now()});
    }
    return match;
}

void Batch::addAction(std::shared_ptr<UserMatchAction> action) {
    add<UserMatchActionEvent>().action = std::move(action);
}

void Batch::sendTo(const std::string& userId) {
    const Session* const session = tx.sessionOf(userId);
    // The events are copied below, so one batch can go to several players.
    if (events.empty() || !session || !session->channels.contains(channelOfMatch(matchId))) return;
    MatchEventsMessage message;
    message.events = events;
    tx.send(userId, topic, message);
}

void addMatches(Routes& routes) {
    routes.command<GetMatchInfoCommand>(matchInfo);
    routes.command<StartMatchSubscriptionCommand>(subscribe, {.isRemembered = false});
    routes.command<StopMatchSubscriptionCommand>(unsubscribe);
    // Room for a whole shot: 64 << 10 is 65536.
    routes.command<ProcessUserMatchActionCommand>(act, {.longestParams = 64 << 10});
    routes.on<ChatChannelAsked>(answerChat);
}

}  // namespace server
