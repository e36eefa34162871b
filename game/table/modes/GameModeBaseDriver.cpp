/*
 * Ties a mode's driver to the game around it. On waking it fetches its services and makes itself
 * the current mode, on loading it hooks its handlers to the state machine, and on destruction it
 * reports its end and restores normal time. The handlers do nothing here; a subclass overrides
 * them to choose the next state, and calls raiseReadyToShow() when the mode can be seen.
 */
#include "game/table/modes/GameModeBaseDriver.h"

#include "engine/types/TypeDescription.h"
#include "game/core/scene/AssetUtil.h"
#include "game/core/startup/ApplicationExt.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/online/UserServiceApi.h"
#include "game/table/effects/SceneAudio.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/modes/GameStateManager.h"
#include "game/table/modes/GameTimeManager.h"

void GameModeBaseDriver::describe(TypeDescription<GameModeBaseDriver>& type) {
    type.name("GameModeBaseDriver").base<UIScreen>();
}

void GameModeBaseDriver::onViewWake() {
    userService = ServiceLocator::safeGetService<UserServiceApi>();
    if (userService) user = userService->getUser();
    gameStateMgr = GameStateManager::instance();
    if (GameModeManager* const modes = GameModeManager::instance()) {
        // Set before the announcement, so that a listener asking for the current mode gets this
        // driver.
        modes->currentGameModeDriver = this;
        modes->onEnterGameMode(*this);
    }
}

void GameModeBaseDriver::beginLoad(ViewPromise loadPromise, Box, Box restoreState) {
    AssetUtil::cleanupAssets(object().name).done();
    // Needs gameStateMgr from onViewWake(), so an override of that must call its base. The
    // handlers are added before the base loads, to hear changes made during the load.
    gameStateMgr->doneEvent.add(whileLoaded(), [this](GameModeState& state) { handleGameStateDone(state); });
    gameStateMgr->onGameStateChanged.add(
        whileLoaded(), [this](GameModeState* from, GameModeState& to) { handleGameStateChanged(from, to); });
    gameStateMgr->onGameStateCancelled.add(*this, [this](GameModeState& state) { handleGameStateCancelled(state); });
    UIScreen::beginLoad(std::move(loadPromise), Ref<GameModeBaseDriver>(this), std::move(restoreState));
}

void GameModeBaseDriver::afterLoad() {
    UIScreen::afterLoad();
    // Holds until beginUnload() resets the timeout.
    ApplicationExt::neverSleep();
}

void GameModeBaseDriver::beginUnload(ViewPromise unloadPromise) {
    ApplicationExt::resetSleepTimeout();
    UIScreen::beginUnload(std::move(unloadPromise));
}

void GameModeBaseDriver::onDestroy() {
    if (GameModeManager::instanceValid()) GameModeManager::instance()->onExitGameMode(*this);
    // Slow motion would otherwise outlast the mode.
    if (GameTimeManager::instanceValid()) GameTimeManager::instance()->reset();
    if (loadState() != LoadState::NONE) AssetUtil::cleanupAssets(object().name).done();
}

EventToken GameModeBaseDriver::registerReadyToShowCB(const Owner& owner, std::function<void()> callback) {
    const EventToken token = onReadyToShow.add(owner, callback);
    // A latecomer is called now and also stays subscribed for later raises.
    if (isReady) callback();
    return token;
}

void GameModeBaseDriver::raiseReadyToShow() {
    // Set before the raise, so a callback registered by one of the listeners is called at once
    // too.
    isReady = true;
    onReadyToShow.raise();
}

void GameModeBaseDriver::playSceneAudio() {
    for (SceneAudio* const audio : findAll<SceneAudio>()) audio->play();
}
