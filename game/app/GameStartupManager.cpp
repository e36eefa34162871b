/*
 * Does the client's own part of the start: it handles failures nobody caught, takes in deep links,
 * sets the picture quality after loading and reports the game ready when the main menu first
 * shows. Its methods are steps that hang together through callbacks: handleLoadingComplete()
 * subscribes to shown screens, and that leads to mainMenuDidShow().
 */
#include "game/app/GameStartupManager.h"

#include "engine/app/Application.h"
#include "engine/async/MainQueue.h"
#include "engine/device/Device.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/startup/ApplicationExt.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/flow/FatalMessageManager.h"
#include "game/flow/ReloadManager.h"
#include "game/online/Current.h"
#include "game/online/config/ClientVersion.h"
#include "game/online/config/VantelServiceApi.h"
#include "game/online/links/DeepLinkingService.h"
#include "game/online/models/ClientSettings.h"
#include "game/table/render/quality/RenderQualityManager.h"
#include "game/ui/framework/UIManager.h"

// On any thread.
static void handleUnhandledFailure(const std::exception_ptr& failure) {
    // Failures marked as not fatal end here. A full disk gets its own message, posted to the main
    // thread because this may run on another; the rest goes to the crash manager directly.
    if (failureAs<NonFatalException>(failure)) return;
    if (describeFailure(failure).starts_with("Disk full."))
        postToMain([failure] { FatalMessageManager::showFatalOutOfSpaceMessage(failure); });
    else
        CrashManager::fatalException(failure);
}

void GameStartupManager::installUnhandledExceptionHandler() { failureWatch.emplace(handleUnhandledFailure); }

CrashManager::LoadData GameStartupManager::getCrashManagerLoadData() {
    return {.platformInitString = device().settings.crashKey,
            .crashManagerEnvironment = "prod",
            .buildNumber = ClientVersion::buildNumber};
}

void GameStartupManager::preInitialize() {
    application().onDeepLink.add(*this, DeepLinkingService::setDeepLinkMaybeWayTooEarly);
    // A link that launched the app is fetched here, while the subscription above takes those that
    // come while it runs.
    const std::string launchLink = DeepLinkingService::getNativeLinkUrl();
    if (!launchLink.empty()) DeepLinkingService::setDeepLinkMaybeWayTooEarly(launchLink);
}

void GameStartupManager::addReloadManager() {
    if (!ReloadManager::instance()) createObject("ReloadManager")->addComponent<ReloadManager>();
}

static HdChoice hdChoice() {
    const auto configs = service<VantelServiceApi>().getCachedFilteredConfigs();
    // Missing configurations or a missing entry count as false.
    const bool byDefault = configs && configs->contains("useHDDefault") && configs->at("useHDDefault").boolVal;
    return {byDefault, currentClientSettings().useHd};
}

void GameStartupManager::handleLoadingComplete() {
    RenderQualityManager::instance()->applyHdChoice(hdChoice());
    layerOf(LayerType::Screen).onViewDidShow.add(*this, [this](UIView& view) {
        if (view.path == TemplatePaths::MainMenuScreen) mainMenuDidShow();
    });
}

void GameStartupManager::handleStartupFailure() {
    device().alert.show("Alert", "Your game install or updated failed. Please try to re-install or update again.", "OK",
                        ApplicationExt::Quit);
}

void GameStartupManager::mainMenuDidShow() {
    // The menu shows again after later screens; only the first time counts.
    if (gameReady()) return;
    CrashManager::leaveBreadcrumb("The main menu shows");
    raiseOnGameReady();
    setGameReady();
}

void GameStartupManager::onDestroy() {
    // Takes the failure handler away before the base class cleans up.
    failureWatch.reset();
    StartupManager::onDestroy();
}
