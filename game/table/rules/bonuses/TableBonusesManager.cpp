#include "game/table/rules/bonuses/TableBonusesManager.h"

#include "engine/types/TypeDescription.h"

void TableBonusesManager::BonusState::describe(TypeDescription<BonusState>& type) {
    type.field("isEnabled", &BonusState::isEnabled);
}
