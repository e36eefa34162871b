/*
 * Puts questions and notices before the player and hands the outcome back as a promise or task:
 * rating the game, consent to targeted ads, verifying the account and a cue school unlock. Where a
 * check finds nothing to ask, it returns doNothing(), so a caller can chain on the result either
 * way. Rating answers are kept in the client settings, while the verification question is
 * remembered only in a flag of the flow manager. After a match, the unlock modal comes first in
 * the sequence and the steps registered in FlowSteps follow.
 */
#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/accounts/api/TemplatePaths.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/flow/api/FlowSteps.h"
#include "game/flow/api/FlowViews.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/consent/PersonalizedAdsConsentManager.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

namespace {

// The 24 hours stand when the setting is absent. A setting of "48" is parsed over them and gives a
// wait of two days.
Duration rateUsCooldown() {
    std::int64_t hours = 24;
    if (const std::string* const setting = currentGameData()->settings.find("rateUsCooldownInHours"))
        parseNumber(*setting, hours);
    return Duration::fromHours(static_cast<double>(hours));
}

}  // namespace

Promise<> FlowManager::showRateUsModalIfAllowed() {
    const ClientSettings& settings = currentClientSettings();
    // A player without a stored cooldown may be asked at once. The comparison includes the end: at
    // the exact moment stored, the prompt is still held back.
    const bool isCoolingDown = settings.rateUsCooldown && TimeUtil::gameTimeNow() <= *settings.rateUsCooldown;
    return settings.dontShowRateUs || isCoolingDown ? doNothing() : askForRating().toPromise();
}

Task<> FlowManager::askForRating() {
    using Choice = RateUsLoadData::ChoiceType;
    postAnalytics(AnalyticsName::RATE_PROMPT_SHOW);
    // Stored before the modal opens, so a player who quits without answering isn't asked again at
    // the next chance. Shown at 10:00 with the default wait, the prompt stays away until just
    // after 10:00 the next day.
    currentUser()->clientSettings->rateUsCooldown = TimeUtil::gameTimeNow() + rateUsCooldown();
    saveClientSettings();

    const RateUsLoadData data{Promise<Choice>(*this)};
    // However the modal ends, the answer gets resolved, so the co_await below isn't left waiting
    // when it closes without a choice. A choice made earlier has already settled the promise.
    runModal(TemplatePaths::RateUsModal, data)
        .toPromise()
        .finally(*this, [answer = data.answer] { answer.resolve(Choice::MAYBE_LATER); })
        .done();
    const Choice choice = co_await whileAlive(data.answer);
    const char* const rating = choice == Choice::RATE_NOW    ? "RATE_NOW"
                               : choice == Choice::NO_THANKS ? "NO_THANKS"
                                                             : "MAYBE_LATER";
    postAnalytics(AnalyticsName::RATE_PROMPT_RESPONSE, {{AnalyticsKey::RATING, rating}});
    // Only the cooldown holds the prompt back after this answer. RATE_NOW and NO_THANKS both go on
    // to set the flag that stops it for good.
    if (choice == Choice::MAYBE_LATER) co_return;
    currentUser()->clientSettings->dontShowRateUs = true;
    saveClientSettings();
}

Promise<> FlowManager::showTargetedAdsModalIfNeeded(const User& user) {
    if (PersonalizedAdsConsentManager::cmpGdprApplies() || !user.targetedAdsConsentState->requiresGDPRModal)
        return doNothing();
    return all(runModal(TemplatePaths::TargetedAdsModal));
}

void FlowManager::showAccountVerificationError(AccountVerificationCode code) {
    std::string key = "verification.error." + enumName(code);
    // The specific text wins if it is translated. For a code named X that is
    // "verification.error.X", otherwise the general message is shown.
    if (!LocManager::instance()->hasTranslation(key)) key = "verification.error";
    UIManager::instance()->openGenericPopup(localized("common.alert"), localized(key), true,
                                            GenericModalData::EntryMood::Angry, true);
}

Promise<> FlowManager::verifyAccountAuthentication() {
    using Mode = CompleteAccountValidationLoadData::Mode;
    const auto& status = service<SmsCodeServiceApi>().getUserAccountVerificationStatus();
    if (status.isVerified()) return doNothing();
    const bool isSecuring = status.requiresCompleteAccountVerification();
    if (isSecuring || status.requiresRecoveryCompleteAccountVerification()) {
        // When securing and recovery are both required, securing wins and the mode is SECURE.
        const CompleteAccountValidationLoadData data{status, isSecuring ? Mode::SECURE : Mode::SIGNIN};
        // Waits for data.verified as well as the view, so merely showing the login screen doesn't
        // let the caller go on.
        return all(layerOf(LayerType::Popups).addView(TemplatePaths::LoginScreen, data), data.verified);
    }
    const auto refuse = [] { throw NonFatalException("The account is not verified"); };
    // The exchange sets the flag and yields its old value, so the question is put once and later
    // calls are refused straight away. Throwing inside then() turns the exception into a rejection
    // of the returned promise, not a throw out of this call.
    if (std::exchange(alreadyAskedToVerifyAccountThisSession, true)) return doNothing().then(*this, refuse);
    return askPlayer(PlayerQuestion{"verification.required-title", "verification.required-body", "verification.verify",
                                    "common.cancel"})
        .then(*this, refuse);
}

Promise<> FlowManager::displayCueSchoolFeatureUnlockIfApplicable(const std::optional<std::string>& cueSchoolId) {
    const auto& cueSchool = service<CueSchoolServiceApi>();
    const auto grant = cueSchoolId ? cueSchool.getCueSchoolRewardGrant(*cueSchoolId) : nullptr;
    if (!grant) return doNothing();
    // A failure of the modal ends here as a crash report, so it doesn't stop the steps that follow
    // in processEndMatchResults.
    return all(runModal(TemplatePaths::CueSchoolFeatureUnlocked, CueSchoolFeatureUnlockedLoadData{grant}))
        .fail(*this, CrashManager::sendHandledCrashReport);
}

Promise<> FlowManager::processEndMatchResults(std::optional<std::string> cueSchoolId,
                                              std::optional<std::string> checkpointChallengeId) {
    // Each step keeps its own copy of match, because steps can run after this function has
    // returned and its locals are gone.
    const EndedMatch match{std::move(cueSchoolId), std::move(checkpointChallengeId)};
    std::vector<std::function<Promise<>()>> steps{
        [this, match] { return displayCueSchoolFeatureUnlockIfApplicable(match.cueSchoolId); }};
    // bind_front fixes the match as the first argument, which leaves the callable without
    // arguments that the list holds.
    for (const auto& step : service<FlowSteps>().afterMatch) steps.push_back(std::bind_front(step, match));
    return sequence(*this, std::move(steps));
}
