// Notifications that the server has planned for the player.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

// Pairs the notifications planned for a player with that player's own settings and delivery
// record, all plain data that the describe functions bind to JSON by name.
struct GameNotification {
    static void describe(TypeDescription<GameNotification>& type);
    // The braces make this the enumerator with value zero when the data gives no type, not an
    // indeterminate value.
    NotificationType type{};
    OrderedMap<std::string, std::vector<std::string>> meta;
    Instant scheduledTime, whenEarly, whenLate;
    std::string body;

    std::string headerFromType() const { return {}; }
};

struct UserNotificationData {
    static void describe(TypeDescription<UserNotificationData>& type);
    std::vector<GameNotification> fullList;
    std::vector<NotificationType> userDisabledNotifications;
    std::vector<Instant> notificationsDelivered;
    Instant lastNotificationClicked;
    std::int64_t maxNotificationsIn24Hours = 0;
    Instant lastUserEdit;
};
