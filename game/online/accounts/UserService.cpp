/*
 * Logs the player in through one shared promise, then keeps his user object current from pushed
 * sideband data and answers questions about balances, perks and other players. Control runs from
 * loginUser through takeUser and fetchOwnProfile to completeLogin; the login events go out later,
 * when finalizeLogin is called. The shared state is the user pointer, null until the answer to the
 * login arrives, so what can run earlier has to check it. Later pushes change that object, and
 * events tell listeners about part of these changes.
 */
#include "game/online/accounts/UserService.h"

#include "game/core/errors/CrashManager.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/features/season/api/RewardSeasonServiceApi.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/online/accounts/AuthServiceApi.h"
#include "game/online/accounts/SmsCodeServiceApi.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/Store.h"
#include "game/online/net/ConnectionEvents.h"
#include "game/online/net/RequestServiceApi.h"

namespace {

// The account isn't to blame for these, so the player stays signed in.
bool hasPopupOfItsOwn(const std::exception_ptr& failure) {
    using enum RequestErrorCode;
    constexpr RequestErrorCode codes[] = {BACKEND_UNAVAILABLE,       USER_SUSPENDED,   MAINTENANCE_MODE,
                                          TOTAL_USER_LIMIT_EXCEEDED, UPGRADE_REQUIRED, VERSION_NOT_SUPPORTED,
                                          DISK_FULL};
    // A failure with no RequestException in it gives null here and so counts as one without a
    // popup. In handleLoginFailure that means a logout, unless the login was cancelled.
    const RequestException* const refusal = RequestException::findIn(failure);
    return refusal && std::ranges::count(codes, refusal->errorCode) > 0;
}

// Changes just the name and the picture of the existing object, so whoever holds the user sees the
// new values. Both the login and the later social info event come through here.
void takeProfile(User& user, const SocialUserInfo& profile) {
    user.username = profile.name;
    user.profilePicURL = profile.imageUrl;
}

// 1 for a player without the pass.
float passPerk(const std::shared_ptr<User>& user, float (RewardSeasonServiceApi::*perk)() const) {
    const auto* const seasons = ServiceLocator::safeGetService<RewardSeasonServiceApi>();
    const bool hasPass = user && user->rewardSeason->activeEntry && user->rewardSeason->activeEntry->boughtSeasonPass;
    // A missing season service counts like a missing pass, so callers can ask at any time, even
    // before the login, when the user is null.
    const float factor = hasPass && seasons ? (seasons->*perk)() : 1;
    // Both callers divide by this factor, so a zero or a negative perk must not get out. It turns
    // into 1, which leaves their value as it is.
    return factor > 0 ? factor : 1;
}

}  // namespace

// Everything is set up before anybody has logged in, so a handler can run while the user is still
// null.
UserService::UserService() {
    buildSummaryCache();
    declareEvents();
    followSideband();
    subscribe<ServerTimeOffsetUpdatedEvent>([](const auto& event) {
        TimeUtil::setCurrentServerTimeOffsetAndLatency(event.serverTimeOffset, event.roundTripLatency);
    });
    subscribe<CurrentUserSocialInfoUpdatedEvent>([this](const auto& event) {
        // The event can come before the login or without any info. In both cases there is nothing
        // to copy, and it is dropped.
        if (user && event.socialUserInfo) takeProfile(*user, *event.socialUserInfo);
    });
}

void UserService::buildSummaryCache() {
    // Takes a whole set of ids, so lookups of several players can share one command. The promise
    // gets the summaries out of the answer, not the answer itself.
    const auto fetch = [this](const OrderedSet<std::string>& ids, const auto& promise) {
        settle(promise, runCommand(UserSummaryCommand({std::vector(ids.begin(), ids.end())})),
               [](const UserSummaryResult& result) { return result.userSummaries; });
    };
    // A summary may be up to five minutes old, and at most 100 are kept. Where a change has to
    // show sooner, invalidateUserSummaryCache must be called.
    userSummaryCache = CacheBuilder<std::string, std::shared_ptr<UserSummary>>()
                           .setMaxTimeToLive(Duration::fromMinutes(5))
                           .setMaxEntries(100)
                           .setBatchLoader(fetch, 0.2f, 8)
                           .build();
}

void UserService::declareEvents() {
    publishesLatest<UserLoginEvent>();
    publishesLatest<TavUserLoginEvent>();
    publishesOfUser<GlobalProgressUpdatedEvent>(
        [](User& user) { return GlobalProgressUpdatedEvent{{}, user.globalProgress}; });
    publishesOfUser<PinsEarnedUpdatedEvent>(
        [](User& user) { return PinsEarnedUpdatedEvent{{}, user.numberOfPinsEarned}; });
    publishesOfUser<TargetAdsConsentStateUpdatedEvent>(
        [](User& user) -> std::optional<TargetAdsConsentStateUpdatedEvent> {
            const TargetedAdsConsentState& consent = *user.targetedAdsConsentState;
            // While the privacy policy still has to be shown there is no choice to report, so no
            // event is built. Listeners must not take that silence for a refusal.
            if (consent.needToShowPrivacyPolicy()) return std::nullopt;
            return TargetAdsConsentStateUpdatedEvent{{}, consent.consentedToTargetedAds()};
        });
}

// Handlers come in two forms. With a member pointer they get the value of that one field; without
// it they get the whole sideband and pick out what they need.
void UserService::followSideband() {
    onSideband(&SidebandData::globalProgress,
               [this](User&, const auto& progress) { handleGlobalProgressSidebandData(*progress); });
    // The pushed number is the new total and replaces the old one; it isn't added to it.
    onSideband(&SidebandData::pinsEarned, [this](User& user, int pins) {
        user.numberOfPinsEarned = pins;
        republish<PinsEarnedUpdatedEvent>();
    });
    // The three store fields come independently of each other. One that is absent leaves the
    // store's value as it was, so absent doesn't mean empty.
    onSideband([](User& user, const SidebandData& sideband) {
        if (sideband.storePurchaseContext) user.store->purchaseContext = *sideband.storePurchaseContext;
        if (sideband.storeItemsPurchased) user.store->itemsPurchased = *sideband.storeItemsPurchased;
        if (sideband.dailyCuesPurchased) user.store->dailyCuesPurchased = *sideband.dailyCuesPurchased;
    });
    onSideband(&SidebandData::targetedAdsConsentState, [this](User& user, const auto& consent) {
        // The whole consent object is replaced, but an event goes out only if the push holds a
        // choice. A false choice is published too, because the test asks whether there is a value
        // and not which one.
        user.targetedAdsConsentState = consent;
        if (consent->allow) publish(TargetAdsConsentStateUpdatedEvent{{}, *consent->allow});
    });
    // What other screens show of the player may have changed with any push, so his cached summary
    // is dropped and the next getUserSummary loads it again.
    onSideband([this](User& user, const SidebandData&) { invalidateUserSummaryCache(user.id); });
}

// In place: screens hold the user's object.
void UserService::handleGlobalProgressSidebandData(const GlobalProgress& progress) {
    // Has to be worked out before the assignment below, which overwrites the old balance. Going
    // from 50 to 30 counts as spending; 50 to 50 or 50 to 80 doesn't.
    const bool hasSpent = progress.premium < user->globalProgress->premium;
    *user->globalProgress = progress;
    republish<GlobalProgressUpdatedEvent>();
    if (hasSpent)
        GameAnalyticsUtils::sendUniqueTimeBasedAnalyticsEventIfNecessary(AnalyticsName::SPENT_PREMIUM_CURRENCY_D1);
}

// ---- the login ----

Promise<UserLoginData> UserService::loginUser(std::optional<std::string> referralCode) {
    // A login that is pending or done is shared by all callers, and the referral code of such a
    // later call is dropped. Only after a rejection does a new call send a new command.
    if (userPromise && userPromise->state() != PromiseState::rejected) return *userPromise;
    userPromise = runCommand(UserLoginCommand({std::move(referralCode)}))
                      .then(*this, [this](const UserLoginResult& result) { return takeUser(result); })
                      .then(
                          *this, [this] { return UserLoginData{user}; },
                          [this](std::exception_ptr failure) -> UserLoginData {
                              // The failure is handled here once, for all who share the promise,
                              // and then thrown again. Without the rethrow the callers would see a
                              // login that succeeded.
                              handleLoginFailure(failure);
                              std::rethrow_exception(failure);
                          });
    return *userPromise;
}

// The user is there from this moment on, so that the pushes behind the answer find him.
Promise<> UserService::takeUser(const UserLoginResult& result) {
    // Throwing here takes the same way as a refused request: the promise is rejected and
    // handleLoginFailure runs.
    if (!result.user) throw Exception("The answer to the login holds no user");
    user = result.user;
    user->isNewUser = result.isNewUser;
    user->targetedAdsConsentState->targetedAdsConsentCode = result.targetedAdsConsentCode;
    user->countryCodeIso2 = result.countryCode;
    // The real name isn't known yet. A crash from here on is already tied to the user's id, and
    // fetchOwnProfile replaces the placeholder as soon as the name is there.
    CrashManager::setUsername(user->id, "**retrieving**");
    if (result.resetCache && AssetManager::instanceValid()) AssetManager::instance()->deleteDownloadedAssets();
    // The result is captured by value, because the reference may be gone when the profile arrives.
    // Returning this promise makes the login wait for the profile.
    return fetchOwnProfile().then(*this, [this, result] { completeLogin(result); });
}

Promise<> UserService::fetchOwnProfile() {
    auto* const profiles = ServiceLocator::safeGetService<SocialUserServiceApi>();
    // Without the social service the login goes on, and the user keeps the name and picture that
    // came with the login answer.
    if (!profiles) return Promise<>::resolved();
    return profiles->getMySocialUserInfo().then(*this, [this](const SocialUserServiceApi::OwnInfo& own) {
        // A profile without a name fails the whole login, not just this step, since loginUser's
        // chain waits for this promise.
        if (!own.first || own.first->name.empty()) throw Exception("Social user info not found");
        takeProfile(*user, *own.first);
        CrashManager::setUsername(user->id, user->username);
    });
}

void UserService::completeLogin(const UserLoginResult& result) {
    service<ConnectionServiceApi>().setMaintenanceWindowId(result.maintenanceWindowId);
    if (auto* const codes = ServiceLocator::safeGetService<SmsCodeServiceApi>())
        codes->setUserAccountVerificationStatus(user->id, result.accountVerificationStatus);
    // Comes last, so that those waiting on whenLoggedIn find the profile, the maintenance window
    // and the verification status already set.
    loggedIn.resolve();
}

void UserService::handleLoginFailure(const std::exception_ptr& failure) {
    if (hasPopupOfItsOwn(failure)) {
        // Nobody is logged out on this branch; the flag tells others, through
        // isHandlingLoginFailure, that this failure is being dealt with.
        handlingLoginError = true;
    } else if (auto* const auth = ServiceLocator::safeGetService<AuthServiceApi>()) {
        // A cancelled login says nothing against the account, so the sign-in stays. Any other
        // failure that gets here ends it.
        if (!failureAs<CancelledException>(failure)) auth->logout(false).done();
    }
}

// A step of its own, for the caller to take once the user is there. Before that it throws, since
// the events would carry a null user.
void UserService::finalizeLogin() {
    if (!user) throw Exception("Nobody has logged in");
    publish(UserLoginEvent{{}, user});
    publish(TavUserLoginEvent{{}, user});
    // The consent is built from the user, so it can't go out before there is one. It follows the
    // login events, so listeners have heard of the user by then.
    republish<TargetAdsConsentStateUpdatedEvent>();
}

// ---- what he has ----

std::optional<std::string> UserService::getUserId() const { return user ? std::optional(user->id) : std::nullopt; }

std::int64_t UserService::getCurrency(CurrencyType type) const {
    // Before the login, and for a type not listed below, the balance is 0. A caller can't tell
    // this from an empty purse.
    if (!user) return 0;
    const GlobalProgress& balances = *user->globalProgress;
    switch (type) {
        case CurrencyType::Premium:
            return balances.premium;
        case CurrencyType::Virtual:
            return balances.virtualCoins;
        case CurrencyType::Tickets:
            return balances.tickets;
        case CurrencyType::TicketMax:
            return balances.ticketMax;
        case CurrencyType::TicketsH2H:
            return balances.ticketsH2H;
        case CurrencyType::TicketsBattle:
            return balances.ticketsBattle;
        case CurrencyType::TicketsTournament:
            return balances.ticketsTournament;
        case CurrencyType::CheckpointChallengeToken:
            return balances.checkpointChallengeToken;
        case CurrencyType::LuckyShots:
            // The first number is widened before the addition, so the sum is formed in 64 bits and
            // can't overflow an int. Two free shots and three paid ones give 5.
            return std::int64_t{user->luckyShotUserData->freeShotsRemaining} +
                   user->luckyShotUserData->paidShotsRemaining;
        default:
            return 0;
    }
}

// The perk lowers the goal, and the cast cuts off the fraction: 100 pins with a perk of 1.5 make
// 66.67, so 66 are required. Unlike getCurrency this has no fallback and throws until the game
// data is there.
int UserService::getPinsRequired() const {
    const auto data = currentGameData();
    if (!data) throw Exception("The global game data hasn't come yet");
    return static_cast<int>(static_cast<float>(data->pinsEarnedRequired()) /
                            passPerk(user, &RewardSeasonServiceApi::getPinPerkMult));
}

Duration UserService::getDurationToOpenBag(Duration usual) const {
    const float perk = passPerk(user, &RewardSeasonServiceApi::getOpenBagPerkMult);
    // Without a perk the duration is returned untouched, so its fraction of a second survives.
    // Otherwise it is cut to whole seconds: 100 seconds with a perk of 1.5 become 66.
    return perk == 1 ? usual : Duration::fromSeconds(std::trunc(usual.totalSeconds() / perk));
}

// ---- small commands ----

Promise<bool> UserService::updateClientSettings(const ClientSettings& settings) {
    // If settings were already waiting, a save for them is queued and will pick up these newer
    // ones instead, so its promise serves this caller too. Say A is being sent when B and then C
    // arrive: B is never sent, and both callers get the promise of the save that sends C.
    if (std::exchange(waitingSettings, settings.clone())) return latestSave;
    return latestSave = latestSave.continueWith(*this, [this] {
        // Emptied before the command goes out, so settings that arrive during the sending queue a
        // save of their own. There is a value here because a save is queued only when the slot
        // goes from empty to filled.
        const ClientSettings newest = *std::exchange(waitingSettings, std::nullopt);
        return runCommand(UpdateClientSettingsCommand({newest})).then(*this, [] { return true; });
    });
}

Promise<> UserService::updateAttributionData(const AttributionData& data) {
    return runCommand(UpdateServerDataCommand({data})).then(*this, [] {});
}

Promise<bool> UserService::getPrivacyConsentRequired() {
    return runCommand(GetPrivacyConsentRequiredCommand())
        .then(*this, [](const GetPrivacyConsentRequiredResult& result) { return result.requiresConsent; });
}

Promise<> UserService::updateTargetedAdsConsentState(bool allow, bool hasSeenGDPRModal) {
    return runCommand(UpdateTargetedAdsConsentStateCommand({allow, hasSeenGDPRModal})).then(*this, [] {});
}

// ---- other players ----

Promise<std::shared_ptr<UserSummary>> UserService::getUserSummary(const std::string& userId) {
    return userSummaryCache->get(userId);
}

void UserService::invalidateUserSummaryCache(const std::string& userId) { userSummaryCache->invalidate(userId); }

Promise<std::vector<UserGameState>> UserService::getUserGameStates(const std::vector<NetworkIdentity>& identities) {
    // Goes out as a request on each call and isn't cached, unlike the summaries, so the answer is
    // as fresh as the server's.
    return service<RequestServiceApi>()
        .sendRequest(GameStatesRequest({identities}))
        .then(*this, [](const GameStatesResult& result) { return result.userGameStates; });
}
