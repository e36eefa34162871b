#include "game/online/config/BuildVersions.h"
#include "game/online/config/MaintenanceService.h"
#include "game/online/config/VantelService.h"

void registerConfigTypes() {
    registerType<GetBuildVersionsCommand>();

    registerTopic<VantelTopic>();
    registerType<VantelConfigUpdatedMessage>();

    registerTopic<MaintenanceTopic>();
    registerType<MaintenanceStatusUpdatedMessage>();
}
