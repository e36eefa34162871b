/*
 * Runs the controls that games for one share, and follows a turn with them. A mode calls
 * bindToTable() first, which ties the slider, the cameras and the player's picture to the table.
 * After that a turn's start shows the slider and frees the buttons, and the start of a shot takes
 * both back, mostly through flags of the animator. The pips and pipBallIds run in parallel: the
 * ball at an index belongs to the pip at the same index, and the two lists may differ in length.
 */
#include "game/table/hud/SoloGameUIController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/features/cueschool/api/CueSchoolLoadData.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/hud/BallPips.h"
#include "game/table/hud/CueBallButtonController.h"
#include "game/table/hud/HudAnnouncements.h"
#include "game/table/hud/PerspectiveButtonController.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/AngleButtonController.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"
#include "game/table/shot/SpinButtonController.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/AnimatorParameterSetter.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/ProfilePicController.h"

using Hud = SoloGameUIController;

// ---- SoloHudParts ----

void SoloHudParts::describe(TypeDescription<SoloHudParts>& type) {
    using C = SoloHudParts;
    type.name("SoloHudParts")
        .base<Component>()
        .field("stateManager", &C::stateManager, required)
        .field("exitButton", &C::exitButton, required)
        .field("cueBallButton", &C::cueBallButton, required)
        .field("perspectiveButton", &C::perspectiveButton, required)
        .field("messageController", &C::messageController, required)
        .field("shotSlider", &C::shotSlider, required)
        .field("ballReturn", &C::ballReturn)
        .field("hint", &C::hint, required)
        .field("cueBallLockedMessage", &C::cueBallLockedMessage)
        .field("onShowTapTip", &C::onShowTapTip)
        .field("onHideTapTip", &C::onHideTapTip)
        .operation("onExitButton", &C::onExitButton)
        .operation("onPerspectiveButton", &C::onPerspectiveButton)
        .operation("onCueBallButton", &C::onCueBallButton);
}

void SoloHudParts::onExitButton() {
    if (GameModeBaseDriver* const driver = GameModeManager::getCurrentGameMode()) driver->onBackButton().done();
}

void SoloHudParts::onPerspectiveButton() { PoolCameraManager::instance()->onClickingToggleCamMode(); }

void SoloHudParts::onCueBallButton() {
    // The order decides what the player is told. Without the feature he is sent to the cue school,
    // even while the button is locked too. The reason for the lock comes next, and the choice of
    // cue balls opens only when neither applies.
    if (!isFeatureUnlocked(CueSchoolUnlock::CueBalls))
        return openModal(TemplatePaths::CueSchoolFeatureLocked,
                         CueSchoolFeatureLockedLoadData{CueSchoolUnlock::CueBalls});
    if (lockCueBallButton) return tellPlayer(cueBallLockedMessage, "common.alert").done();
    openModal(TemplatePaths::CueBallEquipModal);
}

// ---- setting up ----

void SoloGameUIController::describe(TypeDescription<SoloGameUIController>& type) {
    type.name("SoloGameUIController").base<GenericGameModeUIController>().field("ballPips", &Hud::ballPips);
}

// The parts are looked up on the HUD's own object at each call and used without a check, so a
// SoloHudParts has to stand beside every controller of this kind.
SoloHudParts& SoloGameUIController::parts() const { return *getComponent<SoloHudParts>(); }
void SoloGameUIController::setFlag(const std::string& name, bool value) { parts().stateManager->SetBool(name, value); }

void SoloGameUIController::bindToTable(PoolEngineManager& engine) {
    class Binding : public Owner {};
    // The new owner takes the place of the last one, so that what listened for an earlier table
    // isn't kept by this HUD.
    binding = makeOwner<Binding>();
    poolEngineManager = &engine;
    // The main player and his cue stick controller have to exist by now, as both are used
    // unchecked.
    const auto player = RuzuDuzuPlayer::mainPlayer();
    player->cueStickController->setUIForceSlider(*parts().shotSlider);
    // A player may have no cue item yet. The slider then keeps the look that it has.
    if (player->cueProgressionItem) setUserCue(player->cueProgressionItem->cueId);
    followTable(*binding, engine, parts().stateManager, parts().perspectiveButton);
    if (auto* const picture = getComponentInChildren<ProfilePicController>(true); picture && currentUser())
        picture->setUserAndImage(currentUser()->id).done();
}

void SoloGameUIController::setUserCue(const std::string& cueId) { parts().shotSlider->setCue(cueId); }
void SoloGameUIController::show() { setFlag("on", true); }

void SoloGameUIController::hide() {
    setFlag("on", false);
    // A tip that is still up is told to go as well, since the flag alone doesn't raise its event.
    parts().onHideTapTip.raise();
}

// ---- words ----

void SoloGameUIController::setGameMessage(const MessageInfo& message) {
    parts().messageController->setMessage(message);
}

void SoloGameUIController::setHint(bool enable, const std::string& text) {
    if (enable) parts().hint->setText(text);  // else the old words fade out
    (enable ? parts().onShowTapTip : parts().onHideTapTip).raise();
}

// ---- the course of a turn ----

void SoloGameUIController::onBeginTurn() {
    showCueSlider();
    enableButtons();
}

void SoloGameUIController::onStartShot() {
    hideCueSlider();
    disableButtons();
}

void SoloGameUIController::onEndShot(const MessageInfo* message) {
    // Null means that the shot has nothing to say, and the message before it is left as it was.
    if (message) setGameMessage(*message);
}

void SoloGameUIController::onBallSunk(PoolBall& ball) {
    if (parts().ballReturn) parts().ballReturn->onBallSunk(ball.id);
    // The shorter list sets the limit: with 9 target balls and 7 pips only the first 7 are looked
    // at. The id stays in pipBallIds, so the other balls keep their places.
    for (std::size_t pip = 0; pip < std::min(pipBallIds.size(), ballPips.size()); ++pip)
        if (pipBallIds[pip] == ball.id) ballPips[pip]->Hide();
}

void SoloGameUIController::layOutPips(const std::vector<Ref<PoolBall>>& targetBalls) {
    pipBallIds.clear();
    // All ids are kept, also those for which there is no pip.
    for (const Ref<PoolBall>& ball : targetBalls) pipBallIds.push_back(ball->id);
    for (std::size_t pip = 0; pip < ballPips.size(); ++pip) {
        // Each pip starts without its ball, and showTargetBalls() fills it later. The next line
        // switches the object itself: with 3 balls and 5 pips, 0 to 2 are on, and 3 and 4 are off.
        ballPips[pip]->setActive(false, true);
        ballPips[pip]->object().setActive(pip < pipBallIds.size());
    }
}

void SoloGameUIController::showTargetBalls(const std::vector<int>& ballIds) {
    // With the row {1, 2, 3}, the ids {1, 3} are all known, so the row stays and only the middle
    // pip empties. The ids {1, 4} hold a ball without a place, so they become the new row. An
    // empty list keeps the row and empties its pips.
    if (!std::ranges::all_of(ballIds, [this](int id) { return holds(pipBallIds, id); })) pipBallIds = ballIds;
    for (std::size_t pip = 0; pip < ballPips.size(); ++pip) {
        // The length is checked first, because there can be more pips than balls in the row.
        if (pip < pipBallIds.size() && holds(ballIds, pipBallIds[pip])) {
            ballPips[pip]->setBallSprite(BallPipController::spriteOfBall(pipBallIds[pip]));
            ballPips[pip]->Show();
        } else if (ballPips[pip]->showsBall()) {
            ballPips[pip]->Hide();
        }
    }
}

void SoloGameUIController::fillBallReturn(const std::vector<int>& pocketedBallIds) {
    if (parts().ballReturn) parts().ballReturn->init(pocketedBallIds);
}

// ---- the controls ----

void SoloGameUIController::showCueSlider() { setFlag("shot", false); }
void SoloGameUIController::hideCueSlider() { setFlag("shot", true); }
void SoloGameUIController::enableButtons() { lockPanels(false); }
void SoloGameUIController::disableButtons() { lockPanels(true); }

// A panel that is open when the shot starts closes with it.
void SoloGameUIController::lockPanels(bool isLocked) {
    setFlag("disableButtons", isLocked);
    // A mode may lack the spin or the angle button, but the cue ball button is part of the shared
    // controls and is used without a check.
    if (spinButtonController) isLocked ? spinButtonController->disable() : spinButtonController->enable();
    if (angleButtonController) isLocked ? angleButtonController->disable() : angleButtonController->enable();
    isLocked ? cueBallButton().disable() : cueBallButton().enable();
}

CueBallButtonController& SoloGameUIController::cueBallButton() const { return *parts().cueBallButton; }
void SoloGameUIController::setCueBallButtonLock(bool isLocked) {
    // One value goes to two places: onCueBallButton() reads the first to explain the lock, and the
    // button itself holds the second for its quick choice. Setting just one would leave the other
    // way to change the ball open.
    parts().lockCueBallButton = cueBallButton().disableQuickSelect = isLocked;
}
