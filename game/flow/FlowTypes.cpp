/*
 * Makes seven types of the game flow known to the engine's type registry in one call, so a type
 * added to this group needs its own line here to be registered with them.
 */
#include "engine/types/TypeDescription.h"
#include "game/flow/ConnectionNotice.h"
#include "game/flow/FlowManager.h"
#include "game/flow/GameSoundManager.h"
#include "game/flow/screens/BackgroundLoadingController.h"
#include "game/flow/screens/BattleStageLoadingUI.h"
#include "game/flow/screens/SplashController.h"
#include "game/online/config/TimingManager.h"

void registerFlowTypes() {
    registerType<FlowManager>();
    registerType<GameSoundManager>();
    registerType<ConnectionNotice>();
    registerType<SplashController>();
    registerType<BackgroundLoadingController>();
    registerType<BattleStageLoadingUI>();
    registerType<ClientTimingInfoCommand>();
}
