// Sets reminders whenever the game goes to the background, and takes them back when it returns. It also tells the
// server the device's push token, once the player has logged in and allowed notifications.
#pragma once
#include "game/core/startup/ComponentSingleton.h"
#include "game/flow/notifications/NotificationProviders.h"
#include "game/flow/notifications/Reminders.h"

class Routine;
struct GameNotification;

class AppNotificationsManager : public ComponentSingleton<AppNotificationsManager> {
public:
    void setNotificationsEnabled(bool enabled) { provider->setNotificationsEnabled(enabled); }
    void sendLocalNotification(int inSeconds, const std::string& text, NotificationType type);
    void sendLocalNotification(const GameNotification& notification);
    void cancelAllNotifications();

protected:
    void onWake() override;

private:
    Routine startupInitializer();
    void fetchPushToken();
    void handleUserLoginEvent();
    void attemptToRegisterDeviceToken();
    void handlePause(bool isPaused);
    void scheduleNotifications();

    std::shared_ptr<INotificationProvider> provider = makeOwner<NullNotificationProvider>();  // until the start-up step
    int currentNotification = 0;
    bool initialized = false;  // he has logged in
    bool isAllowedToReceivePushNotifications = false, registeredPushNoteToken = false;
    ReminderFacts facts;
};
