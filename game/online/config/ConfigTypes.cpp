#include "engine/types/TypeDescription.h"
#include "game/online/config/BuildVersions.h"
#include "game/online/config/MaintenanceStatus.h"
#include "game/online/config/VantelConfig.h"

void registerConfigTypes() {
    registerType<GetBuildVersionsCommand>();
    registerType<VantelConfigUpdatedMessage>();
    registerType<MaintenanceStatusUpdatedMessage>();
}
