/*
 * Turns the course of a match into changes on the screen: whose turn it is, messages, hints, the
 * call of the black's pocket and the result. The table drives it from startRack through startTurn
 * and startShot to showWinner, while wishes of the players go back as the events onNewRack and
 * onChangePocket. The message and the hand each keep their running fade, which is killed before
 * another starts, so that two fades never pull at the same alpha. The hint line and the control of
 * the slider are shared by several methods, and there the latest call decides.
 */
#include "game/table/modes/HotSeatGameUIController.h"

#include "engine/app/Application.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Theme.h"
#include "engine/input/Input.h"
#include "engine/motion/Animator.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/modes/HotSeatPlayerPanel.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/OpponentsPanel.h"

namespace {

// How long a message stays at full strength before its fade begins.
constexpr float secondsToRead = 2.6f;

std::string translate(const std::string& key) { return LocManager::instance()->translate("hotSeat", key); }

}  // namespace

void HotSeatGameUIController::describe(TypeDescription<HotSeatGameUIController>& type) {
    // The private fields and methods can be registered because describe is itself a member of the
    // class.
    type.name("HotSeatGameUIController")
        .base<Component>()
        .field("slider", &HotSeatGameUIController::slider)
        .field("players", &HotSeatGameUIController::players)
        .field("screen", &HotSeatGameUIController::screen)
        .field("hand", &HotSeatGameUIController::hand)
        .field("winner", &HotSeatGameUIController::winner)
        .field("message", &HotSeatGameUIController::message)
        .field("messageText", &HotSeatGameUIController::messageText)
        .field("hint", &HotSeatGameUIController::hint)
        .field("hintText", &HotSeatGameUIController::hintText)
        .field("viewName", &HotSeatGameUIController::viewName)
        .field("changePocketButton", &HotSeatGameUIController::changePocketButton)
        .field("leaveQuestion", &HotSeatGameUIController::leaveQuestion)
        .field("winnerPanel", &HotSeatGameUIController::winnerPanel)
        .field("winnerText", &HotSeatGameUIController::winnerText)
        .field("scoreText", &HotSeatGameUIController::scoreText)
        .field("reasonText", &HotSeatGameUIController::reasonText)
        .field("spinButton", &HotSeatGameUIController::spinButton)
        .field("angleButton", &HotSeatGameUIController::angleButton)
        .operation("toggleView", &HotSeatGameUIController::toggleView)
        .operation("askToLeave", &HotSeatGameUIController::askToLeave)
        .operation("leave", &HotSeatGameUIController::leave)
        .operation("changePocket", &HotSeatGameUIController::changePocket)
        .operation("askForNewRack", &HotSeatGameUIController::askForNewRack);
}

void HotSeatGameUIController::onWake() {
    PoolCameraManager::onSwitchingView().add(*this, [this] { showView(); });
    // Hidden at once rather than faded, since startRack leaves the message alone.
    message->alpha = 0;
    startRack();
}

void HotSeatGameUIController::onFrame() {
    // The back button toggles: it opens the question, and pressed again it closes it.
    if (gameInput().backPressed()) askToLeave(!leaveQuestion->object().isActiveSelf());
}

void HotSeatGameUIController::askToLeave(bool asks) {
    leaveQuestion->object().setActive(asks);
    // The animator gets its flag once its object is active. Closing just deactivates the object,
    // without an animation.
    if (asks) leaveQuestion->setBool("on", true);
}

void HotSeatGameUIController::leave() { application().quit(); }

// ---- the match ----

void HotSeatGameUIController::show(bool isShown) {
    tween(*screen, &CanvasGroup::alpha, isShown ? 1.f : 0.f, theme().normal);
    // Input is switched at once while the alpha still moves, so a screen that is fading out takes
    // no more taps.
    screen->interactable = screen->blocksRaycasts = isShown;
}

void HotSeatGameUIController::startRack() {
    for (const Ref<HotSeatPlayerPanel>& panel : players) {
        panel->setTurn(false);
        panel->clear();
    }
    winnerPanel->setActive(false);
    setHint(false, "");
    showPocketCall(PocketCall::none);
    disableButtons();
}

void HotSeatGameUIController::setNames(const std::vector<std::string>& names) {
    // Fewer names than panels leave the remaining panels as they are; more names make at() throw.
    for (std::size_t i = 0; i < names.size(); ++i) players.at(i)->setName(names[i]);
}

void HotSeatGameUIController::startTurn(const RuzuDuzuPlayer& shooter) {
    slider->SetPlayerControllable(isAtThisDevice(shooter));  // the computer draws the same one
    for (const auto& player : RuzuDuzuPlayer::players()) {
        // The player's id is the index of the panel, so ids must run from 0 and stay below the
        // number of panels.
        HotSeatPlayerPanel& panel = *players.at(static_cast<std::size_t>(player->playerId));
        panel.setActiveBallsIds(player);
        // Compared by address: the shooter must be the very object in players(), as a copy would
        // leave both panels without the turn.
        panel.setTurn(player.get() == &shooter);
    }
}

void HotSeatGameUIController::startShot() {
    disableButtons();
    showPocketCall(PocketCall::none);
    // Cuts short the reading time of a message that is still up; the new fade has no delay.
    messageFade.kill();
    messageFade = tween(*message, &CanvasGroup::alpha, 0.f, theme().normal);
}

void HotSeatGameUIController::setGameMessage(const MessageInfo& info) {
    // An empty message leaves the one on screen, and its fade, untouched.
    if (info.message.empty()) return;
    messageText->setText(info.message);
    // The old fade may still be waiting. If a second message came 2 s after the first, that fade
    // would start at 2.6 s and dim the new text after just 0.6 s.
    messageFade.kill();
    message->alpha = 1;
    punchScale(messageText->object().parent()->transform(), Vec3::one() * 0.04f, theme().normal);
    messageFade = tween(*message, &CanvasGroup::alpha, 0.f, theme().slow, {.delay = secondsToRead});
}

void HotSeatGameUIController::setHint(bool enable, const std::string& text) {
    hintText->setText(text);
    hint->setActive(enable);
}

void HotSeatGameUIController::showPocketCall(PocketCall call) {
    // Takes over the one hint line: none and made hide whatever setHint had put there, so any
    // other hint has to be set after this call.
    setHint(call == PocketCall::open, translate("callPocket"));
    changePocketButton->setActive(call == PocketCall::made);
    // The slider is locked while a pocket is still to be called. startTurn writes the same
    // setting, so the order of the two calls matters.
    slider->SetPlayerControllable(call != PocketCall::open);
}

void HotSeatGameUIController::showWinner(const std::string& name, const std::vector<int>& score,
                                         const std::string& reason) {
    winnerText->setText(LocManager::instance()->translate("hotSeat", "wins", "player", name));
    // Needs two entries at least, in the order of the players: {3, 1} becomes "3 : 1".
    scoreText->setText(std::to_string(score.at(0)) + " : " + std::to_string(score.at(1)));
    reasonText->setText(reason);
    reasonText->object().setActive(!reason.empty());
    winnerPanel->setActive(true);
    // Starts from 0 each time, because an earlier showWinner has left the alpha at 1.
    winner->alpha = 0;
    tween(*winner, &CanvasGroup::alpha, 1.f, theme().slow);
}

void HotSeatGameUIController::askForNewRack() {
    // Closed before the event is raised, so that whatever a listener shows in response isn't
    // hidden again.
    winnerPanel->setActive(false);
    onNewRack.raise();
}

// ---- the view ----

void HotSeatGameUIController::toggleView() { PoolCameraManager::instance()->onClickingToggleCamMode(); }
void HotSeatGameUIController::showView() {
    viewName->setText(PoolCameraManager::instance()->isIn2DView() ? "2D" : "3D");
}

// ---- the hand ----

void HotSeatGameUIController::showCueSlider() { slider->object().setActive(true); }
void HotSeatGameUIController::hideCueSlider() { slider->object().setActive(false); }
void HotSeatGameUIController::enableButtons() {
    spinButton->enable();
    angleButton->enable();
    showHand(true);
}
void HotSeatGameUIController::disableButtons() {
    spinButton->disable();
    angleButton->disable();
    showHand(false);
}
void HotSeatGameUIController::showHand(bool isShown) {
    // Buttons may be enabled and disabled in quick succession; an older fade left running would
    // compete for the same alpha.
    handFade.kill();
    handFade = tween(*hand, &CanvasGroup::alpha, isShown ? 1.f : 0.f, theme().normal);
    hand->blocksRaycasts = isShown;
}
bool HotSeatGameUIController::isSpinOrAngleUIOn() const { return spinButton->IsShowing() || angleButton->IsShowing(); }
void HotSeatGameUIController::showOpponentsSpin(const SpinModalData& data) { spinButton->setSpinOrAngleData(data); }
