/*
 * Brings up the interface scene, the splash screen and the game scene in that order at start-up,
 * and later adds and removes further scenes on request. loadedScenes is the record the later
 * methods share: load enters a name after success, unloadAllScenes removes it before unloading
 * begins, and unload puts it back if that fails. The start-up scenes are loaded without being
 * entered there.
 */
#include "game/flow/GameSceneManager.h"

#include "engine/base/Log.h"
#include "engine/scene/Scenes.h"
#include "game/core/scene/AssetUtil.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/flow/CoreSystemsManager.h"
#include "game/flow/FlowManager.h"
#include "game/online/assets/AssetManager.h"
#include "game/ui/framework/UIManager.h"

void GameSceneManager::onWake() {
    ComponentSingleton::onWake();
    if (auto* const initializers = StartupInitializerManager::instance())
        initializers->addInitializer<CoreSystemsManager>(*this, &GameSceneManager::initialize);
}

Routine GameSceneManager::initialize() {
    logInfo("GameScene start loading");
    co_yield loadGameScene();
    logInfo("GameScene finished loading");
}

// The splash screen is up before the boot scene, which shows the same picture, goes.
Task<> GameSceneManager::loadGameScene() {
    co_await scenes().load(UIManager::sceneName, SceneMode::additive);
    // The manager may have been destroyed during the wait, so this is asked again after each long
    // step before going on.
    if (!isAlive()) throw CancelledException();
    // The splash screen needs the interface, and a finished scene load alone doesn't prove that it
    // exists.
    if (!UIManager::instance()) throw Exception("GameScene failed to load: there is no interface");
    co_await UIManager::instance()->loadViewIntoLayer(TemplatePaths::SplashScreen, LayerType::Splash);
    if (!isAlive()) throw CancelledException();
    co_await scenes().load("GameScene");
    if (!FlowManager::instance()) throw Exception("GameScene failed to load: it has no screen flow");
}

Promise<> GameSceneManager::loadScene(const std::string& sceneName) {
    if (loadedScenes.contains(sceneName)) return Promise<>::resolved();
    return unloadAllScenes().then(*this, [=, this] { return load(sceneName); });
}

Promise<> GameSceneManager::loadSceneInAdditiveMode(const std::string& sceneName) {
    return loadedScenes.contains(sceneName) ? Promise<>::resolved() : load(sceneName).toPromise();
}

Task<> GameSceneManager::load(std::string sceneName) {
    // The bundle that holds the scene has to arrive before the scene itself can be loaded.
    if (AssetManager* const assets = AssetManager::instance()) co_await assets->loadBundleForScene(sceneName);
    // Only a load that reports success is recorded, so a missing scene ends quietly and can be
    // requested again.
    if (isAlive() && co_await scenes().load(sceneName, SceneMode::additive)) loadedScenes.insert(sceneName);
}

// Takes the names by value: the overload without arguments passes loadedScenes itself, and erasing
// from the set being walked would invalidate the loop's iterator.
Promise<> GameSceneManager::unloadAllScenes(Names scenesToUnload) {
    std::vector<Promise<>> unloads;
    for (const std::string& name : scenesToUnload)
        if (loadedScenes.erase(name)) unloads.push_back(unload(name));
    if (!unloads.empty()) AssetUtil::cleanupAssets("GameSceneManager").done();
    return all(unloads);
}

Promise<> GameSceneManager::unload(const std::string& sceneName) {
    return all(scenes().unload(sceneName)).fail(*this, [=, this] {
        // Recorded again only if the scene is still there, so that a later request can try to
        // unload it once more.
        if (isValidScene(sceneName)) loadedScenes.insert(sceneName);
    });
}

Scene& GameSceneManager::getSceneByName(const std::string& name) {
    Scene* const found = scenes().find(name);
    return found ? *found : scenes().active();
}

bool GameSceneManager::isValidScene(const std::string& sceneName) { return scenes().find(sceneName); }
