/*
 * Keeps the players' friends, requests and blocks, tells friends who is online, and turns referral
 * codes and network links into friendships. A friendship of two accounts is stored in both their
 * FriendLists, so befriend and part change both sides; for a computer player listOf gives null and
 * his side is skipped. Commands, events and records that fall due end in the same helpers:
 * addFriend, dropFriend and dropRequests. Accounts' presence is pushed when it changes, while that
 * of computer players is worked out from the Population at the time set in PresenceWatch.
 */
#include "server/features/Friends.h"

#include "engine/data/Culture.h"
#include "engine/types/TypeDescription.h"
#include "game/features/friends/api/FriendChallengeUserData.h"
#include "game/features/friends/api/FriendCommands.h"
#include "game/features/friends/api/FriendTopic.h"
#include "game/features/friends/api/ReferralUserData.h"
#include "game/features/rewards/api/GiftUserData.h"
#include "game/features/rewards/api/PromoCodeCommands.h"
#include "game/online/debug/DebugCommands.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"
#include "server/catalogue/Population.h"
#include "server/core/Events.h"
#include "server/core/Identities.h"
#include "server/core/Routes.h"
#include "server/features/Accounts.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"
#include "server/matches/Duel.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

using Source = FriendData::Friend::Source;
using PresenceInfo = FriendPresenceUpdatedMessage::PresenceInfo;

// These keep one player's record from growing without end. Past the first two, further entries are
// left out silently; past the third, codes are refused.
constexpr std::size_t mostBlocked = 500, mostInvited = 500, mostWrongCodesAnHour = 30;

const GlobalGameData::FriendConfig& limitsOf(Transaction& tx) { return tx.catalogue().global().friendConfig; }
// Null for everybody else, which is how the code here tells computer players from accounts.
const ComputerPlayer* computerOf(Transaction& tx, const std::string& id) {
    return tx.catalogue().population().find(id);
}

// Whoever has no list gets the shared empty one, so callers needn't ask. It refers to the record
// itself and isn't a copy: who changes the list while walking through it must copy first, as
// partWithAll does.
const FriendData& friendsOf(Transaction& tx, const std::string& userId) {
    static const FriendData nobody;
    const FriendList* const list = tx.find<FriendList>(userId);
    return list ? list->data : nobody;
}

// Computer players keep no list.
FriendData* listOf(Transaction& tx, const std::string& userId) {
    return tx.findUser(userId) ? &tx.open<FriendList>(userId).data : nullptr;
}

// Computer players have an empty list here, so befriend finds room on their side.
bool isFull(Transaction& tx, const std::string& userId) {
    return std::ssize(friendsOf(tx, userId).friends) >= limitsOf(tx).maxFriends;
}

TopicState friendTopic(Transaction& tx, const User& user) {
    const auto message = std::make_shared<FriendDataUpdatedMessage>();
    message->updatedFriendData = std::make_shared<FriendData>(friendsOf(tx, user.id));
    return {.message = message, .pause = Duration::fromSeconds(0.5)};
}

// ---- presence ----

// When his friends last saw him online.
struct LastSeen {
    static constexpr const char* kind = "lastSeen";
    std::string id;
    Instant time;

    static void describe(TypeDescription<LastSeen>& type) {
        type.field("id", &LastSeen::id).field("time", &LastSeen::time);
    }
};

// Falls due when the next of his computer friends may come or go, while he is there to see it.
struct PresenceWatch {
    static constexpr const char* kind = "presenceWatch";
    std::string id;
    std::optional<Instant> due;
    // The moment of which he has last been told: onWatchDue compares each player's state then with
    // his state now.
    Instant since;

    static void describe(TypeDescription<PresenceWatch>& type) {
        type.field("id", &PresenceWatch::id).field("due", &PresenceWatch::due).field("since", &PresenceWatch::since);
    }
};

PresenceInfo presenceOf(Transaction& tx, const std::string& id) {
    if (const ComputerPlayer* player = computerOf(tx, id)) {
        const Population& population = tx.catalogue().population();
        return {population.isOnline(*player, tx.now()), "", population.lastOnline(*player, tx.now())};
    }
    const LastSeen* const seen = tx.canRead(id, LastSeen::kind) ? tx.find<LastSeen>(id) : nullptr;
    // Stays null for an account that is cut, and so does the first field below for one that hides
    // its status: friends can't tell the two apart.
    const User* const user = tx.isOnline(id) ? tx.findUser(id) : nullptr;
    return {user && user->clientSettings->showOnlineStatus, "", seen ? seen->time : Instant()};
}

// Who is cut hears of all friends once he is back.
void tellPresence(Transaction& tx, const std::string& userId, const std::vector<std::string>& ofIds) {
    if (!tx.isOnline(userId)) return;
    FriendPresenceUpdatedMessage message;
    for (const std::string& id : ofIds) message.updatedPresenceInfo.set(id, presenceOf(tx, id));
    tx.send(userId, "friend", message);
}

void tellPresenceOfAll(Transaction& tx, const std::string& userId) {
    std::vector<std::string> ids;
    for (const auto& [id, one] : friendsOf(tx, userId).friends) ids.push_back(id);
    tellPresence(tx, userId, ids);
}

void watchComputerFriends(Transaction& tx, const std::string& userId) {
    std::optional<Instant> next;
    for (const auto& [id, one] : friendsOf(tx, userId).friends) {
        // The earliest end counts: with spells that end in 10 and 25 minutes, the watch falls due
        // in 10. Without computer friends there is none.
        if (const ComputerPlayer* player = computerOf(tx, id))
            next = std::min(next.value_or(Instant::latest()), tx.catalogue().population().spellEnd(*player, tx.now()));
    }
    // Without a session no new watch is set, so the chain of watches ends when he leaves; onLogin
    // starts it again.
    if (next && tx.sessionOf(userId)) tx.open<PresenceWatch>(userId) = {userId, next, tx.now()};
}

void onWatchDue(Transaction& tx, PresenceWatch& watch) {
    const Population& population = tx.catalogue().population();
    std::vector<std::string> changed;
    for (const auto& [id, one] : friendsOf(tx, watch.id).friends) {
        const ComputerPlayer* const player = population.find(id);
        // Only a difference between the two moments is told. Who went and came back in between
        // isn't mentioned.
        if (player && population.isOnline(*player, watch.since) != population.isOnline(*player, tx.now()))
            changed.push_back(id);
    }
    if (!changed.empty()) tellPresence(tx, watch.id, changed);
    // Plans the next watch from now on, which also moves since forward.
    watchComputerFriends(tx, watch.id);
}

void announce(Transaction& tx, const std::string& userId) {
    // Comes before the messages, since presenceOf reads this time for each of them.
    tx.open<LastSeen>(userId).time = tx.now();
    for (const auto& [id, one] : friendsOf(tx, userId).friends) tellPresence(tx, id, {userId});
}

void onLogin(Transaction& tx, const UserLoggedIn& event) {
    tellPresenceOfAll(tx, event.user.id);
    watchComputerFriends(tx, event.user.id);
    // Who hides his status isn't announced, and his LastSeen stays at the time when he was last
    // announced.
    if (event.user.clientSettings->showOnlineStatus) announce(tx, event.user.id);
}

// A session that has just begun isn't logged in yet.
void onPresence(Transaction& tx, const PresenceChanged& event) {
    if (event.presence == Presence::began) return;
    const User* const user = tx.findUser(event.userId);
    if (user && event.presence == Presence::resumed) tellPresenceOfAll(tx, user->id);
    if (user && user->clientSettings->showOnlineStatus) announce(tx, user->id);
}

void onSettings(Transaction& tx, const ClientSettingsChanged& event) {
    // Told whichever way it was switched. Who starts to hide must be announced once more, or his
    // friends would go on seeing him online.
    if (event.before.showOnlineStatus != event.user.clientSettings->showOnlineStatus) announce(tx, event.user.id);
}

// ---- friendships ----

void dropRequests(Transaction& tx, const std::string& userId, const std::string& otherId) {
    // Goes through both lists, and in each drops what was sent as well as what was received, since
    // only the other's id is compared.
    for (const auto& [own, other] : {std::pair(userId, otherId), std::pair(otherId, userId)}) {
        if (FriendList* list = tx.find<FriendList>(own))
            std::erase_if(list->data.messages, [&other](const auto& request) { return request->userId == other; });
    }
}

// Writes one side only; befriend calls it for both. An entry that is there already is replaced,
// and its network ids are lost.
void addFriend(Transaction& tx, const std::string& userId, const std::string& friendId, Source source) {
    FriendData* const data = listOf(tx, userId);
    if (!data) return;
    data->friends.set(friendId, {source, {}, tx.now(), friendId});
    // Making friends lifts his own block of the other.
    data->blockedIds.erase(friendId);
    if (!tx.sessionOf(userId)) return;
    tellPresence(tx, userId, {friendId});
    // If the new friend is a computer player, his spell may end before the one that is being
    // waited for.
    watchComputerFriends(tx, userId);
}

void befriend(Transaction& tx, const std::string& userId, const std::string& otherId, Source ownSource,
              Source otherSource) {
    // Both lists are checked before either is changed. The two codes tell him whose list is full.
    require(!isFull(tx, userId), "MAX_FRIENDS_REACHED");
    require(!isFull(tx, otherId), "FRIEND_LIST_FULL");
    dropRequests(tx, userId, otherId);
    addFriend(tx, userId, otherId, ownSource);
    addFriend(tx, otherId, userId, otherSource);
}

void dropFriend(Transaction& tx, const std::string& userId, const std::string& friendId) {
    FriendData* const data = listOf(tx, userId);
    const FriendData::Friend* const former = data ? data->friends.find(friendId) : nullptr;
    if (!former) return;
    // Remembered so that addNetworkFriends doesn't bring back whom he has removed. It must come
    // before the erase, as former points into the list.
    for (const auto& [network, idThere] : former->networkUserIds)
        data->removedNetworkFriendIds[network].insert(idThere);
    data->friends.erase(friendId);
    // Raised only if there was a friendship, and after it is gone. When two accounts part, it
    // comes once for each of them.
    tx.raise(FriendshipEnded{tx.user(userId), friendId});
}

// Also ends what either has asked of the other.
void part(Transaction& tx, const std::string& userId, const std::string& otherId) {
    dropRequests(tx, userId, otherId);
    dropFriend(tx, userId, otherId);
    dropFriend(tx, otherId, userId);
}

void partWithAll(Transaction& tx, const std::string& userId) {
    // A copy, because part erases from the list that this loop walks through.
    const FriendData before = friendsOf(tx, userId);
    for (const auto& [id, one] : before.friends) part(tx, userId, id);
}

FriendCommandResult partWith(Transaction& tx, const PartWithFriendParams& asked) {
    // Never null here: the one who asks has an account.
    FriendData& own = *listOf(tx, tx.userId());
    // Found out before part, which removes both the friendship and the request. Strangers can't be
    // blocked this way.
    const bool isKnown = own.isFriend(asked.friendId) || own.hasReceivedFriendRequest(asked.friendId);
    // When the blocked list is full, the other is still removed, just not blocked.
    if (isKnown && asked.block && own.blockedIds.size() < mostBlocked) own.blockedIds.insert(asked.friendId);
    part(tx, tx.userId(), asked.friendId);
    return {};
}

// A request that was accepted or withdrawn meanwhile is none any more.
FriendCommandResult declineRequest(Transaction& tx, const PartWithFriendParams& asked) {
    // Without this check, declining a request that was accepted meanwhile would end the new
    // friendship.
    return friendsOf(tx, tx.userId()).hasReceivedFriendRequest(asked.friendId) ? partWith(tx, asked)
                                                                               : FriendCommandResult();
}

FriendCommandResult removeAllFriends(Transaction& tx, const Empty&) {
    partWithAll(tx, tx.userId());
    return {};
}

Empty unblock(Transaction& tx, const UnblockFriendRequestParams& asked) {
    FriendData& own = *listOf(tx, tx.userId());
    own.blockedIds.erase(asked.friendId);
    // Without a network only the block is lifted. With one, the other may be added again by
    // addNetworkFriends.
    if (auto* removed = asked.socialNetworkId ? own.removedNetworkFriendIds.find(*asked.socialNetworkId) : nullptr)
        removed->erase(asked.socialNetworkUserId);
    return {};
}

void forgetEverybody(Transaction& tx, const std::string& userId) {
    partWithAll(tx, userId);
    // The copied vector keeps the requests alive: dropRequests erases them from the list while it
    // still reads the id that it was given from one of them.
    for (const auto& request : std::vector(friendsOf(tx, userId).messages)) dropRequests(tx, userId, request->userId);
}

void onDeleted(Transaction& tx, const UserDeleted& event) { forgetEverybody(tx, event.user.id); }

Empty resetFriends(Transaction& tx, const Empty&) {
    // First, so that he also goes from the others' lists; clearing his own alone would leave him
    // there. Blocks and removed network ids go with the clearing.
    forgetEverybody(tx, tx.userId());
    *listOf(tx, tx.userId()) = {};
    return {};
}

// ---- requests ----

// When the computer players whom he has asked will answer.
struct ComputerAnswers {
    static constexpr const char* kind = "computerAnswers";
    std::string id;
    std::optional<Instant> due;
    OrderedMap<std::string, Instant> times;

    // To be called after each change of times. With answers at 12:05 and 12:02, due is 12:02; with
    // none left it is empty.
    void planNext() {
        due.reset();
        for (const auto& [playerId, time] : times) due = std::min(due.value_or(time), time);
    }
    static void describe(TypeDescription<ComputerAnswers>& type) {
        type.field("id", &ComputerAnswers::id)
            .field("due", &ComputerAnswers::due)
            .field("times", &ComputerAnswers::times);
    }
};

template<class Kind>
void noteRequest(Transaction& tx, const std::string& userId, const std::string& otherId) {
    FriendData* const data = listOf(tx, userId);
    // Between an account and a computer player only the account's side is noted.
    if (!data) return;
    const auto request = std::make_shared<Kind>();
    request->userId = otherId;
    request->timestamp = tx.now();
    data->messages.push_back(request);
}

void addRequest(Transaction& tx, const std::string& fromId, const std::string& toId) {
    noteRequest<FriendData::SentFriendRequestMessage>(tx, fromId, toId);
    noteRequest<FriendData::ReceivedFriendRequestMessage>(tx, toId, fromId);
}

FriendCommandResult acceptRequest(Transaction& tx, const FriendParams& asked) {
    // Accepting twice is no error: the second time there is nothing left to do.
    if (areFriends(tx, tx.userId(), asked.friendId)) return {};
    require(friendsOf(tx, tx.userId()).hasReceivedFriendRequest(asked.friendId), "NO_SUCH_REQUEST");
    befriend(tx, tx.userId(), asked.friendId, Source::ingame, Source::ingame);
    return {};
}

// Two who ask each other are friends.
FriendCommandResult sendRequest(Transaction& tx, const FriendParams& asked) {
    const std::string &self = tx.userId(), &other = asked.friendId;
    // Oneself, and ids that belong to neither a computer player nor an account, are turned away
    // before a list is touched.
    require(other != self && (computerOf(tx, other) || tx.findUser(other)), "UNKNOWN_USER");
    const FriendData &own = friendsOf(tx, self), &theirs = friendsOf(tx, other);
    if (own.isFriend(other) || own.hasSentFriendRequest(other)) return {};
    // Comes before the limits below, which are for new requests; befriend checks for room itself.
    if (own.hasReceivedFriendRequest(other)) return acceptRequest(tx, asked);
    const int mostRequests = limitsOf(tx).maxFriendRequests;
    require(!isFull(tx, self), "MAX_FRIENDS_REACHED");
    require(std::ssize(own.sentFriendRequestMessages()) < mostRequests, "MAX_FRIEND_REQUESTS_REACHED");
    require(!theirs.isBlocked(self), "NOT_TAKING_REQUESTS");
    const auto unanswered = theirs.receivedFriendRequestMessages();
    // The sender's limit refuses him, but the receiver's makes room. With a limit of 3 and three
    // unanswered, the first of them is dropped from both lists and the new one is added.
    if (std::ssize(unanswered) >= mostRequests) dropRequests(tx, other, unanswered.front()->userId);
    addRequest(tx, self, other);
    if (!computerOf(tx, other)) return {};

    const std::vector<int>& seconds = tx.catalogue().data<FriendRules>().acceptsAfterSeconds;
    ComputerAnswers& answers = tx.open<ComputerAnswers>(self);
    // The table must give two numbers, the bounds of the wait; at() throws if one is missing.
    answers.times.set(other, tx.now() + Duration::fromSeconds(tx.random().range(seconds.at(0), seconds.at(1) + 1)));
    answers.planNext();
    return {};
}

FriendCommandResult cancelRequest(Transaction& tx, const FriendParams& asked) {
    // Asks first, because dropRequests works both ways: without this he could drop a request that
    // the other has sent him.
    if (friendsOf(tx, tx.userId()).hasSentFriendRequest(asked.friendId)) dropRequests(tx, tx.userId(), asked.friendId);
    return {};
}

// Asking the same one again gets the same answer.
void onAnswersDue(Transaction& tx, ComputerAnswers& answers) {
    const std::string& userId = answers.id;
    // Goes through a copy, since answered ones are erased from the original. Those whose time
    // hasn't come stay for planNext.
    for (const auto& [playerId, time] : OrderedMap(answers.times)) {
        if (time > tx.now()) continue;
        answers.times.erase(playerId);
        // He may have withdrawn the request, or they may have become friends.
        if (!friendsOf(tx, userId).hasSentFriendRequest(playerId)) continue;
        dropRequests(tx, userId, playerId);
        // The number from 0 to 99 follows from the two ids alone. With acceptPct at 70, 0 to 69
        // accept and 70 to 99 don't.
        const bool likesHim =
            static_cast<int>(seedOf(playerId + userId) % 100) < tx.catalogue().data<FriendRules>().acceptPct;
        // Only his side is written, as the other keeps no list. If he has no room by now, the
        // request is gone and no friend is added.
        if (likesHim && !isFull(tx, userId)) addFriend(tx, userId, playerId, Source::ingame);
    }
    answers.planNext();
}

void letOpponentAsk(Transaction& tx, const MatchEnded& event) {
    const std::string& opponentId = need(tx.find<Duel>(event.duel.id)).opponentOf(event.user.id).userId;
    if (!computerOf(tx, opponentId) || opponentId == Population::coachId ||
        !isUnlocked(tx, event.user, CueSchoolUnlock::Friends))
        return;
    const FriendRules& rules = tx.catalogue().data<FriendRules>();
    FriendList& list = tx.open<FriendList>(event.user.id);
    const FriendData& data = list.data;
    // Friends aren't counted, since the first test ends the line before the count goes up. With
    // everyNthOpponentAsks at 3, the third, sixth and ninth other computer opponent get this far.
    if (data.isFriend(opponentId) || ++list.computerOpponents % rules.everyNthOpponentAsks != 0) return;
    const bool isKnown = data.isBlocked(opponentId) || data.hasSentFriendRequest(opponentId) ||
                         data.hasReceivedFriendRequest(opponentId);
    // Messages hold both directions, so requests he has sent count as well. If nobody asks now,
    // the turn is used up all the same.
    if (!isKnown && std::ssize(data.friends) + std::ssize(data.messages) < rules.asksUpToFriends)
        addRequest(tx, opponentId, event.user.id);
}

// ---- codes and networks ----

bool isNewcomer(Transaction& tx, const User& user) {
    // The same line is drawn twice: below it he can still get a referrer, and on reaching it he
    // earns that referrer the reward.
    return user.h2hUserData->getTotalTrophies() < limitsOf(tx).numTrophiesUntilReferrerReward;
}

// None if nobody has that code, or its owner has blocked him. It makes friends of strangers, so he can't guess for
// long.
std::optional<std::string> ownerOfCode(Transaction& tx, const std::string& userId, const std::string& code) {
    std::vector<Instant>& wrongCodes = tx.open<FriendList>(userId).wrongCodes;
    // Each wrong try is forgotten an hour after it was typed, so the limit moves along with time.
    std::erase_if(wrongCodes, [&](Instant typed) { return tx.now() >= typed + Duration::fromHours(1); });
    // Before the lookup: at the limit even a right code is refused, and he learns nothing from
    // trying.
    require(wrongCodes.size() < mostWrongCodesAnHour, "TOO_MANY_CODES");
    std::optional<std::string> owner = ownerOf(tx, {SNID::USER_REFERRAL_CODE, code});
    // Someone who is blocked gets the same answer as for a code that doesn't exist, and it counts
    // as a wrong one.
    if (owner && friendsOf(tx, *owner).isBlocked(userId)) owner.reset();
    if (!owner) wrongCodes.push_back(tx.now());
    return owner;
}

FriendCommandResult consumeReferralCode(Transaction& tx, const ConsumeFriendReferralCodeParams& params) {
    User& user = tx.user();
    std::string code = toUpper(params.referralCode);
    // " ab 12" becomes "AB12". The letter is taken as unsigned because isspace isn't defined for
    // negative values.
    std::erase_if(code, [](unsigned char letter) { return std::isspace(letter); });
    const std::optional<std::string> owner = ownerOfCode(tx, user.id, code);
    if (!owner) return {Refusal("INVALID_REFERRAL_CODE").record()};  // a throw would take back the count
    require(*owner != user.id, "SELF_ID");
    if (areFriends(tx, user.id, *owner)) return {};
    befriend(tx, user.id, *owner, Source::AcceptedInvite, Source::Invited);
    std::string& referrer = user.referralUserData->referrerUserId;
    // The first referrer stays. A player who is past being a newcomer still gets the friend, but
    // no referrer.
    if (referrer.empty() && isNewcomer(tx, user)) referrer = *owner;
    return {};
}

// No login is refused because of somebody else's code.
void followInvitation(Transaction& tx, const InvitationFollowed& event) try {
    consumeReferralCode(tx, {event.code});
} catch (const Refusal&) {
}

// A newcomer may also type it where promo codes go.
void takeAsPromoCode(Transaction& tx, const ReferralCodeEntered& event) {
    const User& user = event.user;
    const std::optional<std::string> owner = ownerOfCode(tx, user.id, event.code);
    // Leaves the answer empty, which the one who raised the event takes as an unknown code.
    if (!owner || *owner == user.id) return;
    if (!user.referralUserData->referrerUserId.empty()) {
        event.answer.referralCodeError = Refusal("PREVIOUS_REFERRAL_CODE").record();
    } else if (!isNewcomer(tx, user)) {
        event.answer.referralCodeError = Refusal("MAX_ACCOUNT_AGE_EXCEEDED").record();
    } else {
        // Tested here because befriend would refuse when a list is full. The referrer counts even
        // if no friendship can be made.
        if (!areFriends(tx, user.id, *owner) && !isFull(tx, user.id) && !isFull(tx, *owner))
            befriend(tx, user.id, *owner, Source::AcceptedInvite, Source::Invited);
        // Sets the referrer in his record and puts the same id into the answer.
        event.answer.referralCodeResult = {user.referralUserData->referrerUserId = *owner, {}};
    }
}

// Once the one whom he brought along has shown that he stays.
void rewardReferrer(Transaction& tx, const MatchEnded& event) {
    const std::string& referrerId = event.user.referralUserData->referrerUserId;
    if (referrerId.empty() || isNewcomer(tx, event.user)) return;
    // This runs after each of his matches, and the flag lets it through once. It is set even if
    // the referrer turns out to be gone or past his limit, so there is no second try.
    if (std::exchange(tx.open<FriendList>(event.user.id).hasRewardedReferrer, true)) return;
    User* const referrer = tx.findUser(referrerId);
    // Counts each player whom he brought, paid or not. With a limit of 5, the counts 0 to 4 are
    // paid and the sixth player isn't. No list is opened for a referrer who is gone.
    if (!referrer || tx.open<FriendList>(referrerId).referralRewards++ >= limitsOf(tx).inviteRewardLimit) return;
    const auto grant = std::make_shared<SentReferralRewardGrant>();
    grant->userId = event.user.id;
    Prize prize;
    prize.bag = limitsOf(tx).friendInviteRewardBagType;
    // The bag is chosen by the referrer's own tour, not by that of the player he brought.
    addGrant(tx, *referrer, grant, GrantReason::sentReferralBonus,
             tx.catalogue().rewardOf(prize, highestTour(*referrer)));
}

FriendCommandResult addNetworkFriends(Transaction& tx, const AddNetworkFriendsParams& params) {
    const std::string& self = tx.userId();
    const auto* const offered = params.networkFriends.find(SNID::FACEBOOK);  // the one network that knows friends
    if (!offered) return {};
    const std::optional<NetworkIdentity> own = linkedIdentity(tx, self, SNID::FACEBOOK);
    require(own.has_value(), "NOT_LINKED");
    // Asked once from each side, as either may have a full list, a block or an earlier removal.
    // idThere is the other one's id on the network, the form in which dropFriend keeps removals.
    const auto welcomes = [&](const std::string& userId, const std::string& otherId, const std::string& idThere) {
        const FriendData& data = friendsOf(tx, userId);
        const auto* const removed = data.removedNetworkFriendIds.find(SNID::FACEBOOK);
        return !isFull(tx, userId) && !data.isFriend(otherId) && !data.isBlocked(otherId) &&
               !(removed && removed->contains(idThere));
    };
    for (const std::string& idThere : *offered) {
        const std::optional<std::string> other = ownerOf(tx, {SNID::FACEBOOK, idThere});
        if (!other || *other == self) continue;
        // Passed over, not refused: a refusal by befriend would end the loop and take back the
        // friends added before it.
        if (!welcomes(self, *other, idThere) || !welcomes(*other, self, own->socialNetworkUserId)) continue;
        befriend(tx, self, *other, Source::SocialNetwork, Source::SocialNetwork);
        // After befriend, which writes entries without network ids. Each side keeps the other's
        // id, so that dropFriend can remember it later.
        listOf(tx, self)->friends[*other].networkUserIds.set(SNID::FACEBOOK, idThere);
        listOf(tx, *other)->friends[self].networkUserIds.set(SNID::FACEBOOK, own->socialNetworkUserId);
    }
    return {};
}

Empty referUsers(Transaction& tx, const ReferUsersParams& params) {
    // A set, so an id given twice takes up one place.
    OrderedSet<std::string>& invited = tx.open<FriendList>(tx.userId()).invited;
    for (const std::string& id : params.userIdsReferred)
        if (invited.size() < mostInvited) invited.insert(id);
    return {};
}

Empty countInvitation(Transaction& tx, const Empty&) {
    ++tx.open<FriendList>(tx.userId()).invitationsShared;
    return {};
}

// ---- presets ----

// Who has played for long knows some computer players, has played them, and has gifts from every other one. One more
// asks.
void addOldFriends(Transaction& tx, const PresetApplied& event) {
    const FriendRules& rules = tx.catalogue().data<FriendRules>();
    const int* const count = rules.friendsOfPresets.find(event.name);
    // A preset that the table doesn't name gets no friends.
    if (!count) return;
    User& user = event.user;
    const Population& population = tx.catalogue().population();
    const int coins = tx.catalogue().fees(rules.giftFees, highestTour(user));
    // Runs once more than there are friends: with a count of 4, numbers 0 to 3 become friends and
    // 4 asks.
    for (int number = 0; number <= *count; ++number) {
        // Goes down from his highest tour and starts over: from tour 3, the numbers 0 to 3 take
        // tours 3, 2, 1 and 3. Since number is also the place within the tour, nobody is taken
        // twice from the same one.
        const std::string& id = population.idsOfTour(highestTour(user) - number % highestTour(user)).at(number);
        if (number == *count) return addRequest(tx, id, user.id);
        addFriend(tx, user.id, id, Source::ingame);
        user.clientSettings->oldFriendsList.push_back(id);
        // Made-up results that differ from friend to friend and are the same each time: number 2
        // gets 3 and 1, number 3 gets 1 and 4.
        user.friendChallenge->stats[id] = {number * 5 % 7, number * 3 % 5, 0, 0};
        if (number % 2 == 1) user.giftUserData->pendingGifts.push_back({id, coins, tx.now()});
    }
}

}  // namespace

void FriendRules::describe(TypeDescription<FriendRules>& type) {
    type.field("acceptPct", &FriendRules::acceptPct)
        .field("acceptsAfterSeconds", &FriendRules::acceptsAfterSeconds)
        .field("everyNthOpponentAsks", &FriendRules::everyNthOpponentAsks)
        .field("asksUpToFriends", &FriendRules::asksUpToFriends)
        .field("returnsGiftAfter", &FriendRules::returnsGiftAfter)
        .field("giftFees", &FriendRules::giftFees)
        .field("giftEvery", &FriendRules::giftEvery)
        .field("giftsAtMost", &FriendRules::giftsAtMost)
        .field("friendsOfPresets", &FriendRules::friendsOfPresets);
}

void FriendList::describe(TypeDescription<FriendList>& type) {
    type.field("id", &FriendList::id)
        .field("data", &FriendList::data)
        .field("invited", &FriendList::invited)
        .field("invitationsShared", &FriendList::invitationsShared)
        .field("computerOpponents", &FriendList::computerOpponents)
        .field("referralRewards", &FriendList::referralRewards)
        .field("hasRewardedReferrer", &FriendList::hasRewardedReferrer)
        .field("wrongCodes", &FriendList::wrongCodes);
}

// Looks at the first one's list only, so a computer player must come second: he keeps no list, and
// the answer for him would be no.
bool areFriends(Transaction& tx, const std::string& userId, const std::string& otherId) {
    return friendsOf(tx, userId).isFriend(otherId);
}

void addFriends(Routes& routes, const Catalogue& catalogue) {
    // Asks for the table at the start; the result isn't needed here.
    catalogue.data<FriendRules>();
    routes.topic("friend", friendTopic);
    routes.command<SendFriendRequestCommand>(sendRequest);
    routes.command<CancelFriendRequestCommand>(cancelRequest);
    routes.command<AcceptFriendRequestCommand>(acceptRequest);
    routes.command<DeclineFriendRequestCommand>(declineRequest);
    // Removing and declining both go through partWith, but declining asks first whether the
    // request is still there.
    routes.command<RemoveFriendCommand>(partWith);
    routes.command<RemoveAllFriendsCommand>(removeAllFriends);
    routes.command<UnblockFriendRequestCommand>(unblock);
    routes.command<ConsumeFriendReferralCodeCommand>(consumeReferralCode);
    routes.command<AddNetworkFriendsCommand>(addNetworkFriends);
    routes.command<ReferUsersCommand>(referUsers);
    routes.command<SendAppInviteCommand>(countInvitation);
    routes.command<ResetFriendDataCommand>(resetFriends, {.isForDevelopers = true});
    routes.due<PresenceWatch>(onWatchDue);
    routes.due<ComputerAnswers>(onAnswersDue);
    routes.on<UserLoggedIn>(onLogin);
    routes.on<PresenceChanged>(onPresence);
    routes.on<ClientSettingsChanged>(onSettings);
    routes.on<InvitationFollowed>(followInvitation);
    routes.on<ReferralCodeEntered>(takeAsPromoCode);
    // Both listeners work on the FriendList of the one who played, but on different counts in it.
    routes.on<MatchEnded>(letOpponentAsk);
    routes.on<MatchEnded>(rewardReferrer);
    routes.on<UserDeleted>(onDeleted);
    routes.on<PresetApplied>(addOldFriends);
}

}  // namespace server
