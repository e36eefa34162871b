/*
 * Describes the parameters and results that battle commands carry. The commands themselves have no
 * description here, as they are put together from these structs by ClientCommand. Several commands
 * share BattleIdParams and BattleRefusal, so a field changed in one of those changes for all the
 * commands that use it.
 */
#include "game/features/battles/api/BattleCommands.h"

#include "engine/types/TypeDescription.h"

void BattleIdParams::describe(TypeDescription<BattleIdParams>& type) {
    type.field("battleId", &BattleIdParams::battleId);
}

// The one field is optional, and an empty one means success.
void BattleRefusal::describe(TypeDescription<BattleRefusal>& type) {
    type.field("exception", &BattleRefusal::exception);
}

void JoinBattleParams::describe(TypeDescription<JoinBattleParams>& type) {
    type.field("battleId", &JoinBattleParams::battleId)
        .field("division", &JoinBattleParams::division)
        .field("currencyType", &JoinBattleParams::currencyType);
}

void GetBattleInfoResult::describe(TypeDescription<GetBattleInfoResult>& type) {
    type.field("battleInfo", &GetBattleInfoResult::battleInfo);
}

void GetBattleRewardsResult::describe(TypeDescription<GetBattleRewardsResult>& type) {
    type.field("battleConfig", &GetBattleRewardsResult::battleConfig);
}

void GenerateBattleRewardGrantResult::describe(TypeDescription<GenerateBattleRewardGrantResult>& type) {
    type.field("rewardToClaim", &GenerateBattleRewardGrantResult::rewardToClaim);
}

void GetBattleLeaderboardParams::describe(TypeDescription<GetBattleLeaderboardParams>& type) {
    type.field("leaderboardSpan", &GetBattleLeaderboardParams::leaderboardSpan);
}

// The exception stands beside the lists under the same name as in BattleRefusal, since this
// command has both data and a refusal to bring back.
void GetBattleLeaderboardResult::describe(TypeDescription<GetBattleLeaderboardResult>& type) {
    type.field("topPlayers", &GetBattleLeaderboardResult::topPlayers)
        .field("userLocalPlayers", &GetBattleLeaderboardResult::userLocalPlayers)
        .field("exception", &GetBattleLeaderboardResult::exception);
}
