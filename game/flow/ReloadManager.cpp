/*
 * Ends the running client and boots a new one. A static request marks the reload as due and starts
 * a routine, which lets the frame finish, stops what still runs, destroys the old objects and only
 * then loads the boot scene. Two flags tell others how far it has got.
 */
#include "game/flow/ReloadManager.h"

#include "engine/base/Log.h"
#include "engine/motion/Tween.h"
#include "engine/net/Http.h"
#include "engine/scene/Scenes.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/startup/StartupManager.h"
#include "game/core/time/TimeScale.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/framework/views/UIScreen.h"

namespace {

// Root objects that outlast a reload.
constexpr std::string_view sceneObjectsToSkip[] = {"ReloadManager"};

bool survives(const Object& root) { return std::ranges::count(sceneObjectsToSkip, root.name) > 0; }

// The managers go last: the others still use them on their way out.
void destroyClient() {
    // Held first, since the loop must leave the managers out and they go after the services;
    // without a start-up manager it is null and the loop spares only the survivors.
    const Ref<Object> managers = StartupManager::instance() ? &StartupManager::instance()->object() : nullptr;
    for (Object* const root : allRoots())
        if (root != managers.get() && !survives(*root)) destroy(root);
    if (ServiceLocator* const services = ServiceLocator::instance()) services->destroyServices();
    destroy(managers.get());
}

}  // namespace

void ReloadManager::reloadNextFrame(const std::string& message) {
    ReloadManager* const manager = instance();
    if (!manager || std::exchange(manager->isDue, true)) return;
    logInfo("ReloadManager: " + message);
    InputLockManager::addLock("RESTART_INPUT_LOCK");
    manager->startRoutine(manager->reload());
}

Routine ReloadManager::reload() {
    // The caller may sit in an object that is about to go, so its frame ends first.
    co_yield endOfFrame();
    TimeScale::resetToDefault();
    CrashManager::leaveBreadcrumb("Reloading");
    killAllTweens();
    UIScreen::aboutToReload();
    abortAllHttp();
    hasNothingToShow = true;
    destroyClient();
    co_yield nextFrame();
    isDue = false;  // only now: what ends with the client may ask for a reload too
    co_yield scenes().load(bootScene);
    hasNothingToShow = false;
}
