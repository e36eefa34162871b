// Gets the player signed in and logged in while the game starts: as before, as a guest on a new device, or by the
// network that he picks. Its start-up step ends only when all of that has succeeded.
#pragma once
#include <optional>
#include <string>

#include "engine/async/Routine.h"
#include "engine/async/Task.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/online/accounts/AuthServiceApi.h"

class LoginManager : public ComponentSingleton<LoginManager> {
public:
    // Held while a login is under way. Whoever takes over removes it by this name.
    static constexpr const char* loginLockKey = "LOGIN_LOCK";

    bool isLoginComplete = false;

    void gotoLoginScreen();

    // For the sign-in choices. Each tells the player itself what went wrong.
    void loginAsGuest();
    void loginWithAppleSignin();
    void loginWithFacebook();
    void loginWithGoogle();
    void loginWithRecoveryCode();                       // with the code that its service's provider gives
    Task<bool> loginWithPhoneNumber(std::string code);  // false: he may try again where he is

    void addLoginLock(bool showLockVisual);

protected:
    void onWake() override;

private:
    // ---- LoginManager.cpp: the sign-in ----
    Routine startupInitializer();
    void followConfiguration();
    Promise<> checkConnection(bool wasOffline);
    Promise<> initAuthService();
    void autoLogin();
    void handleAutoLogin(const AutoLoginResponse& response);

    void beginSignIn(const std::string& analyticsEvent);
    void loginOrOfferNewAccount(SNID network, const std::string& authType);
    Promise<bool> confirmCreateIfAvailable(bool available);
    Promise<bool> failFBCreateIfNotAvailable(bool available);
    void showCantCreateModal();
    void tellAndOfferChoices(const std::string& message);
    void authLoginSucceeded(const std::string& authType);
    void authLoginFailed(const std::string& authType, const std::exception_ptr& failure);

    void setSplashScreen();
    static void allowSplashToDismiss();
    static void removeLoginLock();

    // ---- LoginChain.cpp: from the credentials to a player whose data is all there ----
    void loginToGameServer();
    Promise<> getGlobalGameData();
    Promise<> showPrivacyModalIfNeeded();
    Promise<> showPrivacyPolicyIfNeeded();
    Promise<> showATTPromptIfNeeded();
    Promise<> showUntilAnswered(const std::string& modalPath);
    Promise<> loginUser();
    Promise<> waitFor(std::string what, std::function<bool()> isThere);
    static Promise<> updateTargetedAdsConsentStateIfNeeded();
    void loginComplete();
    void handleFBLoginNoLongerSupportedIfNeeded();
    static void handleLoginFailure(const std::exception_ptr& failure);

    bool showLoginLockVisual = false;
    bool allowFBCreation = false;
};
