#include "game/features/tutorial/aids/ButtonToolTips.h"

#include "engine/motion/Animator.h"
#include "engine/types/TypeDescription.h"
#include "game/features/tutorial/aids/OwnShots.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/modes/PoolGameModeBaseDriver.h"
#include "game/online/Current.h"
#include "game/online/accounts/OwnFlags.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RecordHelpers.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/InputOutput.h"
#include "game/ui/toolkit/TavButton.h"

namespace {

using CueBallTip = CueBallButtonToolTip;
using ViewTip = PerspectiveButtonTutorialController;

bool isWatchTipDone() { return holds(currentClientSettings().shownToolTips, std::string("manual-watch-mode")); }

}  // namespace

// ---- the cue ball ----

void CueBallButtonToolTip::describe(TypeDescription<CueBallButtonToolTip>& type) {
    type.name("CueBallButtonToolTip")
        .base<Component>()
        .field("toolTipAnimator", &CueBallTip::toolTipAnimator, required)
        .operation("onCueBallEquipped", &CueBallTip::onCueBallEquipped)
        .operation("hide", &CueBallTip::hide);
}

bool CueBallButtonToolTip::isValid() {
    return PoolFTUEManager::isTutorialFinished() && (isHeadToHeadTable() || isChallengeTable()) && isWatchTipDone() &&
           RuzuDuzuPlayer::isLocalPlayersTurn();
}

void CueBallButtonToolTip::onCueBallEquipped() {
    if (PoolGameModeBaseDriver::currentCueBallId() == InventoryCueBall::DEFAULT_CUEBALLID) show();
}

void CueBallButtonToolTip::show() {
    if (!isValid() || !raiseOwnFlag(COMPLETION_KEY)) return;
    toolTipAnimator->setOn("on");
    hideTimer = delayedCall(*this, 7, [this] { hide(); });
}

void CueBallButtonToolTip::hide() {
    hideTimer.kill();
    if (toolTipAnimator) toolTipAnimator->setOff("on");
}

// ---- the camera ----

void PerspectiveButtonTutorialController::describe(TypeDescription<PerspectiveButtonTutorialController>& type) {
    type.name("PerspectiveButtonTutorialController")
        .base<Component>()
        .field("animator", &ViewTip::animator, required)
        .field("button", &ViewTip::button, required);
}

void PerspectiveButtonTutorialController::begin(RuzuDuzuGameManager&) {
    if (currentClientSettings().perspectiveTutorialCompleted) return;
    button->onClick.add(*this, complete);
    if (!countMatch()) return;
    onOwnMatchShot(*this, [this] { ++currentShotCount; });
    onOwnChallengeShot(*this, [this] { ++currentShotCount; });
}

// Whether a pulse is due in this match. One that didn't come in an earlier match still is.
bool PerspectiveButtonTutorialController::countMatch() {
    ClientSettings& settings = editableClientSettings();
    if (settings.perspectiveTutorialShowThisMatch) return true;
    if (++settings.perspectiveTutorialMatchCount >= serverNumber("perspectiveTutorialMatchCountThresholdToShow", 4)) {
        settings.perspectiveTutorialMatchCount = 0;
        settings.perspectiveTutorialShowThisMatch = true;
    }
    saveClientSettings();
    return settings.perspectiveTutorialShowThisMatch;
}

void PerspectiveButtonTutorialController::onOwnTurn() {
    ClientSettings& settings = editableClientSettings();
    if (settings.perspectiveTutorialCompleted || !settings.perspectiveTutorialShowThisMatch ||
        currentShotCount < serverNumber("perspectiveTutorialShotsPerRoundThresholdToShow", 10))
        return;
    animator->setBool("on", isPulsing = true);
    settings.perspectiveTutorialShowThisMatch = false;
    settings.perspectiveTutorialCompleted =
        ++settings.perspectiveTutorialShowCount >= serverNumber("perspectiveTutorialMaximumShowCount", 2);
    saveClientSettings();
}

void PerspectiveButtonTutorialController::onFrame() {
    TableAid::onFrame();
    if (isPulsing && InputOutput::isMousePressed()) animator->setBool("on", isPulsing = false);
}

void PerspectiveButtonTutorialController::complete() {
    if (!std::exchange(editableClientSettings().perspectiveTutorialCompleted, true)) saveClientSettings();
}
