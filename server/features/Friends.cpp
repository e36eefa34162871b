#include "server/features/Friends.h"

#include "engine/types/TypeDescription.h"
#include "game/features/friends/api/FriendTopic.h"
#include "game/online/models/User.h"
#include "server/catalogue/Population.h"
#include "server/core/Events.h"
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

}  // namespace

void FriendList::describe(TypeDescription<FriendList>& type) {
    type.field("id", &FriendList::id).field("data", &FriendList::data);
}

bool areFriends(Transaction& tx, const std::string& userId, const std::string& otherId) {
    return friendsOf(tx, userId).isFriend(otherId);
}

void addFriends(Routes& routes) {
    routes.topic("friend", friendTopic);
    routes.on<UserLoggedIn>(tellPresence);
}

}  // namespace server
