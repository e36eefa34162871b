/*
 * Takes the player from the end of start-up to what he sees first: a resumed match, the tutorial,
 * the eight-ball match after it, a link's screen or the main menu. One task, begun when loading
 * completes, waits for downloads and for a running match, takes the steps after the login and then
 * chooses by the stages he has completed. The chosen screen is asked for but not awaited, so the
 * flags set at the end of the task don't mean that it is showing. Failures of the task, and of
 * later loads that leave no other way on, meet in one handler that reports them and shows the
 * fatal popup.
 */
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/AssetUtil.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/startup/StartupManager.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/features/h2h/api/H2HAnalytics.h"
#include "game/features/h2h/api/H2HEvents.h"
#include "game/features/h2h/api/H2HGameModes.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/tutorial/api/TemplatePaths.h"
#include "game/flow/FatalMessageManager.h"
#include "game/flow/FlowManager.h"
#include "game/flow/GameAssetManager.h"
#include "game/flow/GameSoundManager.h"
#include "game/flow/api/FlowSteps.h"
#include "game/flow/login/LoginManager.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/flow/screens/SplashController.h"
#include "game/online/Current.h"
#include "game/online/accounts/FtueServiceApi.h"
#include "game/online/config/TimingManager.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockManager.h"

namespace {

bool hasStage(const char* stage) { return service<FtueServiceApi>().hasStage(stage); }
bool needsTutorial() { return !hasStage(FtueServiceApi::TUTORIAL_STAGE_COMPLETE); }
bool needsH2H() { return !hasStage(FtueServiceApi::H2H_STAGE_COMPLETE); }

bool hasStarted(const H2HMatchSessionUpdatedEvent& update) {
    return std::ranges::any_of(update.matchEvents, [](const auto& event) {
        return dynamic_cast<const H2HMatchStartedEvent*>(event.get()) != nullptr;
    });
}

void reportLoadTimes() {
    const std::optional<TimingResults> times = TimingManager::stop("stop");
    if (!times) return;
    GameAnalyticsUtils::sendAnalyticsForLoadTimes(*times);
    for (const SplitResult& step : times->results)
        logInfo(
            formatText("LoadTime results - step '{0}' {1} ms.  total ms {2}", step.what, step.split, step.miliseconds));
}

}  // namespace

void FlowManager::describe(TypeDescription<FlowManager>& type) { type.name("FlowManager").base<Component>(); }

void FlowManager::onWake() {
    ComponentSingleton::onWake();
    application().onLowMemory.add(*this, [this] { onLowMemoryDetected(); });
    // Added once, since a second run of the boot would choose a first screen again over the one in
    // use.
    if (StartupManager* const startup = StartupManager::instance())
        startup->onLoadingComplete.addOnce(*this, [this] { giveUpIfItFails(handleLoadingComplete()); });
}

void FlowManager::onFirstFrame() {
    listenToBackKey();
    layerOf(LayerType::Screen).onViewBeginLoad.add(*this, [](UIView& view) {
        // Keeps what follows the last slash: "a/b/Menu" gives "Menu". Without a slash `rfind`
        // gives `npos`, which wraps to 0 when 1 is added, so the whole path is kept.
        CrashManager::leaveBreadcrumb("Entering screen " + view.path.substr(view.path.rfind('/') + 1));
    });
}

void FlowManager::onLowMemoryDetected() {
    AssetUtil::cleanupAssets("FlowManager").done();
    CrashManager::leaveBreadcrumb(
        formatText("Low Memory Detected. Managed Memory Usage: {0}", AssetUtil::memoryInUse()));
}

// Without it the player would stay on a loading screen for ever.
void FlowManager::giveUpIfItFails(const Promise<>& onlyWayOn) {
    onlyWayOn
        .fail(*this,
              [this](const std::exception_ptr& failure) {
                  // `downloadAllAssets` rejects like this once a failed download has been handled.
                  // Going on here would report it again and show a second popup.
                  if (failureAs<CancelledException>(failure)) return;
                  CrashManager::sendHandledCrashReport(failure);
                  ready = true;
                  if (auto* const fatal = FatalMessageManager::instance()) fatal->showDefaultFatalPopup();
              })
        .done();
}

Task<> FlowManager::handleLoadingComplete() {
    GameSoundManager::instance()->playFrontEndMusic();
    InputLockManager::removeLock(LoginManager::loginLockKey);
    followManifest();
    // Ends the task without a failure, so `giveUpIfItFails` stays silent. `ready` remains false,
    // and `onFrame` does nothing.
    if (GameAssetManager::throwFailIfManifestInvalid()) co_return;
    // A player who still needs the tutorial isn't kept waiting for the download. His comes later,
    // in `forceTutorialMatchCompleted`.
    if (!needsTutorial()) co_await whileAlive(downloadAllAssets());
    const bool hasMatchToPlay = co_await processAnyActiveH2HMatch();
    loadingPercent = 100;
    reportLoadTimes();
    if (hasMatchToPlay) {
        enterResumedMatch();
    } else {
        co_await runStepsAfterLogin();
        gotoTutorialOrMainMenu();
    }
    // Must follow the choice of the first screen. A link taken there has had its level raised by
    // now, so `onFrame` won't follow it a second time.
    readyForDeepLinks = true;
    UINotificationManager::instance()->startup();
    ready = true;
}

Task<bool> FlowManager::processAnyActiveH2HMatch() {
    if (!currentUser()->h2hUserData->activeMatch) co_return false;
    loadingPercent = SplashController::POST_DLC_PERCENT;
    const auto resumed = service<H2HServiceApi>().resumeMatch();
    // `allSettled` waits without throwing when the match can't be resumed. The state is read
    // afterwards, so a failed resume counts as no match and the boot goes on to the tutorial or
    // the menu.
    co_await whileAlive(allSettled(std::vector{resumed}));
    if (resumed.state() != PromiseState::resolved) co_return false;

    // Bridges an event to `co_await`: the handler resolves this promise at the first update that
    // has the resumed match's id and holds a started event. Updates of other matches, or without
    // that event, leave it pending.
    const Promise<> started(*this);
    EventHub::instance()->subscribe<H2HMatchSessionUpdatedEvent>(
        *this, [started, id = resumed.value()->id](const H2HMatchSessionUpdatedEvent& update) {
            if (update.matchSession->matchInfo->id == id && hasStarted(update)) started.resolve();
        });
    co_await whileAlive(started);
    EventHub::instance()->unsubscribe<H2HMatchSessionUpdatedEvent>(*this);
    co_return true;
}

void FlowManager::enterResumedMatch() {
    GameAnalyticsUtils::sendAnalyticsH2HEvent(true, "resume", false);
    loadGameMode(gameModeOf(service<H2HServiceApi>().getCurrentMatchSession()->h2hConfig->tourType));
    downloadAllAssets().done();
}

// A step that fails ends the steps, not the boot.
Task<> FlowManager::runStepsAfterLogin() {
    isTakingSteps = true;
    // The failure is handled before the `co_await`, so it doesn't throw here and the line that
    // resets `isTakingSteps` is still reached.
    const Promise<> steps = sequence(*this, service<FlowSteps>().afterLogin);
    co_await steps.fail(*this, CrashManager::sendHandledCrashReport);
    isTakingSteps = false;
}

void FlowManager::gotoTutorialOrMainMenu() {
    needsTutorial() ? loadGameMode(TemplatePaths::TutorialGameMode) : forceTutorialMatchIfRequired();
}

void FlowManager::forceTutorialMatchIfRequired() {
    needsH2H() ? giveUpIfItFails(forceEightBallTutorialMatch()) : forceTutorialMatchCompleted();
}

void FlowManager::forceTutorialMatchCompleted() {
    downloadAllAssets().done();
    const auto loadMainMenu = [this] { return loadFrontEndScreen(TemplatePaths::MainMenuScreen); };
    // The order matters: `lockOfDeepLink` reads the link without a check and looks up its command
    // with `at`, so it may run only when a link with a known command is there.
    const bool startsWithLink = deepLinkNavigationRequested() && !lockOfDeepLink();  // a lock is explained at the menu
    giveUpIfItFails(startsWithLink ? followDeepLink(loadMainMenu) : loadMainMenu());
}

Task<> FlowManager::forceEightBallTutorialMatch() {
    // Looked up before any view is touched. If the entry is missing, `at` throws while the old
    // views still stand, and the caller's `giveUpIfItFails` takes over.
    const LoadingVsMatchLoadData firstMatch{
        .h2hConfigItem = currentGameData()->h2hConfigs.at(TourType::eightball).at(1),
        .currencyType = CurrencyType::Virtual,
        .tourType = TourType::eightball};
    const Ref<UIView> cover = co_await coverWith(TemplatePaths::GameModeLoadingScreen);
    // Only the popups are awaited. The screen and the gameplay view go, and the background comes,
    // while the task moves on.
    co_await whileAlive(layerOf(LayerType::Popups).unloadAndHideAllViews());
    layerOf(LayerType::Screen).unloadAndHideAllViews().done();
    layerOf(LayerType::Gameplay).unloadAndHideAllViews().done();
    loadFrontEndBackground().done();
    if (cover) co_await whileAlive(layerOf(LayerType::Splash).unloadAndHideView(cover.get()));
    co_await UIManager::instance()->loadViewIntoLayer(TemplatePaths::LoadingVsMatch, LayerType::Screen, firstMatch);
}
