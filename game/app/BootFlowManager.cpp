#include "game/app/BootFlowManager.h"

#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/app/GameStartupManager.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/text/FirstTexts.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/config/Deployment.h"
#include "game/online/config/RuntimeConfigService.h"
#include "game/online/config/TimingManager.h"

constexpr double NO_WIFI_TRIGGER_SHOW_TIME = 8;
constexpr float secondsBetweenFetches = 2;

void BootFlowManager::describe(TypeDescription<BootFlowManager>& type) {
    type.name("BootFlowManager")
        .base<Component>()
        .field("onNoWifi", &BootFlowManager::onNoWifi)
        .field("onFoundWifi", &BootFlowManager::onFoundWifi);
}

void BootFlowManager::onWake() {
    application().haste = 4;  // until the splash makes way
    TimingManager::reset();
    TimingManager::split("BootSceneSplash - start");
    armDeadline();
    boot().forget();
}

void BootFlowManager::onDestroy() {
    if (configService) configService->destroy();
}

Task<> BootFlowManager::boot() {
    for (int retries = 0;; ++retries) {
        logInfo(formatText("BootFlowManager: fetching runtime config. retry number {0}", retries));
        const bool isDone = co_await tryToFetch();
        if (!isAlive()) co_return;
        if (isDone) break;
        logWarning(formatText("BootFlowManager: retying to fetch runtime config. retry number {0}", retries + 1));
        co_await seconds(secondsBetweenFetches, TimeKind::unscaled, lifeToken());
    }
    TimingManager::split("BootSceneSplash - done fetching runtime config");
    noWifiTriggerTime.reset();
    onFoundWifi.raise();
    logInfo("BootFlowManager: triggering to bring down no wifi");
    object().addComponent<GameStartupManager>();
}

// The server is looked for each time: another game's local one may have ended meanwhile.
Task<bool> BootFlowManager::tryToFetch() {
    try {
        Deployment::locate();
        configService = makeOwner<RuntimeConfigService>(
            RuntimeConfigSetupData{deployment().gameServerURL, deployment().runtimeConfigUrlBase});
        co_await configService->fetchRuntimeConfig();
    } catch (const NonFatalException&) {
        co_return true;  // with the built-in values
    } catch (const std::exception& failure) {
        logInfo(std::string("BootFlowManager: ") + failure.what());
        co_return false;
    }
    co_return true;
}

void BootFlowManager::armDeadline() {
    noWifiTriggerTime = TimeUtil::now() + Duration::fromSeconds(NO_WIFI_TRIGGER_SHOW_TIME);
}

void BootFlowManager::onFrame() {
    if (!noWifiTriggerTime || TimeUtil::now() <= *noWifiTriggerTime) return;
    noWifiTriggerTime.reset();
    logError("triggering to show no wifi");
    lendBuiltInTexts();
    onNoWifi.raise();
}

void BootFlowManager::onPause(bool paused) {
    logInfo(formatText("BootFlowManager: load-times pauseStatus = {0}", paused));
    if (paused) return TimingManager::pause();
    TimingManager::resume();
    if (!noWifiTriggerTime) return;
    logInfo("BootFlowManager: load-times resuming from pause so resetting time");
    armDeadline();
}
