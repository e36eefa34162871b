/*
 * Puts the services of a table on a single object named Services, one component after another.
 * Event delivery comes first, then assets, text, sound and UI helpers, then the game's settings,
 * modes, state and time, and last the cameras and rendering. The function returns nothing and
 * keeps no reference, so other code has to reach the components by its own means.
 */
#include "game/app/TableServices.h"

#include "game/core/events/EventBusRef.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/sound/SoundManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/online/assets/AssetManager.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/modes/GameStateManager.h"
#include "game/table/modes/GameTimeManager.h"
#include "game/table/modes/PoolGameSettings.h"
#include "game/table/render/postfx/GlobalRenderEffectsManager.h"
#include "game/table/render/quality/PoolRenderManager.h"
#include "game/table/render/quality/RenderQualityManager.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"
#include "game/ui/toolkit/UiSounds.h"
#include "game/ui/widgets/UserInfoManager.h"

void createTableServices() {
    Object& services = *createObject("Services");
    // The sequence of these calls carries meaning: a new manager belongs below those it uses and
    // above those that use it, so the list must not be sorted by name.
    services.addComponent<EventBusRef>();
    services.addComponent<EventHub>();
    services.addComponent<PeriodicPing>();
    services.addComponent<ServiceLocator>();
    services.addComponent<AssetManager>();
    services.addComponent<LocManager>();
    services.addComponent<SoundManager>();
    services.addComponent<UiSounds>();
    services.addComponent<UserInfoManager>();
    services.addComponent<DelayedActionDispatcher>();
    services.addComponent<PoolGameSettings>();
    services.addComponent<GameModeManager>();
    services.addComponent<GameStateManager>();
    services.addComponent<GameTimeManager>();
    services.addComponent<PoolCameraManager>();
    services.addComponent<RenderQualityManager>();
    services.addComponent<PoolRenderManager>();
    services.addComponent<GlobalRenderEffectsManager>();
}
