/*
 * Lists the HUD component types for the table and passes each one to registerType, a template that
 * takes the type alone and no object. The function keeps no state, so the whole effect lies in the
 * registerType calls. The includes above supply the class definitions that the calls name, so a
 * type added to the list needs its header there too. Fast break's own parts are not in this list;
 * registerFastBreakHudTypes handles them.
 */
#include "engine/types/TypeDescription.h"
#include "game/table/hud/BallPips.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/hud/CueBallButtonController.h"
#include "game/table/hud/EventMeters.h"
#include "game/table/hud/GenericGameModeUIController.h"
#include "game/table/hud/H2HChallengeHudController.h"
#include "game/table/hud/H2HChatBubble.h"
#include "game/table/hud/H2HChatModalConroller.h"
#include "game/table/hud/H2HGameUIController.h"
#include "game/table/hud/HudAnnouncements.h"
#include "game/table/hud/InGamePauseMenuUIController.h"
#include "game/table/hud/PerspectiveButtonController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/hud/PlayerUI.h"
#include "game/table/hud/ScoreCard.h"
#include "game/table/hud/SettingWidgets.h"
#include "game/table/hud/SoloGameUIController.h"

// The list runs from the shared game mode controllers to the smaller widgets. A type that is
// dropped from it still compiles, so the omission would show only at run time.
void registerTableHudTypes() {
    registerType<GenericGameModeUIController>();
    registerType<CommonPoolGameUIController>();
    registerType<H2HGameUIController>();
    registerType<SoloHudParts>();
    registerType<PlayerHudElementController>();
    registerType<BallPipController>();
    registerType<BallReturnController>();
    registerType<SimultaneousScoreCardPip>();
    registerType<SimultaneousScoreCardWidget>();
    registerType<CueBallButtonController>();
    registerType<CueBallButtonQuickSelectItemController>();
    registerType<PerspectiveButtonController>();
    registerType<CommonGameMessageController>();
    registerType<HudRewardController>();
    registerType<GenericH2HEndGameAnimationController>();
    registerType<H2HChallengeHudController>();
    registerType<H2HChatBubble>();
    registerType<H2HChatModalConroller>();
    registerType<ChatMessageItem>();
    registerType<StreakBar>();
    registerType<PlacementMeter>();
    registerType<PlayerUI>();
    registerType<InGamePauseMenuUIController>();
    registerType<InGameH2HRules>();
    registerType<ToggleSettingUIWidget>();
    registerType<AimSensitivitySettingUIWidget>();
}
