// How the server announces maintenance.
#pragma once
#include "game/online/net/ApplicationMessage.h"

enum class MaintenanceState { SCHEDULED, LIMITED, STRICT };
void describe(EnumDescription<MaintenanceState>& type);

struct MaintenanceStatus {
    static void describe(TypeDescription<MaintenanceStatus>& type);
    MaintenanceState state = MaintenanceState::SCHEDULED;
};

// On the topic "maintenance".
struct MaintenanceStatusUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<MaintenanceStatusUpdatedMessage>& type);

    std::optional<MaintenanceStatus> maintenanceStatus;
    bool windowMismatch = false;   // the client connected in another maintenance window than the server's
    bool passthroughUser = false;  // this user may go on playing
};

// The announced maintenance has changed. On the bus.
struct MaintenanceStatusUpdatedEvent {
    std::optional<MaintenanceStatus> maintenanceStatus;
    bool windowMismatch = false;
    bool userExempt = false;
};
