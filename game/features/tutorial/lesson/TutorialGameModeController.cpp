/*
 * Runs the lesson as a game mode of its own. Loading builds the table, replaces the player's
 * equipment with a lent set and hands it to the engine; didShow() then starts the lesson. While it
 * runs, aim changes are passed on to the lesson and first actions are reported to analytics.
 * gameIsOver() records the completed stage and returns the equipment before the flow moves on.
 */
#include "game/features/tutorial/lesson/TutorialGameModeController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/ShotAnalytics.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/features/tutorial/lesson/TutorialLesson.h"
#include "game/features/tutorial/lesson/TutorialPoolEngineManagerAdapter.h"
#include "game/features/tutorial/lesson/TutorialPoolGameUIController.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/accounts/FtueServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"

namespace {

using Mode = TutorialGameModeController;
using Ftue = PoolFTUEManager;

constexpr const char *lessonsCueBallId = "cueball_0", *lessonsCueId = "cue_1";

}  // namespace

void TutorialGameModeController::describe(TypeDescription<TutorialGameModeController>& type) {
    type.name("TutorialGameModeController")
        .base<SoloGameModeDriver>()
        .field("gameUI", &Mode::gameUI, required)
        .field("useShortFTUE", &Mode::useShortFTUE);
}

SoloGameUIController& TutorialGameModeController::hud() const { return *gameUI; }

// ---- its life ----

void TutorialGameModeController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // The base class begins its own load only after the mode has been created. The lambda copies
    // its arguments because it may run when this call has long returned.
    loadAfter(createAndLoadMode(), loadPromise,
              [=, this] { SoloGameModeDriver::beginLoad(loadPromise, data, restoreState); });
}

Task<> TutorialGameModeController::createAndLoadMode() {
    co_await Ftue::instance()->getFTUEReady();
    co_await loadScenes();
    const auto config = std::make_shared<TutorialAdapterConfig>(playScene());
    // Both values must be in the config before the engine loads: setupGame() picks the lesson by
    // one and gives it the other as its screen.
    config->gameUI = gameUI;
    config->useShortFTUE = useShortFTUE;
    poolEngineManager = co_await loadAndInitGameEngine<TutorialPoolEngineManagerAdapter>(config);

    // Has to come first, since it sets user, which the next line dereferences, and puts in the cue
    // ball that is looked up for equipping below.
    lendEquipment();
    loadPlayerInventory(RuzuDuzuPlayer::mainPlayer(), *user->inventory, 0);
    gameUI->init(*poolEngineManager);
    initCueBallSystem(*poolEngineManager);
    followSelectedCueBall();
    equipCueBall(user->inventory->cueBalls.at(lessonsCueBallId));
    // Switched on after the lent ball is equipped, so that first change is made before the flag is
    // set.
    animatesCueBallChanges = true;
    GameAnalyticsUtils::sendAnalyticsTutorialEvent(true, AnalyticsWord::START);
}

// Nothing of this reaches the server.
void TutorialGameModeController::lendEquipment() {
    user = currentUser();
    Inventory& inventory = *user->inventory;
    // Cloned before anything is changed. The loop below sets quantities on the ball objects
    // themselves, so the clone must own its balls for cleanup() to bring the old numbers back.
    origInventory = inventory.clone();
    for (const auto& [id, ball] : inventory.cueBalls) ball->quantity = 0;
    const auto& kind = currentGameData()->cueBallProgressionConfig.at(lessonsCueBallId);
    inventory.cueBalls.set(lessonsCueBallId,
                           std::make_shared<InventoryCueBall>(InventoryCueBall{lessonsCueBallId, 1, {}, kind}));
    inventory.selectedBag().selectedCueBallId = lessonsCueBallId;
    inventory.selectedBag().selectedCueId = lessonsCueId;
    service<InventoryServiceApi>().selectCueBallsLocallyDuring(whileRunning());
}

void TutorialGameModeController::didShow() {
    SoloGameModeDriver::didShow();
    playSceneAudio();
    // The lesson exists only once createAndLoadMode() has finished, so it can't be started earlier
    // than this.
    poolEngineManager->lesson().startTutorial();
}

// Only what was lent is put back: cues and tables that he got meanwhile stay his.
void TutorialGameModeController::cleanup() {
    // The exchange empties origInventory, so the return and its analytics event happen once.
    // gameIsOver() calls cleanup() itself, and a later call finds null and goes straight to the
    // base class. The same holds if loading stopped before anything was lent.
    if (const auto before = std::exchange(origInventory, nullptr)) {
        GameAnalyticsUtils::sendAnalyticsTutorialEvent(false, "done");
        user->inventory->cueBalls = before->cueBalls;
        user->inventory->selectedBag() = before->selectedBag();
    }
    SoloGameModeDriver::cleanup();
}

// ---- what the table tells ----

void TutorialGameModeController::onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) {
    GameAnalyticsUtils::sendAnalyticsTutorialEndOfShotData(*results);
}

void TutorialGameModeController::gameIsOver() {
    service<FtueServiceApi>().updateStage(FtueServiceApi::TUTORIAL_STAGE_COMPLETE).done();
    gameStateMgr->cancelCurrentGameState();
    cleanup();  // the next screen reads his inventory before this one has gone
    FlowManager::instance()->forceTutorialMatchIfRequired();
}

void TutorialGameModeController::onStartShot(const Player&) {
    // A shot taken before the zoom step is complete leaves the final zoom step open.
    if (Ftue::instance()->isTutorialStepComplete(Ftue::ZOOM_TO_BALL))
        Ftue::instance()->markTutorialStepComplete(Ftue::ZOOM_FINAL_STEP, true);
    gameUI->hideCueSlider();
}

void TutorialGameModeController::onBallSunk(PoolBall& ball, const Player& player) {
    SoloGameModeDriver::onBallSunk(ball, player);
    // The exchange returns the old value, so only the first ball sunk is reported. It closes the
    // analytics step that the first aim change opened with true.
    if (!std::exchange(tutorialBallSunk, true)) Ftue::sendAnalyticsForStep(Ftue::SINK_BALL_USING_CHALK_STEP, false);
}

void TutorialGameModeController::onAimChange(Vec3 aimDirection) {
    if (!std::exchange(ballAimChanged, true)) Ftue::sendAnalyticsForStep(Ftue::SINK_BALL_USING_CHALK_STEP, true);
    if (cueBallSystem) cueBallSystem->processCueBall();
    // The lesson needs each change, not just the last, because it finds sweeps by comparing one
    // aim with the one before.
    poolEngineManager->lesson().onAimChanged(aimDirection);
}
