/*
 * Ties the 3D scene of the menus to the life of a screen: it is loaded along with the screen and
 * unloaded when that is hidden or destroyed, whichever comes first. hasScene remembers whether an
 * unload is still owed.
 */
#include "game/flow/menutable/TablesBackgroundController.h"

#include "engine/types/TypeDescription.h"
#include "game/flow/GameSceneManager.h"

void TablesBackgroundController::describe(TypeDescription<TablesBackgroundController>& type) {
    type.name("TablesBackgroundController")
        .base<UIScreen>()
        .field("poolTablesScene", &TablesBackgroundController::poolTablesScene);
}

void TablesBackgroundController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    hasScene = true;
    // Added before the base class begins its own load, so that the screen's loading waits for the
    // scene too.
    addLoadDependency(GameSceneManager::instance()->loadSceneInAdditiveMode(poolTablesScene));
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void TablesBackgroundController::hide(ViewPromise hidePromise) {
    // The base class hides the screen only after the unload has finished.
    cleanup().done(*this, [this, hidePromise] { UIScreen::hide(hidePromise); });
}

void TablesBackgroundController::onDestroy() {
    UIScreen::onDestroy();
    cleanup().done();
}

// Once: by the time this view is destroyed, a new one may have loaded the scene again.
Promise<> TablesBackgroundController::cleanup() {
    if (!std::exchange(hasScene, false) || GameSceneManager::instanceInvalid()) return Promise<>::resolved();
    return GameSceneManager::instance()->unloadScene(poolTablesScene);
}
