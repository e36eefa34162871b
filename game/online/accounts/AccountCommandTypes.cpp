#include "engine/types/TypeDescription.h"
#include "game/online/accounts/IdentityCommands.h"
#include "game/online/accounts/LayoutCommands.h"
#include "game/online/accounts/UpdateStageCommand.h"

void registerAccountCommandTypes() {
    registerType<GetGameLayoutCommand>();
    registerType<GetAllFastPlayGameLayoutNamesCommand>();
    registerType<UpdateStageCommand>();
    registerType<GetConnectedNetworkIdentitiesCommand>();
}
