/*
 * Takes events from the event bus and from direct calls, completes them and hands them to a list
 * of providers. A login only sets a flag and copies old markers; the next ping with a current user
 * runs start(), which starts the providers, posts the first profile and login events and then
 * opens the queues. Events posted earlier wait in the providers. The user's client settings hold
 * what must outlast a run: the events sent once and whether the user is new.
 */
#include "game/features/analytics/service/AnalyticsService.h"

#include "engine/app/Application.h"
#include "engine/preferences/Preferences.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/events/ApplicationPauseEvent.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/analytics/service/OutsideProviders.h"
#include "game/features/analytics/service/UserFields.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/models/ClientSettings.h"

namespace {

// A provider sends and flushes at once when one of these is posted, instead of waiting for the
// next ping.
const std::set<std::string> eventsToFlush{"paused",
                                          "resumed",
                                          "purchase-flow",
                                          "purchase-iap-item",
                                          "adjust-revenue",
                                          "adjust-track",
                                          "adjust-tracking-failure",
                                          "appsflyer-revenue",
                                          "appsflyer-track",
                                          "appsflyer-tracking-failure"};

// Each of these sends a fresh profile to the providers before the event itself is queued.
const std::set<std::string> eventsThatUpdateTheProfile{"login",        "start-h2h",      "exit-h2h",
                                                       "start-battle", "battle-results", "restart-battle"};

// Both the login and this service's start report them, in either order. Nobody is to be counted twice.
const std::set<std::string> eventsOnceARun{"new-user", "first-login-today"};

// A preference of such a name says that the event was sent.
constexpr const char* playerPrefEventsToMoveToClientSettings[] = {
    "purchase-confirm-ask-d1",   "select-non-default-cue-ball-d1",
    "purchase-flow-d1",          "entered-tournaments-x-d1",
    "spent-premium-currency-d1", "spend-cue-shards-d1",
    "view-store-item-x",         "claim-bag-rewards-x",
    "entered-h2h-x-d1",          "collect-mission-d1"};

}  // namespace

void PostAnalyticParams::describe(TypeDescription<PostAnalyticParams>& type) {
    type.field("eventName", &PostAnalyticParams::eventName).field("parameters", &PostAnalyticParams::parameters);
}

AnalyticsService::Providers AnalyticsService::gameProviders() {
    // Made before the list because the second provider needs it too; both hold the same object.
    // Providers are started and served in the order of the list.
    const auto adjust = makeOwner<AdjustAnalyticsProvider>();
    return {makeOwner<ServerLogAnalyticsProvider>(), makeOwner<MixPanelAnalyticsProvider>(adjust), adjust,
            makeOwner<GoogleAnalyticsProvider>(), makeOwner<OneSignalAnalyticsProvider>()};
}

template<class E>
void AnalyticsService::postFromBus() {
    // The bus only lends its event, while the providers keep theirs in a queue, so a copy is made
    // for them to share.
    subscribe<E>([this](const E& event) { postAnalyticsEvent(std::make_shared<E>(event)); });
}

AnalyticsService::AnalyticsService(Providers providers) : providers(std::move(providers)) {
    subscribe<TavUserLoginEvent>([this](const TavUserLoginEvent& event) {
        hasUserLoggedIn = true;
        copyMarkers(*event.user);
    });
    subscribe<PeriodicPingEvent>([this](const PeriodicPingEvent&) {
        // The start waits for a ping after the login. readyForProcessing keeps later pings from
        // starting everything again.
        if (hasUserLoggedIn && !readyForProcessing && currentUser()) start(currentUser());
    });
    postFromBus<GeneralAnalyticsEvent>();
    postFromBus<AdAnalyticsEvent>();
    postFromBus<SpendAnalyticsEvent>();
    postFromBus<UserUpdateEvent>();
}

void AnalyticsService::destroy() {
    // The providers send what they still hold before the service itself is taken down.
    forEachProvider(&AnalyticsProvider::cleanup);
    FeatureService::destroy();
}

// ---- the start ----

// The preferences stay: without them this device would send the same events again after each login.
void AnalyticsService::copyMarkers(User& user) {
    auto& sent = user.clientSettings->singleSendAnalyticsEvents;
    // Comparing the size before and after shows whether a marker was added; if not, the settings
    // needn't be saved. A marker that is already there keeps its time.
    const std::size_t before = sent.size();
    for (const char* const name : playerPrefEventsToMoveToClientSettings) {
        const std::string key = AnalyticsEvent::getClientSettingsEventName(name);
        if (preferences().has(name) && !sent.contains(key)) sent.set(key, TimeUtil::now());
    }
    if (sent.size() > before) saveClientSettings(user);
}

void AnalyticsService::start(const std::shared_ptr<User>& user) {
    readyForProcessing = true;
    for (const auto& provider : providers) startProvider(*provider, user);
    // Comes before the first events, because it marks the profile as sent. Otherwise the first
    // event would trigger a plain profile, and that would replace the waiting one with the
    // summary.
    postUserSummaryUpdate(user);
    postFirstLogin(*user);
    subscribe<ApplicationPauseEvent>([this](const ApplicationPauseEvent& event) {
        if (event.isPaused()) return postGeneralEventWithDefaultUser(AnalyticsName::PAUSED);
        // The length of the pause is read only on resuming; a pause that is just beginning has
        // none to report.
        postGeneralEventWithDefaultUser(AnalyticsName::RESUMED,
                                        {{AnalyticsKey::TIME, event.durationPaused->totalSeconds()}});
    });
    logInfo("AnalyticsService: ready to process events");
    // The last step of the start: until now the providers have only queued, so the profile and the
    // first events are in place when sending begins.
    forEachProvider(&AnalyticsProvider::setSystemReadyForEvents);
}

// A provider that throws while starting is cleaned up, and the caller's loop goes on to the next
// one.
void AnalyticsService::startProvider(AnalyticsProvider& provider, const std::shared_ptr<User>& user) try {
    provider.initialize();
    provider.handleUserLogin(user);
} catch (const std::exception& failure) {
    CrashManager::leaveBreadcrumb(std::string("Exception trying to initialize analytics provider. ex: ") +
                                  failure.what());
    provider.cleanup();
}

void AnalyticsService::postFirstLogin(User& user) {
    // Reads the old flag and sets it in one step. A new user gets both events, and the flag is
    // saved. A returning user last seen yesterday gets only the second, and one seen today or with
    // no known last login gets neither.
    if (std::exchange(user.clientSettings->isReturningUser, true)) {
        if (!user.lastLoggedIn || TimeUtil::isToday(*user.lastLoggedIn)) return;
    } else {
        postGeneralEventWithDefaultUser(AnalyticsName::NEW_USER);
        saveClientSettings(user);
    }
    postGeneralEventWithDefaultUser(AnalyticsName::FIRST_LOGIN_TODAY);
}

// ---- posting ----

void AnalyticsService::postAnalyticsEvent(std::shared_ptr<AnalyticsEvent> event) {
    // insert() reports false for a name that is already in the set, so the second posting in a run
    // ends here. Other names never enter the set.
    if (eventsOnceARun.contains(event->eventName) && !postedThisRun.insert(event->eventName).second) return;
    // May still be null before the login. The event is queued all the same, and the provider fills
    // in the user when sending.
    if (!event->user) event->user = currentUser();
    if (event->user && (!hasSentUserProfile || eventsThatUpdateTheProfile.contains(event->eventName)))
        postUserProfileUpdate(currentUser());
    // Added before the event is handed over, since the providers share this one object.
    event->addIfMissing({{AnalyticsKey::IS_CLIENT, AnalyticsWord::TRUE_VALUE},
                         {AnalyticsKey::CLIENT_APP_VERSION, application().facts.version}});
    CrashManager::leaveBreadcrumb(event->getSimpleString());
    // Purchases are urgent whatever their name.
    const bool isUrgent = dynamic_cast<SpendAnalyticsEvent*>(event.get()) || eventsToFlush.contains(event->eventName);
    forEachProvider([&](AnalyticsProvider& provider) { provider.postEvent(event, isUrgent); });
}

bool AnalyticsService::postOneTimeEventIfNecessary(std::shared_ptr<AnalyticsEvent> event,
                                                   std::optional<int> hoursLimit) {
    const std::shared_ptr<User> user = currentUser();
    // A marker in the client settings means that the event went out before, perhaps on another
    // device, since the settings are saved with the user.
    if (!user || user->clientSettings->singleSendAnalyticsEvents.contains(event->clientSettingsName())) return false;
    // With a limit, the event is meant for new users only. An event that comes too late sets no
    // marker.
    if (hoursLimit && !GameAnalyticsUtils::isNewUserWithinFirstDuration(*hoursLimit)) return false;
    postAnalyticsEvent(event);
    // Set after posting, so an event that was turned down above leaves no trace. True tells the
    // caller that it was posted just now.
    user->clientSettings->singleSendAnalyticsEvents.set(event->clientSettingsName(), TimeUtil::now());
    saveClientSettings(*user);
    return true;
}

void AnalyticsService::postUserProfileUpdate(std::shared_ptr<User> user) {
    UserUpdateEvent update(std::move(user));
    // Without a user there is no profile to send, and hasSentUserProfile stays false so that a
    // later event tries again.
    if (update.user) sendProfile(update);
}

void AnalyticsService::postUserSummaryUpdate(std::shared_ptr<User> user) {
    UserUpdateEvent update(std::move(user));
    if (!update.user) return;
    // The summary fields are added only here, at the start; the updates that events trigger go
    // without them.
    updateEventFromUserSummaryInfo(update);
    sendProfile(update);
}

void AnalyticsService::sendProfile(UserUpdateEvent& update) {
    updateEventFromUserInfo(update);
    // One dictionary is built and shared by the providers, which keep it until their next batch.
    const auto details = std::make_shared<AnalyticsParameters>(update.getDictionary());
    forEachProvider([&](AnalyticsProvider& provider) { provider.sendUserProfile(currentUser(), details); });
    hasSentUserProfile = true;
}

void AnalyticsService::flush() { forEachProvider(&AnalyticsProvider::flush); }

bool AnalyticsService::isGoogleAnalyticsEnabled() const { return GoogleAnalyticsProvider::isGoogleAnalyticsEnabled(); }
void AnalyticsService::setGoogleAnalyticsEnabled(bool enabled) { GoogleAnalyticsProvider::choose(enabled); }

// The game must not suffer from its analytics, nor one provider from another.
void AnalyticsService::forEachProvider(const std::function<void(AnalyticsProvider&)>& action) {
    // The try stands inside the loop, so a provider that throws doesn't keep the action from those
    // after it. The failure becomes a breadcrumb and not an event, which would lead back here.
    for (const auto& provider : providers) {
        try {
            action(*provider);
        } catch (const std::exception& failure) {
            CrashManager::leaveBreadcrumb(std::string("AnalyticsService: ") + failure.what());
        }
    }
}

// Sends the client settings as a whole, so callers change them on the user first and then call
// this.
void AnalyticsService::saveClientSettings(const User& user) {
    service<UserServiceApi>().updateClientSettings(*user.clientSettings).done();
}
