/*
 * Signs the player in to Facebook through the device's social kit and reads names, pictures and
 * friends from the network. A login either proves a token the kit still holds or asks the player,
 * and both ways end in finishLogin, which presents the token to the game server. Lookups of people
 * go through three caches, for which the load methods do the fetching. The login data in authInfo
 * is shared: getLoggedInUser fills it, the friend list takes its key from it, and logout empties
 * it.
 */
#include "game/online/accounts/networks/DeviceFacebookService.h"

#include <sstream>

#include "engine/base/Log.h"
#include "engine/data/DateText.h"
#include "engine/device/Device.h"
#include "engine/net/Url.h"
#include "engine/types/Json.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/errors/Rejected.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/features/friends/api/ReferralServiceApi.h"
#include "game/online/config/LogCommand.h"

namespace {

constexpr const char* UNKNOWN_NAME = "JOHN DOE";
constexpr const char* invalidId = "FacebookService: Invalid facebook id";

// The kit belongs to the device and not to this service, so it may already be started or logged in
// when a new service is built.
SocialNetwork& kit() { return device().socialNetwork; }

// ---- what the network answers ----

struct Picture {
    struct Data {
        std::string url;
        static void describe(TypeDescription<Data>& type) { type.field("url", &Data::url); }
    } data;
    static void describe(TypeDescription<Picture>& type) { type.field("data", &Picture::data); }
};

struct Person {
    std::string id, name;
    Picture picture;
    static void describe(TypeDescription<Person>& type) {
        type.field("id", &Person::id).field("name", &Person::name).field("picture", &Person::picture);
    }
};

struct Paging {
    struct Cursors {
        std::string after;
        static void describe(TypeDescription<Cursors>& type) { type.field("after", &Cursors::after); }
    } cursors;
    std::string next;
    static void describe(TypeDescription<Paging>& type) {
        type.field("cursors", &Paging::cursors).field("next", &Paging::next);
    }
};

struct People {
    std::vector<Person> data;
    Paging paging;
    static void describe(TypeDescription<People>& type) {
        type.field("data", &People::data).field("paging", &People::paging);
    }
    // Appends and doesn't replace, so that loadInvitableFriends can gather several pages in one
    // list.
    void addTo(FacebookServiceApi::Users& users) const {
        for (const Person& person : data) users.push_back({person.id, person.name, person.picture.data.url});
    }
};

template<class Recipients>
struct Invited {
    Recipients to;
    static void describe(TypeDescription<Invited>& type) { type.field("to", &Invited::to); }
};

template<class T>
T read(const SocialAnswer& answer, const std::string& whatFailed) {
    // An answer carries its error as text next to the JSON, so it has to be checked before
    // parsing. Thrown inside a promise's handler, the exception rejects that promise.
    if (!answer.error.empty()) throw Exception(whatFailed + answer.error);
    return fromJson<T>(answer.json);
}

// They come as a list, or as one text with commas.
FacebookServiceApi::Ids recipientsIn(const std::string& json) {
    // The list is tried first. A text such as "12,34" doesn't parse as a list and is split into
    // two ids below. JSON that fits neither form gives no ids, which inviteFriends takes for a
    // cancelled invitation.
    if (const auto listed = tryFromJson<Invited<FacebookServiceApi::Ids>>(json)) return listed->to;
    FacebookServiceApi::Ids ids;
    if (const auto joined = tryFromJson<Invited<std::string>>(json)) {
        std::istringstream text(joined->to);
        // An empty text gives no ids at all, but "12,,34" gives three, the middle one empty.
        for (std::string id; std::getline(text, id, ',');) ids.push_back(id);
    }
    return ids;
}

// Lets the friend service see Facebook's friends as those of one network among others. It has no
// state of its own: whether it is enabled depends on the kit's login at that moment.
class FacebookFriendsProvider : public IFriendsProvider {
public:
    explicit FacebookFriendsProvider(FacebookLayer& facebook) : facebook(facebook) {}

    SNID getSocialNetwork() const override { return SNID::FACEBOOK; }
    bool isEnabled() const override { return facebook.isLoggedIn({}); }
    Promise<std::vector<SocialNetworkFriendInfo>> getSocialNetworkFriends() override {
        // A player without Facebook gets an empty list here, where getUserFriends could reject, so
        // a missing login isn't an error to the friend service.
        if (!isEnabled()) return Promise<std::vector<SocialNetworkFriendInfo>>::resolved({});
        return facebook.getUserFriends().then(facebook, [](const FacebookServiceApi::Users& users) {
            std::vector<SocialNetworkFriendInfo> friends;
            for (const FacebookSocialUser& user : users)
                friends.push_back({{SNID::FACEBOOK, user.socialId}, user.fullName, user.imageUrl});
            return friends;
        });
    }

private:
    FacebookLayer& facebook;  // ends with the friend service, at a reload
};

}  // namespace

// ---- the start ----

template<class V>
DeviceFacebookService::ById<V> DeviceFacebookService::cacheOf(
    Promise<V> (DeviceFacebookService::*load)(const std::string&)) {
    // The three caches differ only in the method that loads a missing value. An entry lives for an
    // hour at most, and each cache keeps up to 100.
    return CacheBuilder<std::string, V>()
        .setMaxTimeToLive(Duration::fromMinutes(60))
        .setMaxEntries(100)
        .setValueLoader([this, load](const std::string& id, Promise<V> promise) {
            settle(promise, (this->*load)(id), [](const V& value) { return value; });
        })
        .build();
}

// If the kit is already running it isn't started again, but onInitComplete still follows, because
// init would otherwise stay pending.
DeviceFacebookService::DeviceFacebookService()
    : socialUserCache(cacheOf(&DeviceFacebookService::loadSocialUser)),
      imageUrlCache(cacheOf(&DeviceFacebookService::loadImageUrl)),
      userFriendsCache(cacheOf(&DeviceFacebookService::loadUserFriends)) {
    (kit().isStarted() ? Promise<>::resolved() : kit().start()).done(*this, [this] { onInitComplete(); });
    // The player may answer the tracking prompt before or after the kit has started.
    // OnAuthorizationRequestDone copes with both orders.
    device().tracking.onAnswered.add(*this, [this](TrackingStatus status) { OnAuthorizationRequestDone(status); });
    if (auto* const friends = ServiceLocator::safeGetService<FriendServiceApi>())
        friends->registerProvider(std::make_shared<FacebookFriendsProvider>(*this));
}

void DeviceFacebookService::onInitComplete() {
    if (kit().isStarted())
        appEventActivatedApp();
    else
        logInfo("DeviceFacebookService: Facebook SDK failed to initialize");
    // An answer that came before the kit was ready is applied now. If the kit didn't start, it
    // simply stays stored.
    if (appTrackingTransparencyUsersResponse) OnAuthorizationRequestDone(*appTrackingTransparencyUsersResponse);
    // Comes after the tracking answer, so that those waiting on init find it already passed to the
    // kit.
    facebookSdkInitPromise.resolve();
}

void DeviceFacebookService::OnAuthorizationRequestDone(TrackingStatus status) {
    // Stored before the checks, so that an early answer isn't lost. With AUTHORIZED before the
    // start, the first call stops at the check below; onInitComplete then calls again, the flag
    // becomes true and the stored answer is cleared.
    appTrackingTransparencyUsersResponse = status;
    const bool isAnswer = status == TrackingStatus::AUTHORIZED || status == TrackingStatus::DENIED;
    // A status that is neither yes nor no leaves the kit's flag as it was, and so does any answer
    // while the kit isn't running.
    if (!isAnswer || !kit().isStarted()) return;
    kit().advertiserTracking = status == TrackingStatus::AUTHORIZED;
    appTrackingTransparencyUsersResponse.reset();
}

// ---- the login ----

bool DeviceFacebookService::isLoggedIn(const std::optional<std::string>& facebookUserId) const {
    // Without an id any login counts; with one it must be that very user. The kit has to be asked
    // first, since the token is read without a check of its own and must be there whenever the kit
    // is logged in.
    return kit().isLoggedIn() && (!facebookUserId || facebookUserId == kit().currentToken->userId);
}

// More than a getter: it copies the kit's token into authInfo, from which getUserFriends later
// takes the id. Without a token it returns what was stored before. The secondary token isn't
// touched, so it survives a refresh.
FBAuthInfo DeviceFacebookService::getLoggedInUser() {
    if (const std::optional<SocialAccessToken>& current = kit().currentToken) {
        authInfo.userId = current->userId;
        authInfo.authToken = current->token;
        authInfo.expirationTimeStamp =
            formatTime(TimeUtil::instantToSystemDateTime(current->expiry), "dd/MM/yyyy HH:mm:ss");
    }
    return authInfo;
}

// A token that the kit still holds counts only if a request gets through with it.
Promise<FBAuthInfo> DeviceFacebookService::login() {
    if (!kit().isLoggedIn()) return fullLogin();
    logInfo("FacebookService: already logged in to fb sdk so auto logging in and checking api access");
    // The second handler belongs to the profile request: if that fails, the player is asked to log
    // in again. A refusal by the game server in finishLogin doesn't lead there but fails the
    // login.
    return getSocialUser(getLoggedInUser().userId)
        .then(*this, [this] { return finishLogin("MinLogIn"); }, [this] { return fullLogin(); });
}

Promise<FBAuthInfo> DeviceFacebookService::fullLogin() {
    return kit().logIn({"public_profile", "user_friends"}).then(*this, [this](const SocialLoginAnswer& answer) {
        // Cancelling has an exception type of its own, so that callers can tell it from a login
        // that went wrong.
        if (answer.isCancelled) throw NonFatalException("User cancelled");
        if (!answer.error.empty()) {
            logInfo("FacebookService: LogInWithReadPermissions failed error=" + answer.error);
            const std::string report =
                "connectToFacebook exception:  login failed: result.Error = '" + answer.error + "'";
            // The report to the server isn't waited for, so the login goes on without regard to
            // it. An error doesn't end the login here either: finishLogin asks the kit whether
            // there is a login and throws if not.
            runCommand(LogCommand({report, TimeUtil::now()})).done();
        }
        return finishLogin("FullLogin");
    });
}

// The last step of both ways to log in. The login type has no effect on what happens; it just
// tells the messages apart.
Promise<FBAuthInfo> DeviceFacebookService::finishLogin(const std::string& loginType) {
    if (!kit().isLoggedIn())
        throw facebookLoginError("FacebookService:finishLogin - failed. Not logged in. loginType = " + loginType);
    // Also refreshes authInfo, which keepToken completes and returns. This copy serves the request
    // below.
    const FBAuthInfo user = getLoggedInUser();
    // The game server's token is kept beside Facebook's own and doesn't replace it, so the result
    // holds both.
    const auto keepToken = [this](const AuthCredentials& upgraded) {
        authInfo.secondaryToken = upgraded.token;
        return authInfo;
    };
    // The real reason goes to the log alone. Callers get the same kind of login error as when the
    // kit holds no login.
    const auto giveUp = [loginType](std::exception_ptr failure) -> FBAuthInfo {
        logInfo("FacebookService: the game server refused the access token. e=" + describeFailure(failure));
        throw facebookLoginError("FacebookService:finishLogin - failed upgrading credentials. loginType = " +
                                 loginType);
    };
    return service<AuthServiceApi>()
        .upgradeAuthCredentials({SNID::FACEBOOK, user.userId, user.authToken})
        .then(*this, keepToken, giveUp);
}

void DeviceFacebookService::logout() {
    kit().logOut();
    // With the id gone, getUserFriends rejects until a login fills it again. The caches aren't
    // emptied; their entries stay until they expire or make room.
    authInfo = {};
}

// ---- people ----

Promise<FacebookSocialUser> DeviceFacebookService::loadSocialUser(const std::string& id) {
    // An empty id would ask for the bare root path, so it is turned down before any request goes
    // out.
    if (id.empty()) return rejectedWith<FacebookSocialUser>(invalidId);
    return kit().get("/" + percentEncode(id)).then(*this, [this, id](const SocialAnswer& answer) {
        const auto person = read<Person>(answer, "Failed to get social details from facebook for " + id + " error = ");
        // The picture comes from its own cache, so it may need a second request or none. If it
        // can't be had, the whole user fails, even though the name is already there.
        return getImageUrl(id).then(*this, [id, name = person.name](const std::string& imageUrl) {
            return FacebookSocialUser{id, name.empty() ? UNKNOWN_NAME : name, imageUrl};
        });
    });
}

Promise<std::string> DeviceFacebookService::loadImageUrl(const std::string& id) {
    if (id.empty()) return rejectedWith<std::string>(invalidId);
    // With the redirect switched off the network answers with JSON that names the picture's
    // address, which is what read expects, and not with the picture itself.
    return kit()
        .get("/" + percentEncode(id) + "/picture?width=256&height=256&redirect=false")
        .then(*this, [](const SocialAnswer& answer) {
            return read<Picture>(answer, "Failed to get image from facebook. error = ").data.url;
        });
}

Promise<FacebookServiceApi::Users> DeviceFacebookService::getUserFriends() {
    // The id comes from authInfo and not from the kit, so getLoggedInUser must have run since the
    // last logout. finishLogin sees to that in every login.
    if (authInfo.userId.empty()) return rejectedWith<Users>("Not connected to Facebook");
    return userFriendsCache->get(authInfo.userId);
}

// Only the first page.
Promise<FacebookServiceApi::Users> DeviceFacebookService::loadUserFriends(const std::string&) {
    // Asks for "me", the owner of the kit's token, and ignores the id, which is just the key in
    // the cache. The two must mean the same person, or one player's friends would be stored under
    // another's id.
    return kit().get("/me/friends?fields=name,id,picture&limit=200").then(*this, [](const SocialAnswer& answer) {
        Users friends;
        read<People>(answer, "Failed to get user friends from facebook for user: ").addTo(friends);
        return friends;
    });
}

// Calls itself for the next page and hands on what it has found so far, so pages of 25 and 10 end
// as one list of 35 in the network's order. If one page fails, the whole result is rejected and
// the earlier pages are lost.
Promise<FacebookServiceApi::Users> DeviceFacebookService::loadInvitableFriends(const std::string& cursor, Users found) {
    // The first call has no cursor and leaves the parameter out. Later cursors come from the
    // network and are escaped to fit into the address.
    const std::string after = cursor.empty() ? "" : "&after=" + percentEncode(cursor);
    return kit()
        .get("/me/invitable_friends?fields=id,name,picture" + after)
        .then(*this, [this, found](const SocialAnswer& answer) {
            const auto page = read<People>(answer, "Error getting invitable friends: ");
            Users all = found;
            page.addTo(all);
            // Both are needed: a last page can still carry a cursor, and following that alone
            // would ask for one page too many.
            const bool hasMore = !page.paging.next.empty() && !page.paging.cursors.after.empty();
            return hasMore ? loadInvitableFriends(page.paging.cursors.after, all) : Promise<Users>::resolved(all);
        });
}

// Works in two ways. With a list the invitation goes to those users; without one the network is
// asked to offer people who don't have the game yet. An empty list isn't the same as none: it sets
// neither recipients nor filter.
Promise<FacebookServiceApi::Ids> DeviceFacebookService::inviteFriends(const std::optional<Users>& users) {
    postAnalytics(AnalyticsName::CLICK_INVITE_FRIENDS);
    SocialInvitation invitation{localized("social.fb-invite-friends-title"), localized("social.fb-invite-friends-body"),
                                users ? "invitereward" : "sentReferralReward"};
    if (!users) invitation.filter = "app_non_users";
    for (const FacebookSocialUser& user : users.value_or(Users())) invitation.recipients.push_back(user.socialId);
    return kit().invite(invitation).then(*this, [](const std::string& json) {
        const Ids invited = recipientsIn(json);
        // An answer without recipients is taken as the player having closed the dialog, so the
        // sent event below is posted just for real invitations.
        if (invited.empty()) throw Exception("User Cancelled");
        postAnalytics(AnalyticsName::SOCIAL_FLOW, {{AnalyticsKey::CONTEXT, "invite"},
                                                   {AnalyticsKey::FLOW_DIRECTION, "sent"},
                                                   {AnalyticsKey::ITEM_COUNT, static_cast<int>(invited.size())}});
        auto* const referrals = ServiceLocator::safeGetService<ReferralServiceApi>();
        // Only ids that came as a list are passed on as referrals. Those from a text with commas
        // are counted and returned, but not sent. The call isn't waited for, so its outcome
        // doesn't change the result.
        if (referrals && tryFromJson<Invited<Ids>>(json)) referrals->sendReferUsers(invited).done();
        return invited;
    });
}

void DeviceFacebookService::logAppEvent(SocialAppEvent event) { kit().logAppEvent(event); }
