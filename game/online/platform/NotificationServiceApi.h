// What the server must know to send push messages to this device.
#pragma once
#include <optional>

#include "engine/async/Promise.h"

class NotificationServiceApi {
public:
    using OptionalText = std::optional<std::string>;
    virtual ~NotificationServiceApi() = default;

    virtual Promise<std::string> clickedNotification(const std::string& type) = 0;  // gives the type back
    // The id is the device's push token.
    virtual Promise<bool> registerForNotifications(const std::string& id, OptionalText languageId,
                                                   OptionalText timeZoneId) = 0;
    virtual Promise<> unregisterForNotifications(const std::string& id) = 0;
};
