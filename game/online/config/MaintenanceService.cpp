/*
 * Takes maintenance messages from the topic, keeps the latest status and announces whether the
 * player is exempt. A message waits for the login; then `updateMaintenanceStatus` announces at
 * once or, for a limited state during a match, leaves that to `announceAfterMatch`.
 */
#include "game/online/config/MaintenanceService.h"

#include "game/online/UserServiceApi.h"
#include "game/online/models/H2HUserData.h"

bool MaintenanceTopic::handleApplicationMessage(const Message& message) {
    const auto update = std::dynamic_pointer_cast<MaintenanceStatusUpdatedMessage>(message);
    if (!update) return false;
    service<UserServiceApi>().whenLoggedIn().done(*this, [update] {
        service<MaintenanceServiceApi>().updateMaintenanceStatus(update->maintenanceStatus, update->windowMismatch,
                                                                 update->passthroughUser);
    });
    return true;
}

void MaintenanceService::updateMaintenanceStatus(std::optional<MaintenanceStatus> status, bool mismatch,
                                                 bool passthrough) {
    maintenanceStatus = status;
    windowMismatch = mismatch;
    passthroughUser = passthrough;
    const bool isInMatch = isTemporaryExemptionActive();
    // While one wait is running, a further limited status is announced at once, with the
    // exemption, instead of starting a second wait.
    if (stateIs(MaintenanceState::LIMITED) && isInMatch && !windowMismatch && !waitsForEndOfMatch) {
        announceAfterMatch().forget();
    } else {
        announceStatus(isInMatch);
    }
}

bool MaintenanceService::isTemporaryExemptionActive() const {
    const auto user = currentUser();
    return (user && user->h2hUserData->activeMatch) || (isInH2HGameMode && isInH2HGameMode());
}

Task<> MaintenanceService::announceAfterMatch() {
    waitsForEndOfMatch = true;
    co_await until([this] { return !isTemporaryExemptionActive(); }, lifeToken());
    waitsForEndOfMatch = false;
    // Reads the stored fields anew, so an update that came during the wait is the one announced.
    announceStatus(false);
}

void MaintenanceService::announceStatus(bool temporaryExemption) const {
    // During a match a limited state gives true. A strict one ignores the match, and then only
    // `passthroughUser` exempts.
    const bool userExempt = passthroughUser || (temporaryExemption && !stateIs(MaintenanceState::STRICT));
    announce(MaintenanceStatusUpdatedEvent{maintenanceStatus, windowMismatch, userExempt});
}
