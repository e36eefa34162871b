// Reminders, shown when they are due by the desktop's notification service. None comes after the game has quit.
#pragma once
#include "engine/data/Instant.h"
#include "engine/device/Script.h"

struct DBusConnection;

enum class NotificationPermission { NotRequested, Allowed, Denied, DeniedDontAskAgain, NotificationsBlockedForApp };
const char* permissionName(NotificationPermission permission);

struct LocalNotification {
    std::string title, body, group;
    Instant deliveryTime;  // by the device's clock
    int badgeNumber = 0;
};

class Notifications : public StandIn {
public:
    ~Notifications();

    bool usesDesktop = false;  // else they are allowed, and only recorded
    void openChannel(const std::string& id, const std::string& name, const std::string& description);
    Promise<NotificationPermission> requestPermission();  // blocked on a desktop without that service
    NotificationPermission permission() const { return granted; }

    void schedule(LocalNotification notification) { waiting.push_back(std::move(notification)); }
    void cancelAll() { waiting.clear(); }
    void update();  // once a frame

    const std::vector<LocalNotification>& scheduled() const { return waiting; }
    const std::vector<LocalNotification>& shown() const { return delivered; }
    Script<NotificationPermission> answer;

private:
    bool connect();
    void showOnDesktop(const LocalNotification& notification);

    std::string channelName;
    NotificationPermission granted = NotificationPermission::NotRequested;
    std::vector<LocalNotification> waiting, delivered;
    DBusConnection* bus = nullptr;
};
