/*
 * Runs the account's deletion and its withdrawal, saves an edited name, and opens a support
 * request. Once a deletion is pending, the player is offered to withdraw it, and the state that
 * comes back tells the caller where that ended. A name goes from the field's end-of-edit event
 * through save to the service, and the field then shows the new name or the old one again. Input
 * is locked during the service calls, but not while the code waits for a popup's answer.
 */
#include "game/features/accounts/widgets/AccountWidgets.h"

#include "engine/canvas/InputField.h"
#include "engine/data/Culture.h"
#include "engine/device/Device.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NameUtil.h"
#include "game/features/accounts/api/TemplatePaths.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/online/Current.h"
#include "game/online/accounts/AuthServiceApi.h"
#include "game/online/accounts/DeletionServiceApi.h"
#include "game/online/accounts/ZendServiceApi.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"

namespace {

// Shared by the request for deletion and its withdrawal.
constexpr const char* deleteLockKey = "ACCOUNT_DELETE_LOCK";
constexpr std::size_t shortestName = 3;
constexpr float secondsToReadRule = 8;

// Gives PENDING when the player leaves the deletion as it is; otherwise the withdrawal decides,
// and that too gives PENDING if it fails.
Task<DeletionState> offerToWithdraw() {
    const bool isApple = service<AuthServiceApi>().getActiveNetworkId() == SNID::APPLE;
    const bool withdraws =
        co_await askPlayer({"auth.delete-account.complete.title",
                            isApple ? "auth.delete-account.complete.body-apple" : "auth.delete-account.complete.body",
                            "auth.delete-account.complete.cancel-button", "common.ok"});
    co_return withdraws ? co_await doUndeleteAccount() : DeletionState::PENDING;
}

// Must be called from a catch block, since it reports the exception being handled. It doesn't wait
// for the popup.
void tellOfFailure(const char* message) {
    CrashManager::sendHandledCrashReport(std::current_exception());
    tellPlayer(message, "common.alert").done();
}

// Counts what lies between the outer blanks, so "  Al " gives 3 - 2 + 1 = 2. A name that is empty
// or all blanks gives 0 before the subtraction can go wrong.
std::size_t lengthWithoutMargins(const std::string& name) {
    const std::size_t first = name.find_first_not_of(' ');
    return first == name.npos ? 0 : name.find_last_not_of(' ') - first + 1;
}

}  // namespace

// ---- deletion ----

Task<DeletionState> doDeleteAccount() try {
    InputLock lock("ACCOUNT_DELETE_STATUS_LOCK");
    const UserDeletionStatus status = co_await service<DeletionServiceApi>().getUserDeletionStatus();
    // Released by hand, because the popups that follow need the player's input.
    lock.release();
    // A deletion that was already requested skips the question and the request, and goes straight
    // to the offer to withdraw.
    if (status.state == DeletionState::NONE) {
        if (!(co_await runModal(TemplatePaths::ConfirmAccountDeleteModal)).as<bool>()) co_return DeletionState::NONE;
        // Ends with this block, so that the offer below can be answered.
        const InputLock whileAsking(deleteLockKey);
        co_await service<DeletionServiceApi>().requestUserDeletion();
    }
    co_return co_await offerToWithdraw();
} catch (const Exception&) {
    // The lock in the body is already gone here, as locals are destroyed before the handler runs.
    tellOfFailure("auth.delete-account.fail");
    co_return DeletionState::NONE;
}

Task<DeletionState> doUndeleteAccount() try {
    const InputLock lock(deleteLockKey);
    co_await service<DeletionServiceApi>().cancelUserDeletionRequest();
    // Not awaited, since the lock lasts until the return and would otherwise be held for as long
    // as the popup is open.
    tellPlayer("auth.delete-account.cancelled.body", "auth.delete-account.cancelled.title").done();
    co_return DeletionState::NONE;
} catch (const Exception&) {
    tellOfFailure("auth.delete-account.cancel-fail");
    // The request still stands when its withdrawal has failed.
    co_return DeletionState::PENDING;
}

void ConfirmAccountDeleteModalController::describe(TypeDescription<ConfirmAccountDeleteModalController>& type) {
    type.name("ConfirmAccountDeleteModalController")
        .base<UIScreen>()
        .operation("onContinueBtn", &ConfirmAccountDeleteModalController::onContinueBtn);
}

// ---- the name ----

void UserNameController::describe(TypeDescription<UserNameController>& type) {
    type.name("UserNameController")
        .base<Component>()
        .field("userNameInputField", &UserNameController::userNameInputField, required)
        .field("onShowRule", &UserNameController::onShowRule)
        .field("onHideRule", &UserNameController::onHideRule);
}

void UserNameController::onWake() {
    userNameInputField->onRefused.add(*this, [this] { showRule(); });
    // save takes the text by value, because it goes on after this callback has returned.
    userNameInputField->onEndEdit.add(*this, [this](const std::string& text) { save(text).forget(); });
}

// Sets the name that later edits are compared with and fall back to. A name that can't be edited
// is trimmed to 14.
void UserNameController::create(const std::string& defaultUserName, bool allowEdit) {
    originalName = allowEdit ? defaultUserName : NameUtil::trimToLength(defaultUserName, 14);
    userNameInputField->setTextWithoutNotify(originalName);
    userNameInputField->setInteractable(allowEdit);
}

void UserNameController::showRule() {
    onShowRule.raise();
    // Drops the earlier countdown, so a refusal at 0 and another at 5 seconds hide the rule at 13,
    // not at 8.
    ruleShows.kill();
    ruleShows = delayedCall(*this, secondsToReadRule, [this] { onHideRule.raise(); });
}

Task<> UserNameController::save(std::string name) {
    // Case is ignored: changing "Anna" to "anna" saves nothing and puts "Anna" back in the field.
    const bool isSaved = toLower(name) != toLower(originalName) && co_await confirmAndSaveName(name);
    // The component may have gone while the service or a popup was awaited.
    if (isAlive()) create(isSaved ? name : originalName, true);
}

Task<bool> UserNameController::confirmAndSaveName(std::string name) {
    // Stays as it is when the name is too short to be sent; a refusal by the service replaces it.
    const char* problem = "settings.invalid-name.short";
    if (lengthWithoutMargins(name) >= shortestName) try {
            const InputLock lock("USER_NAME_INPUT_LOCK");
            co_await service<SocialUserServiceApi>().updateUserName(name);
            // Reached only after the update has worked, since a refusal throws past it.
            service<SocialUserServiceApi>().invalidateSocialUserInfo(currentUser()->id);
            co_return true;
        } catch (const Exception& refusal) {
            problem = refusal.message() == "INVALID_PROFANE"             ? "settings.invalid-name.profane"
                      : refusal.message() == "INVALID_MAX_SIZE_EXCEEDED" ? "settings.invalid-name.long"
                                                                         : "common.something-went-wrong";
        }
    // Stands outside the handler because C++ allows no co_await in one. The input lock has ended
    // by now as well.
    co_await tellPlayer(problem, "settings.invalid-name.title");
    co_return false;
}

// ---- the support ----

void CustomerSupportUIWidget::describe(TypeDescription<CustomerSupportUIWidget>& type) {
    type.name("CustomerSupportUIWidget")
        .base<Component>()
        .operation("goToContactUs", &CustomerSupportUIWidget::goToContactUs);
}

void CustomerSupportUIWidget::goToContactUs() {
    device().browser.open(service<ZendServiceApi>().buildEmailSupportRequestUrl());
}
