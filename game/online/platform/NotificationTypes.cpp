/*
 * Registers the three notification commands with the type system; a new command needs its own line
 * here.
 */
#include "engine/types/TypeDescription.h"
#include "game/online/platform/NotificationCommands.h"

void registerNotificationTypes() {
    registerType<RegisterForNotificationsCommand>();
    registerType<UnregisterForNotificationsCommand>();
    registerType<ClickedNotificationCommand>();
}
