#include "engine/types/TypeDescription.h"
#include "game/features/cup/api/CorvaneCupTopic.h"
#include "game/features/cup/api/CupCommands.h"

void registerCupTypes() {
    registerType<GetCorvaneCupLeaderboardCommand>();
    registerType<GetCorvaneCupTournamentTrophiesCommand>();
    registerType<GetCorvaneCupBattleTrophiesCommand>();
    registerType<GetCorvaneCupRewardsCommand>();
    registerType<GetCorvaneCupRewardSummaryCommand>();
    registerType<EndCorvaneCupCommand>();
    registerType<SetCorvaneCupRanksCommand>();
    registerTopic<CorvaneCupTopic>();
}
