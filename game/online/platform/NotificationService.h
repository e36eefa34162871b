// Sends the three commands about push messages.
#pragma once
#include "game/online/FeatureService.h"
#include "game/online/platform/NotificationServiceApi.h"

// Callers can hold it as NotificationServiceApi; as a FeatureService it runs the commands and is
// the owner to which the continuations of their promises are tied.
class NotificationService : public FeatureService, public NotificationServiceApi {
public:
    Promise<std::string> clickedNotification(const std::string& type) override;
    Promise<bool> registerForNotifications(const std::string& id, OptionalText languageId,
                                           OptionalText timeZoneId) override;
    Promise<> unregisterForNotifications(const std::string& id) override;
};
