/*
 * Names the fields of the notification commands' parameters for the type description. The names
 * are strings of their own, so renaming a member doesn't change them, and a new member stays
 * unknown to the description until it is added here.
 */
#include "game/online/platform/NotificationCommands.h"

#include "engine/types/TypeDescription.h"

void RegisterForNotificationsParams::describe(TypeDescription<RegisterForNotificationsParams>& type) {
    type.field("id", &RegisterForNotificationsParams::id)
        .field("platform", &RegisterForNotificationsParams::platform)
        .field("languageId", &RegisterForNotificationsParams::languageId)
        .field("timeZoneId", &RegisterForNotificationsParams::timeZoneId);
}

void UnregisterForNotificationsParams::describe(TypeDescription<UnregisterForNotificationsParams>& type) {
    type.field("id", &UnregisterForNotificationsParams::id);
}

void ClickedNotificationParams::describe(TypeDescription<ClickedNotificationParams>& type) {
    type.field("clickedType", &ClickedNotificationParams::clickedType);
}
