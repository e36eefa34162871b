/*
 * Gathers the registration of the types used around a head-to-head match in one function, so that
 * its caller needs none of their headers.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/h2h/screens/FastBreakScreens.h"
#include "game/features/h2h/screens/LoadingVsMatchController.h"
#include "game/features/h2h/screens/MatchResultsActions.h"
#include "game/features/h2h/screens/MatchResultsRewards.h"
#include "game/features/h2h/screens/MatchResultsScreen.h"
#include "game/features/h2h/screens/MatchupColumnController.h"

// A new component or screen with a describe of its own gets a line here, and its header an include
// above, since registerType is instantiated with the class.
void registerMatchScreenTypes() {
    registerType<LoadingVsMatchController>();
    registerType<MatchupColumnController>();
    registerType<MatchupHeader>();
    registerType<MatchResultsScreen>();
    registerType<MatchResultsFastBreakModeController>();
    registerType<FastBreakRulesUIScreen>();
    registerType<FastPlayScreenController>();
    registerType<FastPlayModeEntry>();
    registerType<MatchResultsRematchAction>();
    registerType<MatchResultsExitAction>();
    registerType<MatchResultsAddFriendAction>();
    registerType<MatchRewardsTrophyAndCoinSpawner>();
    registerType<MacthResultsMysteryBoxesController>();
    registerType<EightPinsMatchResultsRewardController>();
}
