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
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/shot/InputOutput.h"
#include "game/ui/toolkit/TavButton.h"

namespace {

using CueBallTip = CueBallButtonToolTip;
using ViewTip = PerspectiveButtonTutorialController;

bool isWatchTipDone() { return holds(currentClientSettings().shownToolTips, std::string("manual-watch-mode")); }

}  // namespace

// ---- the cue ball ----

void CueBallTip::describe(TypeDescription<CueBallTip>& type) {
    type.name("CueBallButtonToolTip")
        .base<Component>()
        .field("toolTipAnimator", &CueBallTip::toolTipAnimator, required)
        .operation("onCueBallEquipped", &CueBallTip::onCueBallEquipped)
        .operation("hide", &CueBallTip::hide);
}

void CueBallTip::begin(RuzuDuzuGameManager& game) {
    game.physicsManager->OnStartShot.add(*this, [this](const auto& player) {
        if (player->isLocalPlayer()) hide();
    });
}

bool CueBallTip::isValid() {
    return PoolFTUEManager::isTutorialFinished() && (isHeadToHeadTable() || isChallengeTable()) && isWatchTipDone() &&
           RuzuDuzuPlayer::isLocalPlayersTurn();
}

void CueBallTip::onCueBallEquipped() {
    if (PoolGameModeBaseDriver::currentCueBallId() == InventoryCueBall::DEFAULT_CUEBALLID) show();
}

void CueBallTip::show() {
    if (!isValid() || !raiseOwnFlag(COMPLETION_KEY)) return;
    toolTipAnimator->setOn("on");
    hideTimer = delayedCall(*this, 7, [this] { hide(); });
}

void CueBallTip::hide() {
    hideTimer.kill();
    toolTipAnimator->setOff("on");
}

// ---- the camera ----

void ViewTip::describe(TypeDescription<ViewTip>& type) {
    type.name("PerspectiveButtonTutorialController")
        .base<Component>()
        .field("animator", &ViewTip::animator, required)
        .field("button", &ViewTip::button, required);
}

void ViewTip::begin(RuzuDuzuGameManager&) {
    if (currentClientSettings().perspectiveTutorialCompleted) return;
    button->onClick.add(*this, complete);
    if (!countMatch()) return;
    onOwnMatchShot(*this, [this] { ++currentShotCount; });
    onOwnChallengeShot(*this, [this] { ++currentShotCount; });
}

// Whether a pulse is due in this match. One that didn't come in an earlier match still is.
bool ViewTip::countMatch() {
    ClientSettings& settings = editableClientSettings();
    if (settings.perspectiveTutorialShowThisMatch) return true;
    if (++settings.perspectiveTutorialMatchCount >= serverNumber("perspectiveTutorialMatchCountThresholdToShow", 4)) {
        settings.perspectiveTutorialMatchCount = 0;
        settings.perspectiveTutorialShowThisMatch = true;
    }
    saveClientSettings();
    return settings.perspectiveTutorialShowThisMatch;
}

void ViewTip::onOwnTurn() {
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

void ViewTip::onFrame() {
    TableAid::onFrame();
    if (isPulsing && InputOutput::isMousePressed()) animator->setBool("on", isPulsing = false);
}

void ViewTip::complete() {
    if (!std::exchange(editableClientSettings().perspectiveTutorialCompleted, true)) saveClientSettings();
}
