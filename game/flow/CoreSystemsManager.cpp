/*
 * Registers an initializer that ends at once but depends on five others, so that a system such as
 * FatalMessageManager can wait for all of them by naming just this one.
 */
#include "game/flow/CoreSystemsManager.h"

#include "game/core/startup/ServiceLocator.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/core/text/LocManager.h"
#include "game/flow/notifications/AppNotificationsManager.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/platform/FirebaseInitializerManager.h"

void CoreSystemsManager::onWake() {
    ComponentSingleton::onWake();
    StartupInitializerManager::instance()
        ->addInitializer<ServiceLocator, AssetManager, LocManager, AppNotificationsManager, FirebaseInitializerManager>(
            *this, &CoreSystemsManager::initialize);
}
