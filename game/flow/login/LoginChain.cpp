// The login manager's second half: from the credentials to a player whose data is all there.
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "game/core/scene/AssetUtil.h"
#include "game/core/tasks/AutoPromiseTimer.h"
#include "game/features/accounts/api/AccountManagementSetupData.h"
#include "game/features/accounts/api/TemplatePaths.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FatalMessageManager.h"
#include "game/flow/login/LoginManager.h"
#include "game/flow/login/LoginReports.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/AppleAppTrackingTransparency.h"
#include "game/online/config/GlobalDataServiceApi.h"
#include "game/online/config/TimingManager.h"
#include "game/online/consent/PersonalizedAdsConsentManager.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/ui/framework/Dialogs.h"

namespace {

// For what the server pushes behind the login. Without a limit the splash screen would stay for ever.
constexpr float longestWaitSeconds = 60;

}  // namespace

// Runs the login as one chain in which each step waits for the one before. A failure in any step
// skips the rest and ends in the single fail() handler. Store and inventory have to be waited for,
// as the server sends them separately from its answer to the login.
void LoginManager::loginToGameServer() {
    addLoginLock(showLoginLockVisual);
    TimingManager::split("LoginManager - start");
    const auto hasStore = [] { return currentGameData() && !service<StoreServiceApi>().getStoreItems().empty(); };
    const auto hasInventory = [] { return service<InventoryServiceApi>().isValid(); };
    getGlobalGameData()
        .then(*this, [this] { return showPrivacyModalIfNeeded(); })
        .then(*this, [this] { return loginUser(); })
        .then(*this, [=, this] { return waitFor("The store", hasStore); })
        .then(*this, [] { service<UserServiceApi>().finalizeLogin(); })
        .then(*this, [] { TimingManager::split("LoginManager - after logging in user and fetching gameData"); })
        .then(*this, [] { return updateTargetedAdsConsentStateIfNeeded(); })
        .then(*this, [] { return PersonalizedAdsConsentManager::instance()->showConsentFormIfRequired(); })
        .then(*this, [=, this] { return waitFor("The inventory", hasInventory); })
        .then(*this, [this] { loginComplete(); })
        .fail(*this, [](std::exception_ptr failure) { handleLoginFailure(failure); })
        .done();
}

Promise<> LoginManager::getGlobalGameData() {
    return service<GlobalDataServiceApi>().getData().then(
        *this, [] { TimingManager::split("LoginManager - after getGlobalGameData"); });
}

// The time in which he reads is no load time.
Promise<> LoginManager::showPrivacyModalIfNeeded() {
    TimingManager::pause();
    // finally() runs on failure as well, so the timing doesn't stay paused when a modal can't be
    // shown.
    return showPrivacyPolicyIfNeeded().then(*this, [this] { return showATTPromptIfNeeded(); }).finally(*this, [] {
        TimingManager::resume();
    });
}

Promise<> LoginManager::showPrivacyPolicyIfNeeded() {
    return service<UserServiceApi>().getPrivacyConsentRequired().then(*this, [this](bool requiresConsent) {
        logInfo(std::string("LoginManager: showPrivacyModalIfNeeded requiresConsent=") +
                (requiresConsent ? "True" : "False"));
        return requiresConsent ? showUntilAnswered(TemplatePaths::PrivacyPolicyModal) : Promise<>::resolved();
    });
}

Promise<> LoginManager::showATTPromptIfNeeded() {
    if (!AppleAppTrackingTransparency::needToShowATT()) return Promise<>::resolved();
    const Promise<> answered(
        *this);  // the notice closes before the system asks, and the login tells the server his answer
    // Listening starts before the notice is shown, so that an early answer isn't missed. The
    // returned promise then waits for both the notice closing and the system's answer, in
    // whichever order they come.
    device().tracking.onAnswered.addOnce(*this, [answered](TrackingStatus) { answered.resolve(); });
    return showUntilAnswered(TemplatePaths::AppTrackingScreen).then(*this, [answered] { return answered; });
}

Promise<> LoginManager::showUntilAnswered(const std::string& modalPath) {
    // The lock would keep the player from answering, so it is off while the modal is open and
    // returns before the next step, with or without a spinner as the sign-in set it.
    removeLoginLock();
    return runModal(modalPath).toPromise().then(*this, [this] { addLoginLock(showLoginLockVisual); });
}

Promise<> LoginManager::loginUser() {
    const std::optional<std::string> referrer = service<DeepLinkingServiceApi>().getReferrerCode();
    return service<UserServiceApi>().loginUser(referrer).then(*this, [](const UserLoginData& data) {
        logLastExitInfoIfAvailable();
        TimingManager::split("loginToGameServer - after loginUser to gameserver");
        PoolFTUEManager::instance()->setUserData(data.user);
        AssetUtil::cleanupAssets("AfterLoggingInToGameServer").done();
    });
}

Promise<> LoginManager::waitFor(std::string what, std::function<bool()> isThere) {
    // The wait ends for two reasons, so isThere() is asked again afterwards to tell them apart.
    // Items that come after 3 seconds end it well; if they are still missing when more than 60
    // have passed, the exception names them and the whole login fails.
    const auto isOver = [isThere](const TimeData& time) { return isThere() || time.elapsedTime > longestWaitSeconds; };
    return AutoPromiseTimer::instance()->WaitUntil(*this, isOver).then(*this, [=] {
        if (!isThere()) throw Exception(what + " hasn't come from the server");
    });
}

// At a first login the privacy modal had no user yet for whom to send this.
Promise<> LoginManager::updateTargetedAdsConsentStateIfNeeded() {
    // currentUser() is used unchecked, so this has to stay behind loginUser() in the chain.
    if (!currentUser()->targetedAdsConsentState->needToShowPrivacyPolicy()) return Promise<>::resolved();
    const bool allow = AppleAppTrackingTransparency::isTrackingAllowed();
    return service<UserServiceApi>().updateTargetedAdsConsentState(allow, false);
}

void LoginManager::loginComplete() {
    TimingManager::split("LoginManager - after getting store items");
    // Ends the wait in startupInitializer(), and from here on pausing the app no longer touches
    // the timing.
    isLoginComplete = true;
    removeLoginLock();
    sendAnalyticsLoginInfo();
    handleFBLoginNoLongerSupportedIfNeeded();
    TimingManager::split("LoginManager - after WaitUntil; Login Complete;");
}

// Matters only while the configuration doesn't allow new Facebook accounts. A player who is signed
// in with Facebook gets the login screen as a modal at each login. Another is told once at most,
// and only if a Facebook identity is linked to his account.
void LoginManager::handleFBLoginNoLongerSupportedIfNeeded() {
    if (allowFBCreation) return;
    AuthServiceApi& auth = service<AuthServiceApi>();
    if (auth.getAuthState().selectedNetwork == SNID::FACEBOOK)
        return openModal(TemplatePaths::LoginScreen, AccountManagementSetupData{.gotoFBNoLongeSupported = true});

    ClientSettings& settings = *currentUser()->clientSettings;
    // settings refers to the user's own object, so the exchange marks it in place before it is
    // sent. The mark comes before the lookup, so a player without a Facebook identity isn't looked
    // up again once it is saved.
    if (std::exchange(settings.facebookSocialMsgHandled, true)) return;
    service<UserServiceApi>().updateClientSettings(settings).done();
    auth.getConnectedNetworkIdentities().done(*this, [](const std::vector<NetworkIdentity>& linked) {
        if (std::ranges::count(linked, SNID::FACEBOOK, &NetworkIdentity::socialNetworkId) > 0)
            tellPlayer("auth.fb-social-info-no-longer-supported", "common.alert").done();
    });
}

// Only one place should show the error. If the message manager or the user service is already
// dealing with one, this just logs; otherwise the failure is handed over. The lock goes first in
// any case, so that the player can answer what is shown.
void LoginManager::handleLoginFailure(const std::exception_ptr& failure) {
    removeLoginLock();
    FatalMessageManager* const messages = FatalMessageManager::instance();
    if (!messages) return;
    const std::string why = describeFailure(failure);
    if (messages->isCurrentlyHandlingError())
        return logError("Error logging in - deferring to FatalMessageManager for handling: ex: " + why);
    if (service<UserServiceApi>().isHandlingLoginFailure())
        return logError("LoginManager - Failure to log in - user service handling error ex: " + why);
    logError("LoginManager - about to fire FatalMessageManager.instance.handleException ex: " + why);
    messages->handleException(failure);
}
