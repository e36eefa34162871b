/*
 * Passes reminders to the device's notification service and asks the player for permission to show
 * them. `init` has to run first: it opens the channel that each scheduled reminder names and
 * stores the callback that a granted permission calls.
 */
#include "game/flow/notifications/NotificationProviders.h"

#include "engine/async/RealTime.h"
#include "engine/device/Device.h"

static constexpr const char* channelId = "game_channel0";

void PlatformNotificationProvider::init(const std::string& projectName, const std::string& description,
                                        bool autoRequestAuthorization, std::function<void()> onAuthorizationGranted) {
    // Stored before the request below, whose answer calls it.
    onGranted = std::move(onAuthorizationGranted);
    device().notifications.openChannel(channelId, projectName, description);
    // With permission already given, the request is still made, since its answer is what runs the
    // callback.
    if (autoRequestAuthorization || isAuthorizedForNotifications()) requestAuthorization().done();
}

Promise<> PlatformNotificationProvider::requestAuthorization() {
    logInfo("Starting PUSHNOTE RequestAuthorization");
    return device().notifications.requestPermission().then(*this, [this](NotificationPermission permission) {
        logInfo(std::string("Finished PUSHNOTE RequestAuthorization: ") + permissionName(permission));
        // On other answers nothing is called, and whoever waits for the grant simply doesn't hear
        // of it.
        if (permission == NotificationPermission::Allowed) onGranted();
    });
}

bool PlatformNotificationProvider::isAuthorizedForNotifications() const {
    return device().notifications.permission() == NotificationPermission::Allowed;
}

// The device delivers by its own clock, however far that is from the server's.
void PlatformNotificationProvider::ScheduleNotification(int triggerInSeconds, const std::string& title,
                                                        const std::string& text, int id, const UserData&) {
    // The device wants a point in time, so the distance is added to its present clock: 90 means a
    // minute and a half from this call.
    device().notifications.schedule(
        {title, text, channelId, systemNow() + Duration::fromSeconds(triggerInSeconds), id});
}

void PlatformNotificationProvider::cancelAllNotifications() { device().notifications.cancelAll(); }
