/*
 * Names the guest's profile among the ways to sign in, logs the player out on request, and handles
 * recovery codes. To secure an account, a code is generated and shown, typed back and confirmed,
 * and then the modal celebrates. To sign in, the typed code is placed in a provider before the
 * login manager starts. In both cases expectCode prepares the field and codeIn turns its text into
 * bytes.
 */
#include "game/features/accounts/screens/SignInChoices.h"

#include "engine/canvas/InputField.h"
#include "engine/canvas/Text.h"
#include "engine/device/Device.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/accounts/screens/AccountServices.h"
#include "game/features/accounts/screens/CodeField.h"
#include "game/features/accounts/screens/UIAccountManagementModalController.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/flow/login/LoginManager.h"
#include "game/online/accounts/RecoveryCodeFormat.h"
#include "game/online/accounts/RecoveryCodeServiceApi.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/TavButton.h"

namespace {

using Recovery = RecoveryCodeModalController;
using Modal = UIAccountManagementModalController;

// Counted without blanks, since expectCode removes them before it compares the length.
constexpr std::size_t codeLength = 15;
constexpr const char* lockKey = "RECOVERY_CODE_MODAL_INPUT_LOCK";

RecoveryCodeServiceApi& codes() { return service<RecoveryCodeServiceApi>(); }
Bytes codeIn(const InputField& field) {
    return AlphabetRecoveryCodeFormat::DEFAULT.userFormatToRecoveryCode(field.text());
}

}  // namespace

void UILoginModalController::describe(TypeDescription<UILoginModalController>& type) {
    type.name("UILoginModalController")
        .base<Component>()
        .field("guestDetailsText", &UILoginModalController::guestDetailsText, required);
}

void UILoginModalController::onWake() {
    postAnalytics(AnalyticsName::SHOW_LOGIN_SCREEN);
    // Without a guest profile on this device, the text stays as it was. A profile without a name
    // gets the general word for a guest, and a real name is escaped so that it can't act as
    // markup.
    if (const auto guest = auth().getAuthenticatedSocialUserInfo(SNID::ANONYMOUS_DEVICE))
        guestDetailsText->setText(
            localized("auth.sign-in-as") + ' ' +
            (guest->name.empty() ? localized("auth.guest-radioButton") : Text::escape(guest->name)));
}

void RecoverAccountController::describe(TypeDescription<RecoverAccountController>& type) {
    type.name("RecoverAccountController")
        .base<Component>()
        .operation("onRecoverAccountPressed", &RecoverAccountController::onRecoverAccountPressed);
}

void RecoverAccountController::onRecoverAccountPressed() {
    askPlayer({.message = "auth.recover-account-confirmation",
               .yes = "auth.accountManagement.startValidation.button.recoverAccount",
               .no = "common.cancel"})
        .done(*this, [](bool isSure) {
            // A refusal ends here, before the event is posted or the logout begins.
            if (!isSure) return;
            postAnalytics(AnalyticsName::ENTER_MENU, {{AnalyticsKey::WHAT, "RECOVER_ACCOUNT"}});
            auth().logout(true).done();
        });
}

// ---- recovery codes ----

void RecoveryCodeModalController::describe(TypeDescription<RecoveryCodeModalController>& type) {
    type.name("RecoveryCodeModalController")
        .base<Component>()
        .field("codeText", &Recovery::codeText, required)
        .field("secureInputField", &Recovery::secureInputField, required)
        .field("signInInputField", &Recovery::signInInputField, required)
        .field("secureButton", &Recovery::secureButton, required)
        .field("signInButton", &Recovery::signInButton, required)
        .operation("onCopyToClipBoardClicked", &Recovery::onCopyToClipBoardClicked)
        .operation("onSecureWithCodeClicked", &Recovery::onSecureWithCodeClicked)
        .operation("askForCode", &Recovery::askForCode)
        .operation("onSignInWithCodeClicked", &Recovery::onSignInWithCodeClicked);
}

Task<> RecoveryCodeModalController::generateRecoveryCode() try {
    const InputLock lock = getComponent<Modal>()->lockInput(lockKey);
    const Bytes code = co_await codes().generateRecoveryCode();
    // The modal may have been closed during the call, and then there are no fields to fill.
    if (!isAlive()) co_return;
    codeText->setText(AlphabetRecoveryCodeFormat::DEFAULT.recoveryCodeToUserFormat(code));
    // The section is shown only after the code has arrived and its field is empty. If the call
    // fails, the player stays where he was and sees the problem.
    expectCode(*secureInputField, *secureButton, codeLength);
    getComponent<Modal>()->showSection("newRecoveryCode");
} catch (const Exception& problem) {
    showProblem(problem).done();
}

void RecoveryCodeModalController::onCopyToClipBoardClicked() {
    // Copied just as it is shown. If that contains blanks, pasting still works, because expectCode
    // takes them out.
    device().clipboard.setText(codeText->text());
    showToast("auth.recoverycode-copied");
}

Task<> RecoveryCodeModalController::secure() {
    try {
        // Declared inside the try, so the lock ends before the failure message or the celebration
        // appears.
        const InputLock lock = getComponent<Modal>()->lockInput(lockKey);
        // The text is parsed inside the try as well, so a malformed code and a refused one get the
        // same message.
        co_await codes().confirmRecoveryCode(codeIn(*secureInputField));
    } catch (const Exception&) {
        co_return tellPlayer("auth.recoverycode-secure-failed", "common.alert").done();
    }
    // Outside the try, so that a problem in the celebration isn't reported as a code that failed.
    if (isAlive()) co_await getComponent<Modal>()->celebrateSecuredAccount();
}

void RecoveryCodeModalController::askForCode() {
    expectCode(*signInInputField, *signInButton, codeLength);
    getComponent<Modal>()->showSection("recoveryCode");
}

// A code that is mistyped stays in its field.
void RecoveryCodeModalController::onSignInWithCodeClicked() {
    try {
        // The capture parses the code right here and not when the provider is called. A mistyped
        // code therefore lands in the catch below, while the modal is still open.
        codes().setUserCodeProvider([code = codeIn(*signInInputField)] { return Promise<Bytes>::resolved(code); });
    } catch (const Exception&) {
        return tellPlayer("auth.recoverycode-signin-failed", "common.alert").done();
    }
    // Reached only with a code that could be parsed. The provider has its own copy, so the login
    // doesn't need the field after the modal closes.
    getComponent<Modal>()->closeForSignIn();
    LoginManager::instance()->loginWithRecoveryCode();
}
