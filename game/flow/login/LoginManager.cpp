/*
 * Takes the player from the start of the app to accepted credentials. The start-up routine checks
 * the network, prepares the authentication service and tries an automatic login, which leads
 * straight on, to a guest account or to the login screen. Sign-ins that succeed meet in
 * authLoginSucceeded(), which starts the game server login; the others end in a message, the
 * choices again or a reload. These paths share the login lock: it is set when a sign-in begins and
 * taken off before the player has to answer something.
 */
#include "game/flow/login/LoginManager.h"

#include "engine/app/Application.h"
#include "engine/types/EnumName.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/core/text/LocManager.h"
#include "game/features/accounts/api/AccountManagementSetupData.h"
#include "game/features/accounts/api/TemplatePaths.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/flow/FatalMessageManager.h"
#include "game/flow/FlowManager.h"
#include "game/flow/GameSceneManager.h"
#include "game/flow/GameSoundManager.h"
#include "game/flow/ReloadManager.h"
#include "game/flow/screens/SplashController.h"
#include "game/online/accounts/SmsCodeServiceApi.h"
#include "game/online/config/TimingManager.h"
#include "game/online/config/VantelServiceApi.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockManager.h"

namespace {

void note(const std::string& text) { CrashManager::leaveBreadcrumb("LoginManager: " + text); }
void noteError(const std::string& text) { CrashManager::leaveBreadcrumb("LoginManager: " + text, true); }

}  // namespace

// ---- the start-up step ----

void LoginManager::onWake() {
    ComponentSingleton::onWake();
    StartupInitializerManager::instance()->addInitializer<GameSceneManager, FatalMessageManager>(
        *this, &LoginManager::startupInitializer);
    // Time in the background would count as load time, so the timing stops with the app, but only
    // until the login is complete.
    application().onPause.add(*this, [this](bool isPaused) {
        if (!isLoginComplete) isPaused ? TimingManager::pause() : TimingManager::resume();
    });
}

Routine LoginManager::startupInitializer() {
    followConfiguration();
    // Later steps call FlowManager::instance() without a check, so they may not start before it
    // exists.
    if (!FlowManager::instance()) co_yield until([] { return FlowManager::instanceValid(); });
    checkConnection(false)
        .then(*this, [this] { return initAuthService(); })
        .then(*this, [this] { autoLogin(); })
        .done();
    // The chain above ends once autoLogin() has begun, not when it succeeds. loginComplete() sets
    // this flag, so the start-up step stays here while the player chooses, fails or tries again.
    co_yield until([this] { return isLoginComplete; });
}

void LoginManager::followConfiguration() {
    // A failed fetch is ignored; allowFBCreation then keeps its false until an event brings
    // another value.
    service<VantelServiceApi>().fetchConfigsPreAuthenticated().fail(*this, [] {}).done();
    EventHub::instance()->subscribe<VantelUpdatedEvent>(
        *this, [this](const VantelUpdatedEvent& event) { allowFBCreation = event["allowFBAccountCreation"].boolVal; });
}

// Calls itself until there is a network. Offline at the start, the splash views are cleared and a
// message is shown; when the player has closed it, the check runs again with wasOffline true. If
// the network is back, the branding is displayed again, and a failure of that doesn't hold up the
// login.
Promise<> LoginManager::checkConnection(bool wasOffline) {
    if (application().facts.reachability != Reachability::none)
        return wasOffline ? FlowManager::instance()->displayBranding().fail(*this, [] {}) : Promise<>::resolved();
    TimingManager::pause();
    return UIManager::instance()
        ->getUILayer(LayerType::Splash)
        ->unloadAndHideAllViews()
        .then(*this, [] { return tellPlayer("system.network-connection-required", "common.alert"); })
        .then(*this, [this] { return checkConnection(true); });
}

Promise<> LoginManager::initAuthService() {
    return service<AuthServiceApi>().init().fail(*this, [](std::exception_ptr failure) {
        const std::string text = "LoginManager: failed to init authService: " + describeFailure(failure);
        CrashManager::leaveBreadcrumb(text, true);
        if (auto* const messages = FatalMessageManager::instance()) messages->showDefaultFatalPopup();
        // Thrown anew because a handler that returns would count as recovery, and autoLogin()
        // would run on a service that isn't ready.
        throw NonFatalException(text);
    });
}

void LoginManager::autoLogin() {
    service<AuthServiceApi>().tryAutoLogin().done(
        *this, [this](const AutoLoginResponse& response) { handleAutoLogin(response); },
        [this](std::exception_ptr failure) {
            noteError("Could not auto-login user: " + describeFailure(failure));
            gotoLoginScreen();
        });
}

void LoginManager::handleAutoLogin(const AutoLoginResponse& response) {
    switch (response.code) {
        case AutoLoginResponse::Code::LOGGED_IN:
            return authLoginSucceeded(enumName(response.snid.value()));
        case AutoLoginResponse::Code::NEVER_LOGGED_IN:
            note("User never logged in so trying to auto login as guest");
            return loginAsGuest();
        case AutoLoginResponse::Code::LOGGED_OUT:
            note("User logged out so sending to LoginScreen");
            return gotoLoginScreen();
    }
}

// Serves as the first way to the choices and as the way back after a sign-in that came to nothing.
// Timing is paused while the player makes up his mind; beginSignIn() resumes it.
void LoginManager::gotoLoginScreen() {
    note("gotoLoginScreen");
    removeLoginLock();
    UIManager::instance()->loadViewIntoLayer(TemplatePaths::BackgroundLoading, LayerType::Background).done();
    TimingManager::pause();
    allowSplashToDismiss();
    GameSoundManager::instance()->playFrontEndMusic();
    UIManager::instance()
        ->loadViewIntoLayer(TemplatePaths::LoginScreen, LayerType::Screen,
                            AccountManagementSetupData{.gotoLogin = true})
        .fail(*this,
              [this](std::exception_ptr failure) {
                  noteError("The choices can't be shown, so he goes on as the device's guest: " +
                            describeFailure(failure));
                  loginAsGuest();
              })
        .done();
}

// ---- the choices ----

void LoginManager::beginSignIn(const std::string& analyticsEvent) {
    postAnalytics(analyticsEvent);
    TimingManager::resume();
    // Remembered for the locks that the game server login sets later. After a plain automatic
    // login it is still false, so no spinner is asked for then.
    showLoginLockVisual = true;
    addLoginLock(true);
}

void LoginManager::loginAsGuest() {
    beginSignIn("CLICK_GUEST");
    service<AuthServiceApi>()
        .login(SNID::ANONYMOUS_DEVICE)
        .done(
            *this, [this] { authLoginSucceeded("Guest"); },
            [this](std::exception_ptr failure) { authLoginFailed("Guest", failure); });
}

void LoginManager::loginWithAppleSignin() { loginOrOfferNewAccount(SNID::APPLE, "Apple"); }
void LoginManager::loginWithGoogle() { loginOrOfferNewAccount(SNID::GOOGLE, "Google"); }

void LoginManager::loginOrOfferNewAccount(SNID network, const std::string& authType) {
    // Only Apple and Google come through here; another network would need its own event, as
    // everything but APPLE counts as Google.
    beginSignIn(network == SNID::APPLE ? "CLICK_APPLE" : "CLICK_GOOGLE");
    service<AuthServiceApi>()
        .loginAndCheckAvailability(network, [this](bool available) { return confirmCreateIfAvailable(available); })
        .done(
            *this,
            [=, this](const std::optional<LoginResult>& result) {
                result ? authLoginSucceeded(authType) : gotoLoginScreen();
            },
            [=, this](std::exception_ptr failure) { authLoginFailed(authType, failure); });
}

// True for available means that no account exists for this identity yet. An existing one goes on
// at once; otherwise the player decides, with the lock off so that he can.
Promise<bool> LoginManager::confirmCreateIfAvailable(bool available) {
    if (!available) return Promise<bool>::resolved(true);
    removeLoginLock();
    return askPlayer({.message = "auth.account-not-found",
                      .yes = "auth.linkExistingAccountConfirmation.button.createNew-v2",
                      .no = "common.cancel"});
}

void LoginManager::loginWithFacebook() {
    beginSignIn("CLICK_FB");
    service<AuthServiceApi>()
        .loginAndCheckAvailability(SNID::FACEBOOK,
                                   [this](bool available) { return failFBCreateIfNotAvailable(available); })
        .done(
            *this,
            [this](const std::optional<LoginResult>& result) {
                // No else: when creation was refused, failFBCreateIfNotAvailable() has already
                // opened the message that leads back to the choices.
                if (result) authLoginSucceeded("Facebook");
            },
            [this](std::exception_ptr failure) { authLoginFailed("Facebook", failure); });
}

Promise<bool> LoginManager::failFBCreateIfNotAvailable(bool available) {
    // False in one case only: the identity is new and new Facebook accounts aren't allowed.
    const bool goesOn = allowFBCreation || !available;
    if (!goesOn) showCantCreateModal();
    return Promise<bool>::resolved(goesOn);
}

void LoginManager::showCantCreateModal() { tellAndOfferChoices("auth.fb-new-user-no-longer-supported"); }

void LoginManager::tellAndOfferChoices(const std::string& message) {
    removeLoginLock();
    tellPlayer(message, "common.alert").done(*this, [this] { gotoLoginScreen(); });
}

void LoginManager::loginWithRecoveryCode() {
    beginSignIn("CLICK_RECOVERY_CODE");
    service<AuthServiceApi>()
        .login(SNID::RECOVERY_CODE)
        .done(
            *this, [this] { authLoginSucceeded("Recover Code"); },
            [this] { tellAndOfferChoices("auth.recoverycode-signin-failed"); });
}

Task<bool> LoginManager::loginWithPhoneNumber(std::string code) {
    beginSignIn("CLICK_PHONE_NUMBER");
    // The provider must be in place before login() starts. It holds its own copy of the code, as
    // it may be called after this function has returned.
    service<SmsCodeServiceApi>().setUserCodeProvider([code] { return Promise<std::string>::resolved(code); });
    // True means that the code was accepted; the game server login has only begun by then.
    const auto goOn = [this] {
        authLoginSucceeded("Phone Number");
        return true;
    };
    // Turns a refusal into a message and false, so the task itself doesn't fail and the caller's
    // form can stay open.
    const auto tell = [](std::exception_ptr failure) {
        removeLoginLock();
        const AccountVerificationCode why = refusalIn(failure);
        if (why == AccountVerificationCode::INCORRECT_CODE)
            tellPlayer("auth.recoverycode-signin-failed", "common.alert").done();
        else if (why == AccountVerificationCode::UNKNOWN)
            tellPlayer("auth.verification.status.default", "common.alert").done();
        else  // the right one wouldn't help him either
            FlowManager::instance()->showAccountVerificationError(why);
        return false;
    };
    return service<AuthServiceApi>().login(SNID::SMS).then(*this, goOn, tell).toTask();
}

// ---- how a sign-in ends ----

void LoginManager::authLoginSucceeded(const std::string& authType) {
    CrashManager::leaveBreadcrumb("LoginManager - " + authType + " LoginSucceeded, attempting to log into game server");
    setSplashScreen();
    loginToGameServer();
}

void LoginManager::authLoginFailed(const std::string& authType, const std::exception_ptr& failure) {
    // The first match decides: a refused creation gets its own message, a non-fatal failure
    // returns to the choices without one, and anything else is told and then restarts the client.
    if (failureAs<AuthNotAllowedException>(failure)) return showCantCreateModal();
    if (failureAs<NonFatalException>(failure)) return gotoLoginScreen();
    removeLoginLock();
    allowSplashToDismiss();
    CrashManager::leaveBreadcrumb("LoginManager " + authType + " " + describeFailure(failure), true);
    tellPlayer("auth.login.guest-failed", "auth.we-sorry").done(*this, [authType] {
        ReloadManager::reloadNextFrame(authType + " sign-in failed");
    });
}

// The splash screen shows its bar, and goes as soon as anything else shows.
void LoginManager::setSplashScreen() {
    // A splash screen that still stands changes its state in place. Otherwise a new one is loaded,
    // and it may be dismissed only after loading, when there is one to tell.
    if (SplashController* const splash = SplashController::current()) {
        splash->setState(SplashController::SplashState::PROGRESS);
        return allowSplashToDismiss();
    }
    const SplashController::LoadData withBar{SplashController::SplashState::PROGRESS};
    UIManager::instance()->loadViewIntoLayer(TemplatePaths::SplashScreen, LayerType::Splash, withBar).done(*this, [] {
        allowSplashToDismiss();
    });
}

void LoginManager::allowSplashToDismiss() {
    if (SplashController* const splash = SplashController::current()) splash->allowDismiss();
}

// Anew, so that the latest wish for a spinner counts.
void LoginManager::addLoginLock(bool showLockVisual) {
    removeLoginLock();
    InputLockManager::addLock(loginLockKey, showLockVisual);
}

void LoginManager::removeLoginLock() { InputLockManager::removeLock(loginLockKey); }
