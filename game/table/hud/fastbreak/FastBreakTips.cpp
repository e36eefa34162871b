/*
 * Shows a signed-in player who has not finished the tutorial short hints around his first two
 * shots, and the rules before the first. begin hooks into the camera events and starts two delayed
 * hints; the start of a shot clears everything, and the ends of shots 1 and 2 bring up the next
 * bubbles. Delayed calls compare lastShotStarted, so that a hint does not appear once play has
 * moved on. Every change ends in showBubble, which checks again that the player is still a
 * beginner.
 */
#include "game/table/hud/fastbreak/FastBreakTips.h"

#include "engine/motion/Animator.h"
#include "engine/types/TypeDescription.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/table/cameras/PoolCameraManager.h"

namespace {
bool isBeginner() { return currentUser() && !PoolFTUEManager::isTutorialFinished(); }
}  // namespace

void FastBreakTips::describe(TypeDescription<FastBreakTips>& type) {
    type.name("FastBreakTips")
        .base<Component>()
        .field("animatorShotTimerBubble", &FastBreakTips::animatorShotTimerBubble, required)
        .field("animatorTargetBallsBubble", &FastBreakTips::animatorTargetBallsBubble, required)
        .field("animatorOpponentScoreBubble", &FastBreakTips::animatorOpponentScoreBubble, required)
        .field("animatorToggleCameraBubble", &FastBreakTips::animatorToggleCameraBubble, required)
        .field("ftueRules", &FastBreakTips::ftueRules, required)
        .operation("removeFTUERules", &FastBreakTips::removeFTUERules);
}

void FastBreakTips::begin() {
    // The exchange runs only for a beginner, so a call that comes too early for currentUser does
    // not use up the one start. Later calls must not add the camera handlers twice.
    if (!isBeginner() || std::exchange(hasBegun, true)) return;
    followCameras();
    // If the first shot starts within these two seconds, the condition is false and the bubble
    // stays off.
    invokeAfter(2, [this] { showBubble(*animatorShotTimerBubble, lastShotStarted == 0); });
    // The flag is set inside the call. Until then showFTUERules keeps the rules hidden, whatever
    // the camera events ask for.
    invokeAfter(2.5f, [this] { showFTUERules(hasFtueToolTipInit = true); });
}

// The rules stand over the view from above only.
void FastBreakTips::followCameras() {
    PoolCameraManager& cameras = *PoolCameraManager::instance();
    cameras.onZoomIn.add(*this, [this] { showFTUERules(false); });
    // Zooming out can also end in another camera mode, so the current mode is asked for.
    cameras.onZoomOut.add(*this, [this, &cameras] { showFTUERules(cameras.currentCamMode() == CamMode::TwoD); });
    cameras.OnSwitchingCameraMode.add(*this, [this](CamMode mode) { showFTUERules(mode == CamMode::TwoD); });
}

void FastBreakTips::processBubblesAtStartOfShot(int shotNumber) {
    lastShotStarted = shotNumber;
    removeFTUERules();
    for (const Ref<Animator>& bubble :
         {animatorShotTimerBubble, animatorTargetBallsBubble, animatorOpponentScoreBubble, animatorToggleCameraBubble})
        showBubble(*bubble, false);
}

void FastBreakTips::processBubblesAtEndOfShot(int shotNumber) {
    if (shotNumber == 1) {
        showBubble(*animatorTargetBallsBubble, true);
        // One second later this bubble joins the first, unless shot 2 has started and
        // lastShotStarted is already 2.
        invokeAfter(1, [this] { showBubble(*animatorOpponentScoreBubble, lastShotStarted == 1); });
    } else if (shotNumber == 2) {
        showCameraBubble(true);
        invokeAfter(10, [this] { showCameraBubble(false); });
    }
}

void FastBreakTips::removeFTUERules() {
    ftueRulesRemoved = true;
    showFTUERules(false);
}

void FastBreakTips::showFTUERules(bool value) {
    // The rules need all three: a caller that wants them, the initial delay passed, and no shot
    // started yet. ftueRulesRemoved is not cleared here, so a later camera change cannot bring
    // them back.
    showBubble(*ftueRules, value && hasFtueToolTipInit && !ftueRulesRemoved);
}

void FastBreakTips::showCameraBubble(bool value) {
    if (isBeginner() && currentGameData()->cameraModeToolTipActivity) showBubble(*animatorToggleCameraBubble, value);
}

void FastBreakTips::showBubble(Animator& bubble, bool value) { bubble.setBool("on", value && isBeginner()); }
