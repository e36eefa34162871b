/*
 * Registers the types of battles with the type system: schedule messages, the battle topic, match
 * events, shot actions and commands. The classes named here carry their own describe functions or
 * take their parts from described parameter and result structs. Shared bases such as
 * BattleMatchEvent and BattleUserInputAction are left out, since their descriptions name no
 * variant of their own.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/battles/api/BattleActions.h"
#include "game/features/battles/api/BattleCommands.h"
#include "game/features/battles/api/BattleMatchEvents.h"
#include "game/features/battles/api/BattleTopic.h"

// A new event or action needs its line here as well as a variantOf name in its describe.
void registerBattlesTypes() {
    registerType<BattleScheduleUpdatedMessage>();
    registerType<BattleProcessingCompletedMessage>();
    registerType<BattlePlayerCountUpdatedMessage>();
    registerTopic<BattleTopic>();
    registerType<BattleMatchStartedEvent>();
    registerType<BattleMatchCompleteEvent>();
    registerType<BattleStageEvent>();
    registerType<BattleStageStartedEvent>();
    registerType<BattleStageInputStartedEvent>();
    registerType<BattleStageResultsEvent>();
    registerType<BattleStageCompleteEvent>();
    registerType<BattleStageRankingUpdatedEvent>();
    registerType<BattleStageLeaderboardUpdatedEvent>();
    registerType<PoolBattleUserShotAction>();
    registerType<TargetChallengeUserShotAction>();
    registerType<PoolBattleAimOrCueBallUpdatedAction>();
    registerType<JoinBattleCommand>();
    registerType<CancelBattleCommand>();
    registerType<GetBattleInfoCommand>();
    registerType<GetBattleRewardsCommand>();
    registerType<GenerateBattleRewardGrantCommand>();
    registerType<GetBattleLeaderboardCommand>();
    registerType<SubscribeBattleEventsCommand>();
    registerType<UnsubscribeBattleEventsCommand>();
}
