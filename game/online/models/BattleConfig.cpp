/*
 * Describes a battle's configuration to the type system, from the battle down through its
 * divisions to their stages. Each `describe` pairs a text name with a pointer to a member, so
 * renaming a member leaves the name in the data alone. Divisions hold their stages by pointer to
 * the base class, and the three stage kinds are therefore declared as named variants of it.
 */
#include "game/online/models/BattleConfig.h"

#include "engine/types/TypeDescription.h"

void PoolBattleStageConfig::describe(TypeDescription<PoolBattleStageConfig>& type) {
    type.field("cutLine", &PoolBattleStageConfig::cutLine)
        .field("meterSpeed", &PoolBattleStageConfig::meterSpeed)
        .field("ballGroups", &PoolBattleStageConfig::ballGroups)
        .field("pointsLostForScratch", &PoolBattleStageConfig::pointsLostForScratch)
        .field("pointsLostForExplosion", &PoolBattleStageConfig::pointsLostForExplosion);
}
void SixBallChallengeStageConfig::describe(TypeDescription<SixBallChallengeStageConfig>& type) {
    type.variantOf<PoolBattleStageConfig>("SixBallChallengeStageConfig");
}
void SixBallManiaStageConfig::describe(TypeDescription<SixBallManiaStageConfig>& type) {
    type.variantOf<PoolBattleStageConfig>("SixBallManiaStageConfig");
    // `StreakPoints` is a second base that the variant's base knows nothing of, so its fields are
    // added separately.
    StreakPoints::describeFields(type);
}
void TargetChallengeStageConfig::describe(TypeDescription<TargetChallengeStageConfig>& type) {
    type.variantOf<PoolBattleStageConfig>("TargetChallengeStageConfig")
        .field("ringPoints", &TargetChallengeStageConfig::ringPoints)
        .field("shotsPerGroup", &TargetChallengeStageConfig::shotsPerGroup);
}

void GameLayoutInfo::describe(TypeDescription<GameLayoutInfo>& type) { type.field("layout", &GameLayoutInfo::layout); }
void BattleConfig::describe(TypeDescription<BattleConfig>& type) {
    type.field("name", &BattleConfig::name)
        .field("divisions", &BattleConfig::divisions)
        .field("gameLayouts", &BattleConfig::gameLayouts);
}
void BattleConfig::DivisionConfig::describe(TypeDescription<DivisionConfig>& type) {
    type.field("stages", &DivisionConfig::stages);
}
