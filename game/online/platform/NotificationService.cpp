/*
 * Wraps each call in its command, runs it and turns the empty reply into what the interface
 * promises.
 */
#include "game/online/platform/NotificationService.h"

#include "game/online/CommandResults.h"
#include "game/online/config/ClientVersion.h"
#include "game/online/platform/NotificationCommands.h"

// The type is captured by value, since the caller's string may be gone when the reply arrives.
Promise<std::string> NotificationService::clickedNotification(const std::string& type) {
    return runCommand(ClickedNotificationCommand({type})).then(*this, [type] { return type; });
}

Promise<bool> NotificationService::registerForNotifications(const std::string& id, OptionalText languageId,
                                                            OptionalText timeZoneId) {
    // The result is true or a failure of the promise, never false.
    return runCommand(RegisterForNotificationsCommand({id, ClientVersion::clientOs, languageId, timeZoneId}))
        .then(*this, [] { return true; });
}

Promise<> NotificationService::unregisterForNotifications(const std::string& id) {
    return completionOf(*this, UnregisterForNotificationsCommand({id}));
}
