#include "engine/types/TypeDescription.h"
#include "game/online/models/BattleConfig.h"
#include "game/online/models/TournamentConfigItem.h"

void registerModelTypes() {
    registerType<TournamentChallengeStandardConfig>();
    registerType<TournamentChallengePocketPointsConfig>();
    registerType<SixBallChallengeStageConfig>();
    registerType<SixBallManiaStageConfig>();
    registerType<TargetChallengeStageConfig>();
}
