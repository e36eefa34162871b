// The half of the account modal that adds a network to the account, takes one over from another account, or removes
// one.
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/types/EnumName.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/text/LocManager.h"
#include "game/features/accounts/screens/AccountPreviews.h"
#include "game/features/accounts/screens/AccountServices.h"
#include "game/features/accounts/screens/PhoneEntry.h"
#include "game/features/accounts/screens/SignInChoices.h"
#include "game/features/accounts/screens/UIAccountManagementModalController.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/flow/ReloadManager.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"

using enum SNID;

// ---- the buttons ----

void UIAccountManagementModalController::toggleLink(SNID network) {
    (isLinked(network) ? unconnectFromNetwork(network) : connectToNetwork(network)).forget();
}

// A recovery code is generated by its own component instead of being fetched from a network, so
// adding one doesn't go through connectToNetwork.
void UIAccountManagementModalController::onConnectToRecoveryCodePressed() {
    (isLinked(RECOVERY_CODE) ? unconnectFromNetwork(RECOVERY_CODE)
                             : getComponent<RecoveryCodeModalController>()->generateRecoveryCode())
        .forget();
}

void UIAccountManagementModalController::onConnectToPhoneNumberPressed() {
    if (isLinked(SMS)) return unconnectFromNetwork(SMS).forget();
    // Reached just when a number is to be added; removing one has returned above.
    postEnterMenu(AnalyticsWord::MENU_SETTINGS, "ACCOUNT_SECURE");
    const AccountVerificationStatus& status = sms().getUserAccountVerificationStatus();
    // A verification that still has to be completed goes on at the code entry with its status;
    // otherwise it starts from the beginning.
    if (status.requiresCompleteAccountVerification())
        getComponent<CompleteAccountValidationModalController>()->setup(
            {status, CompleteAccountValidationModalController::Mode::SECURE});
    else
        getComponent<StartAccountValidationModalController>()->setup(false);
}

// ---- linking ----

Task<> UIAccountManagementModalController::connectToNetwork(SNID network) {
    // Set before the request, because onNetworkUserInfoError words its message by it.
    networkId = network;
    try {
        // The lock ends with the try block, before linkExitingAccount takes one with the same key.
        const InputLock lock = lockInput(lockKey);
        networkUserInfo = co_await auth().getNetworkUserInfo(network);
    } catch (const NonFatalException&) {
        co_return;  // he has cancelled, or has been told
    } catch (const Exception&) {
        co_return onNetworkUserInfoError();
    }
    // The modal may have been closed during the request. An available identity is linked straight
    // away; one in use leads to the section about the account that holds it.
    if (isAlive()) networkUserInfo.networkIdentityAvailable ? linkExitingAccount().forget() : accountAlreadyLinked();
}

Task<> UIAccountManagementModalController::linkExitingAccount() try {
    // Not const, since it is released before the end of the function.
    InputLock lock = lockInput(lockKey);
    co_await auth().connectToNetwork({networkId, networkUserInfo.socialId});
    co_await updatedConnectedIdentities();
    User& user = *currentUser();
    // A network that gives no name or no picture leaves the player's present one as it was.
    if (!networkUserInfo.fullName.empty()) user.username = networkUserInfo.fullName;
    if (!networkUserInfo.imageUrl.empty()) user.profilePicURL = networkUserInfo.imageUrl;
    // Comes after both changes, so that whoever asks next doesn't get the old name or picture.
    service<SocialUserServiceApi>().invalidateSocialUserInfo(user.id);
    postAnalytics(AnalyticsName::EXTERNAL_ID_UPDATED, {{AnalyticsKey::EXTERNAL_ID, networkUserInfo.socialId},
                                                       {AnalyticsKey::TYPE, toLower(enumName(networkId))}});
    mustLeaveFacebook = false;
    showLinks();
    // Let go before the tutorial step, which would otherwise run with the lock still held.
    lock.release();
    co_await PoolFTUEManager::instance()->doSecureAccountIncentiveStep(false);
} catch (const Exception&) {
    onNetworkUserInfoError();
}

Task<> UIAccountManagementModalController::celebrateSecuredAccount() {
    mustLeaveFacebook = false;
    co_await tellPlayer("auth.verification.success-verify", "auth.verification.success-title");
    if (isAlive()) dismiss();
    // Uses nothing of this modal, so it runs even when the modal has gone.
    co_await PoolFTUEManager::instance()->doSecureAccountIncentiveStep(false);
}

void UIAccountManagementModalController::onNetworkUserInfoError() {
    // The callers come here from failed requests, and the modal may have been closed while they
    // waited.
    if (!isAlive()) return;
    // Networks without a text of their own here, such as SMS, get the general one.
    networkErrorText->setText(localized(networkId == FACEBOOK ? "auth.failedToRetrieveFBInfo"
                                        : networkId == GOOGLE ? "auth.failedToRetrieveGoogleInfo"
                                        : networkId == APPLE  ? "auth.failedToRetrieveAppleInfo"
                                                              : "auth.verification.status.default"));
    showSection("error");
}

// ---- from another account ----

void UIAccountManagementModalController::accountAlreadyLinked() {
    const char* const provider = networkId == FACEBOOK ? "auth.facebook-account"
                                 : networkId == SMS    ? "auth.phone-number"
                                 : networkId == GOOGLE ? "auth.google-account"
                                                       : "auth.apple-account";
    // The provider is itself a key, so it is localized first and then put into the sentence.
    accountAlreadyLinkedText->setText(localized("auth.swap-account-body", {{"provider_type", localized(provider)}}));
    showSection("taken");
    accountAlreadyLinkedController->init({networkId, networkUserInfo.socialId});
}

Task<> UIAccountManagementModalController::takeOver() {
    try {
        const InputLock lock = lockInput(lockKey);
        // The identity has to leave the other account before linkExitingAccount adds it to this
        // one; if freeing fails, nothing is linked. Both steps use the networkId and
        // networkUserInfo that the lookup before has left in the members.
        co_await auth().freeNetworkIdentity({networkId, networkUserInfo.socialId});
    } catch (const Exception&) {
        co_return onNetworkUserInfoError();
    }
    if (isAlive()) co_await linkExitingAccount();
}

Task<> UIAccountManagementModalController::phoneNumberAlreadyLinked(std::string countryCode, std::string phoneNumber) {
    sms().setUserCodeProvider({});
    const AccountVerificationStatus sent = co_await sms().initiateSmsAuth(countryCode, phoneNumber);
    if (!isAlive()) co_return;
    // The code entry opens just for a verification in progress; other states are shown as an
    // error.
    if (sent.statusCode != AccountVerificationCode::IN_PROGRESS)
        co_return FlowManager::instance()->showAccountVerificationError(sent.statusCode);
    // The mode sets this apart from onConnectToPhoneNumberPressed, which opens the same code entry
    // with SECURE to add a number.
    getComponent<CompleteAccountValidationModalController>()->setup(
        {sent, CompleteAccountValidationModalController::Mode::SWAP_ACCOUNT});
}

Task<> UIAccountManagementModalController::lookUpOwnerOfNumber() try {
    const InputLock lock = lockInput(lockKey);
    // accountAlreadyLinked takes its wording from networkId, and takeOver frees the identity of
    // that network, so it has to be SMS from here on.
    networkId = SMS;
    networkUserInfo = co_await auth().getNetworkUserInfo(SMS);
    if (isAlive()) accountAlreadyLinked();
} catch (const Exception&) {
    // current_exception() gives the failure just while it is being handled, so it is read here.
    FlowManager::instance()->showAccountVerificationError(refusalIn(std::current_exception()));
}

// ---- unlinking ----

Task<> UIAccountManagementModalController::unconnectFromNetwork(SNID network) {
    // Asks first and then checks the modal, which may have been closed while the question was
    // open.
    if (!co_await confirmUnlink(network) || !isAlive()) co_return;
    try {
        // Taken after the question has been answered. It ends with the try block, so showProblem
        // runs without it.
        const InputLock lock = lockInput(lockKey);
        co_await auth().disconnectFromNetwork(network);
        co_await updatedConnectedIdentities();
        // Removing Facebook also asks for a reload; for other networks it is enough to show the
        // links anew.
        if (network == FACEBOOK) ReloadManager::reloadNextFrame("Unsecured from " + enumName(network));
        showLinks();
    } catch (const Exception& problem) {
        showProblem(problem).done();
    }
}

// Neither the last one goes, nor the one with which he is signed in. Apple doesn't count.
Task<bool> UIAccountManagementModalController::confirmUnlink(SNID network) {
    // With Google and Apple linked, 2 - 1 is 1 and the request is refused; with Google and SMS it
    // is 2 and the checks go on.
    if (linked.size() - isLinked(APPLE) <= 1) {
        co_await tellPlayer("auth.accountManagement.cant-unsecure.body", "common.alert");
        co_return false;
    }
    if (auth().getAuthState().selectedNetwork != network) co_return co_await askPlayer("auth.unsecure-confirmation");
    // For the network he is signed in with, the offer is to log out instead. Nothing is to be
    // unlinked either way, so the answer is false even after a yes.
    if (co_await askPlayer({"common.alert", "auth.accountManagement.cant-unsecure-active.body",
                            "auth.FB-account-already-exists-login", "common.cancel"}))
        co_await auth().logout(true);
    co_return false;
}
