/*
 * Registers the campaign's game mode, screens, modals and widgets with the type system through a
 * single function, one call for each type.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/campaign/driver/CampaignChallengeGameModeController.h"
#include "game/features/campaign/driver/ChallengePoolGameUIController.h"
#include "game/features/campaign/screens/CampaignHomeScreenController.h"
#include "game/features/campaign/screens/CampaignMapWidgets.h"
#include "game/features/campaign/screens/CampaignModalControllerV2.h"
#include "game/features/campaign/screens/CampaignModals.h"
#include "game/features/campaign/screens/ChallengeModalWidgets.h"
#include "game/features/campaign/screens/ChallengeSelectUIController.h"

// A new component of these screens needs its line here besides its describe function.
// CampaignRecommendedStatsWidget::Stat has a describe too but can't be named here, being private
// to its widget, whose own describe lists the fields that hold it.
void registerCampaignScreenTypes() {
    registerType<CampaignChallengeGameModeController>();
    registerType<ChallengePoolGameUIController>();
    registerType<ChallengeSelectUIController>();
    registerType<ChallengeNodeItem>();
    registerType<CampaignHomeScreenController>();
    registerType<SoloLevelItemController>();
    registerType<ChallengeSelectChallengeNodeUIWidget>();
    registerType<CampaignModalControllerV2>();
    registerType<CampaignObjectiveWidget>();
    registerType<CampaignRecommendedStatsWidget>();
    registerType<CampaignPostGameRewardsWidget>();
    registerType<CampaignObjectivesModalController>();
    registerType<CampaignModalLockedController>();
    registerType<BadgeUnlockedRevealScreen>();
    registerType<CampaignChallengeLevelUnlockedUIController>();
}
