/*
 * Asks the shooter for a pocket, marks the one chosen and brings the camera back to aiming. ask
 * leads through the driver's onSelectingPocket to accept, which also takes pockets that were not
 * chosen here. Each step that replaces an older one draws a new number from newestQuestion, and a
 * coroutine that wakes up with an old number gives up.
 */
#include "game/features/h2h/driver/PocketCaller.h"

#include "game/table/cameras/FadeCameraSequence.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/NewCueStickController.h"

namespace {
std::shared_ptr<SyncH2HPoolPlayer> shooter() { return SyncH2HRuzuDuzuGameLogic::getShotPlayer(); }
}  // namespace

bool PocketCaller::isRequiredOf(const SyncH2HPoolPlayer& player) const {
    const SyncH2HRuzuDuzuGameState& state = *driver.poolEngineManager()->gameState();
    return player.myTurn && player.shouldCallShot(state.rules, state);
}

bool PocketCaller::isShotUnderWay() const { return shooter()->cueStickController->anyShotInProgress(); }

Task<> PocketCaller::ask() {
    // Nothing is asked when no call is due or the shot is already running, so callers may call
    // this on any turn.
    if (!isRequiredOf(*shooter()) || isShotUnderWay()) co_return;
    const int question = newestQuestion.begin();
    const bool isHere = isAtThisDevice(*shooter());
    PoolCameraManager::instance()->setActiveCameraSequence(true).done();
    if (isHere) driver.gameUIController()->onCallPocket(shooter());
    const int pocketId = co_await driver.poolEngineManager()->enableCallPocketVisuals();
    // The table shows the question for either player, but only a choice made at this device is
    // passed on. The number is compared again because accept, clear or a newer ask may have run
    // during the wait.
    if (isAlive() && isHere && newestQuestion.is(question)) driver.onSelectingPocket(pocketId, true);
}

void PocketCaller::accept(int pocketId) {
    // Makes a question that is still open out of date, so its answer cannot be accepted a second
    // time.
    newestQuestion.begin();
    SyncH2HPoolEngineManagerAdapter& table = *driver.poolEngineManager();
    table.onCallingPocket(shooter(), pocketId);
    // Outside the 3D camera, or with the cue ball in hand, there is no aiming view to return to,
    // so the HUD is told at once.
    if (PoolCameraManager::instance()->currentCamMode() != CamMode::ThreeD || table.gameState()->cueBallInHand)
        driver.gameUIController()->onPocketCalled(pocketId);
    else
        returnToAiming(pocketId).forget();
}

Task<> PocketCaller::returnToAiming(int pocketId) {
    // Tested after each wait, since a shot, a newer call or clear may have come meanwhile and the
    // camera must then be left alone.
    const auto stillAims = [this, question = newestQuestion.begin()] {
        return isAlive() && newestQuestion.is(question) && !isShotUnderWay();
    };
    co_await seconds(0.4f, TimeKind::unscaled, lifeToken());
    if (!stillAims()) co_return;
    driver.gameUIController()->onPocketCalled(pocketId);
    co_await allSettled(std::vector{PoolCameraManager::instance()->setActiveCameraSequence<FadeCameraSequence>()});
    if (stillAims()) co_await driver.poolEngineManager()->setRelaventCamera();
}

// Can be called with no question open. It resets both the shooter and the other player, so it does
// not matter whether the turn has already passed.
void PocketCaller::clear() {
    newestQuestion.begin();
    for (const auto& player : RuzuDuzuPlayer::players()) static_cast<SyncH2HPoolPlayer&>(*player).resetCallingShot();
    driver.poolEngineManager()->disableCallPocketVisuals(-1);
}
