#include "engine/types/TypeDescription.h"
#include "game/features/tutorial/aids/BallToolTips.h"
#include "game/features/tutorial/aids/ButtonToolTips.h"
#include "game/features/tutorial/aids/TipsBarController.h"
#include "game/features/tutorial/lesson/TutorialGameModeController.h"
#include "game/features/tutorial/lesson/TutorialPoolEngineManagerAdapter.h"
#include "game/features/tutorial/lesson/TutorialPoolGameUIController.h"
#include "game/features/tutorial/screens/FTUEOverlays.h"

void registerTutorialTypes() {
    registerType<FTUEDynamicTargetController>();
    registerType<FTUETapController>();
    registerType<FTUEDismissWhenComplete>();
    registerType<TipBesideTarget>();
    registerType<PointerForDevice>();
    registerType<SkipOrTryAgainController>();
    registerType<TutorialRewardsController>();

    registerType<TutorialGameModeController>();
    registerType<TutorialPoolEngineManagerAdapter>();
    registerType<TutorialPoolGameUIController>();

    registerType<TipsBarController>();
    registerType<ToolTipManager>();
    registerType<TapToAimToolTipUIWidget>();
    registerType<ZoomToolTipUIWidget>();
    registerType<ToolTipController>();
    registerType<CueBallButtonToolTip>();
    registerType<PerspectiveButtonTutorialController>();
}
