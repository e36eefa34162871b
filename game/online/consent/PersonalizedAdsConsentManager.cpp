/*
 * Brings two answers together, the consent platform's and the server's, and publishes one decision
 * on personalised ads. Each answer is stored when it arrives, and `tryPublish` then sends an event
 * if both are there. The stored answers mostly act as a gate: the decision itself is worked out
 * anew from the platform's region flag, the current user's state and, under the platform's GDPR,
 * the form's answer. The first frame must have run before an answer is taken, since it creates the
 * channel.
 */
#include "game/online/consent/PersonalizedAdsConsentManager.h"

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/online/Current.h"
#include "game/online/accounts/AppleAppTrackingTransparency.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/consent/CMPDataAccess.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/models/User.h"

namespace {

std::string asText(std::optional<bool> answer) { return !answer ? "Undetermined" : *answer ? "True" : "False"; }

const char* nameOf(GeoConsentPolicy policy) {
    constexpr const char* names[] = {"NONE", "GDPR", "CCPA"};
    // The names stand in the order of the enum's values; a new policy needs its name at the same
    // place.
    return names[static_cast<int>(policy)];
}

TargetedAdsConsentState serverState() {
    const std::shared_ptr<User> user = currentUser();
    // Without a user the default state answers, so callers need no check of their own.
    return user ? *user->targetedAdsConsentState : TargetedAdsConsentState();
}

}  // namespace

void PersonalizedAdsConsentManager::onFirstFrame() {
    // Registered ahead of the subscription, whose handler may publish through the channel.
    channel = EventHub::instance()->registerPublisher<PersonalizedAdsConsentUpdatedEvent>(*this);
    EventHub::instance()->subscribe<TargetAdsConsentStateUpdatedEvent>(*this, [this](const auto& event) {
        targetedAdsConsentGiven = event.targetedAdsAllowed;
        tryPublish();
    });
    // Only the status is logged here. The platform's answer is taken later, by
    // `showConsentFormIfRequired` or `showConsentSettings`.
    provider->LoadConsent().done(
        *this, [this] { logInfo("PersonalizedAdsConsentManager: after LoadConsent status " + getStatus()); });
}

void PersonalizedAdsConsentManager::onDestroy() {
    // There is no channel if the object goes before its first frame.
    if (channel) channel->unregisterPublisher(*this);
    ComponentSingleton::onDestroy();
}

// ---- asking ----

Promise<> PersonalizedAdsConsentManager::showConsentFormIfRequired() {
    if (cmpGdprApplies() && !AppleAppTrackingTransparency::isTrackingDenied())
        return provider->showConsentFormIfRequired().then(*this,
                                                          [this] { takePlatformAnswer(provider->didConsent()); });
    // No form is needed here, so the answer is known at once: true where the GDPR does not apply,
    // false where it applies but tracking is denied.
    takePlatformAnswer(!cmpGdprApplies());
    return Promise<>::resolved();
}

Promise<> PersonalizedAdsConsentManager::showConsentSettings() {
    return provider->showConsentSettings().then(*this, [this] {
        // Denied tracking outranks whatever was chosen in the form.
        takePlatformAnswer(AppleAppTrackingTransparency::isTrackingDenied() ? false : provider->didConsent());
    });
}

void PersonalizedAdsConsentManager::reset() { CMPDataAccess::reset(); }

void PersonalizedAdsConsentManager::takePlatformAnswer(std::optional<bool> consent) {
    // An empty answer replaces an earlier one too, and then holds back publishing until the next.
    googleConsentGiven = consent;
    tryPublish();
}

// ---- the answer ----

bool PersonalizedAdsConsentManager::cmpGdprApplies() { return CMPDataAccess::GetGDPRApplicability() == 1; }

GeoConsentPolicy PersonalizedAdsConsentManager::getGeoConsentPolicy() {
    // Either source is enough for GDPR, and it wins over CCPA if the server asks for both.
    if (cmpGdprApplies() || serverState().requiresGDPRPolicy) return GeoConsentPolicy::GDPR;
    return serverState().requiresCCPAPolicy ? GeoConsentPolicy::CCPA : GeoConsentPolicy::NONE;
}

bool PersonalizedAdsConsentManager::canShowPersonalizedAds() const {
    // Only the platform's flag makes the form decide, and no answer yet means no. If just the
    // server requires GDPR, the policy is GDPR but the server's consent decides below.
    if (cmpGdprApplies()) return googleConsentGiven.value_or(false);
    return getGeoConsentPolicy() == GeoConsentPolicy::NONE || serverState().consentedToTargetedAds();
}

PersonalizedAdsConsentManager::Events PersonalizedAdsConsentManager::generateInitialStateEvents(
    const PersonalizedAdsConsentUpdatedEvent*) {
    // This tests whether the answers exist, not what they say: a false opens the gate as well as a
    // true. The consent in the event comes from `canShowPersonalizedAds`.
    if (!googleConsentGiven || !targetedAdsConsentGiven) return {};
    return {{{}, getGeoConsentPolicy(), canShowPersonalizedAds()}};
}

void PersonalizedAdsConsentManager::tryPublish() {
    // Runs once or not at all. An unchanged decision is published again, as nothing compares it
    // with the last.
    for (const PersonalizedAdsConsentUpdatedEvent& event : generateInitialStateEvents(nullptr)) {
        logInfo(
            formatText("PersonalizedAdsConsentManager: publishing PersonalizedAdsConsentUpdatedEvent geoPolicy={0} "
                       "canShowPersonalizedAds={1}",
                       nameOf(event.policy), event.consent));
        channel->publishEvent(event);
    }
}

// ---- reports ----

std::string PersonalizedAdsConsentManager::canShowPersonalizedAdsString() const {
    // Undetermined without a user, even where the platform alone could decide.
    return asText(currentUser() ? std::optional(canShowPersonalizedAds()) : std::nullopt);
}

std::string PersonalizedAdsConsentManager::getStatus() const {
    return formatText(
        " cmpGdprApplies = {0}\n canShowPersonalizedAds = {1}\n CMP.GetGDPRApplicability = {2}\n"
        " CMP.canShowAds = {3}\n CMP.canShowPersonalizedAds = {4}\n googleConsentGiven = {5}\n"
        " targetedAdsConsentGiven = {6}\n provider status => {7}",
        cmpGdprApplies(), canShowPersonalizedAdsString(), CMPDataAccess::GetGDPRApplicability(),
        CMPDataAccess::canShowAds(), CMPDataAccess::canShowPersonalizedAds(), asText(googleConsentGiven),
        asText(targetedAdsConsentGiven), provider->getStatus());
}

void PersonalizedAdsConsentManager::sendAnalytics(std::optional<int> errorCode, const std::string& error) const {
    AnalyticsEvent::Parameters data;
    data.addIfMissing("gdprApplicability", CMPDataAccess::GetGDPRApplicability());
    if (cmpGdprApplies()) {
        data.addDictionary({{"publisherCC", CMPDataAccess::GetPublisherCC()},
                            {"canShowPersonalizedAds", canShowPersonalizedAds()},
                            {"CMPDataAccess.canShowPersonalizedAds", CMPDataAccess::canShowPersonalizedAds()}});
        // An error is reported only where the GDPR applies; elsewhere the code is dropped.
        if (errorCode) data.addDictionary({{"consentError.Code", errorCode}, {"consentError.Message", error}});
    }
    if (currentUser()) data.addIfMissing("targetedAdsConsentCode", enumName(serverState().targetedAdsConsentCode));
    postAnalytics("cmp-gdpr-consent", data.getDictionary());
}
