// Also the provider of push messages, which leaves its id in this one's profile.
#include "engine/base/PerRun.h"
#include "engine/data/DateText.h"
#include "engine/data/NumberText.h"
#include "engine/device/Device.h"
#include "game/core/events/EventHub.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/service/OutsideProviders.h"
#include "game/features/analytics/service/ProviderTools.h"
#include "game/online/Current.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/User.h"

namespace {

// Counted from handleUserLogin(), not from initialize().
constexpr double startDelaySeconds = 10;
// Outside the provider object, so that making a new provider in the same run doesn't count another
// login.
PerRun<bool> hasIncrementedUserLogin;

Analytics& mixpanel() { return device().analytics("mixpanel"); }
Analytics& oneSignal() { return device().analytics("onesignal"); }

}  // namespace

MixPanelAnalyticsProvider::MixPanelAnalyticsProvider(std::shared_ptr<AdjustAnalyticsProvider> attribution)
    : AnalyticsProvider("MixPanelAnalyticsProvider"), attribution(std::move(attribution)) {
    mixpanel().setCollecting(false);
}

void MixPanelAnalyticsProvider::initialize() {
    const auto data = currentGameData();
    // Missing game data or a missing config counts as disabled. In that case the method ends at
    // the next check, which is why data can be read below it without another test.
    mixpanel().setCollecting(data && data->analyticsClientConfig && !data->analyticsClientConfig->mixpanelDisabled);
    if (!mixpanel().isCollecting()) return;
    const int interval = data->analyticsClientConfig->mixpanelFlushIntervalSeconds;
    // An interval below 1 is replaced: 0 or -5 becomes 60, while 15 stays 15.
    mixpanel().start(device().settings.mixpanelToken, asMembers({{"flushInterval", interval >= 1 ? interval : 60}}));
    // A reset drops the identity Mixpanel holds, so it has to come before the "identify" of
    // handleUserLogin(); the other way round the player would be anonymous again.
    mixpanel().record("reset");
}

// The user must not be null here. The id is kept as well as sent, because track() and
// sendUserProfile() put it into what they pass on.
void MixPanelAnalyticsProvider::handleUserLogin(const std::shared_ptr<User>& user) {
    startupTime = TimeUtil::now();
    distinctId = user->id;
    mixpanel().record("identify", asMembers({{"id", user->id}}));
}

void MixPanelAnalyticsProvider::handlePeriodicPingEvent() {
    AnalyticsProvider::handlePeriodicPingEvent();
    // Without a login there is no startup time and the provider never gets ready here. The
    // comparison is strict and made only on a ping: with pings 8, 10 and 12 seconds after the
    // login, the third one opens it.
    if (startupTime && (TimeUtil::now() - *startupTime).totalSeconds() > startDelaySeconds) readyForEvents = true;
}

void MixPanelAnalyticsProvider::track(AnalyticsEvent& event) const {
    if (!mixpanel().isCollecting()) return;
    // Values the event already carries win, so an event that brings its own id or time keeps it.
    // The additions stay in the caller's event, which is passed by reference.
    event.addIfMissing({{AnalyticsKey::MP_DISTINCTID, distinctId},
                        {AnalyticsKey::MP_TIME, event.eventTime.sinceEpoch().totalSeconds()}});
    if (attribution) attribution->addAdjustAttributionParams(event);
    mixpanel().record("track " + event.eventName, asMembers(event.getDictionary()));
}

void MixPanelAnalyticsProvider::sendUserProfile(std::shared_ptr<User> user, Details details) {
    if (!mixpanel().isCollecting()) return;
    details->set(AnalyticsKey::MP_DISTINCTID, distinctId);
    AnalyticsProvider::sendUserProfile(std::move(user), std::move(details));
}

bool MixPanelAnalyticsProvider::updateUserProfile(const User& user, const AnalyticsParameters& details) {
    mixpanel().record("people.name", asMembers({{"name", user.username}}));
    mixpanel().record("people.set", asMembers(details));
    // The exchange returns the old flag while setting it, so three profile updates in one run
    // still add a single login.
    if (!std::exchange(*hasIncrementedUserLogin, true))
        mixpanel().record("people.increment", asMembers({{"TOTAL_LOGINS", 1}}));
    return true;
}

void MixPanelAnalyticsProvider::flush() { mixpanel().record("flush"); }

void MixPanelAnalyticsProvider::cleanup() {
    AnalyticsProvider::cleanup();
    flush();
}

void MixPanelAnalyticsProvider::trackPeoplePropertiesForPurchases(float price) {
    // Taken once, so that both dates agree even if midnight passes between the records. Purchases
    // on 05/01/2024 and 05/09/2024 leave the first date at 05/01/2024, as "setOnce" keeps an
    // existing value, and move the last one to 05/09/2024.
    const std::string today = formatTime(TimeUtil::instantToSystemDateTime(TimeUtil::systemNow()), "MM/dd/yyyy");
    mixpanel().record("people.charge", asMembers({{"amount", price}}));
    mixpanel().record("people.setOnce", asMembers({{"First Purchase", today}}));
    mixpanel().record("people.set", asMembers({{"Last Purchase", today}}));
    mixpanel().record("people.increment", asMembers({{"Lifetime Revenue", price}, {"Lifetime Purchases", 1}}));
    // Sends the purchase right away instead of waiting for the flush interval.
    mixpanel().record("flush");
}

// ---- push messages ----

void OneSignalAnalyticsProvider::initialize() {
    // With this setting OneSignal holds back until consent is given, which grantConsent() does
    // when the consent event arrives.
    oneSignal().start(device().settings.oneSignalAppId, asMembers({{"requiresPrivacyConsent", true}}));
    readyForEvents = true;
    EventHub::instance()->subscribe<TargetAdsConsentStateUpdatedEvent>(
        *this, [this](const TargetAdsConsentStateUpdatedEvent& event) { grantConsent(event.targetedAdsAllowed); });
}

// Any answer means that he has accepted the privacy policy.
void OneSignalAnalyticsProvider::grantConsent(bool targetedAdsAllowed) {
    logInfo(formatText("OneSignal: targetedAdsAllowed={0}; granting privacy consent", targetedAdsAllowed));
    oneSignal().record("privacyConsent");
    // Consent doesn't depend on a player and is recorded before this check. When the answer comes
    // before the login, the device stays unlinked until another consent event arrives.
    if (!user) return logError("OneSignal: Unable to set external user id as user is null!");
    // The id is copied because the answer comes later, when another player may be logged in; the
    // profile must get the id that was requested.
    const auto handleAnswer = [id = user->id](bool hasWorked) {
        logInfo(std::string("OneSignal: setting the external user id ") + (hasWorked ? "SUCCEEDED" : "FAILED"));
        if (hasWorked) mixpanel().record("people.set", asMembers({{"$onesignal_user_id", id}}));
    };
    oneSignal()
        .request("externalUserId", asMembers({{"id", user->id}}))
        .done(*this, handleAnswer,
              [](std::exception_ptr failure) { logError("OneSignal: " + describeFailure(failure)); });
}
