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
#include "game/ui/framework/widgets/ConnectionNotice.h"

using Driver = SoloGameModeDriver;

namespace {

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

void Driver::describe(TypeDescription<Driver>& type) { type.name("SoloGameModeDriver").base<PoolGameModeBaseDriver>(); }

void Driver::afterLoad() {
    PoolGameModeBaseDriver::afterLoad();
    raiseReadyToShow();
}

void Driver::beginHide() {
    hud().hide();
    PoolGameModeBaseDriver::beginHide();
}

void Driver::handleConnectionStatusEvent(const ConnectionStatusEvent& event) {
    PoolGameModeBaseDriver::handleConnectionStatusEvent(event);
    connectionNotice.kill();
    if (connected) return hud().setWaitingForServer(false);
    connectionNotice =
        delayedCall(whileRunning(), ConnectionNotice::secondsBeforeNotice, [this] { hud().setWaitingForServer(true); });
}

void Driver::onBallSunk(PoolBall& ball, const Player&) { hud().onBallSunk(ball); }
void Driver::setGameMessage(const MessageInfo& message) { hud().setGameMessage(message); }
void Driver::setHint(bool enable, const std::string& text) { hud().setHint(enable, text); }
GenericGameModeUIController* Driver::genericUIController() { return &hud(); }
TableSceneLoaderInfo Driver::determineTableToLoad() { return TableSceneLoaderInfo::createFromUsersSelectedTable(); }

Task<> Driver::lookFromAbove() {
    co_await waitFor(CAMERA_SEQUENCE_DELAY);
    co_await PoolCameraManager::instance()->setActiveCameraSequence(true);
}

void Driver::leaveTo(const std::string& screenPath, Box data) {
    UILayer& screens = layerOf(LayerType::Screen);
    const std::vector<std::string> wayThere = takeHistoryBefore(screenPath, screens);
    FlowManager::instance()
        ->loadFrontEndScreen(screenPath, std::move(data), TemplatePaths::GameModeLoadingScreen, true)
        .done();
    screens.setHistory(wayThere);
}

void Driver::closePopups() { layerOf(LayerType::Popups).unloadAndHideAllViews().done(); }

// ---- the cue ball ----

void Driver::initCueBallSystem(PoolEngineManager& engine) {
    cueBallSystem = makeOwner<CueBallSystem>(user, nullptr, hud().cueBallButton(), RuzuDuzuPlayer::mainPlayer());
    cueBallSystem->SendCueBallDeductUpdate.add(*this, [this](const auto& cueBall) { onCueBallDeducted(cueBall); });
    EventBusRef::instance()->eventBus().subscribe<CueBallImageChangedEvent>(
        whileRunning(), [hand = engine.shotController](const CueBallImageChangedEvent&) {
            if (hand) hand->playNewLineAnimation();
        });
}

void Driver::followSelectedCueBall() {
    EventHub::instance()->subscribe<InventoryCueBallSelectedEvent>(
        whileRunning(), [this](const InventoryCueBallSelectedEvent& event) { equipCueBall(event.inventoryCueBall); });
}

void Driver::equipCueBall(const CueBallSystem::CueBall& cueBall) {
    if (!cueBallSystem) return;
    cueBallSystem->consumedViaShot = false;
    cueBallSystem->assignPlayerSpecifiedCueBall(cueBall, animatesCueBallChanges);
}

bool Driver::chargeCueBall(bool isPaid) {
    if (!cueBallSystem || std::exchange(cueBallSystem->playerHasShotOrAimed, true)) return false;
    if (isPaid) return true;
    cueBallSystem->consumedViaShot = true;
    cueBallSystem->processCueBall();
    return true;
}

void Driver::equipChargedCueBall(const std::string& cueBallId) {
    const auto charged = service<InventoryServiceApi>().getUserInventoryCueBall(*user, cueBallId);
    if (!charged) return;
    equipCueBall(charged);
    cueBallSystem->setConsumedCueBall();
    chargeCueBall(true);
}

void Driver::renewCueBall() {
    cueBallSystem->playerHasShotOrAimed = false;
    cueBallSystem->resetConsumedCueBall();
    const auto& cueBall = cueBallSystem->CurrentlyEquippedCueBall();
    if (cueBall && cueBall->quantity == 0) cueBallSystem->assignPlayerDefaultCueBall(true);
}

std::string Driver::equippedCueBallId() const {
    const auto cueBall = cueBallSystem ? cueBallSystem->CurrentlyEquippedCueBall() : nullptr;
    return cueBall ? cueBall->cueBallId : InventoryCueBall::DEFAULT_CUEBALLID;
}
