/*
 * Queues events for one analytics destination and sends them in batches, with a simple destination
 * that writes to the server's log. postEvent() fills the queue; a ping or an urgent event calls
 * sendAllEvents(), which goes on only when the provider and the service are ready and a user is
 * known. sendBatch() then delivers a waiting profile before the events, and sendOne() picks the
 * send() overload by the event's type. A failure is logged here and doesn't reach the caller.
 */
#include "game/features/analytics/service/AnalyticsProvider.h"

#include <set>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "game/core/events/PeriodicPing.h"
#include "game/features/analytics/service/UserFields.h"
#include "game/online/Current.h"
#include "game/online/debug/DebugServiceApi.h"
#include "game/online/models/User.h"

AnalyticsProvider::AnalyticsProvider(std::string providerType) : providerType(std::move(providerType)) {
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this,
                                                       [this](const PeriodicPingEvent&) { handlePeriodicPingEvent(); });
}

void AnalyticsProvider::postEvent(std::shared_ptr<AnalyticsEvent> event, bool sendsAtOnce) {
    if (!isAlive()) return;
    // Makes room before adding, so the queue never grows beyond its limit.
    if (eventBuffer.size() == mostQueued) eventBuffer.pop_front();
    eventBuffer.push_back(std::move(event));
    if (!sendsAtOnce) return;
    sendAllEvents();
    flush();
}

// Only stores the profile. It goes out with the next batch, and since an empty queue starts no
// batch, it waits until there is an event.
void AnalyticsProvider::sendUserProfile(std::shared_ptr<User> user, Details details) {
    lastUser = std::move(user);
    userProfileDetails = std::move(details);
}

void AnalyticsProvider::sendAllEvents() {
    if (!readyForEvents || !systemReadyForEvents || eventBuffer.empty()) return;
    const std::shared_ptr<User> user = currentUser();
    if (user) lastUser = user;
    // Before the first user is known events stay queued; later the last one stands in when nobody
    // is current.
    if (!lastUser) return;
    // The user has gone, so this event closes the queue under the last user's name. readyForEvents
    // is cleared after the batch, which keeps later pings from adding another.
    if (!user) eventBuffer.push_back(std::make_shared<GeneralAnalyticsEvent>(lastUser, AnalyticsName::SHUTTING_DOWN));
    try {
        sendBatch();
    } catch (...) {
        logFailure();
    }
    if (!user) readyForEvents = false;
}

void AnalyticsProvider::sendBatch() {
    // A profile that was refused stays for the next batch.
    if (userProfileDetails && updateUserProfile(*lastUser, *userProfileDetails)) userProfileDetails.reset();
    while (!eventBuffer.empty()) {
        const std::shared_ptr<AnalyticsEvent> event = std::move(eventBuffer.front());
        // The event leaves the queue before it is sent. A send() that posts events of its own can
        // thus enter sendAllEvents() again without sending this one twice, and an event that fails
        // isn't repeated.
        eventBuffer.pop_front();
        sendOne(*event);
    }
}

// The try covers the whole body, so one bad event is logged and the batch goes on with the next.
void AnalyticsProvider::sendOne(AnalyticsEvent& event) try {
    // Events queued before the login get their user here.
    event.user = lastUser;
    updateEventFromUserInfo(event);
    if (auto* const general = dynamic_cast<GeneralAnalyticsEvent*>(&event)) send(*general);
    if (auto* const ad = dynamic_cast<AdAnalyticsEvent*>(&event)) send(*ad);
    if (auto* const spend = dynamic_cast<SpendAnalyticsEvent*>(&event)) send(*spend);
} catch (...) {
    logFailure();
}

void AnalyticsProvider::logFailure() const {
    logError("AnalyticsProvider[" + providerType + "]: " + describeFailure(std::current_exception()));
}

void AnalyticsProvider::cleanup() {
    // Must run while readyForEvents is still true. What couldn't be sent by then is dropped.
    sendAllEvents();
    readyForEvents = false;
    eventBuffer.clear();
    endLife();
}

// ---- the server's log ----

void ServerLogAnalyticsProvider::send(GeneralAnalyticsEvent& event) {
    static const std::set<std::string> eventsToLog{"login",
                                                   "first-login-today",
                                                   "purchase-confirm",
                                                   "first-purchase",
                                                   "real-money-purchase",
                                                   "paused",
                                                   "resumed",
                                                   "view-store-item",
                                                   "adjust-revenue",
                                                   "adjust-track",
                                                   "adjust-tracking-failure",
                                                   "purchase-flow",
                                                   "appsflyer-revenue",
                                                   "appsflyer-track",
                                                   "appsflyer-tracking-failure",
                                                   "dlc-failure",
                                                   "store-fulfill"};
    if (eventsToLog.contains(event.eventName))
        DebugServiceApi::logInfo("ServerLogAnalytics(G) --> " + event.getSimpleString());
}

void ServerLogAnalyticsProvider::send(SpendAnalyticsEvent& event) {
    DebugServiceApi::logInfo("ServerLogAnalytics(S) --> " + event.getSimpleString());
}

bool ServerLogAnalyticsProvider::updateUserProfile(const User& user, const AnalyticsParameters& details) {
    DebugServiceApi::logInfo("ServerLogAnalytics(P) --> (User=" + user.id + ")" +
                             CoreAnalyticsUtils::getStringFromDictionary(details));
    // Reports success, so the base class lets go of the profile.
    return true;
}
