/*
 * Takes a typed or pasted code, sends it to the promo code service and turns the answer into a
 * message and an event. Changes of the field go through onInputChange, which trims the text and
 * decides whether the button can be pressed. From there submit starts redeem, a coroutine that
 * holds an input lock while it waits and then hands the answer to handlePromoCodeResponse. An
 * answer can carry an error or a result, of a promo code or of a friend's code, and refusalText
 * ranks them before anything is shown as accepted. A request that throws takes the same path as an
 * empty answer and ends in the general failure text.
 */
#include "game/features/rewards/screens/PromoCodeController.h"

#include "engine/base/Log.h"
#include "engine/canvas/InputField.h"
#include "engine/canvas/Text.h"
#include "engine/device/Device.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/PromoCodeServiceApi.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/models/PromoCodeUserData.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/toolkit/TavButton.h"

namespace {

constexpr float quietSeconds = 0.4f;  // an answer that is quicker needs no spinner
constexpr const char* generalFailure = "common.promo-error-redeeming-code";

using Keys = std::map<std::string, const char*>;

// Blanks inside the code stay; just the ends are cut. For "  AB 1\n" the first other character is
// at 2 and the last at 5, so 5 + 1 - 2 = 4 characters are kept: "AB 1". A text of nothing but
// blanks gives npos and becomes empty.
std::string trimmed(const std::string& code) {
    constexpr const char* blanks = " \t\r\n";
    const std::size_t first = code.find_first_not_of(blanks);
    return first == code.npos ? "" : code.substr(first, code.find_last_not_of(blanks) + 1 - first);
}

// Works out the wait from the player's own claim history. If the history has no claim of this
// code, or its rules have no cooldown, there is nothing to count from and the general failure text
// is used.
std::string cooldownText(const PromoCodeConfig& code) {
    const PromoCodeEntry* const used = currentUser()->promoCodes->claimHistory.find(code.id);
    const auto& cooldown = code.redemptionRules.cooldownTime;
    if (!used || !cooldown) return localized(generalFailure);
    // A claim at 10:00 with a cooldown of 24 hours, looked at at 16:00, leaves 18 hours.
    const Duration left = used->lastClaimed + cooldown->toDuration() - TimeUtil::now();
    return localized("common.promo-error-cooldown-body",
                     {{"time_remaining", TimeUtilFormatter::timeRemainingFormatApproximation(left)}});
}

// The limit in the message is the sum over the reward tiers, and a tier without a number adds 0:
// tiers of 100, none and 50 give 150.
std::string soldOutText(const PromoCodeConfig& code) {
    int available = 0;
    for (const auto& tier : code.rewardTiers) available += tier.numAvailable.value_or(0);
    return localized("common.promo-error-max-total-claims-body", {{"max_allowed", std::to_string(available)}});
}

std::string textOf(const PromoCodeServiceException& error) {
    // Reasons whose text needs no figures. The two that need the code's configuration are handled
    // below the table.
    const Keys keys{{"UNKNOWN_PROMO_CODE", "common.promo-error-invalid-code-body"},
                    {"CODE_NOT_ACTIVE_FOR_DATE", "common.promo-error-expired-body"},
                    {"JOINED_BEFORE_PROMO_START", "common.promo-error-new-user-only-body"},
                    {"MAX_ACCOUNT_AGE_EXCEEDED", "common.promo-error-new-user-too-late-body"},
                    {"INVALID_PLATFORM", "common.promo-error-platform-web-only-body"},
                    {"CATEGORY_CONFLICT", "common.promo-error-cat-conflict-body"},
                    {"MAX_USER_CLAIMS_REACHED", "common.promo-error-max-user-claims-body"},
                    {"TOO_MANY_CODES", "social.invite.friends.TOO_MANY_CODES"}};
    const std::string& reason = error.errorCode;
    // These two texts are built from the configuration, so they are chosen only when the error
    // brought it along. Without it the reason isn't in the table either, and the general failure
    // text is shown.
    if (error.promoCodeConfig && reason == "COOLDOWN_TIMER_NOT_EXPIRED") return cooldownText(*error.promoCodeConfig);
    if (error.promoCodeConfig && reason == "MAX_TOTAL_CLAIMS_REACHED") return soldOutText(*error.promoCodeConfig);
    return localized(keys.contains(reason) ? keys.at(reason) : generalFailure);
}

std::string referralText(const std::string& reason) {
    const Keys keys{{"MAX_ACCOUNT_AGE_EXCEEDED", "common.referral-code-error-new-user-expired-body"},
                    {"PREVIOUS_REFERRAL_CODE", "common.referral-code-error-already-accepted-referral-body"},
                    {"PREVIOUS_SOCIAL_REFERRAL", "common.referral-code-error-already-accepted-referral-body"}};
    // The refusal still counts: refusalText then holds an empty string, which is not the same as
    // holding none. The message field is emptied and onFriendCodeInvalid is raised.
    if (reason == "VERIFICATION_NOT_STARTED_OR_EXPIRED") return "";
    // An unknown reason reads as an invalid code here, whereas textOf falls back to the general
    // failure text.
    return localized(keys.contains(reason) ? keys.at(reason) : "common.promo-error-invalid-code-body");
}

// Needs at least one item, because the look of the bag is taken from the first one. The caller
// checks this.
void reveal(const std::vector<RewardedItem>& items, const std::string& promoCode) {
    openModal(TemplatePaths::OpenMysteryRewards,
              OpenMysteryRewardsLoadData{RewardUtil::bagTypeFromRewardId(items.front().id),
                                         {},
                                         items,
                                         "promo_code_zone",
                                         "promo_code_" + promoCode});
}

}  // namespace

void PromoCodeController::describe(TypeDescription<PromoCodeController>& type) {
    using C = PromoCodeController;
    type.name("PromoCodeController")
        .base<Component>()
        .field("inputField", &C::inputField, required)
        .field("submitButton", &C::submitButton, required)
        .field("messageField", &C::messageField, required)
        .field("onSetOn", &C::onSetOn)
        .field("onLoading", &C::onLoading)
        .field("onFriendCodeInvalid", &C::onFriendCodeInvalid)
        .field("onFriendCodeValid", &C::onFriendCodeValid)
        .operation("paste", &C::paste)
        .operation("submit", &C::submit);
}

void PromoCodeController::onFirstFrame() {
    inputField->onValueChanged.add(*this, [this](const std::string&) { onInputChange(); });
    // Run once by hand, so that the button fits the text that the field starts with, before any
    // change is made.
    onInputChange();
}

void PromoCodeController::onInputChange() {
    // Written back without notifying, since a notification would call this method again from
    // within itself.
    inputField->setTextWithoutNotify(trimmed(inputField->text()));
    // Judged on the trimmed text, so a field of blanks alone leaves the button off.
    submitButton->SetInteractable(!inputField->text().empty());
    onSetOn.raise();
}

void PromoCodeController::paste() {
    try {
        // A clipboard that is empty or holds only blanks leaves what was typed untouched.
        if (const std::string text = trimmed(device().clipboard.text()); !text.empty()) inputField->setText(text);
    } catch (const Exception& failure) {
        logError("PromoCodeController can't read the clipboard: " + failure.message());
    }
}

void PromoCodeController::submit() {
    // The key is the one that redeem locks with, so another press while an answer is pending
    // starts no second request. The text is checked here too, and not just through the state of
    // the button.
    if (!inputField->text().empty() && !InputLockManager::hasLock(redeemLockKey)) redeem(inputField->text()).forget();
}

// The code is taken by value: the coroutine goes on after submit has returned, and handleValidCode
// clears the field before the code is used to open the rewards.
Task<> PromoCodeController::redeem(std::string promoCode) {
    // A local of the coroutine, so the lock lasts across the wait and is given back when the
    // coroutine ends, whether the request succeeded or threw.
    const InputLock lock(*this, redeemLockKey, LockVisual::none);
    const Tween loading = delayedCall(*this, quietSeconds, [this] { onLoading.raise(); });
    postEnterMenu("Promo Zone");
    // Stays as constructed when the request throws. With neither errors nor results in it,
    // refusalText arrives at its last line.
    RedeemPromoCodeResponse response;
    try {
        response = co_await service<PromoCodeServiceApi>().redeemPromoCode(promoCode);
    } catch (const Exception&) {  // as an answer that says nothing
    }
    // Stopped before the answer is handled, so that onLoading can't be raised after the event that
    // reports the outcome.
    loading.kill();
    // The component may have been destroyed during the wait, and the handler touches its fields
    // and events.
    if (isAlive()) handlePromoCodeResponse(response, promoCode);
}

// The order decides: an error wins over a result, and a promo code's error over a friend code's.
// None is returned only if at least one result is present, and handlePromoCodeResponse relies on
// that.
std::optional<std::string> PromoCodeController::refusalText(const RedeemPromoCodeResponse& response) {
    if (response.promoCodeError) return textOf(*response.promoCodeError);
    if (response.referralCodeError) return referralText(response.referralCodeError->errorCode);
    if (response.referralCodeResult || response.promoCodeResult) return {};
    return localized(generalFailure);
}

void PromoCodeController::handlePromoCodeResponse(const RedeemPromoCodeResponse& response,
                                                  const std::string& promoCode) {
    // Only promo code errors are reported as failed, not a refused friend's code or an empty
    // answer. The code's id is known only if the error carries its configuration.
    if (const auto& error = response.promoCodeError)
        postAnalytics("Promo_Failed",
                      {{AnalyticsKey::HOW, error->errorCode},
                       {AnalyticsKey::WHAT, error->promoCodeConfig ? error->promoCodeConfig->id : "UNKNOWN"}});
    if (const auto refusal = refusalText(response)) return handleInvalidCode(*refusal);
    if (response.referralCodeResult) return handleValidCode("promos.referral-code-accepted-body");
    // Can be dereferenced here: there was no refusal, so one of the two results exists, and the
    // friend code's was ruled out just above.
    const PromoCodeRedeemResult& result = *response.promoCodeResult;
    // A locId of "x" gives the key "common.x"; an empty one gives
    // "common.promo-code-accepted-body".
    handleValidCode("common." + (result.locId.empty() ? "promo-code-accepted-body" : result.locId));
    // A code with a text of its own shows just that text. The rewards are opened only for the
    // standard text, and only if there are items, as reveal reads the first.
    if (result.locId.empty() && !result.rewardedItems.empty()) reveal(result.rewardedItems, promoCode);
}

// Takes the finished text, not a key, and leaves the code in the field so that the player can
// correct it.
void PromoCodeController::handleInvalidCode(std::string message) {
    messageField->setText(std::move(message));
    onFriendCodeInvalid.raise();
}

// Takes a key and looks the text up itself. The field is cleared first, since a change of its text
// leads to onInputChange and onSetOn; the event for success is raised after that.
void PromoCodeController::handleValidCode(const std::string& key) {
    inputField->setText("");
    messageField->setText(localized(key));
    onFriendCodeValid.raise();
}
