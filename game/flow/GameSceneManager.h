// Loads the game's own scene at start-up, and later the scenes of tables and rooms beside it.
#pragma once
#include <set>
#include <string>

#include "engine/async/Routine.h"
#include "engine/async/Task.h"
#include "game/core/startup/ComponentSingleton.h"

class GameSceneManager : public ComponentSingleton<GameSceneManager> {
public:
    using Names = std::set<std::string>;
    Names loadedScenes;  // through this manager

    // Both resolve also when there is no such scene.
    Promise<> loadScene(const std::string& sceneName);  // in place of all others
    Promise<> loadSceneInAdditiveMode(const std::string& sceneName);
    // They never reject.
    Promise<> unloadScene(const std::string& sceneName) { return unloadAllScenes({sceneName}); }
    Promise<> unloadAllScenes() { return unloadAllScenes(loadedScenes); }
    Promise<> unloadAllScenes(Names scenesToUnload);

    static Scene& getSceneByName(const std::string& name);  // the active one when there is none
    static bool isValidScene(const std::string& sceneName);

protected:
    void onWake() override;

private:
    Routine initialize();
    Task<> loadGameScene();
    Task<> load(std::string sceneName);
    Promise<> unload(const std::string& sceneName);
};
