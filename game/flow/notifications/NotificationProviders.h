// What shows reminders while the game is in the background. Made by `makeOwner`.
#pragma once
#include <map>

#include "engine/async/Promise.h"

// Lets the manager set reminders and keep a push token without knowing whether a device service
// stands behind it. `init` comes before scheduling, as an implementation may set up there what the
// reminders need.
class INotificationProvider : public Owner {
public:
    using UserData = std::map<std::string, std::string>;

    // `onAuthorizationGranted` is for a granted permission, which may come after `init` has
    // returned.
    virtual void init(const std::string& projectName, const std::string& description, bool autoRequestAuthorization,
                      std::function<void()> onAuthorizationGranted) = 0;
    virtual Promise<> requestAuthorization() = 0;
    virtual bool isAuthorizedForNotifications() const = 0;
    // The manager asks this before it schedules. It is separate from the permission, which
    // `isAuthorizedForNotifications` tells.
    virtual bool notificationsEnabled() const = 0;
    // `triggerInSeconds` counts from the call.
    virtual void ScheduleNotification(int triggerInSeconds, const std::string& title, const std::string& text, int id,
                                      const UserData& userData) = 0;
    virtual void cancelAllNotifications() = 0;
    virtual void setNotificationToken(const std::string& token) = 0;
    virtual std::string getNotificationToken() const = 0;  // empty: none

    // For platforms that have such a switch and such a number.
    virtual void setNotificationsEnabled(bool /*enabled*/) {}
    // The empty default lets a provider without a badge leave this out, and `getBadge` then gives
    // 0.
    virtual void setBadge(int /*number*/) {}
    virtual int getBadge() const { return 0; }
};

class PlatformNotificationProvider : public INotificationProvider {
public:
    void init(const std::string& projectName, const std::string& description, bool autoRequestAuthorization,
              std::function<void()> onAuthorizationGranted) override;
    Promise<> requestAuthorization() override;
    bool isAuthorizedForNotifications() const override;
    // Says nothing about the player's permission; without it reminders are still handed to the
    // device.
    bool notificationsEnabled() const override { return true; }
    void ScheduleNotification(int triggerInSeconds, const std::string& title, const std::string& text, int id,
                              const UserData& userData) override;
    void cancelAllNotifications() override;
    void setNotificationToken(const std::string& token) override { pushToken = token; }
    std::string getNotificationToken() const override { return pushToken; }

private:
    // Set by `init` and run when a permission request ends in `Allowed`.
    std::function<void()> onGranted;
    // Stays empty, meaning none, until `setNotificationToken` is called.
    std::string pushToken;
};

// Stands in until the real provider is made, so that callers needn't check for null. It schedules
// nothing, forgets a token handed to it and doesn't run the callback given to `init`.
class NullNotificationProvider : public INotificationProvider {
public:
    void init(const std::string&, const std::string&, bool, std::function<void()>) override {}
    // Already resolved, so a caller that waits for it goes on at once, though nothing was granted.
    Promise<> requestAuthorization() override { return Promise<>::resolved(); }
    bool isAuthorizedForNotifications() const override { return false; }
    bool notificationsEnabled() const override { return false; }
    void ScheduleNotification(int, const std::string&, const std::string&, int, const UserData&) override {}
    void cancelAllNotifications() override {}
    void setNotificationToken(const std::string&) override {}
    std::string getNotificationToken() const override { return ""; }
};
