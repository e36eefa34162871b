/*
 * Describes the friend record for reading and answers questions about its open requests. Sent and
 * received requests share one list and differ only in their dynamic type, so each query first
 * filters that list by type. After a read, a hook removes null messages and copies each friend's
 * key into the friend, since the id is not among the described fields.
 */
#include "game/features/friends/api/FriendData.h"

#include "engine/types/TypeDescription.h"
#include "game/online/models/RecordHelpers.h"

namespace {

// The vector is taken by value, so erasing shrinks a copy and the record keeps its list. The
// messages themselves are shared with the record, not copied, and stay in order.
template<class Kind>
std::vector<std::shared_ptr<FriendData::Message>> ofKind(std::vector<std::shared_ptr<FriendData::Message>> messages) {
    // The cast gives null for the other kind of message, and for a null pointer too, so both are
    // dropped.
    std::erase_if(messages, [](const auto& message) { return !dynamic_cast<Kind*>(message.get()); });
    return messages;
}

}  // namespace

void FriendData::describe(TypeDescription<FriendData>& type) {
    type.field("friends", &FriendData::friends)
        .field("messages", &FriendData::messages)
        .field("blockedIds", &FriendData::blockedIds)
        .field("removedNetworkFriendIds", &FriendData::removedNetworkFriendIds)
        .afterRead(&FriendData::afterRead);
}

void FriendData::Friend::describe(TypeDescription<Friend>& type) {
    type.field("source", &Friend::source)
        .field("networkUserIds", &Friend::networkUserIds)
        .field("createTime", &Friend::createTime);
}

void describe(EnumDescription<FriendData::Friend::Source>& type) {
    using enum FriendData::Friend::Source;
    type.value("Invited", Invited)
        .value("AcceptedInvite", AcceptedInvite)
        .value("SocialNetwork", SocialNetwork)
        .value("ingame", ingame);
}

void FriendData::Message::describe(TypeDescription<Message>& type) {
    type.field("userId", &Message::userId).field("timestamp", &Message::timestamp);
}

void FriendData::SentFriendRequestMessage::describe(TypeDescription<SentFriendRequestMessage>& type) {
    // Adds no fields of its own: the user id and the timestamp are described on the base, and the
    // name tells the variants apart.
    type.variantOf<Message>("SentFriendRequestMessage");
}

void FriendData::ReceivedFriendRequestMessage::describe(TypeDescription<ReceivedFriendRequestMessage>& type) {
    type.variantOf<Message>("ReceivedFriendRequestMessage");
}

std::vector<std::shared_ptr<FriendData::Message>> FriendData::sentFriendRequestMessages() const {
    return ofKind<SentFriendRequestMessage>(messages);
}
std::vector<std::shared_ptr<FriendData::Message>> FriendData::receivedFriendRequestMessages() const {
    return ofKind<ReceivedFriendRequestMessage>(messages);
}

bool FriendData::hasSentFriendRequest(const std::string& friendId) const {
    const auto sent = sentFriendRequestMessages();
    // Looks through the sent requests only, so a request that came from this user doesn't count.
    return firstWhere(sent, &Message::userId, friendId) != nullptr;
}

bool FriendData::hasReceivedFriendRequest(const std::string& friendId) const {
    const auto received = receivedFriendRequestMessages();
    return firstWhere(received, &Message::userId, friendId) != nullptr;
}

void FriendData::afterRead() {
    dropNulls(messages);
    // Bound by reference, because the id must be written into the stored friend and not into a
    // copy.
    for (auto& [id, one] : friends) one.friendId = id;
}
