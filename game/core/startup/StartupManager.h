// Starts the client. The game's own start-up manager derives from this one and stands in the boot scene. On waking it
// sets up the frame; in its first frame it makes the managers and services; then the initializers run.
#pragma once
#include "game/core/errors/CrashManager.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/core/text/ClassName.h"

class StartupManager : public ComponentSingleton<StartupManager> {
public:
    // All three are false again when the manager is destroyed.
    static bool coreLoaded() { return stage->coreLoaded; }
    static bool loadingComplete() { return stage->loadingComplete; }
    static bool gameReady() { return stage->gameReady; }

    Event<> onCoreLoaded, onLoadingComplete, onGameReady;

    // The objects of the managers. A reload destroys them.
    std::vector<Object*> getAllManagers() const;

    // The manager has woken when the call returns. Not `newObject`: takes over an object of that name, if there is one.
    template<class T>
    void addManagerComponent(bool newObject = true) {
        adoptManager(fullClassName(typeid(T)), newObject ? &ComponentKind::of<T>() : nullptr);
    }
    template<class T>
    void destroyManagerComponent() {
        destroy(findObject(fullClassName(typeid(T))));
    }

protected:
    virtual void installUnhandledExceptionHandler() = 0;
    virtual void preInitialize() = 0;
    virtual void addManagers() = 0;
    virtual void registerServices() = 0;
    virtual CrashManager::LoadData getCrashManagerLoadData() = 0;
    virtual int getTargetFrameRate() = 0;

    virtual void promiseChainUnhandledExceptionHandler(const std::exception_ptr& exception);
    virtual void handleLoadingComplete() {}
    virtual void handleInitializerComplete(const std::string& initializerName, int pctProgress);
    virtual void handleInitializationComplete();
    // The client will never be complete, and its player would wait for ever. Called once.
    virtual void handleStartupFailure() {}
    void raiseOnGameReady() { onGameReady.raise(); }
    static void setGameReady() { stage->gameReady = true; }

    void onWake() override;
    void onFirstFrame() override;
    void onDestroy() override;
    void onPause(bool paused) override;
    void onFocus(bool focused) override;
    void onQuit() override;

private:
    struct Stage {
        bool coreLoaded = false, loadingComplete = false, gameReady = false;
    };
    static inline PerRun<Stage> stage;
    bool hasFailed = false;

    void makeClient();
    void addBaseManagers();
    void fail();
    void adoptManager(const std::string& name, const ComponentKind* toCreate);
};
