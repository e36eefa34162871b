// Puts the client together, at the boot and after each reload. StartupList.cpp says of what.
#pragma once
#include <optional>

#include "engine/base/FailureWatch.h"
#include "game/core/startup/StartupManager.h"

class GameStartupManager : public StartupManager {
public:
    static GameStartupManager* instance() { return dynamic_cast<GameStartupManager*>(StartupManager::instance()); }

    void mainMenuDidShow();  // the first call makes the game ready

protected:
    void installUnhandledExceptionHandler() override;
    void preInitialize() override;
    void addManagers() override;
    void registerServices() override;
    CrashManager::LoadData getCrashManagerLoadData() override;
    int getTargetFrameRate() override { return 60; }
    void handleLoadingComplete() override;
    void handleStartupFailure() override;
    void onDestroy() override;

private:
    static void addReloadManager();

    std::optional<FailureWatch> failureWatch;
};
