// Takes the server's announcements of maintenance. What follows from them is a `MaintenanceStatusUpdatedEvent`.
#pragma once
#include "game/online/config/MaintenanceStatus.h"

class MaintenanceServiceApi {
public:
    virtual ~MaintenanceServiceApi() = default;
    virtual void updateMaintenanceStatus(std::optional<MaintenanceStatus> status, bool windowMismatch,
                                         bool passthroughUser) = 0;
};
