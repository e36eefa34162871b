#include "game/online/models/MatchBotConfig.h"

#include "engine/types/TypeDescription.h"

void MatchBotConfig::describe(TypeDescription<MatchBotConfig>& type) {
    type.field("minimumScore", &MatchBotConfig::minimumScore);
}
