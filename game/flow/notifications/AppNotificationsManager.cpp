/*
 * Plans local reminders when the game is paused, and registers the device for push messages. The
 * start-up step replaces the null provider with the platform's, then asks for permission and
 * fetches the push token. Permission, token and first login may come in any order: each calls
 * `attemptToRegisterDeviceToken`, which acts once all three are there. The login also opens the
 * way for reminders and subscribes to the schedules kept in `facts`, from which
 * `scheduleNotifications` later works.
 */
#include "game/flow/notifications/AppNotificationsManager.h"

#include "engine/app/Application.h"
#include "engine/async/Routine.h"
#include "engine/base/Log.h"
#include "engine/types/EnumName.h"
#include "game/core/events/EventHub.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/battles/api/BattleServiceApi.h"
#include "game/features/tournaments/api/TournamentServiceApi.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/models/UserNotificationData.h"
#include "game/online/platform/FirebaseInitializerManager.h"
#include "game/online/platform/NotificationServiceApi.h"

void AppNotificationsManager::onWake() {
    ComponentSingleton::onWake();
    StartupInitializerManager::instance()->addInitializer<FirebaseInitializerManager>(
        *this, &AppNotificationsManager::startupInitializer);
    application().onPause.add(*this, [this](bool isPaused) { handlePause(isPaused); });
}

Routine AppNotificationsManager::startupInitializer() {
    provider = makeOwner<PlatformNotificationProvider>();
    provider->init("Corvane 8 Ball Pool", "Game Notifications", true, [this] {
        // The answer to the permission request can come long after this step, and the callback
        // holds a bare `this`.
        if (!isAlive()) return;
        logInfo("PUSHNOTE: OnHandleAuthorizationGrantedDB");
        isAllowedToReceivePushNotifications = true;
        attemptToRegisterDeviceToken();
    });
    fetchPushToken();
    EventHub::instance()->subscribe<UserLoginEvent>(*this, [this](const UserLoginEvent&) { handleUserLoginEvent(); });
    provider->setBadge(0);
    co_return;
}

// ---- push messages ----

void AppNotificationsManager::fetchPushToken() {
    FirebaseInitializerManager::initFirebaseAndGetDeviceTokenAndroid().done(
        *this,
        [this](const std::string& token) {
            logInfo("PUSHNOTE deviceToken received");
            // The provider keeps the token; `attemptToRegisterDeviceToken` reads it back from
            // there.
            provider->setNotificationToken(token);
            attemptToRegisterDeviceToken();
        },
        [](std::exception_ptr failure) {
            logError("Error trying to fetch PUSHNOTE token. ex=" + describeFailure(failure));
        });
}

void AppNotificationsManager::handleUserLoginEvent() {
    // Later logins stop here, so the schedules aren't subscribed to twice.
    if (std::exchange(initialized, true)) return;
    EventHub& hub = *EventHub::instance();
    hub.subscribe<TournamentScheduleUpdatedEvent>(
        *this, [this](const auto& event) { facts.scheduledTournaments = event.scheduledTournaments; });
    hub.subscribe<BattleScheduleUpdatedEvent>(
        *this, [this](const auto& event) { facts.scheduledBattles = event.scheduledBattles; });
    // Permission and token may have come before the login. Their own attempts then ended at the
    // check of `initialized`, and this one makes up for them.
    attemptToRegisterDeviceToken();
}

void AppNotificationsManager::attemptToRegisterDeviceToken() {
    const std::string token = provider->getNotificationToken();
    if (!initialized || !isAllowedToReceivePushNotifications || token.empty()) return;
    // The flag goes up before the request is sent, so another trigger sends nothing while the
    // first is still under way.
    if (std::exchange(registeredPushNoteToken, true)) return;
    service<NotificationServiceApi>().registerForNotifications(token, {}, {}).fail(*this, [] {}).done();
}

// ---- reminders ----

void AppNotificationsManager::handlePause(bool isPaused) {
    if (!initialized) return;
    // Needed in both directions: on return it takes back what hasn't been shown, and on leaving it
    // clears older reminders before the new set is planned.
    cancelAllNotifications();
    if (isPaused) scheduleNotifications();
}

// The `try` spans the whole body so that a failure in reading the player's data doesn't escape
// into the pause handler. `remindersFor` completes its list before the first reminder is handed
// over, so a failure there sets none.
void AppNotificationsManager::scheduleNotifications() try {
    const std::shared_ptr<User> user = currentUser();
    if (!user) return;
    // The time and the pin count are read afresh for each pause; the two schedules in `facts` are
    // kept up to date by events.
    facts.now = TimeUtil::now();
    facts.pinsRequired = service<UserServiceApi>().getPinsRequired();
    for (const Reminder& reminder : remindersFor(*user, facts))
        sendLocalNotification(reminder.inSeconds, reminder.text, reminder.type);
} catch (const std::exception& failure) {
    logWarning(std::string("No reminders were set: ") + failure.what());
}

void AppNotificationsManager::sendLocalNotification(int inSeconds, const std::string& text, NotificationType type) {
    // The ids run 1, 2, 3 from the last cancellation on, so the reminders of one set don't share
    // an id.
    if (provider->notificationsEnabled())
        provider->ScheduleNotification(inSeconds, "", text, ++currentNotification, {{"notif_type", enumName(type)}});
}

void AppNotificationsManager::sendLocalNotification(const GameNotification& notification) {
    // The provider takes a distance from now, not a point in time: a notification due in a minute
    // and a half becomes 90.
    const auto inSeconds = static_cast<int>((notification.scheduledTime - TimeUtil::systemNow()).wholeSeconds());
    sendLocalNotification(inSeconds, notification.body, notification.type);
}

void AppNotificationsManager::cancelAllNotifications() {
    provider->cancelAllNotifications();
    // The ids can start over because nothing scheduled under the old ones is left.
    currentNotification = 0;
}
