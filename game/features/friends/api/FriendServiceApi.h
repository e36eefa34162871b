// The player's friends, the requests that are open, and who is online. The server owns all of it: an action changes
// nothing here, and its outcome comes with the next `FriendDataUpdatedEvent`.
#pragma once
#include <functional>

#include "engine/async/Promise.h"
#include "game/core/events/EventHubChannel.h"
#include "game/features/friends/api/FriendChallengeUserData.h"
#include "game/features/friends/api/FriendCommands.h"
#include "game/features/friends/api/FriendTopic.h"

using PresenceInfos = OrderedMap<std::string, FriendPresenceUpdatedMessage::PresenceInfo>;

struct FriendDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const FriendData> updatedFriendData;
};
struct FriendPresenceUpdatedEvent : EventHubEvent {
    std::shared_ptr<const PresenceInfos> updatedPresenceInfo;  // of all, and the service's own map
};
// People whom the player had invited have become his friends. For a late subscriber there are none.
struct AcceptedInviteUpdateEvent : EventHubEvent {
    std::vector<std::string> acceptedInviteFriends;
};
// On the event bus.
struct FriendChallengeStatsUpdatedEvent {
    UpdatedFriendChallengeStats updatedFriendChallengeStats;
};

struct SocialNetworkFriendInfo {
    NetworkIdentity networkIdentity;
    std::string name = "UNKNOWN", profilePictureUrl = "";
};

// Knows the player's friends on one social network.
class IFriendsProvider {
public:
    virtual ~IFriendsProvider() = default;
    virtual SNID getSocialNetwork() const = 0;
    virtual Promise<std::vector<SocialNetworkFriendInfo>> getSocialNetworkFriends() = 0;
    virtual bool isEnabled() const = 0;
};

class IFriendLoginSubscription {
public:
    virtual ~IFriendLoginSubscription() = default;
    virtual std::vector<std::string> getLoginsAndMarkSeen() = 0;
    virtual void unsubscribe() = 0;
};

class FriendServiceApi {
public:
    using Messages = std::vector<std::shared_ptr<FriendData::Message>>;
    using Refusal = std::optional<ServiceException>;  // none: the server has done it
    virtual ~FriendServiceApi() = default;

    // ---- social networks ----

    virtual void registerProvider(std::shared_ptr<IFriendsProvider> provider) = 0;  // throws for a network's second
    virtual Promise<std::vector<SocialNetworkFriendInfo>> getSocialNetworkFriends() = 0;  // on that of this login
    virtual OrderedSet<SNID> getEnabledSocialNetworks() const = 0;

    // ---- how things stand: all empty before the first push, and a reference holds until the next ----

    virtual bool isFriend(const std::string& friendId) const = 0;
    virtual const OrderedMap<std::string, FriendData::Friend>& getFriends() const = 0;
    virtual const Messages& getMessages() const = 0;
    virtual const PresenceInfos& GetCurrentPresenceInfos() const = 0;
    virtual Messages getSentFriendRequestMessages() const = 0;
    virtual std::vector<std::string> getFriendUserIds() const = 0;
    virtual bool hasMessagesFromUser(const std::string& userId) const = 0;  // sent or received
    virtual bool hasReceivedFriendRequestFromUser(const std::string& userId) const = 0;
    virtual bool hasSentFriendRequestToUser(const std::string& userId) const = 0;

    // ---- actions ----

    virtual Promise<> sendAppInvite() = 0;
    virtual Promise<Refusal> sendFriendRequest(const std::string& friendId) = 0;
    virtual Promise<Refusal> cancelFriendRequest(const std::string& friendId) = 0;
    virtual Promise<Refusal> acceptFriendRequest(const std::string& friendId) = 0;
    virtual Promise<Refusal> declineFriendRequest(const std::string& friendId, bool block) = 0;
    virtual Promise<Refusal> removeFriend(const std::string& friendId, bool block) = 0;
    virtual Promise<Refusal> removeAllFriends() = 0;
    virtual Promise<> unblockFriendRequest(const std::string& friendId, std::optional<SNID> socialNetworkId,
                                           const std::string& socialNetworkUserId) = 0;
    virtual Promise<Refusal> consumeFriendReferralCode(const std::string& referralCode) = 0;
    virtual Promise<FriendCommandResult> addNetworkFriends(
        OrderedMap<SNID, std::vector<std::string>> networkFriends) = 0;

    // ---- what he hasn't seen yet ----

    // Calls back when friends have come online, for each at most once in half an hour. It lasts while it is kept.
    [[nodiscard]] virtual std::shared_ptr<IFriendLoginSubscription> subscribeForFriendLogin(
        std::function<void()> loginNotifyCallback) = 0;
    virtual OrderedMap<std::int64_t, std::string> getNewFriendRequests() const = 0;  // senders, by time in Unix ticks
    virtual void clearNewFriendsRequestList() = 0;
    virtual std::vector<FriendData::Friend> getNewFriends() const = 0;
    virtual void clearNewFriendsList() = 0;
};
