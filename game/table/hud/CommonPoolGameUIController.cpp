/*
 * Turns the events of a two-player match into animator parameters, texts and controls that are on
 * or off. `init` binds it to the match and has to come before a pocket is called, because it
 * fetches the engine manager used there. The turn events record their changes in four flags and
 * mark them dirty, and the next frame derives the animator's state from them in one pass. Pocket
 * calling, waiting and the visibility of the HUD write their own parameters at once. Requests from
 * the buttons go the other way: to the driver of the mode, to the camera or to a modal.
 */
#include "game/table/hud/CommonPoolGameUIController.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/errors/Rejected.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/cueschool/api/CueSchoolLoadData.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/features/h2h/api/BonusEarned.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/Current.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"
#include "game/table/hud/BallPips.h"
#include "game/table/hud/CueBallButtonController.h"
#include "game/table/hud/H2HChallengeHudController.h"
#include "game/table/hud/HudAnnouncements.h"
#include "game/table/hud/PerspectiveButtonController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/table/modes/NineRuzuDuzuEngineManagerAdapter.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/OpponentsPanel.h"
#include "game/table/shot/ShotController.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/views/UILayer.h"
#include "game/ui/toolkit/AnimatorParameterSetter.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/ProfilePicController.h"

namespace {

using Hud = CommonPoolGameUIController;

// None in games that aren't played in turns.
std::shared_ptr<SyncH2HRuzuDuzuGameState> stateOfTurns() {
    // The cast gives null both for a manager of another kind and for no manager at all, so callers
    // need just one test.
    const auto* const manager = dynamic_cast<SyncH2HGameManager*>(RuzuDuzuGameManager::instance());
    return manager ? manager->syncH2HGameState() : nullptr;
}

}  // namespace

// A field without `required` may be empty, so each use of such a reference needs a null test, as
// `hint` and `ballReturn` have.
void CommonPoolGameUIController::describe(TypeDescription<CommonPoolGameUIController>& type) {
    type.name("CommonPoolGameUIController")
        .base<GenericGameModeUIController>()
        .field("stateManager", &Hud::stateManager, required)
        .field("userHudElement", &Hud::userHudElement, required)
        .field("opponentHudElement", &Hud::opponentHudElement, required)
        .field("cueBallButton", &Hud::cueBallButton, required)
        .field("perspectiveButton", &Hud::perspectiveButton, required)
        .field("messageController", &Hud::messageController, required)
        .field("h2hSpinButtonController", &Hud::h2hSpinButtonController)
        .field("h2hAngleButtonController", &Hud::h2hAngleButtonController)
        .field("ballReturn", &Hud::ballReturn)
        .field("hudReward", &Hud::hudReward, required)
        .field("rootCanvasGroup", &Hud::rootCanvasGroup, required)
        .field("nineballPlayerGroup", &Hud::nineballPlayerGroup)
        .field("userSlider", &Hud::userSlider, required)
        .field("opponentSlider", &Hud::opponentSlider, required)
        .field("pocketCalledField", &Hud::pocketCalledField, required)
        .field("hint", &Hud::hint)
        .field("pauseButtton", &Hud::pauseButtton, required)
        .field("chatButton", &Hud::chatButton)
        .field("genericH2HEndGameAnimationController", &Hud::genericH2HEndGameAnimationController)
        .field("h2hChallengeHudController", &Hud::h2hChallengeHudController)
        .field("onShowTapTip", &Hud::onShowTapTip)
        .field("onHideTapTip", &Hud::onHideTapTip)
        .operation("onPauseButton", &Hud::onPauseButton)
        .operation("onPerspectiveButton", &Hud::onPerspectiveButton)
        .operation("onChatButton", &Hud::onChatButton)
        .operation("onCueBallButton", &Hud::onCueBallButton)
        .operation("onChangePocketButton", &Hud::onChangePocketButton);
}

// ---- setting up ----

void CommonPoolGameUIController::onWake() {
    GenericGameModeUIController::onWake();
    // The button switched off below also matters later: `onSetActivePlayer` loads no cue ball
    // image while it is inactive.
    if (currentUser()) return;
    cueBallButton->object().setActive(false);  // at a table without a server there is nothing to choose
    if (chatButton) chatButton->setActive(false);
}

// The order matters: `useNineBallPlayers` looks at `poolEngineManager`, and it may replace the two
// player elements, so both come before anything is set on those elements.
void CommonPoolGameUIController::init(const std::string& userCueId, const std::string& opponentCueId) {
    // Without the service there is no session, and `onPauseButton` then skips its tutorial check.
    auto* const h2h = ServiceLocator::safeGetService<H2HServiceApi>();
    matchSession = h2h ? h2h->getCurrentMatchSession() : nullptr;
    poolEngineManager = RuzuDuzuGameManager::instance()->poolEngineManager;
    useNineBallPlayers();
    loadCue(userSlider, userCueId).forget();
    loadCue(opponentSlider, opponentCueId).forget();
    handOutSliders();
    userHudElement->chatBubbleEnabled = opponentHudElement->chatBubbleEnabled = true;
    // The elements are read when a message shows, not when this is registered, so a later
    // replacement would be followed too.
    messageController->onShowing.add(*this, [this](bool shows) {
        for (const auto& plate : {userHudElement, opponentHudElement}) plate->lowerChatBubble(shows);
    });
    RuzuDuzuGameManager::instance()->OnSetActivePlayer.add(
        *this, [this](const Player& player, bool isActive) { onSetActivePlayer(player, isActive); });
    followTable(*poolEngineManager, *poolEngineManager, stateManager, perspectiveButton);
    followH2HChallenge();
}

// Both parameters are taken by value because the coroutine outlives the call: `init` returns while
// the model is still loading, and its own arguments may be gone by then.
Task<> CommonPoolGameUIController::loadCue(Ref<DraggableShotSlider> slider, std::string cueId) {
    try {
        Object* const cue = co_await PoolUIUtil::loadCue(cueId);
        // The slider is tested after the wait, since it may have vanished in the meantime. The
        // loaded cue would then belong to nobody, so it is destroyed.
        slider ? slider->attachCue(*cue) : destroy(cue);
    } catch (const Exception& failure) {
        logWarning("The shot meter has no model of the cue " + cueId + ": " + failure.message());
    }
}

void CommonPoolGameUIController::useNineBallPlayers() {
    // A group that is already active means the exchange has been made. A second pass would hand
    // the elements over to themselves and then destroy them.
    if (!nineballPlayerGroup || nineballPlayerGroup->isActiveSelf()) return;
    if (!dynamic_cast<NineRuzuDuzuEngineManagerAdapter*>(poolEngineManager.get())) return;
    nineballPlayerGroup->setActive(true);
    int index = 0;
    // Pointers to the two members, so that the assignment at the end of the loop changes the HUD's
    // own fields. The order has to match the group's children: child 0 becomes the user's element,
    // child 1 the opponent's.
    for (Ref<PlayerHudElementController>* const element : {&userHudElement, &opponentHudElement}) {
        auto* const successor = nineballPlayerGroup->child(index++)->getComponent<PlayerHudElementController>();
        // Has to happen before the old element is destroyed, as the successor takes over from it.
        successor->takeOver(**element);
        destroy(&(*element)->object());
        *element = successor;
    }
}

// There are two sliders however many players there are: whoever is not at this device gets the
// opponent's.
void CommonPoolGameUIController::handOutSliders() {
    for (const Player& player : RuzuDuzuPlayer::players())
        player->cueStickController->setUIForceSlider(isAtThisDevice(*player) ? *userSlider : *opponentSlider);
}

// Starts with the HUD alone; `onBeginTurn` lowers "HUDonly" when there is something to control.
void CommonPoolGameUIController::show() {
    stateManager->SetBool("HUDonly", true);
    stateManager->SetBool("on", true);
    isDisplayed = true;
}

// `isDisplayed` keeps its value here, so it still tells that the HUD was shown once. The tap tip
// listens to its own event and not to the "on" parameter, so it has to be told separately.
void CommonPoolGameUIController::hide() {
    stateManager->SetBool("on", false);
    if (auto* const banner = getComponentInChildren<PlayingOnTableUIWidget>()) banner->hideImmediately();
    onHideTapTip.raise();
}

// ---- the course of a turn ----

void CommonPoolGameUIController::onFrame() {
    // Several events in one frame lead to a single update. If a shot ends and the next turn begins
    // between two frames, the animator sees just the final state.
    if (animatorDirty) setShotAnimators();
}

// Derives everything from the four flags, without regard to what was set before. In the opponent's
// turn with the balls at rest, "disableButtons" and "opponent" are true and "shot" is false; the
// spin and angle buttons stay enabled, while the cue ball button is disabled.
void CommonPoolGameUIController::setShotAnimators() {
    animatorDirty = false;
    stateManager->SetBool("disableButtons", opponentsTurn || ballsMoving || shotEnd || isCutOff);
    stateManager->SetBool("opponent", opponentsTurn);
    stateManager->SetBool("shot", ballsMoving || isCutOff);
    // A panel that is open when the turn ends closes with it.
    const bool isOver = ballsMoving || shotEnd || isCutOff;
    if (spinButtonController) isOver ? spinButtonController->disable() : spinButtonController->enable();
    if (angleButtonController) isOver ? angleButtonController->disable() : angleButtonController->enable();
    isOver || opponentsTurn ? cueBallButton->disable() : cueBallButton->enable();
}

void CommonPoolGameUIController::setCutOff(bool value) {
    // `exchange` returns the former value, so repeating the same value costs no update.
    if (std::exchange(isCutOff, value) != value) animatorDirty = true;
}

void CommonPoolGameUIController::onSetActivePlayer(const Player& player, bool isActive) {
    // The event also reports the player who stops being active; reacting to that would undo what
    // the other call sets.
    if (!isActive) return;
    opponentsTurn = !isAtThisDevice(*player);
    // `ballsMoving` is left alone: if it is set, "shot" stays up until `onBeginTurn` clears it.
    shotEnd = false;
    setShotAnimators();
    // The turn marks follow `isLocalPlayer`, while `opponentsTurn` follows the device. When both
    // players count as being at this device, the controls stay available to either and the mark
    // still moves between the elements.
    userHudElement->setTurn(player->isLocalPlayer());
    opponentHudElement->setTurn(!player->isLocalPlayer());
    // Shows the active player's ball, the opponent's included, without changing which ball the
    // button remembers as equipped.
    if (player->cueBallProgressionItem && cueBallButton->object().isActiveSelf())
        cueBallButton->forceSetCueBallImage(player->cueBallProgressionItem->cueBallId).done();
}

void CommonPoolGameUIController::onBeginTurn(const std::shared_ptr<H2HTimer>&) {
    // Has to come before the parameters below: leaving the waiting state raises "HUDonly", which
    // would hide the controls again if it ran last.
    if (isWaiting) setWaitingState(false);
    ballsMoving = shotEnd = false;
    animatorDirty = true;
    stateManager->SetBool("HUDonly", false);
    stateManager->SetBool("on", true);
    // In a game without turns the parameter keeps the value it had.
    if (const auto state = stateOfTurns()) stateManager->SetBool("ballInHand", state->cueBallInHand);
}

// The called pocket is dropped as soon as the shot is under way, so its text doesn't stay over the
// moving balls.
void CommonPoolGameUIController::onStartShot(const Player&) {
    ballsMoving = animatorDirty = true;
    shotEnd = false;
    clearCallPocket();
}

void CommonPoolGameUIController::onEndTime() {
    // Running out of time counts as a shot that has been played and is over. Both flags together
    // put the controls away until the next turn begins.
    ballsMoving = shotEnd = animatorDirty = true;
    clearCallPocket();
}

// Leaves `ballsMoving` as it is, so after a normal shot both flags are up until `onBeginTurn`.
void CommonPoolGameUIController::onEndShot(const Player&) { shotEnd = animatorDirty = true; }

void CommonPoolGameUIController::onBallSunk(PoolBall& poolBall) {
    if (ballReturn) ballReturn->onBallSunk(poolBall.id);
}

void CommonPoolGameUIController::onSkippingShot(const Player&) {
    const auto state = stateOfTurns();
    // Hands over the whole list from the game state, where `onBallSunk` adds one ball at a time.
    if (state && ballReturn) ballReturn->updatePocketedBallIds(state->pocketedBallIds);
}

void CommonPoolGameUIController::initBallReturn(const std::vector<int>& pocketedBallIds) {
    if (ballReturn) ballReturn->init(pocketedBallIds);
}

void CommonPoolGameUIController::onReceivingTableBonusReward(const Player& player, const BonusEarned& bonus) {
    // The opponent's bonuses are neither displayed nor counted in the analytics of this device.
    if (!player->isLocalPlayer()) return;
    if (bonus.rewardedItem) {
        GameAnalyticsUtils::sendRewardedItemAnalyticsData(AnalyticsName::TABLE_BONUS_AWARDED, *bonus.rewardedItem,
                                                          GameAnalyticsUtils::getLocationName(AnalyticsWord::H2H_MATCH),
                                                          enumName(bonus.bonusType) + "_bonus");
        return hudReward->queueRewardDisplay(bonus.bonusType, *bonus.rewardedItem);
    }
    logAssertion("unable to find reward item for " + std::string(enumName(bonus.bonusType)) +
                 ", level: " + std::to_string(bonus.level) + "; Defaulting reward");
    RewardedItem unknownCoins;
    // The display is still queued, with -1 in place of an amount. No analytics are sent on this
    // path, because there is no item to report.
    unknownCoins.virtualCoins = -1;
    hudReward->queueRewardDisplay(bonus.bonusType, unknownCoins);
}

// Takes input away from the whole HUD through the root group, not button by button. `gameGoesOn`
// gives back the input, but not the timers or the popups closed here.
void CommonPoolGameUIController::gameIsOver() {
    pauseButtton->setInteractable(false);
    rootCanvasGroup->blocksRaycasts = false;
    userHudElement->resetTimer();
    opponentHudElement->resetTimer();
    // Still there when somebody gives up while the camera circles the table.
    if (auto* const host = getComponentInChildren<PlayingOnTableUIWidget>()) host->hideImmediately();
    // Closes open popups, so that none is left over the end of the match.
    if (auto* const ui = UIManager::instance()) ui->getUILayer(LayerType::Popups)->unloadAndHideAllViews().done();
}

void CommonPoolGameUIController::gameGoesOn() {
    pauseButtton->setInteractable(true);
    rootCanvasGroup->blocksRaycasts = true;
}

Promise<> CommonPoolGameUIController::playGenericEndingAnim(std::shared_ptr<H2HMatchSession> h2HMatchSession) {
    // The failure travels in the promise and isn't thrown here, so a caller handles it in the same
    // way as a failed animation.
    if (!genericH2HEndGameAnimationController)
        return rejectedWith<void, NonFatalException>(
            "In CommonPoolGameUIController genericH2HEndGameAnimationController is null.");
    return genericH2HEndGameAnimationController->startAnimate(std::move(h2HMatchSession)).toPromise();
}

// ---- words ----

void CommonPoolGameUIController::setGameMessage(const MessageInfo& info) {
    messageController->setMessage(info);
    // The state is tested before the other player is asked for, so a game without turns never gets
    // as far as that call.
    if (!info.displayAIChatMessageIfApplicable || !stateOfTurns() || !SyncH2HPoolPlayer::otherPlayer()->isBot()) return;
    // Copies `isNegative` because `info` is only a reference and may be gone two seconds later.
    // The delay runs on scaled time, so it stretches when the game is slowed down.
    delayedCall(*this, 2, [this, isNegative = info.isNegative] { letBotComment(isNegative); }, TimeKind::scaled);
}

void CommonPoolGameUIController::letBotComment(bool isNegative) {
    // The bot takes the opposite side: a message that isn't negative draws its angry emoji, a
    // negative one its "oops" or its laughter, as the shared random source decides.
    if (!isNegative) return aiChatController.attemptAnyMessage(AIChatController::angryEmojiId, 10);
    aiChatController.attemptAnyMessage(
        sharedRandom().range(0, 2) == 0 ? AIChatController::oopsIdentifier : AIChatController::laughEmojiId, 1);
}

void CommonPoolGameUIController::setHint(bool enable, const std::string& text) {
    // Without a text field neither event is raised, so no empty tip appears.
    if (!hint) return;
    if (enable) hint->setText(text);  // else the old words fade out
    (enable ? onShowTapTip : onHideTapTip).raise();
}

void CommonPoolGameUIController::setWaitingState(bool waits) {
    isWaiting = waits;
    // Leaving the waiting state doesn't bring the controls back by itself: "HUDonly" goes up, and
    // `onBeginTurn` lowers it.
    stateManager->SetBool("HUDonly", !waits);
    stateManager->SetBool("waiting", waits);
    stateManager->SetBool("on", true);
}

void CommonPoolGameUIController::displayFtueAlertOnClickingQuitBtn() {
    tellPlayer("gameplay.alert.ftue-quit", "common.alert").done();
}

// ---- the black's pocket ----

void CommonPoolGameUIController::onCallPocket(const Player&) {
    // "callAPocket" and "shotCalled" are never raised together: one asks for the pocket, the other
    // shows the answer. The shooter's slider is disabled so that the shot has to wait for the
    // call.
    stateManager->SetBool("callAPocket", true);
    stateManager->SetBool("shotCalled", false);
    poolEngineManager->shotController->disableUserForceSlider();
}

void CommonPoolGameUIController::onPocketCalled(int pocketNum) {
    stateManager->SetBool("callAPocket", false);
    stateManager->SetBool("shotCalled", true);
    // Passes false in the opponent's turn, so his call doesn't hand this player a usable slider.
    poolEngineManager->shotController->enableUserForceSlider(!opponentsTurn);
    pocketCalledField->setText(localized("gameplay.message.pocket-called", {{"val", std::to_string(pocketNum)}}));
}

// With both parameters down, a pocket is neither being asked for nor shown as called.
void CommonPoolGameUIController::clearCallPocket() {
    stateManager->SetBool("callAPocket", false);
    stateManager->SetBool("shotCalled", false);
}

void CommonPoolGameUIController::onChangePocketButton() {
    // A mode whose driver is of another kind has no pocket to change, and the press does nothing.
    if (auto* const driver = PoolEngineManager::tavGameModeDriver<ITavrixSyncH2HDriver>()) driver->callShot().done();
}

// ---- the controls ----

void CommonPoolGameUIController::hideCueSlider() { stateManager->SetBool("shot", true); }
// Writes the parameter that `setShotAnimators` also derives from its flags, so the next update
// there replaces this value. The same holds for the two methods on "disableButtons" below.
void CommonPoolGameUIController::showCueSlider() { stateManager->SetBool("shot", false); }
void CommonPoolGameUIController::disableButtons() { stateManager->SetBool("disableButtons", true); }
void CommonPoolGameUIController::enableButtons() { stateManager->SetBool("disableButtons", false); }

// Both controllers get the same data, and either may be absent.
void CommonPoolGameUIController::openOpponentsSpinModal(const SpinModalData& data) {
    if (h2hSpinButtonController) h2hSpinButtonController->setSpinOrAngleData(data);
    if (h2hAngleButtonController) h2hAngleButtonController->setSpinOrAngleData(data);
}

// An absent controller counts as closed.
bool CommonPoolGameUIController::isSpinUIOpened() const {
    return h2hSpinButtonController && h2hSpinButtonController->IsShowing();
}
bool CommonPoolGameUIController::isAngleUIOpened() const {
    return h2hAngleButtonController && h2hAngleButtonController->IsShowing();
}
void CommonPoolGameUIController::setPerspectiveButtonInteractability(bool enable) {
    perspectiveButton->setEnabled(enable);
}
void CommonPoolGameUIController::onPerspectiveButton() { PoolCameraManager::instance()->onClickingToggleCamMode(); }
void CommonPoolGameUIController::onChatButton() { openModal(TemplatePaths::H2HChatModal); }

void CommonPoolGameUIController::onPauseButton() {
    // During a match the tutorial has to be finished before the player can leave, so he gets an
    // alert instead. Without a session the press goes on to the driver even in the tutorial.
    if (matchSession && !PoolFTUEManager::isTutorialFinished()) return displayFtueAlertOnClickingQuitBtn();
    if (GameModeBaseDriver* const driver = GameModeManager::getCurrentGameMode()) driver->onBackButton().done();
}

// ---- the cue ball's button ----

void CommonPoolGameUIController::onCueBallButton() {
    // The press is also refused here, apart from the button being disabled by `setShotAnimators`.
    if (opponentsTurn) return;
    if (isFeatureUnlocked(CueSchoolUnlock::CueBalls)) return openModal(TemplatePaths::CueBallEquipModal);
    // A locked feature opens a modal too, and the load data tells it which feature was wanted.
    openModal(TemplatePaths::CueSchoolFeatureLocked, CueSchoolFeatureLockedLoadData{CueSchoolUnlock::CueBalls});
}

void CommonPoolGameUIController::setCueBall(const std::shared_ptr<InventoryCueBall>& cueBall) {
    // Animated but not forced: setting the ball that is already displayed does nothing.
    cueBallButton->setCueBall(cueBall, true, false);
}
void CommonPoolGameUIController::playFirstCueBallEquipAnim(bool isPlayersTurn) {
    // Passes false for `reset`, so a call from here can use up the first animation but not arm it
    // again.
    cueBallButton->playFirstCueBallEquipAnim(isPlayersTurn, false);
}
void CommonPoolGameUIController::setCueBallDeductData(int oldAmount, int newAmount) {
    // Nothing changes on screen yet; the new amount waits for `playCueBallDeductAnim`.
    cueBallButton->setCueBallDeductData(oldAmount, newAmount);
}
void CommonPoolGameUIController::playCueBallDeductAnim() { cueBallButton->playCueBallDeductAnim(); }
