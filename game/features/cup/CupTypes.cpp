#include "engine/types/TypeDescription.h"
#include "game/features/cup/api/CorvaneCupTopic.h"
#include "game/features/cup/api/CupCommands.h"
#include "game/features/cup/screens/CupResults.h"
#include "game/features/cup/screens/CupScreen.h"

void registerCupTypes() {
    registerType<GetCorvaneCupLeaderboardCommand>();
    registerType<GetCorvaneCupTournamentTrophiesCommand>();
    registerType<GetCorvaneCupBattleTrophiesCommand>();
    registerType<GetCorvaneCupRewardsCommand>();
    registerType<GetCorvaneCupRewardSummaryCommand>();
    registerType<EndCorvaneCupCommand>();
    registerType<SetCorvaneCupRanksCommand>();
    registerTopic<CorvaneCupTopic>();
    registerType<CorvaneCupEndingScreenController>();
    registerType<CorvaneCupItem>();
    registerType<CorvaneCupItemContent>();
    registerType<CorvaneCupLeadersModalController>();
    registerType<CorvaneCupPlayerView>();
    registerType<CorvaneCupRewardController>();
    registerType<CorvaneCupRewardItemController>();
    registerType<CorvaneCupRulesAndRewardsController>();
    registerType<CorvaneCupScreenController>();
    registerType<CorvaneCupStandingItem>();
    registerType<CorvaneCupStandingsController>();
    registerType<CorvaneCupTournamentItemContentRow>();
}
