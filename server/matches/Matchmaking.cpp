// Who waits for a head-to-head match: in a tour, for a rematch, or in a friend's lobby. Every join gets exactly one
// response.
#include <algorithm>
#include <charconv>
#include <sstream>

#include "engine/data/Guid.h"
#include "engine/data/Instant.h"
#include "engine/data/Utf.h"
#include "engine/types/TypeDescription.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/h2h/api/H2HCommands.h"
#include "game/features/h2h/api/H2HMatchEvents.h"
#include "game/features/h2h/api/H2HTopicMessages.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/match/api/UserLobby.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/TourEntry.h"
#include "game/online/models/User.h"
#include "game/online/net/ClientCommand.h"
#include "server/catalogue/Population.h"
#include "server/core/Events.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Accounts.h"
#include "server/features/Chat.h"
#include "server/features/Features.h"
#include "server/features/Friends.h"
#include "server/features/Rewards.h"
#include "server/matches/Duel.h"
#include "server/matches/Match.h"
#include "server/matches/Pairing.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

// Turns a request to play into a stored Join and ends it with a match or a refusal. onJoin checks
// the request through readJoin, stores the join and looks for a waiting partner at once. If there
// is none, a due time brings the join to onJoinDue, which tries persons again and then, where one
// may play, a computer player. The transaction holds the shared state: one Join and one LastMatch
// for a user, the lobbies, and each duel's allowsRematch flag. Cancelling and the end of a session
// go through withdraw, which also closes the rematch or lobby, so the other side is told.
const Duration waitForPerson = Duration::fromSeconds(4), waitInCompany = Duration::fromSeconds(15);
// waitForRematch is counted from Join::since, so a cut and resumed session doesn't lengthen it.
// When lobbyLife is over, closeLobby also ends the joins still waiting in the lobby.
const Duration waitForRematch = Duration::fromSeconds(60), lobbyLife = Duration::fromMinutes(5);
const Duration computerFriendsAnswer = Duration::fromSeconds(3);
constexpr const char* cancelled = "CANCELLED_MATCH_REQUEST";
constexpr const char* rejected = "REJECTED_MATCH_REQUEST";
constexpr const char* rematchAskedLine = "private-chat-text-1";
constexpr const char* rematchDeclinedLine = "private-chat-text-2";
constexpr std::size_t longestGameState = 100;

// Under the user's id.
struct Join {
    static constexpr const char* kind = "join";
    std::string id;
    // onJoinDue gets the join when this moment comes. readJoin leaves it unset, and onJoin fills
    // it in if no partner was found at once.
    std::optional<Instant> due = {};
    // Deadlines are counted from here and not from the last look, so they stay fixed when due is
    // moved.
    Instant since = {};
    std::string requestId = {}, clientVersion = {}, matchConfigId = {};
    // isFriendMatch comes from the lobby or the earlier match, not from the request, because the
    // price depends on it.
    bool isFriendMatch = false, allowBot = false;
    CurrencyType currency{};
    std::string rematchOf = {}, lobbyId = {}, checkpointChallengeId = {};  // at most one of them

    static void describe(TypeDescription<Join>& type) {
        type.field("id", &Join::id)
            .field("due", &Join::due)
            .field("since", &Join::since)
            .field("requestId", &Join::requestId)
            .field("clientVersion", &Join::clientVersion)
            .field("matchConfigId", &Join::matchConfigId)
            .field("isFriendMatch", &Join::isFriendMatch)
            .field("allowBot", &Join::allowBot)
            .field("currency", &Join::currency)
            .field("rematchOf", &Join::rematchOf)
            .field("lobbyId", &Join::lobbyId)
            .field("checkpointChallengeId", &Join::checkpointChallengeId);
    }
};

// A challenge from one friend to another, kept until it is taken up, rejected, replaced or
// expired. shown is the record that goes out in messages; openLobby fills it in at once, and the
// other functions rely on it not being null.
struct Lobby {
    static constexpr const char* kind = "lobby";
    std::string id;
    std::optional<Instant> due;
    std::shared_ptr<FriendMatchLobby> shown;

    static void describe(TypeDescription<Lobby>& type) {
        type.field("id", &Lobby::id).field("due", &Lobby::due).field("shown", &Lobby::shown);
    }
};

// Worked out from the catalogue at each call, so a join needs to store just the config's id.
// Checking the payment and pairing both take their prices from here.
Terms termsOf(Transaction& tx, const Join& join) {
    return {need(tx.catalogue().findMatchConfig(join.matchConfigId)), join.isFriendMatch, join.checkpointChallengeId};
}
Entrant entrantOf(Transaction& tx, const Join& join) { return {tx.user(join.id), join.currency}; }

// Callers pass either a match or a refusal, and null for the other. The match info is copied, so
// the response doesn't share the stored record.
void respond(Transaction& tx, const std::string& userId, const std::string& requestId, const Match* match,
             const Refusal* refusal) {
    JoinH2HMatchResponse response;
    response.requestId = requestId;
    if (match) response.matchInfo = std::make_shared<MatchInfo>(match->info);
    if (refusal) response.exception = refusal->record();
    tx.send(userId, "h2h", response);
}

// The join goes together with the response: that prevents a second answer and lets the user join
// again later.
void accept(Transaction& tx, const Join& join, const Match& match) {
    respond(tx, join.id, join.requestId, &match, nullptr);
    tx.remove(join);
}

// Ends the join alone. A lobby or an open rematch stays as it was; withdraw is the one that ends
// those too.
void refuse(Transaction& tx, const Join& join, const char* code) {
    const Refusal refusal(code);
    respond(tx, join.id, join.requestId, nullptr, &refusal);
    tx.remove(join);
}

// Null when he can pay: the fee, or a life of a challenge that runs.
const char* objectionToPayment(Transaction& tx, const Join& join) {
    const Terms terms = termsOf(tx, join);
    User* const user = tx.findUser(join.id);
    if (!user) return "UNKNOWN_USER";
    // A challenge match has the price 0 here, since it costs a life, which is asked about below.
    if (!canAfford(*user, join.currency, terms.price(join.currency))) return "NOT_ENOUGH_CURRENCY";
    if (join.checkpointChallengeId.empty()) return nullptr;
    // Refusal is the starting answer: unless the handling of the event changes objection, the
    // challenge counts as over.
    const char* objection = "CHALLENGE_OVER";
    tx.raise(CheckpointMatchAsked{*user, join.checkpointChallengeId, terms.config.tourType, objection});
    return objection;
}

// He may have spent his coins while he waited: then his join ends here.
bool canStillPay(Transaction& tx, const Join& join) {
    const char* const objection = objectionToPayment(tx, join);
    // After a false result the join is already answered and removed, so callers must do nothing
    // more with it.
    if (objection) refuse(tx, join, objection);
    return !objection;
}

// The host's join can give the terms for both, because wantTheSame has matched them, while each
// entrant keeps his own currency. The match must be made before accept, which removes the joins it
// is built from.
void pair(Transaction& tx, const Join& host, const Join& guest) {
    const Match& match = pairPersons(tx, termsOf(tx, host), entrantOf(tx, host), entrantOf(tx, guest));
    accept(tx, host, match);
    accept(tx, guest, match);
}

// ---- rematch ----

void tellRematchStatus(Transaction& tx, Duel& duel, const std::string& userId,
                       H2HOpponentRematchStatusMessage::Status status) {
    H2HOpponentRematchStatusMessage message;
    message.matchId = duel.id;
    message.userId = userId;
    message.status = status;
    // The message names userId but goes to the other seat: it tells the opponent what this player
    // decided.
    tx.send(duel.opponentOf(userId).userId, "h2h", message);
}

void postLine(Transaction& tx, const Duel& duel, const std::string& userId, const char* line) {
    postToChat(tx, need(tx.find<Match>(duel.id)).info.chatChannelId, userId,
               ChatMessage(std::make_shared<PreCannedTextChatItem>(line, "")));
}

// A user has at most one join, so it is enough to find it and compare the match.
Join* waitingForRematch(Transaction& tx, const std::string& userId, const std::string& matchId) {
    Join* const join = tx.find<Join>(userId);
    return join && join->rematchOf == matchId ? join : nullptr;
}

// By this player, who declines, leaves or gives up waiting.
void closeRematch(Transaction& tx, const std::string& matchId, const std::string& userId) {
    Duel* const duel = findReadable(tx, matchId);
    // The exchange comes last, so someone who didn't play can't shut the offer. It also lets the
    // rest run just once: when both players leave, the first closes the rematch and the second
    // finds it closed.
    if (!duel || !firstWhere(duel->seats, &Duel::Seat::userId, userId) || !std::exchange(duel->allowsRematch, false))
        return;
    tellRematchStatus(tx, *duel, userId, H2HOpponentRematchStatusMessage::Status::REJECTED);
    // The opponent may be waiting for this rematch already. He is refused now, instead of waiting
    // out the full minute for someone who won't come.
    if (const Join* waiting = waitingForRematch(tx, duel->opponentOf(userId).userId, matchId)) {
        postLine(tx, *duel, userId, rematchDeclinedLine);
        refuse(tx, *waiting, rejected);
    }
}

// The match whose results a user is looking at.
struct LastMatch {
    static constexpr const char* kind = "lastMatch";
    std::string id, matchId;

    static void describe(TypeDescription<LastMatch>& type) {
        type.field("id", &LastMatch::id).field("matchId", &LastMatch::matchId);
    }
};

// A later match replaces the earlier one, so a user has one last match at most.
void noteLastMatch(Transaction& tx, const MatchEnded& event) {
    tx.open<LastMatch>(event.user.id).matchId = event.duel.id;
}

// Going elsewhere counts as declining the rematch. The note itself stays, and a second call does
// nothing, since allowsRematch is false by then.
void leaveLastMatch(Transaction& tx, const std::string& userId) {
    if (const LastMatch* last = tx.find<LastMatch>(userId)) closeRematch(tx, last->matchId, userId);
}

// ---- friends ----

void sendLobby(Transaction& tx, const std::string& userId, const Lobby& lobby) {
    UserLobbyUpdatedMessage message;
    message.userLobby = lobby.shown;
    tx.send(userId, "match", message);
}

// Null too if he belongs to the lobby but hasn't sent his join yet, or waits for something else.
Join* waitingInLobby(Transaction& tx, const std::string& userId, const std::string& lobbyId) {
    Join* const join = tx.find<Join>(userId);
    return join && join->lobbyId == lobbyId ? join : nullptr;
}

// An update of the lobby voids the friend's invitation.
void closeLobby(Transaction& tx, Lobby& lobby) {
    FriendMatchLobby& shown = *lobby.shown;
    shown.locked = true;
    // A friend who has rejected knows it already. This is why rejectInvitation enters him in the
    // set before it calls closeLobby.
    if (shown.rejectedUserIds.empty()) sendLobby(tx, shown.friendUserId, lobby);
    // Both, one or neither of them may be waiting here. Whoever is gets his answer before the
    // lobby is gone.
    for (const std::string& userId : {shown.creatorUserId, shown.friendUserId}) {
        if (const Join* join = waitingInLobby(tx, userId, lobby.id)) refuse(tx, *join, rejected);
    }
    tx.remove(lobby);
}

// role picks whose id is compared, the creator's or the friend's. The lobbies are gathered first,
// so callers can remove them while they walk through the result. Each call goes through all
// lobbies.
std::vector<Lobby*> lobbiesWhere(Transaction& tx, std::string FriendMatchLobby::* role, const std::string& userId) {
    std::vector<Lobby*> found;
    for (const std::string& id : tx.idsOf(Lobby::kind)) {
        // A lobby that can't be read is passed over, so it doesn't stop the search for the others.
        Lobby* const lobby = tx.canRead(id, Lobby::kind) ? tx.find<Lobby>(id) : nullptr;
        if (lobby && (*lobby->shown).*role == userId) found.push_back(lobby);
    }
    return found;
}

void closeLobbiesOf(Transaction& tx, const std::string& creatorId) {
    for (Lobby* lobby : lobbiesWhere(tx, &FriendMatchLobby::creatorUserId, creatorId)) closeLobby(tx, *lobby);
}

// Looks in one direction: at the challenges that event.user opened to the former friend.
void endChallenge(Transaction& tx, const FriendshipEnded& event) {
    for (Lobby* lobby : lobbiesWhere(tx, &FriendMatchLobby::creatorUserId, event.user.id))
        if (lobby->shown->friendUserId == event.formerFriendId) closeLobby(tx, *lobby);
}

// One message carries all the given invitations, and an empty list sends nothing.
void invite(Transaction& tx, const std::string& userId, const std::vector<Lobby*>& lobbies) {
    UserLobbyInvitesReceivedMessage message;
    for (const Lobby* lobby : lobbies) message.userLobbies.push_back(lobby->shown);
    if (!lobbies.empty()) tx.send(userId, "match", message);
}

// Lobbies outlast the invited friend's absence, so at login he hears of those that haven't ended
// yet.
void sendInvitations(Transaction& tx, const UserLoggedIn& event) {
    invite(tx, event.user.id, lobbiesWhere(tx, &FriendMatchLobby::friendUserId, event.user.id));
}

// A tour without an entry counts the same as a locked one.
bool hasOpened(const User& user, const H2HConfigItem& config) {
    const TourEntry* const entry = user.h2hUserData->getTour(config.tourType).entries.find(config.tour);
    return entry && entry->unlocked;
}

// If they are friends no longer, the id names no lobby and the join that follows is rejected.
InitiateFriendMatchResult openLobby(Transaction& tx, const InitiateFriendMatchParams& asked) {
    const H2HConfigItem& config = need(tx.catalogue().findMatchConfig(asked.matchConfigId));
    require(config.friendChallengeEnabled && hasOpened(tx.user(), config), "TOUR_LOCKED");
    // This comes before the friendship is checked, so even a challenge that leads nowhere replaces
    // the caller's earlier one. It keeps a creator to one lobby at a time.
    closeLobbiesOf(tx, tx.userId());
    if (!areFriends(tx, tx.userId(), asked.friendUserId)) return {newGuid()};
    // Two who challenge each other in a tour mean the same match.
    Lobby* challenge = nullptr;
    for (Lobby* lobby : lobbiesWhere(tx, &FriendMatchLobby::creatorUserId, asked.friendUserId))
        if (lobby->shown->friendUserId == tx.userId()) challenge = lobby;
    // Sharing the friend's lobby gives both joins the same lobbyId, which wantTheSame demands.
    // With a second lobby the two would wait side by side and not be paired.
    if (challenge && challenge->shown->matchConfigId == config.matchConfigId) {
        sendLobby(tx, tx.userId(), *challenge);
        return {challenge->id};
    }
    Lobby& lobby = tx.open<Lobby>(newGuid());
    lobby.due = tx.now() + lobbyLife;
    FriendMatchLobby& shown = *(lobby.shown = std::make_shared<FriendMatchLobby>());
    shown.id = lobby.id;
    shown.creatorUserId = tx.userId();
    shown.createTime = tx.now();
    shown.friendUserId = asked.friendUserId;
    shown.matchConfigId = config.matchConfigId;
    invite(tx, asked.friendUserId, {&lobby});
    if (challenge) closeLobby(tx, *challenge);  // in another tour: the friend is asked, instead of waiting as well
    return {lobby.id};
}

// Null for an unknown lobby and for anyone but the invited friend, its creator included. The two
// commands below then do nothing, so a late answer to a closed lobby has no effect.
Lobby* invitationOfCaller(Transaction& tx, const std::string& lobbyId) {
    Lobby* const lobby = tx.find<Lobby>(lobbyId);
    return lobby && lobby->shown->friendUserId == tx.userId() ? lobby : nullptr;
}

Empty rejectInvitation(Transaction& tx, const RejectUserLobbyInviteParams& asked) {
    if (Lobby* lobby = invitationOfCaller(tx, asked.userLobbyId)) {
        lobby->shown->rejectedUserIds.insert(tx.userId());
        closeLobby(tx, *lobby);
    }
    return {};
}

Empty deferInvitation(Transaction& tx, const DeferMatchInviteParams& asked) {
    if (Lobby* lobby = invitationOfCaller(tx, asked.userLobbyId)) {
        // Kept by user id, so a later state replaces the former one. The text comes from the
        // client and is cut before the creator gets it. The lobby stays open, and its expiry isn't
        // moved.
        lobby->shown->gameStates[tx.userId()] = utf16Prefix(asked.gameState, longestGameState);
        sendLobby(tx, lobby->shown->creatorUserId, *lobby);
    }
    return {};
}

// ---- joining ----

std::vector<int> numbersOf(const std::string& version) {
    // "1.10.2" gives 1, 10, 2. Compared as vectors, 1.9 comes before 1.10, which it wouldn't as
    // text. A part that doesn't begin with a number counts as 0, the value emplace_back has put
    // there.
    std::vector<int> numbers;
    std::istringstream parts(version);
    for (std::string part; std::getline(parts, part, '.');)
        std::from_chars(part.data(), part.data() + part.size(), numbers.emplace_back());
    return numbers;
}

// Two versions may not compute the same shots.
void requireSameVersion(const Join& join, const Join* other) {
    if (!other || other->clientVersion == join.clientVersion) return;
    // The code is chosen from the view of the one who joins: 1.9 against a waiting 1.10 is too
    // old, and the reverse is too new.
    throw Refusal(numbersOf(join.clientVersion) < numbersOf(other->clientVersion) ? "SIM_INCOMPATIBLE_TOO_OLD"
                                                                                  : "SIM_INCOMPATIBLE_TOO_NEW");
}

// Whom a join is for, if it isn't for anybody.
std::string partnerOf(Transaction& tx, const Join& join) {
    // Reads the stored duel or lobby, so it must be asked before either is removed. A tour join
    // has neither and gives an empty id.
    if (Duel* duel = tx.find<Duel>(join.rematchOf)) return duel->opponentOf(join.id).userId;
    const Lobby* const lobby = tx.find<Lobby>(join.lobbyId);
    return !lobby                                   ? ""
           : lobby->shown->creatorUserId == join.id ? lobby->shown->friendUserId
                                                    : lobby->shown->creatorUserId;
}

// clientVersion isn't compared, so that readJoin can recognise a partner who wants the same with
// another version and refuse with the reason. Currencies may differ too, as each side pays for
// himself.
bool wantTheSame(const Join& a, const Join& b) {
    return a.matchConfigId == b.matchConfigId && a.rematchOf == b.rematchOf && a.lobbyId == b.lobbyId &&
           a.checkpointChallengeId == b.checkpointChallengeId;
}

// Refuses what he can't join, and changes nothing.
Join readJoin(Transaction& tx, const JoinH2HMatchRequest& request) {
    Join join{.id = tx.userId(),
              .since = tx.now(),
              .requestId = request.id,
              .clientVersion = tx.session().clientVersion,
              .matchConfigId = request.matchConfigId.value_or(""),
              .allowBot = request.allowBot,
              .currency = request.currencyType};
    require(tx.canRead(join.id), "INTERNAL_ERROR");  // else his match could never be settled
    // A waiting join counts like a match: a repeated request is refused, and the first one goes on
    // waiting.
    require(!tx.user().h2hUserData->activeMatch && !tx.find<Join>(join.id), "ALREADY_IN_MATCH");
    // One branch runs, so at most one of the three ids is set. For a rematch or a lobby the stored
    // config replaces the requested one, so the client can't pick another table or price.
    if (request.matchIdForRematch) {
        const Duel& duel = need(tx.find<Duel>(join.rematchOf = *request.matchIdForRematch), rejected);
        require(duel.allowsRematch && firstWhere(duel.seats, &Duel::Seat::userId, join.id), rejected);
        join.matchConfigId = duel.matchConfigId;
        join.isFriendMatch = need(tx.find<Match>(duel.id)).info.isFriendMatch;
    } else if (request.userLobbyId) {
        const FriendMatchLobby& lobby = *need(tx.find<Lobby>(join.lobbyId = *request.userLobbyId), rejected).shown;
        require(lobby.creatorUserId == join.id || lobby.friendUserId == join.id, rejected);
        join.matchConfigId = lobby.matchConfigId;
        join.isFriendMatch = true;
    } else {
        join.checkpointChallengeId = request.checkpointChallengeId.value_or("");
        const H2HConfigItem& config = termsOf(tx, join).config;
        // A nineball challenge admits players who haven't unlocked the tour itself.
        const bool isOpenByChallenge = !join.checkpointChallengeId.empty() && config.tourType == TourType::nineball;
        require(isOpenByChallenge || hasOpened(tx.user(), config), "TOUR_LOCKED");
    }
    if (const char* const objection = objectionToPayment(tx, join)) throw Refusal(objection);
    // Versions are checked against the known partner of a rematch or lobby, if he is waiting. A
    // tour join has no such partner: pairWithWaiting skips people with another version, and both
    // go on waiting.
    const Join* const partner = tx.find<Join>(partnerOf(tx, join));
    requireSameVersion(join, partner && wantTheSame(join, *partner) ? partner : nullptr);
    return join;
}

// Hosts change with each rematch; in a lobby its creator hosts, in a tour who waited.
bool pairWithWaiting(Transaction& tx, const Join& join) {
    for (const std::string& id : tx.idsOf(Join::kind)) {
        const Join* const other = tx.find<Join>(id);
        if (!other || id == join.id || !wantTheSame(join, *other) || other->clientVersion != join.clientVersion)
            continue;
        // canStillPay may refuse the other and remove his join; the search then goes on with the
        // next one.
        if (!tx.isOnline(id) || !canStillPay(tx, *other)) continue;
        bool hosts = false;
        if (Duel* before = tx.find<Duel>(join.rematchOf)) {
            // The offer is used up. Clearing the flag here, without closeRematch, sends no
            // rejection, and a later closeRematch does nothing.
            before->allowsRematch = false;
            hosts = need(tx.find<Match>(before->id)).info.hostPlayerId != join.id;
        } else if (const Lobby* lobby = tx.find<Lobby>(join.lobbyId)) {
            hosts = lobby->shown->creatorUserId == join.id;
            // Removed directly, because closeLobby would refuse the very joins that are about to
            // be paired.
            tx.remove(*lobby);
        }
        pair(tx, hosts ? join : *other, hosts ? *other : join);
        return true;
    }
    return false;
}

void onJoin(Transaction& tx, const JoinH2HMatchRequest& request) {
    std::optional<Join> wanted;
    try {
        wanted = readJoin(tx, request);
    } catch (const Refusal& refusal) {
        return respond(tx, tx.userId(), request.id, nullptr, &refusal);
    }
    // Stored after readJoin has passed, so a refused request leaves no join behind, and readJoin
    // doesn't take this join for an earlier one.
    Join& join = tx.open<Join>(tx.userId()) = *wanted;
    const bool isForAnybody = join.rematchOf.empty() && join.lobbyId.empty();
    if (join.rematchOf.empty()) {
        // Whoever looks for another match gives up the rematch of his last one, and an opponent
        // waiting for it is told at once.
        leaveLastMatch(tx, join.id);
    } else {
        postLine(tx, need(tx.find<Duel>(join.rematchOf)), join.id, rematchAskedLine);
    }
    // A newcomer's first tour match comes at once and against the coach, whatever allowBot says
    // and whoever is waiting.
    if (isForAnybody && !tx.user().ftueStages.contains(stages::firstMatch))
        return accept(tx, join, pairWithBot(tx, termsOf(tx, join), entrantOf(tx, join)));
    if (pairWithWaiting(tx, join)) return;
    // No pair was made, so the opponent now hears that a rematch is wanted and can join in his
    // turn.
    if (!join.rematchOf.empty())
        tellRematchStatus(tx, need(tx.find<Duel>(join.rematchOf)), join.id,
                          H2HOpponentRematchStatusMessage::Status::ACCEPTED);
    // In a tour a bot is considered after 4 seconds, in a lobby a computer friend may answer after
    // 3, and a rematch is given up after 60.
    join.due = tx.now() + (isForAnybody             ? waitForPerson
                           : join.rematchOf.empty() ? computerFriendsAnswer
                                                    : waitForRematch);
}

// Ends a join by its sender's will, and with it what others were asked to join.
void withdraw(Transaction& tx, const Join& join, const char* code) {
    // His own join goes first and gets the given code. The calls below then find just the other
    // player's join, which gets the rejection.
    refuse(tx, join, code);
    closeRematch(tx, join.rematchOf, join.id);
    if (Lobby* lobby = tx.find<Lobby>(join.lobbyId)) closeLobby(tx, *lobby);
}

bool isAnotherFree(Transaction& tx, const std::string& userId) {
    // Free means online and in no match, whether or not he is looking for one: he may still join.
    return std::ranges::any_of(tx.loggedInUsers(), [&](const std::string& id) {
        const User* const other = id != userId && tx.isOnline(id) ? tx.findUser(id) : nullptr;
        return other && !other->h2hUserData->activeMatch;
    });
}

void askComputerFriend(Transaction& tx, const Join& join) {
    const Population& population = tx.catalogue().population();
    const ComputerPlayer* const player = population.find(partnerOf(tx, join));
    // A person isn't in the population, so the join goes on waiting for him until the lobby ends.
    // The same happens if the computer friend is offline now.
    if (!player || !population.isOnline(*player, tx.now())) return;
    // partnerOf has read the lobby by now. closeLobby would be wrong here, as it would refuse the
    // join before accept could answer it.
    tx.remove(need(tx.find<Lobby>(join.lobbyId)));
    accept(tx, join, pairWithFriend(tx, termsOf(tx, join), entrantOf(tx, join), *player));
}

// Nobody is paired while his session is cut: he is looked at again when it resumes.
void onJoinDue(Transaction& tx, Join& join) {
    const bool isForRematch = !join.rematchOf.empty();
    if (isForRematch) {
        // A resumed session sets an earlier due, so the deadline is put back first. Joined at
        // second 0 and resumed at 10, the join is looked at at 10 and again at 60, when it is
        // withdrawn.
        join.due = join.since + waitForRematch;
        if (tx.now() >= *join.due) return withdraw(tx, join, rejected);
    }
    // canStillPay has ended the join if it returns false, pairWithWaiting if it returns true, so
    // nothing after them may use it. A rematch stops here, as no computer player takes the
    // opponent's place.
    if (!tx.isOnline(join.id) || !canStillPay(tx, join) || pairWithWaiting(tx, join) || isForRematch) return;
    if (!join.lobbyId.empty()) return askComputerFriend(tx, join);
    // Without leave for a bot the join stays stored, to be found by the next person who wants the
    // same.
    if (!join.allowBot) return;
    // Joined at second 0, looked at at 4: if someone is free, the next look is at 15, when the
    // condition no longer holds and a bot comes. With nobody free, the bot comes at 4.
    if (tx.now() < join.since + waitInCompany && isAnotherFree(tx, join.id)) {
        join.due = join.since + waitInCompany;
    } else {
        accept(tx, join, pairWithBot(tx, termsOf(tx, join), entrantOf(tx, join)));
    }
}

// The one who cancels gets the cancelled code; a friend or opponent waiting for him gets the
// rejected one.
void onCancel(Transaction& tx, const CancelH2HMatchRequest&) {
    if (const Join* join = tx.find<Join>(tx.userId())) withdraw(tx, *join, cancelled);
}

void onRematchDeclined(Transaction& tx, const RejectH2HRematchMatchRequest& request) {
    // An empty id would equal the rematchOf of a tour or lobby join, which this message must not
    // end.
    if (const Join* own = waitingForRematch(tx, tx.userId(), request.matchId); own && !request.matchId.empty())
        refuse(tx, *own, cancelled);
    // Runs whether or not he had a join himself, since the offer may be the opponent's.
    closeRematch(tx, request.matchId, tx.userId());
}

// What a session asked for ends with it.
void forgetSession(Transaction& tx, const std::string& userId) {
    // This may have closed his lobby or rematch already, and the next steps then find nothing to
    // do. They are for a user who has a lobby or a last match but no waiting join.
    if (const Join* join = tx.find<Join>(userId)) withdraw(tx, *join, cancelled);
    leaveLastMatch(tx, userId);
    closeLobbiesOf(tx, userId);
}

void onPresence(Transaction& tx, const PresenceChanged& event) {
    // A new session is treated like an ended one, so it gets no answers to what an earlier one
    // asked.
    if (event.presence == Presence::began || event.presence == Presence::ended) return forgetSession(tx, event.userId);
    // Joined at second 0 and resumed at 2, he is looked at at 4; resumed at 10, at once. onJoinDue
    // itself restores the longer wait of a rematch.
    if (Join* join = tx.find<Join>(event.userId); join && event.presence == Presence::resumed)
        join->due = std::max(tx.now(), join->since + waitForPerson);
}

void onStart(Transaction& tx, const ServerStarted&) {
    // Starts from the users with a stored join. Lobbies of other creators stay until they expire
    // or their creator's session begins or ends.
    for (const std::string& userId : tx.idsOf(Join::kind)) forgetSession(tx, userId);
}

}  // namespace

void addMatchmaking(Routes& routes) {
    routes.message<JoinH2HMatchRequest>(onJoin);
    routes.message<CancelH2HMatchRequest>(onCancel);
    routes.message<RejectH2HRematchMatchRequest>(onRematchDeclined);
    routes.command<InitiateFriendMatchCommand>(openLobby);
    routes.command<RejectUserLobbyInviteCommand>(rejectInvitation);
    routes.command<DeferMatchInviteCommand>(deferInvitation);
    routes.due<Join>(onJoinDue);
    // Expiry uses the same function as a rejection, so whoever still waits in the lobby gets his
    // refusal.
    routes.due<Lobby>(closeLobby);
    routes.on<FriendshipEnded>(endChallenge);
    routes.on<MatchEnded>(noteLastMatch);
    routes.on<UserLoggedIn>(sendInvitations);
    routes.on<PresenceChanged>(onPresence);
    routes.on<ServerStarted>(onStart);
    routes.on<UserDeleted>([](Transaction& tx, const UserDeleted& event) { forgetSession(tx, event.user.id); });
}

}  // namespace server
