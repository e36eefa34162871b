#include "game/flow/CoreSystemsManager.h"

#include "game/core/startup/ServiceLocator.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/core/text/LocManager.h"
#include "game/online/assets/AssetManager.h"

void CoreSystemsManager::onWake() {
    ComponentSingleton::onWake();
    StartupInitializerManager::instance()->addInitializer<ServiceLocator, AssetManager, LocManager>(
        *this, &CoreSystemsManager::initialize);
}
