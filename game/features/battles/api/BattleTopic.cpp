#include "game/features/battles/api/BattleTopic.h"

#include "engine/types/TypeDescription.h"

void BattleScheduleUpdatedMessage::describe(TypeDescription<BattleScheduleUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("BattleScheduleUpdatedMessage")
        .field("scheduledBattles", &BattleScheduleUpdatedMessage::scheduledBattles);
}

void BattleProcessingCompletedMessage::describe(TypeDescription<BattleProcessingCompletedMessage>& type) {
    type.variantOf<ApplicationMessage>("BattleProcessingCompletedMessage");
}

void BattlePlayerCountUpdatedMessage::describe(TypeDescription<BattlePlayerCountUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("BattlePlayerCountUpdatedMessage")
        .field("battleId", &BattlePlayerCountUpdatedMessage::battleId)
        .field("playerCount", &BattlePlayerCountUpdatedMessage::playerCount);
}
