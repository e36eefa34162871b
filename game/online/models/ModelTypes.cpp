#include "game/online/models/ModelTypes.h"

#include "engine/base/TypeDescription.h"
#include "game/online/models/BattleConfig.h"
#include "game/online/models/TournamentConfigItem.h"

void registerModelTypes() {
    registerTypes<TournamentChallengeStandardConfig, TournamentChallengePocketPointsConfig>();
    registerTypes<SixBallChallengeStageConfig, SixBallManiaStageConfig, TargetChallengeStageConfig>();
}
