#include "engine/types/TypeDescription.h"
#include "game/features/battles/api/BattleTopic.h"

void registerBattlesTypes() {
    registerType<BattleScheduleUpdatedMessage>();
    registerType<BattleProcessingCompletedMessage>();
    registerType<BattlePlayerCountUpdatedMessage>();
    registerTopic<BattleTopic>();
}
