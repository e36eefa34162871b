/*
 * Carries the parts of a one-player table mode that don't depend on its rules: it passes table
 * events to the HUD that the derived mode supplies, opens views, and leaves for another screen
 * through the loading screen. The rest follows the cue ball through a table. `initCueBallSystem`
 * has to come before `renewCueBall`, which uses the system unchecked. `renewCueBall` clears the
 * marks for a new table, and `chargeCueBall` then uses up one ball until they are cleared again.
 */
#include "game/flow/modes/SoloGameModeDriver.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/EventHub.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/flow/FlowManager.h"
#include "game/online/models/Inventory.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/hud/CueBallButtonController.h"
#include "game/table/hud/SoloGameUIController.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/ShotController.h"
#include "game/ui/framework/TemplatePaths.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/views/UILayer.h"

namespace {

// Empties the layer's history and returns, oldest first, the part before the first `path`. Taking
// from the end and inserting at the front keeps the order: from A, B, C with `path` B it returns
// A. If `path` isn't there, `find` gives the end, nothing is erased and the whole history comes
// back.
std::vector<std::string> takeHistoryBefore(const std::string& path, UILayer& layer) {
    std::vector<std::string> history;
    for (int left = layer.getHistoryCount(); left > 0; --left) {
        history.insert(history.begin(), *layer.getLastViewInHistory());
        layer.removeLastViewFromHistory();
    }
    history.erase(std::ranges::find(history, path), history.end());
    return history;
}

}  // namespace

void SoloGameModeDriver::describe(TypeDescription<SoloGameModeDriver>& type) {
    type.name("SoloGameModeDriver").base<PoolGameModeBaseDriver>();
}

void SoloGameModeDriver::afterLoad() {
    PoolGameModeBaseDriver::afterLoad();
    raiseReadyToShow();
}

void SoloGameModeDriver::beginHide() {
    hud().hide();
    PoolGameModeBaseDriver::beginHide();
}

void SoloGameModeDriver::onBallSunk(PoolBall& ball, const Player&) { hud().onBallSunk(ball); }
void SoloGameModeDriver::setGameMessage(const MessageInfo& message) { hud().setGameMessage(message); }
void SoloGameModeDriver::setHint(bool enable, const std::string& text) { hud().setHint(enable, text); }
GenericGameModeUIController* SoloGameModeDriver::genericUIController() { return &hud(); }
TableSceneLoaderInfo SoloGameModeDriver::determineTableToLoad() {
    return TableSceneLoaderInfo::createFromUsersSelectedTable();
}

Task<> SoloGameModeDriver::lookFromAbove() {
    co_await waitFor(CAMERA_SEQUENCE_DELAY);
    co_await PoolCameraManager::instance()->setActiveCameraSequence(true);
}

void SoloGameModeDriver::leaveTo(const std::string& screenPath, Box data) {
    UILayer& screens = layerOf(LayerType::Screen);
    // Taken out before the load starts and set again right after the call, without waiting for the
    // screen. The target's old entry and those after it are gone by then.
    const std::vector<std::string> wayThere = takeHistoryBefore(screenPath, screens);
    FlowManager::instance()
        ->loadFrontEndScreen(screenPath, std::move(data), TemplatePaths::GameModeLoadingScreen, true)
        .done();
    screens.setHistory(wayThere);
}

void SoloGameModeDriver::closePopups() { layerOf(LayerType::Popups).unloadAndHideAllViews().done(); }

// `path` and `data` come by value because the coroutine keeps its parameters across the wait,
// where a reference could dangle.
Task<Ref<UIView>> SoloGameModeDriver::openView(std::string path, LayerType layer, Box data) {
    const ViewPromise load = UIManager::instance()->loadViewIntoLayer(path, layer, std::move(data));
    load.done();
    // Polling the state instead of awaiting the promise keeps a failed load from throwing here; it
    // ends as null below.
    co_await waitUntil([&] { return !load.isPending(); });
    co_return load.state() == PromiseState::resolved ? load.value() : nullptr;
}

// ---- the cue ball ----

void SoloGameModeDriver::initCueBallSystem(PoolEngineManager& engine) {
    cueBallSystem = makeOwner<CueBallSystem>(user, nullptr, hud().cueBallButton(), RuzuDuzuPlayer::mainPlayer());
    cueBallSystem->SendCueBallDeductUpdate.add(*this, [this](const auto& cueBall) { onCueBallDeducted(cueBall); });
    // The handler keeps its own copy of the shot controller's handle, so the reference to the
    // engine needn't outlive this call.
    EventBusRef::instance()->eventBus().subscribe<CueBallImageChangedEvent>(
        whileRunning(), [hand = engine.shotController](const CueBallImageChangedEvent&) {
            if (hand) hand->playNewLineAnimation();
        });
}

void SoloGameModeDriver::followSelectedCueBall() {
    EventHub::instance()->subscribe<InventoryCueBallSelectedEvent>(
        whileRunning(), [this](const InventoryCueBallSelectedEvent& event) { equipCueBall(event.inventoryCueBall); });
}

void SoloGameModeDriver::equipCueBall(const CueBallSystem::CueBall& cueBall) {
    if (!cueBallSystem) return;
    // The mark belongs to the ball that was charged before, so it is cleared before another one
    // takes its place.
    cueBallSystem->consumedViaShot = false;
    cueBallSystem->assignPlayerSpecifiedCueBall(cueBall, animatesCueBallChanges);
}

void SoloGameModeDriver::renewCueBall(const std::string& chargedCueBallId) {
    cueBallSystem->playerHasShotOrAimed = false;
    cueBallSystem->resetConsumedCueBall();
    const auto cueBall = cueBallSystem->CurrentlyEquippedCueBall();
    // A stack whose last ball was used at the previous table is still equipped with quantity 0
    // here.
    if (cueBall && cueBall->quantity == 0) cueBallSystem->assignPlayerDefaultCueBall(true);
    const auto charged = service<InventoryServiceApi>().getUserInventoryCueBall(*user, chargedCueBallId);
    if (!charged) return;
    equipCueBall(charged);
    // Puts back the state after a charge. With `playerHasShotOrAimed` true, the next
    // `chargeCueBall` returns false and no second ball is used up for the same table.
    cueBallSystem->setConsumedCueBall();
    cueBallSystem->playerHasShotOrAimed = true;
}

bool SoloGameModeDriver::chargeCueBall() {
    // `exchange` sets the mark and hands back its old value: the first call at a table sees false
    // and goes on, the second sees true and stops. Without a system the mark isn't touched.
    if (!cueBallSystem || std::exchange(cueBallSystem->playerHasShotOrAimed, true)) return false;
    cueBallSystem->consumedViaShot = true;
    cueBallSystem->processCueBall();
    return true;
}

std::string SoloGameModeDriver::equippedCueBallId() const {
    // No system and no equipped ball both lead to the default id.
    const auto cueBall = cueBallSystem ? cueBallSystem->CurrentlyEquippedCueBall() : nullptr;
    return cueBall ? cueBall->cueBallId : InventoryCueBall::DEFAULT_CUEBALLID;
}
