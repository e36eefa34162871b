/*
 * Registers the screens, modals, list rows and other components of the battle feature with the
 * type system, in a single function that has to be called from outside. The work is done by the
 * calls alone; no state is kept here.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/battles/driver/BattlePoolGameUIController.h"
#include "game/features/battles/driver/PoolBattleGameModeController.h"
#include "game/features/battles/screens/AnnouncerAudioContainer.h"
#include "game/features/battles/screens/BattleEventEndFlowController.h"
#include "game/features/battles/screens/BattleHomeScreenController.h"
#include "game/features/battles/screens/BattleInfoModals.h"
#include "game/features/battles/screens/BattleStageScreens.h"
#include "game/features/battles/screens/BattleStagingScreenController.h"
#include "game/features/battles/screens/BattleStandings.h"
#include "game/features/battles/screens/BattleStartingSoonController.h"
#include "game/features/battles/screens/LiveChatView.h"
#include "game/features/battles/screens/RoyaleSelectScreenController.h"

// The headers are included in full because a forward declaration wouldn't let a template reach a
// class's static describe. Rows and small parts such as BattleLeadersListItem have a line of their
// own beside the screen that shows them; registering the screen doesn't name them here. A new type
// of this kind needs both its include and its line.
void registerBattleScreenTypes() {
    registerType<RoyaleSelectScreenController>();
    registerType<BattleHomeScreenController>();
    registerType<BattleEventItem>();
    registerType<BattleRoundInfoItem>();
    registerType<BattleEnterModalController>();
    registerType<BattleStagingScreenController>();
    registerType<BattleStartingSoonController>();
    registerType<LiveChatView>();
    registerType<ChatListItem>();
    registerType<AnnouncerAudioContainer>();
    registerType<BattleRulesRewardsModalController>();
    registerType<BattleLeadersModalController>();
    registerType<BattleLeadersListItem>();
    registerType<PoolBattleGameModeController>();
    registerType<BattlePoolGameUIController>();
    registerType<BattleIntroStateUI>();
    registerType<BattleStageOverModalController>();
    registerType<BattleRoundResultsScreen>();
    registerType<BattleStandingsItem>();
    registerType<BattleCutLineItem>();
    registerType<BattleStandingsList>();
    registerType<BattleEventStandingsTab>();
    registerType<BattleStandingsScreenController>();
    registerType<BattleEventEndFlowController>();
    registerType<EventResultsScreenController>();
}
