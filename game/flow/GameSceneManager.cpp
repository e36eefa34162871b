#include "game/flow/GameSceneManager.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/scene/Scenes.h"
#include "game/core/scene/AssetUtil.h"
#include "game/core/startup/ApplicationExt.h"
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
    const Promise<bool> loaded = loadGameScene();
    co_yield allSettled(std::vector{loaded});
    if (loaded.state() == PromiseState::resolved && loaded.value()) {
        logInfo("GameScene finished loading");
        co_return;
    }
    logError("GameScene failed to load. Jamming up an error screen.");
    device().alert.show("Alert", "Your game install or updated failed. Please try to re-install or update again.", "OK",
                        ApplicationExt::Quit);
    co_yield until([] { return false; });
}

// The splash screen is up before the boot scene, which shows the same picture, goes.
Task<bool> GameSceneManager::loadGameScene() {
    co_await scenes().load(UIManager::sceneName, SceneMode::additive);
    if (!isAlive() || !UIManager::instance()) co_return false;
    co_await UIManager::instance()->loadViewIntoLayer(TemplatePaths::SplashScreen, LayerType::Splash);
    if (!isAlive()) co_return false;
    co_await scenes().load("GameScene");
    co_return FlowManager::instanceValid();
}

Promise<> GameSceneManager::loadScene(const std::string& sceneName) {
    if (loadedScenes.contains(sceneName)) return Promise<>::resolved();
    return unloadAllScenes().then(*this, [=, this] { return load(sceneName); });
}

Promise<> GameSceneManager::loadSceneInAdditiveMode(const std::string& sceneName) {
    return loadedScenes.contains(sceneName) ? Promise<>::resolved() : load(sceneName).toPromise();
}

Task<> GameSceneManager::load(std::string sceneName) {
    if (AssetManager* const assets = AssetManager::instance()) co_await assets->loadBundleForScene(sceneName);
    if (isAlive() && co_await scenes().load(sceneName, SceneMode::additive)) loadedScenes.insert(sceneName);
}

Promise<> GameSceneManager::unloadAllScenes(Names scenesToUnload) {
    std::vector<Promise<>> unloads;
    for (const std::string& name : scenesToUnload)
        if (loadedScenes.erase(name)) unloads.push_back(unload(name));
    if (!unloads.empty()) AssetUtil::cleanupAssets("GameSceneManager").done();
    return all(unloads);
}

Promise<> GameSceneManager::unload(const std::string& sceneName) {
    return all(scenes().unload(sceneName)).fail(*this, [=, this] {
        if (isValidScene(sceneName)) loadedScenes.insert(sceneName);
    });
}

Scene& GameSceneManager::getSceneByName(const std::string& name) {
    Scene* const found = scenes().find(name);
    return found ? *found : scenes().active();
}

bool GameSceneManager::isValidScene(const std::string& sceneName) { return scenes().find(sceneName); }
