/*
 * Starts the client: waking arms a deadline and launches boot(), which asks for the configuration
 * service again and again until it gets one, then adds the start-up manager to the same object.
 * Meanwhile onFrame() watches the deadline and raises onNoWifi once it has passed. The two share
 * noWifiTriggerTime, which is set only while the warning is still due.
 */
#include "game/app/BootFlowManager.h"

#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/app/GameStartupManager.h"
#include "game/core/text/FirstTexts.h"
#include "game/core/time/TimeUtil.h"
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
        configService = co_await RuntimeConfigService::findServer();
        // The component may be destroyed during the wait; then no event is raised and no manager
        // is added.
        if (!isAlive()) co_return;
        if (configService) break;
        logWarning(formatText("BootFlowManager: retying to fetch runtime config. retry number {0}", retries + 1));
        co_await seconds(secondsBetweenFetches, TimeKind::unscaled, lifeToken());
    }
    TimingManager::split("BootSceneSplash - done fetching runtime config");
    // Cleared before the event, so that onFrame() can't warn any more once the service is found.
    noWifiTriggerTime.reset();
    onFoundWifi.raise();
    logInfo("BootFlowManager: triggering to bring down no wifi");
    object().addComponent<GameStartupManager>();
}

void BootFlowManager::armDeadline() {
    noWifiTriggerTime = TimeUtil::now() + Duration::fromSeconds(NO_WIFI_TRIGGER_SHOW_TIME);
}

void BootFlowManager::onFrame() {
    if (!noWifiTriggerTime || TimeUtil::now() <= *noWifiTriggerTime) return;
    // Makes the warning come once per arming, not in each later frame.
    noWifiTriggerTime.reset();
    logError("triggering to show no wifi");
    lendBuiltInTexts();
    onNoWifi.raise();
}

void BootFlowManager::onPause(bool paused) {
    logInfo(formatText("BootFlowManager: load-times pauseStatus = {0}", paused));
    if (paused) return TimingManager::pause();
    TimingManager::resume();
    // Empty means that the service is found or the warning is out, so there is nothing to arm
    // again. Otherwise the 8 seconds start anew: after a minute's pause the old deadline would
    // have passed at once.
    if (!noWifiTriggerTime) return;
    logInfo("BootFlowManager: load-times resuming from pause so resetting time");
    armDeadline();
}
