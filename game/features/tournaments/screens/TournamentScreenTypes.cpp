/*
 * Hands the component types of the tournament screens, with their rows, widgets and modals, to the
 * engine's type registry in one function. It holds no state and makes no choices. The names and
 * fields of the score card and standings types, for example, stay in their own describe functions,
 * and plain data such as TournamentStandingsModel isn't registered here.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/tournaments/screens/TournamentEndScreenController.h"
#include "game/features/tournaments/screens/TournamentEntryModals.h"
#include "game/features/tournaments/screens/TournamentHubScreenController.h"
#include "game/features/tournaments/screens/TournamentInfoScreenController.h"
#include "game/features/tournaments/screens/TournamentRules.h"
#include "game/features/tournaments/screens/TournamentScorecardController.h"
#include "game/features/tournaments/screens/TournamentStandingsController.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/features/tournaments/widgets/TournamentHistory.h"
#include "game/features/tournaments/widgets/TournamentRewardsList.h"

void registerTournamentScreenTypes() {
    registerType<TournamentHeaderController>();
    registerType<TournamentStatusLabel>();
    registerType<DivisionTabs>();
    registerType<TournamentAlertModalController>();
    registerType<RankedPlayerRow>();
    registerType<TournamentRewardsListItem>();
    registerType<TournamentRewardItemInfo>();
    registerType<TournamentHistoryController>();
    registerType<TournamentBadgeController>();
    registerType<TournamentBadgeHeaderItemController>();
    registerType<TournamentBadgeItemController>();
    registerType<TournamentBadgeInfoModalController>();
    registerType<TournamentHubRow>();
    registerType<TournamentHubScreenController>();
    registerType<TournamentDivisionStatController>();
    registerType<TournamentInfoScreenController>();
    registerType<TournamentEnterModalController>();
    registerType<TournamentRestartModalController>();
    registerType<RestartModalController>();
    registerType<TournamentEquipmentRequiredController>();
    // The row is registered beside the card that makes it: the card instantiates a template and
    // looks up this component on the result by its type.
    registerType<TournamentScorecardItemController>();
    registerType<TournamentScorecardController>();
    registerType<TournamentScorecardScreenController>();
    registerType<StandingsScorecardModalController>();
    registerType<FastBreakScoreCardInfoScreen>();
    // Serves both as a row of the list and as the fixed best-score row that
    // TournamentStandingsController holds by Ref.
    registerType<TournamentStandingsItem>();
    registerType<TournamentStandingsController>();
    registerType<TournamentStandingsScreenController>();
    // The leaders have a row type of their own, as they show coins earned where the standings show
    // a round's score and tiebreaker.
    registerType<TournamentLeadersItem>();
    registerType<TournamentLeadersModalController>();
    registerType<TournamentEndScreenController>();
    registerType<TournamentPauseController>();
    registerType<TournamentTimesUpModalController>();
    registerType<TournamentRewardsController>();
    registerType<TournamentRulesRewardsModalController>();
    registerType<RulesRewardsController>();
    registerType<TournamentRulesItemController>();
    registerType<TournamentRulesScreenController>();
}
