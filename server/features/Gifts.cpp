// Gifts of coins go back and forth between two friends: one sends the first, and accepting one sends the next. The
// limits refuse nothing: they say when a gift can be accepted.
#include "engine/types/TypeDescription.h"
#include "game/features/rewards/api/AcceptAndSendGiftsCommand.h"
#include "game/online/models/RecordHelpers.h"
#include "server/catalogue/Population.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/Friends.h"
#include "server/features/Rewards.h"

namespace server {

namespace {

// Longest list of friends that one command may name. exchangeGifts refuses a longer one as a
// whole, before a gift moves, and repeated ids count too.
constexpr std::size_t mostAtOnce = 200;

// When he accepted his latest gifts. It outlasts friendships, so that starting anew wins nothing.
struct GiftTimes {
    static constexpr const char* kind = "giftTimes";
    std::string id;
    // Oldest first: acceptAndSendBack adds at the end and drops from the front, so about
    // giftsAtMost entries stay.
    std::vector<Instant> accepted;

    static void describe(TypeDescription<GiftTimes>& type) {
        type.field("id", &GiftTimes::id).field("accepted", &GiftTimes::accepted);
    }
};

const FriendRules& rulesOf(Transaction& tx) { return tx.catalogue().data<FriendRules>(); }

// When the receiver may accept a new gift from this sender: the latest of the wished time, one
// pause after this sender's last accepted gift, and the time at which the limit for all friends
// together leaves room.
Instant claimTimeFor(Transaction& tx, const User& receiver, const std::string& senderId, Instant earliest) {
    const GiftUserData& gifts = *receiver.giftUserData;
    const Duration pause = rulesOf(tx).giftEvery.toDuration();
    if (const Instant* last = gifts.acceptedGiftTimestamps.find(senderId)) earliest = std::max(earliest, *last + pause);

    std::vector<Instant> others;
    if (const GiftTimes* times = tx.find<GiftTimes>(receiver.id)) others = times->accepted;
    // Waiting gifts take up places as well. One that has long been ready can be accepted now at
    // the earliest, so it counts as now; with its old time it would seem to free its place too
    // soon.
    for (const GiftEntry& gift : gifts.pendingGifts) others.push_back(std::max(gift.claimTime, tx.now()));
    const std::size_t most = rulesOf(tx).giftsAtMost;
    if (others.size() < most) return earliest;
    std::ranges::sort(others, std::greater());
    // Sorted from newest to oldest, others[most - 1] is the gift whose pause must end before
    // another fits. With giftsAtMost 3, a pause of 24 hours and gifts at 10:00, 12:00 and 15:00,
    // the third newest is that of 10:00, so the new one is ready at 10:00 the next day.
    return std::max(earliest, others[most - 1] + pause);
}

GiftEntry deliver(Transaction& tx, User& receiver, const std::string& senderId, Instant earliest) {
    std::vector<GiftEntry>& pending = receiver.giftUserData->pendingGifts;
    // At most one gift waits from each sender. Another attempt gets the waiting one back, with its
    // coins and claim time unchanged.
    if (const GiftEntry* waiting = firstWhere(pending, &GiftEntry::senderUserId, senderId)) return *waiting;
    const GiftEntry gift{senderId, tx.catalogue().fees(rulesOf(tx).giftFees, highestTour(receiver)),
                         claimTimeFor(tx, receiver, senderId, earliest)};
    pending.push_back(gift);
    return gift;
}

// A computer player needs no coins: he just sends one back.
GiftEntry send(Transaction& tx, User& sender, const std::string& friendId) {
    if (!Population::isComputer(friendId)) return deliver(tx, tx.user(friendId), sender.id, tx.now());
    // The gift in return lands among the sender's own pending gifts. Nothing is stored for the
    // computer player; the entry returned below merely describes what was sent to him, with the
    // same number of coins.
    const GiftEntry back = deliver(tx, sender, friendId, tx.now() + rulesOf(tx).returnsGiftAfter.toDuration());
    return {sender.id, back.coins, tx.now()};
}

GiftResultNode refused(const char* code) { return {Refusal(code).record(), {}, {}}; }

GiftResultNode sendFirst(Transaction& tx, User& user, const std::string& friendId) {
    GiftUserData& gifts = *user.giftUserData;
    if (!areFriends(tx, user.id, friendId)) return refused("NOT_FRIENDS");
    // The insert comes last on purpose: it notes the friend as served, and this happens only if
    // the two checks before it found nothing. It fails by itself if he was noted earlier.
    if (gifts.acceptedGiftTimestamps.contains(friendId) ||
        firstWhere(gifts.pendingGifts, &GiftEntry::senderUserId, friendId) ||
        !gifts.sentInitialGiftUserIds.insert(friendId))
        return refused("GIFT_ALREADY_SENT");
    return {{}, {}, send(tx, user, friendId)};
}

GiftResultNode acceptAndSendBack(Transaction& tx, User& user, const std::string& friendId) {
    GiftUserData& gifts = *user.giftUserData;
    const auto waiting = std::ranges::find(gifts.pendingGifts, friendId, &GiftEntry::senderUserId);
    if (waiting == gifts.pendingGifts.end()) return refused("NO_GIFT");
    if (waiting->claimTime > tx.now()) return refused("GIFT_NOT_READY");
    // Copied before the erase, which ends the life of the entry that waiting points to.
    const GiftEntry gift = *waiting;
    gifts.pendingGifts.erase(waiting);
    // The erase and this time must come before send. If the friend is a computer player, his next
    // gift is delivered to this same user at once: deliver would find the old gift still waiting,
    // and claimTimeFor needs this time to make the new one wait a full giftEvery.
    gifts.acceptedGiftTimestamps.set(friendId, tx.now());
    std::vector<Instant>& accepted = tx.open<GiftTimes>(user.id).accepted;
    accepted.push_back(tx.now());
    if (std::ssize(accepted) > rulesOf(tx).giftsAtMost) accepted.erase(accepted.begin());

    RewardItem coins;
    coins.virtualCoins = gift.coins;
    pay(tx, user, coins);
    // The accepted coins are paid in either case; only the gift sent back needs the friendship.
    if (!areFriends(tx, user.id, friendId)) return {{}, gift, {}};
    return {{}, gift, send(tx, user, friendId)};
}

AcceptAndSendGiftsResult exchangeGifts(Transaction& tx, const AcceptAndSendGiftsParams& asked) {
    require(asked.friendUserIds.size() <= mostAtOnce, "TOO_LARGE");
    AcceptAndSendGiftsResult result;
    int sent = 0;
    for (const std::string& friendId : asked.friendUserIds) {
        // A repeated id keeps its first outcome. Accepting twice would otherwise replace the
        // success with a refusal.
        if (result.giftResults.contains(friendId)) continue;
        // An unknown id is refused for itself alone, and the rest of the list goes on.
        const bool isThere = Population::isComputer(friendId) || tx.findUser(friendId);
        const GiftResultNode outcome =
            isThere ? (asked.initialSend ? sendFirst : acceptAndSendBack)(tx, tx.user(), friendId)
                    : refused("UNKNOWN_USER");
        sent += outcome.sentGift.has_value();
        result.giftResults.set(friendId, outcome);
    }
    // One event for the whole command, with the number of gifts sent, and none if all were
    // refused.
    if (sent > 0) tx.raise(GiftsSent{tx.user(), sent});
    return result;
}

// Clears one user's side; the event comes for each person of the two. Without the note of a first
// gift, a renewed friendship can begin with one again, while GiftTimes stays and still limits when
// it can be accepted.
void forgetGifts(Transaction&, const FriendshipEnded& event) {
    GiftUserData& gifts = *event.user.giftUserData;
    std::erase_if(gifts.pendingGifts, [&](const GiftEntry& gift) { return gift.senderUserId == event.formerFriendId; });
    gifts.acceptedGiftTimestamps.erase(event.formerFriendId);
    gifts.sentInitialGiftUserIds.erase(event.formerFriendId);
}

}  // namespace

void addGifts(Routes& routes) {
    routes.command<AcceptAndSendGiftsCommand>(exchangeGifts);
    routes.on<FriendshipEnded>(forgetGifts);
}

}  // namespace server
