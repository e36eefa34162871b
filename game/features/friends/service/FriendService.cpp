/*
 * Keeps the latest friend data and presence that the server pushes, and answers questions about
 * friends from that copy. New friend data is compared with the old, stored, noted in the client
 * settings and then announced, in that order; presence goes through the login subscriptions before
 * it is announced. The actions send commands and leave the copy alone, so a change shows up only
 * when a push brings it. Friends from a social network are offered to the server once, after both
 * the login and the first friend data have arrived, in whichever order.
 */
#include "game/features/friends/service/FriendService.h"

#include "engine/types/EnumName.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/online/CommandResults.h"
#include "game/online/Current.h"
#include "game/online/accounts/AuthServiceApi.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

// Collects the friends who came online for one listener until he fetches them. The service feeds
// it through setUserStatus but holds it weakly, so it lives as long as the listener keeps it.
class FriendLoginSubscription : public IFriendLoginSubscription {
public:
    using Updates = std::vector<std::pair<std::string, bool>>;  // who, and whether he is connected

    explicit FriendLoginSubscription(std::function<void()> callback) : loginNotifyCallback(std::move(callback)) {}

    // Empties the set while reading it, so a login is handed out once.
    std::vector<std::string> getLoginsAndMarkSeen() override {
        const OrderedSet<std::string> logins = std::exchange(notifyForFriends, {});
        return {logins.begin(), logins.end()};
    }
    // Just sets a flag: the object stays in the service's list until its last owner lets go, and
    // updates are ignored until then.
    void unsubscribe() override { isSubscribed = false; }

    // Calls back at most once for a batch, after the whole of it has been worked through, so the
    // listener can fetch all its logins together. Someone who goes offline before he was fetched
    // is taken out again.
    void setUserStatus(const Updates& updates) {
        if (!isSubscribed) return;
        bool hasNews = false;
        for (const auto& [userId, connected] : updates) {
            if (connected && !wasReportedLately(userId)) {
                lastChecked.set(userId, TimeUtil::now());
                hasNews |= notifyForFriends.insert(userId);
            } else {
                notifyForFriends.erase(userId);
            }
        }
        if (hasNews) loginNotifyCallback();
    }

private:
    static constexpr int minutesBetweenReports = 30;

    // The half hour runs from the last report, not from the last connection, as a suppressed login
    // doesn't touch lastChecked. Reported at 12:00, a friend who returns at 12:10 stays
    // unreported; when he returns at 12:31 he is reported again. Exactly 30 minutes still counts
    // as lately.
    bool wasReportedLately(const std::string& userId) const {
        const Instant* const last = lastChecked.find(userId);
        return last && *last >= TimeUtil::now() - Duration::fromMinutes(minutesBetweenReports);
    }

    const std::function<void()> loginNotifyCallback;
    OrderedSet<std::string> notifyForFriends;
    OrderedMap<std::string, Instant> lastChecked;
    bool isSubscribed = true;
};

static constexpr float secondsBeforeNames = 3;

FriendService::FriendService() {
    // The lambda builds the event from the current state. Before the first friend data it gives
    // nothing, so a listener can't mistake "not known yet" for "no friends".
    publishes<FriendDataUpdatedEvent>([this] {
        return cachedFriendData ? std::optional(FriendDataUpdatedEvent{{}, cachedFriendData}) : std::nullopt;
    });
    publishes<FriendPresenceUpdatedEvent>([this] { return FriendPresenceUpdatedEvent{{}, presence}; });
    publishes<AcceptedInviteUpdateEvent>(
        [this] { return cachedFriendData ? std::optional(AcceptedInviteUpdateEvent()) : std::nullopt; });

    onPush<FriendTopic, FriendDataUpdatedMessage>([this](const FriendDataUpdatedMessage& message) {
        // A message without data leaves the old copy in place.
        if (message.updatedFriendData) handleFriendData(message.updatedFriendData);
    });
    onPush<FriendTopic, FriendPresenceUpdatedMessage>(
        [this](const FriendPresenceUpdatedMessage& message) { handlePresence(message.updatedPresenceInfo); });
    onSideband(&SidebandData::updatedFriendChallengeStats, [](User& user, const auto& updated) {
        if (updated->first.empty()) return;
        user.friendChallenge->stats.set(updated->first, updated->second);
        announce(FriendChallengeStatsUpdatedEvent{*updated});
    });
    subscribe<TavUserLoginEvent>([this](const TavUserLoginEvent&) { handleLogin(); });
}

// ---- pushes ----

void FriendService::handleFriendData(std::shared_ptr<const FriendData> next) {
    // Has to be worked out before cachedFriendData is replaced, because isFriend looks in the old
    // copy. With A cached and A and an invited B arriving, the result is B. The very first data
    // has nothing to compare with, so no one counts as accepted then.
    std::vector<std::string> accepted;
    for (const auto& [id, one] : next->friends)
        if (cachedFriendData && !isFriend(id) && one.source == FriendData::Friend::Source::Invited)
            accepted.push_back(id);
    cachedFriendData = std::move(next);

    if (!accepted.empty()) publish(AcceptedInviteUpdateEvent{{}, accepted});
    // The lists of what is new live in the client settings, which are touched only with a user
    // present. They are updated before the event goes out, so its listeners read the new state.
    if (currentUser()) {
        updateNewFriends();
        updateNewFriendsRequests();
    }
    republish<FriendDataUpdatedEvent>();
    offerNetworkFriendsOnce();
    fetchNames().forget();
}

// His list then opens at once. A start has enough to fetch without them.
Task<> FriendService::fetchNames() {
    // Unscaled time runs on when the game's time is slowed or stopped, and lifeToken ties the wait
    // to the life of the service.
    co_await seconds(secondsBeforeNames, TimeKind::unscaled, lifeToken());
    auto* const users = ServiceLocator::safeGetService<SocialUserServiceApi>();
    if (!users) co_return;
    std::vector<std::string> ids = getFriendUserIds();
    for (const auto& request : data().messages) ids.push_back(request->userId);
    // Both outcomes are ignored: one lookup that fails must not hold up the others.
    for (const std::string& id : ids) users->getSocialUserInfo(id).done(*this, [](const auto&) {}, [] {});
}

// Former friends and requests are forgotten: anybody can make and end them by the thousand.
void FriendService::updateNewFriends() {
    ClientSettings& settings = editableClientSettings();
    // For example, with old friends A and B and now B and C, A is dropped from newFriends if he
    // was there, C is added, and oldFriendsList becomes B and C. As C is then in the old list, the
    // next push doesn't add him twice.
    bool hasChanged = std::erase_if(settings.newFriends, [this](const auto& id) { return !isFriend(id); }) > 0;
    const std::vector<std::string> ids = getFriendUserIds();
    for (const std::string& id : ids)
        if (!holds(settings.oldFriendsList, id)) settings.newFriends.push_back(id);
    // The |= evaluates its right side even when hasChanged is already true. With a
    // short-circuiting || the new list would not be stored in that case, and the same friends
    // would be added again.
    hasChanged |= std::exchange(settings.oldFriendsList, ids) != ids;
    if (hasChanged) saveClientSettings();
}

void FriendService::updateNewFriendsRequests() {
    // Built afresh from the pending requests, so those that ended drop out by themselves. The key
    // is the time in ticks, and the first request with a given time keeps it.
    OrderedMap<std::int64_t, std::string> requests;
    for (const auto& request : data().receivedFriendRequestMessages())
        if (const std::int64_t time = request->timestamp.unixTicks(); !requests.contains(time))
            requests.set(time, request->userId);
    // requests is copied into the settings, not moved, since it is compared with the former value
    // right after. Settings are saved only on a difference.
    if (std::exchange(editableClientSettings().newFriendRequests, requests) != requests) saveClientSettings();
}

void FriendService::handlePresence(const PresenceInfos& updated) {
    FriendLoginSubscription::Updates changes;
    for (const auto& [userId, info] : updated) {
        // Compared before presence is overwritten, as known points into that map. A user seen for
        // the first time counts as a change even when he is offline, and users missing from the
        // update keep their former state.
        const auto* const known = presence->find(userId);
        if (!known || known->connected != info.connected) changes.emplace_back(userId, info.connected);
        presence->set(userId, info);
    }
    std::erase_if(loginSubscribers, [](const auto& subscriber) { return subscriber.expired(); });
    const auto subscribers = loginSubscribers;  // a callback may add one
    // lock() keeps a subscription alive during its callback, even if its owner lets go of it
    // there.
    for (const auto& subscriber : subscribers)
        if (const auto kept = subscriber.lock()) kept->setUserStatus(changes);
    // Sent even when changes is empty, because other parts of a friend's presence may differ.
    republish<FriendPresenceUpdatedEvent>();
}

// ---- after the login ----

void FriendService::handleLogin() {
    isLoggedIn = true;
    // A second login would otherwise add another subscription, and one code would be consumed
    // twice.
    EventHub::instance()->unsubscribe<ReferrerCodeUpdatedEvent>(*this);
    subscribe<ReferrerCodeUpdatedEvent>(
        [this](const ReferrerCodeUpdatedEvent& event) { consumeLinkedCode(event.reffererCode.value_or("")); });
    offerNetworkFriendsOnce();
}

// When it fails the link stays, for a later attempt.
void FriendService::consumeLinkedCode(const std::string& code) {
    if (code.empty()) return;
    const auto clearLink = [](const Refusal& refusal) {
        if (!refusal) service<DeepLinkingServiceApi>().clearDeepLink();
    };
    consumeFriendReferralCode(code).done(*this, clearLink, [] {});
}

void FriendService::offerNetworkFriendsOnce() {
    // The exchange stands last, so the flag is set only when both other conditions hold.
    // handleLogin and handleFriendData both call this: the first to come returns here without
    // using up the one offer, the second makes it. The flag stays set even if the offer fails.
    if (!isLoggedIn || !cachedFriendData || std::exchange(hasOfferedNetworkFriends, true)) return;
    const auto offer = [this](const std::vector<SocialNetworkFriendInfo>& found) {
        // Grouped by network, since the command takes a list of user ids for each one. If
        // everybody found is known or removed, no command is sent.
        OrderedMap<SNID, std::vector<std::string>> offered;
        for (const SocialNetworkFriendInfo& one : found)
            if (const NetworkIdentity& identity = one.networkIdentity; !isKnownOrRemoved(identity))
                offered[identity.socialNetworkId].push_back(identity.socialNetworkUserId);
        if (!offered.empty()) addNetworkFriends(offered).fail(*this, [] {});
    };
    getSocialNetworkFriends().done(*this, offer, [] {});
}

bool FriendService::isKnownOrRemoved(const NetworkIdentity& identity) const {
    for (const auto& [id, one] : getFriends()) {
        const std::string* const idThere = one.networkUserIds.find(identity.socialNetworkId);
        if (idThere && *idThere == identity.socialNetworkUserId) return true;
    }
    // Those he removed count too, or the next offer would bring them back against his will.
    const auto* const removed = data().removedNetworkFriendIds.find(identity.socialNetworkId);
    return removed && removed->contains(identity.socialNetworkUserId);
}

// ---- social networks ----

void FriendService::registerProvider(std::shared_ptr<IFriendsProvider> provider) {
    // Read before the provider is moved into the map.
    const SNID network = provider->getSocialNetwork();
    if (providers.contains(network))
        throw Exception("FriendsProvider already registered for " + std::string(enumName(network)));
    providers.set(network, std::move(provider));
}

Promise<std::vector<SocialNetworkFriendInfo>> FriendService::getSocialNetworkFriends() {
    for (const auto& [network, provider] : providers)
        if (service<AuthServiceApi>().getActiveNetworkId() == network) return provider->getSocialNetworkFriends();
    // Without a provider for the active network the answer is an empty list, not a failure, so
    // callers need no special case.
    return Promise<std::vector<SocialNetworkFriendInfo>>::resolved({});
}

OrderedSet<SNID> FriendService::getEnabledSocialNetworks() const {
    OrderedSet<SNID> enabled;
    for (const auto& [network, provider] : providers)
        if (provider->isEnabled()) enabled.insert(network);
    return enabled;
}

// ---- how things stand ----

const FriendData& FriendService::data() const {
    // Stands in before the first push, so the getters need no null check and simply find no
    // friends and no requests. Being static, it can be returned by reference.
    static const FriendData nobody;
    return cachedFriendData ? *cachedFriendData : nobody;
}

std::vector<std::string> FriendService::getFriendUserIds() const {
    std::vector<std::string> ids;
    for (const auto& [id, one] : getFriends()) ids.push_back(id);
    return ids;
}

bool FriendService::hasMessagesFromUser(const std::string& userId) const {
    return hasReceivedFriendRequestFromUser(userId) || hasSentFriendRequestToUser(userId);
}

bool FriendService::hasReceivedFriendRequestFromUser(const std::string& userId) const {
    return data().hasReceivedFriendRequest(userId);
}

bool FriendService::hasSentFriendRequestToUser(const std::string& userId) const {
    return data().hasSentFriendRequest(userId);
}

// ---- actions ----

Promise<> FriendService::sendAppInvite() { return completionOf(*this, SendAppInviteCommand()); }

// Two things can go wrong: a refusal arrives as the value of the promise, taken from the exception
// field of the result, while a command that fails rejects the promise. Callers must look at both;
// the other actions that return a Refusal work alike.
Promise<FriendService::Refusal> FriendService::sendFriendRequest(const std::string& friendId) {
    return resultOf(*this, SendFriendRequestCommand({friendId}), &FriendCommandResult::exception);
}

Promise<FriendService::Refusal> FriendService::cancelFriendRequest(const std::string& friendId) {
    return resultOf(*this, CancelFriendRequestCommand({friendId}), &FriendCommandResult::exception);
}

Promise<FriendService::Refusal> FriendService::acceptFriendRequest(const std::string& friendId) {
    return resultOf(*this, AcceptFriendRequestCommand({friendId}), &FriendCommandResult::exception);
}

Promise<FriendService::Refusal> FriendService::declineFriendRequest(const std::string& friendId, bool block) {
    return resultOf(*this, DeclineFriendRequestCommand({friendId, block}), &FriendCommandResult::exception);
}

Promise<FriendService::Refusal> FriendService::removeFriend(const std::string& friendId, bool block) {
    return resultOf(*this, RemoveFriendCommand({friendId, block}), &FriendCommandResult::exception);
}

Promise<FriendService::Refusal> FriendService::removeAllFriends() {
    return resultOf(*this, RemoveAllFriendsCommand(), &FriendCommandResult::exception);
}

Promise<> FriendService::unblockFriendRequest(const std::string& friendId, std::optional<SNID> socialNetworkId,
                                              const std::string& socialNetworkUserId) {
    return completionOf(*this, UnblockFriendRequestCommand({friendId, socialNetworkId, socialNetworkUserId}));
}

Promise<FriendService::Refusal> FriendService::consumeFriendReferralCode(const std::string& referralCode) {
    return resultOf(*this, ConsumeFriendReferralCodeCommand({referralCode}), &FriendCommandResult::exception);
}

Promise<FriendCommandResult> FriendService::addNetworkFriends(
    OrderedMap<SNID, std::vector<std::string>> networkFriends) {
    return runCommand(AddNetworkFriendsCommand({std::move(networkFriends)}));
}

// ---- what he hasn't seen yet ----

std::shared_ptr<IFriendLoginSubscription> FriendService::subscribeForFriendLogin(
    std::function<void()> loginNotifyCallback) {
    const auto subscription = std::make_shared<FriendLoginSubscription>(std::move(loginNotifyCallback));
    // Stored as a weak pointer, so the caller must keep the returned one; once he drops it, the
    // callbacks end and handlePresence clears the entry away.
    loginSubscribers.push_back(subscription);
    return subscription;
}

OrderedMap<std::int64_t, std::string> FriendService::getNewFriendRequests() const {
    if (!currentUser()) return {};
    return editableClientSettings().newFriendRequests;
}

void FriendService::clearNewFriendsRequestList() {
    if (!currentUser() || editableClientSettings().newFriendRequests.empty()) return;
    editableClientSettings().newFriendRequests.clear();
    saveClientSettings();
}

std::vector<FriendData::Friend> FriendService::getNewFriends() const {
    if (!currentUser()) return {};
    std::vector<FriendData::Friend> friends;
    // Ids are looked up among the current friends and skipped if missing. Before the first push
    // the list is therefore empty, even when the settings hold new friends.
    for (const std::string& id : editableClientSettings().newFriends)
        if (const FriendData::Friend* const one = getFriends().find(id)) friends.push_back(*one);
    return friends;
}

void FriendService::clearNewFriendsList() {
    if (!currentUser() || editableClientSettings().newFriends.empty()) return;
    // oldFriendsList stays as it is: it is what keeps updateNewFriends from marking the same
    // friends as new again.
    editableClientSettings().newFriends.clear();
    saveClientSettings();
}
