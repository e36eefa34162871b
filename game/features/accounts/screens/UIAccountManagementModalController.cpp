/*
 * Runs the account modal: it finds out which sign-in methods are linked, picks the section to
 * open, and starts logins. While the modal loads, prepare fills linked from the auth service's
 * answer, and afterLoad reads it to choose between the sections. Sections are looks of one screen,
 * switched by showSection, and the phone and recovery parts are components of the same object that
 * call back into the modal. Once mustLeaveFacebook is set, it changes both the links that are
 * shown and what dismissing does.
 */
#include "game/features/accounts/screens/UIAccountManagementModalController.h"

#include "engine/app/Application.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/text/LocManager.h"
#include "game/features/accounts/api/AccountManagementSetupData.h"
#include "game/features/accounts/screens/AccountPreviews.h"
#include "game/features/accounts/screens/AccountServices.h"
#include "game/features/accounts/screens/PhoneEntry.h"
#include "game/flow/api/FlowViews.h"
#include "game/flow/login/LoginManager.h"
#include "game/online/Current.h"
#include "game/online/config/BootConfig.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/views/UILayer.h"

using Modal = UIAccountManagementModalController;

void UIAccountManagementModalController::describe(TypeDescription<UIAccountManagementModalController>& type) {
    type.name("UIAccountManagementModalController")
        .base<UIScreen>()
        .field("accountAlreadyLinkedText", &Modal::accountAlreadyLinkedText, required)
        .field("networkErrorText", &Modal::networkErrorText, required)
        .field("googleCaption", &Modal::googleCaption, required)
        .field("recoveryCodeCaption", &Modal::recoveryCodeCaption, required)
        .field("phoneCaption", &Modal::phoneCaption, required)
        .field("unlinkFacebookButton", &Modal::unlinkFacebookButton, required)
        .field("signInFacebookButton", &Modal::signInFacebookButton, required)
        .field("accountAlreadyLinkedController", &Modal::accountAlreadyLinkedController, required)
        .operation("showSection", &Modal::showSection)
        .operation("showLinks", &Modal::showLinks)
        .operation("onLoginAsGuestPressed", &Modal::onLoginAsGuestPressed)
        .operation("onLoginAsFacebookPressed", &Modal::onLoginAsFacebookPressed)
        .operation("onLoginAsGooglePressed", &Modal::onLoginAsGooglePressed)
        .operation("onLoginAsApplePressed", &Modal::onLoginAsApplePressed)
        .operation("onLoginWithPhoneNumberPressed", &Modal::onLoginWithPhoneNumberPressed)
        .operation("onConnectToFacebookPressed", &Modal::onConnectToFacebookPressed)
        .operation("onConnectToGooglePressed", &Modal::onConnectToGooglePressed)
        .operation("onConnectToRecoveryCodePressed", &Modal::onConnectToRecoveryCodePressed)
        .operation("onConnectToPhoneNumberPressed", &Modal::onConnectToPhoneNumberPressed)
        .operation("onSwapAccountLink", &Modal::onSwapAccountLink);
}

// ---- opening ----

void UIAccountManagementModalController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Added before the base class begins to load, so that the links are known when afterLoad
    // chooses a section. A failure is sent as a handled crash report.
    addLoadDependency(prepare().toPromise().fail(*this, CrashManager::sendHandledCrashReport));
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

Task<> UIAccountManagementModalController::prepare() {
    co_await updatedConnectedIdentities();
    const AuthConfig config = co_await auth().getAuthConfig();
    // A missing token and an empty one count alike, and one Facebook login with a token in the
    // history is enough.
    const bool hasSecondaryToken = std::ranges::any_of(auth().getAuthState().loginHistory, [](const LoginInfo& login) {
        return login.network == SNID::FACEBOOK && !login.secondaryToken.value_or("").empty();
    });
    // The button is hidden only when secondary Facebook sign-in is enabled and this history has no
    // token for it.
    if (isAlive()) signInFacebookButton->setActive(!config.secondaryFacebookAuthEnabled || hasSecondaryToken);
}

Task<> UIAccountManagementModalController::updatedConnectedIdentities() {
    std::vector<NetworkIdentity> identities;
    // With nobody signed in there is nothing to ask for, and linked ends up empty.
    if (currentUser()) identities = co_await auth().getConnectedNetworkIdentities();
    // Throws where a return would let prepare carry on with its next request.
    if (!isAlive()) throw CancelledException();
    using enum SNID;
    // Cleared only after the answer is here, so the old links stay readable during the wait.
    linked.clear();
    // Other networks are left out, such as the device's anonymous identity, so a guest without
    // further links counts as having none.
    for (const NetworkIdentity& identity : identities)
        if (std::set{FACEBOOK, APPLE, GOOGLE, SMS, RECOVERY_CODE}.contains(identity.socialNetworkId))
            linked.insert(identity.socialNetworkId);
}

void UIAccountManagementModalController::afterLoad() {
    UIScreen::afterLoad();
    // A verification that is already under way goes before the setup data and opens straight at
    // the code.
    if (const auto* const pending = optionalLoadData<CompleteAccountValidationLoadData>()) {
        using Mode = CompleteAccountValidationModalController::Mode;
        const bool isSecuring = pending->mode == CompleteAccountValidationLoadData::Mode::SECURE;
        // Closing the modal rejects the promise, so whoever waits for the verification isn't left
        // hanging. The handler is tied to the application, since the modal is going away when it
        // runs.
        closed().done(application(), [verified = pending->verified] {
            verified.reject(std::make_exception_ptr(NonFatalException("The account is not verified")));
        });
        return getComponent<CompleteAccountValidationModalController>()->setup(
            {pending->status, isSecuring ? Mode::SECURE : Mode::SIGNIN, pending->verified});
    }
    const auto* const given = optionalLoadData<AccountManagementSetupData>();
    const AccountManagementSetupData wanted = given ? *given : AccountManagementSetupData();
    // The login section wins over the other wishes, and the Facebook notice over the links.
    if (wanted.gotoLogin) return showSection("login");
    if (wanted.gotoFBNoLongeSupported) return gotoFacebookNoLongerSupported().forget();
    // The profile appears only when nothing is linked and securing wasn't asked for. With one
    // link, or with gotoSecureAccount, the links appear.
    linked.empty() && !wanted.gotoSecureAccount ? showSection("profile") : showLinks();
}

void UIAccountManagementModalController::showSection(const std::string& name) {
    Looks& looks = *getComponent<Looks>();
    looks.setLook(name);
    // Decided anew for each section, because the player can sign out while the modal is open.
    looks.show("signedOut", !currentUser());
}

// Updates the buttons and captions from linked before showing them, so call it again after linked
// has changed. A method that is linked gets the caption for removing it.
void UIAccountManagementModalController::showLinks() {
    unlinkFacebookButton->setActive(isLinked(SNID::FACEBOOK));
    googleCaption->setText(localized(isLinked(SNID::GOOGLE) ? "auth.google-unsecure" : "auth.google-secure"));
    recoveryCodeCaption->setText(
        localized(isLinked(SNID::RECOVERY_CODE) ? "auth.recoverycode-unsecure" : "auth.recoverycode-secure"));
    phoneCaption->setText(localized(isLinked(SNID::SMS) ? "auth.unsecure-phone-title" : "auth.phone-unsecured"));
    showSection(mustLeaveFacebook ? "links facebook" : linked.empty() ? "links" : "links secured");
}

Task<> UIAccountManagementModalController::gotoFacebookNoLongerSupported() {
    // Stays set after this method ends, which keeps dismiss from closing the modal.
    mustLeaveFacebook = isLinked(SNID::FACEBOOK);
    showLinks();
    if (!mustLeaveFacebook) co_return;
    std::string others;
    // Each name starts a new line, and GOOGLE is looked up as "auth.snid.google".
    for (const SNID network : linked)
        if (network != SNID::FACEBOOK) others += '\n' + localized("auth.snid." + toLower(enumName(network)));
    // Facebook is linked here, so 1 means that nothing but Apple, which can't sign in on this
    // client, is left beside it. Facebook and Apple give 2 - 1 = 1, and the player is only told.
    // Facebook and Google give 2 - 0 = 2, and he is logged out to return by the other way.
    if (linked.size() - isLinked(SNID::APPLE) == 1)
        co_return co_await tellPlayer("auth.fb-auth-no-longer-supported", "common.alert");
    co_await tellPlayer(localized("auth.fb-auth-login-no-longer-supported", {{"providers", others}}), "common.alert");
    // Comes after the awaited message, so the player has read which ways remain before he is
    // signed out.
    co_await auth().logout(true);
}

// ---- closing ----

void UIAccountManagementModalController::dismiss() {
    // Goes back one step where there is one: from the countries to the number, and without a user
    // to the login section. The modal closes only for a signed-in player who needn't leave
    // Facebook.
    if (getComponent<Looks>()->shows("countries")) return showSection("number");
    if (!currentUser()) return showSection("login");
    mustLeaveFacebook ? showLinks() : UIScreen::dismiss();
}

Promise<> UIAccountManagementModalController::onBackButton() {
    dismiss();
    // Resolved even when dismiss has merely changed the section.
    return Promise<>::resolved();
}

// ---- signing in ----

void UIAccountManagementModalController::onLoginAsGuestPressed() {
    // The modal closes before the login begins, so the login doesn't run beneath it.
    closeForSignIn();
    LoginManager::instance()->loginAsGuest();
}

void UIAccountManagementModalController::onLoginAsFacebookPressed() {
    closeForSignIn();
    LoginManager::instance()->loginWithFacebook();
}

void UIAccountManagementModalController::onLoginAsGooglePressed() {
    closeForSignIn();
    LoginManager::instance()->loginWithGoogle();
}

// This client has no way to Apple's sign-in.
void UIAccountManagementModalController::onLoginAsApplePressed() {
    tellPlayer("auth.alert.appleSignin-not-supported", "common.alert").done();
}

void UIAccountManagementModalController::onLoginWithPhoneNumberPressed() {
    // Unlike the logins above, this leaves the modal open, as the number and the code are still to
    // be typed in it. It closes once the code has signed the player in.
    getComponent<StartAccountValidationModalController>()->setup(true);
}
