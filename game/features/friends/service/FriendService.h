// Follows the topic of friends, marks what is new in the player's settings, and sends his requests.
#pragma once
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/online/FeatureService.h"

// A declaration is enough, as the header merely holds weak pointers to it; the class is defined
// beside the service's methods.
class FriendLoginSubscription;

// Answers from its last copy of the friend data and never asks the server for it. Before the first
// push the getters behave as if he had no friends and no requests.
class FriendService : public FeatureService, public FriendServiceApi {
public:
    FriendService();

    // Throws when the network already has a provider; the first one stays.
    void registerProvider(std::shared_ptr<IFriendsProvider> provider) override;
    Promise<std::vector<SocialNetworkFriendInfo>> getSocialNetworkFriends() override;
    OrderedSet<SNID> getEnabledSocialNetworks() const override;

    bool isFriend(const std::string& friendId) const override { return data().isFriend(friendId); }
    // The reference points into the current copy, which the next push may destroy. Use it at once,
    // or take the ids from getFriendUserIds, which returns its own vector.
    const OrderedMap<std::string, FriendData::Friend>& getFriends() const override { return data().friends; }
    const Messages& getMessages() const override { return data().messages; }
    // Unlike the friends, this map is changed in place, so the reference stays valid as long as
    // the service, but its contents move on.
    const PresenceInfos& GetCurrentPresenceInfos() const override { return *presence; }
    Messages getSentFriendRequestMessages() const override { return data().sentFriendRequestMessages(); }
    std::vector<std::string> getFriendUserIds() const override;
    bool hasMessagesFromUser(const std::string& userId) const override;
    bool hasReceivedFriendRequestFromUser(const std::string& userId) const override;
    bool hasSentFriendRequestToUser(const std::string& userId) const override;

    Promise<> sendAppInvite() override;
    Promise<Refusal> sendFriendRequest(const std::string& friendId) override;
    Promise<Refusal> cancelFriendRequest(const std::string& friendId) override;
    Promise<Refusal> acceptFriendRequest(const std::string& friendId) override;
    Promise<Refusal> declineFriendRequest(const std::string& friendId, bool block) override;
    Promise<Refusal> removeFriend(const std::string& friendId, bool block) override;
    Promise<Refusal> removeAllFriends() override;
    Promise<> unblockFriendRequest(const std::string& friendId, std::optional<SNID> socialNetworkId,
                                   const std::string& socialNetworkUserId) override;
    Promise<Refusal> consumeFriendReferralCode(const std::string& referralCode) override;
    Promise<FriendCommandResult> addNetworkFriends(OrderedMap<SNID, std::vector<std::string>> networkFriends) override;

    std::shared_ptr<IFriendLoginSubscription> subscribeForFriendLogin(
        std::function<void()> loginNotifyCallback) override;
    OrderedMap<std::int64_t, std::string> getNewFriendRequests() const override;
    void clearNewFriendsRequestList() override;
    std::vector<FriendData::Friend> getNewFriends() const override;
    void clearNewFriendsList() override;

private:
    const FriendData& data() const;
    // Must run before anything can read the new friends; it replaces the whole copy and never
    // merges.
    void handleFriendData(std::shared_ptr<const FriendData> next);
    void updateNewFriends();
    void updateNewFriendsRequests();
    void handlePresence(const PresenceInfos& updated);
    void handleLogin();
    void consumeLinkedCode(const std::string& code);
    void offerNetworkFriendsOnce();
    Task<> fetchNames();
    bool isKnownOrRemoved(const NetworkIdentity& identity) const;

    std::shared_ptr<const FriendData> cachedFriendData;  // none before the first push
    // The pointer is const, the map isn't. Presence events carry this same pointer, so a listener
    // who keeps it sees later updates as well.
    const std::shared_ptr<PresenceInfos> presence = std::make_shared<PresenceInfos>();
    OrderedMap<SNID, std::shared_ptr<IFriendsProvider>> providers;
    // Expired entries are swept out on the next presence update.
    std::vector<std::weak_ptr<FriendLoginSubscription>> loginSubscribers;
    // Once true, both stay true for the life of the service.
    bool isLoggedIn = false, hasOfferedNetworkFriends = false;
};
