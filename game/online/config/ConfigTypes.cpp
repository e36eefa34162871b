/*
 * Registers this folder's commands, its two topics and the message that belongs to each, in one
 * place that the program calls as a single step.
 */
#include "game/online/config/BuildVersions.h"
#include "game/online/config/LocData.h"
#include "game/online/config/LogCommand.h"
#include "game/online/config/MaintenanceService.h"
#include "game/online/config/VantelService.h"

void registerConfigTypes() {
    registerType<GetBuildVersionsCommand>();

    registerTopic<VantelTopic>();
    registerType<VantelConfigUpdatedMessage>();

    registerTopic<MaintenanceTopic>();
    registerType<MaintenanceStatusUpdatedMessage>();
    registerType<LogCommand>();
    registerType<StartLocDataSubscriptionCommand>();
}
