#include "server/features/Friends.h"

#include "engine/types/TypeDescription.h"
#include "game/features/friends/api/FriendCommands.h"
#include "game/features/friends/api/FriendTopic.h"
#include "game/online/models/User.h"
#include "server/catalogue/Population.h"
#include "server/core/Events.h"
#include "server/core/Identities.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"

namespace server {

namespace {

FriendData friendsOf(Transaction& tx, const std::string& userId) {
    const FriendList* const list = tx.find<FriendList>(userId);
    return list ? list->data : FriendData();
}

TopicState friendTopic(Transaction& tx, const User& user) {
    const auto message = std::make_shared<FriendDataUpdatedMessage>();
    message->updatedFriendData = std::make_shared<FriendData>(friendsOf(tx, user.id));
    return {message};
}

void tellPresence(Transaction& tx, const UserLoggedIn& event) {
    const Population& population = tx.catalogue().population();
    FriendPresenceUpdatedMessage message;
    for (const auto& [id, one] : friendsOf(tx, event.user.id).friends) {
        const ComputerPlayer* const player = population.find(id);
        message.updatedPresenceInfo[id].connected = player ? population.isOnline(*player, tx.now()) : tx.isOnline(id);
    }
    tx.send(event.user.id, "friend", message);
}

using enum FriendData::Friend::Source;

FriendData::Friend& befriend(Transaction& tx, const std::string& userId, const std::string& friendId,
                             FriendData::Friend::Source source) {
    FriendData& data = tx.open<FriendList>(userId).data;
    data.friends.set(friendId, {source, {}, tx.now(), friendId});
    std::erase_if(data.messages, [&](const auto& request) { return request->userId == friendId; });
    return data.friends[friendId];
}

FriendCommandResult consumeReferralCode(Transaction& tx, const ConsumeFriendReferralCodeParams& params) {
    const std::string& self = tx.userId();
    const std::optional<std::string> owner = ownerOf(tx, {SNID::USER_REFERRAL_CODE, params.referralCode});
    require(owner && *owner != self && !friendsOf(tx, *owner).isBlocked(self), "INVALID_REFERRAL_CODE");
    if (areFriends(tx, self, *owner)) return {};
    befriend(tx, self, *owner, AcceptedInvite);
    befriend(tx, *owner, self, Invited);
    return {};
}

FriendCommandResult addNetworkFriends(Transaction& tx, const AddNetworkFriendsParams& params) {
    const std::string& self = tx.userId();
    const auto* const offered = params.networkFriends.find(SNID::FACEBOOK);  // the one network that knows friends
    if (!offered) return {};
    const std::optional<NetworkIdentity> own = linkedIdentity(tx, self, SNID::FACEBOOK);
    require(own.has_value(), "NOT_LINKED");
    const auto welcomes = [&](const std::string& userId, const std::string& otherId, const std::string& idThere) {
        FriendData data = friendsOf(tx, userId);
        return !data.isFriend(otherId) && !data.isBlocked(otherId) &&
               !data.removedNetworkFriendIds[SNID::FACEBOOK].contains(idThere);
    };
    for (const std::string& idThere : *offered) {
        const std::optional<std::string> other = ownerOf(tx, {SNID::FACEBOOK, idThere});
        if (!other || *other == self) continue;
        if (!welcomes(self, *other, idThere) || !welcomes(*other, self, own->socialNetworkUserId)) continue;
        befriend(tx, self, *other, SocialNetwork).networkUserIds.set(SNID::FACEBOOK, idThere);
        befriend(tx, *other, self, SocialNetwork).networkUserIds.set(SNID::FACEBOOK, own->socialNetworkUserId);
    }
    return {};
}

Empty referUsers(Transaction& tx, const ReferUsersParams& params) {
    for (const std::string& id : params.userIdsReferred) tx.open<FriendList>(tx.userId()).invited.insert(id);
    return {};
}

}  // namespace

void FriendList::describe(TypeDescription<FriendList>& type) {
    type.field("id", &FriendList::id).field("data", &FriendList::data).field("invited", &FriendList::invited);
}

bool areFriends(Transaction& tx, const std::string& userId, const std::string& otherId) {
    return friendsOf(tx, userId).isFriend(otherId);
}

void addFriends(Routes& routes) {
    routes.topic("friend", friendTopic);
    routes.command<ConsumeFriendReferralCodeCommand>(consumeReferralCode);
    routes.command<AddNetworkFriendsCommand>(addNetworkFriends);
    routes.command<ReferUsersCommand>(referUsers);
    routes.on<UserLoggedIn>(tellPresence);
}

}  // namespace server
