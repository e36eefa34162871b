/*
 * Runs the HUD of a match in which both players shoot at their own tables at the same time. Events
 * arrive for either player and go to that player's plate and pips, while the turn and shot starts
 * of the local player alone are passed on to the base class. The HUD comes up through displayHUD,
 * or through onResumingAnInProgressMatch, which also catches up on what was missed. Played and
 * skipped shots both finish in endOfPlayersShot, which refreshes the cards and may lead into watch
 * mode. Both FastBreakPlayer objects must exist before these methods run.
 */
#include "game/table/hud/fastbreak/SimultaneousH2HPoolGameUIController.h"

#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/hud/ScoreCard.h"
#include "game/table/hud/fastbreak/FastBreakTips.h"
#include "game/table/hud/fastbreak/FastBreakWidgets.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/ui/toolkit/AnimatorParameterSetter.h"
#include "game/ui/toolkit/tweens/SpawnedObjects.h"
#include "game/ui/widgets/ProfilePicController.h"

using Hud = SimultaneousH2HPoolGameUIController;

// animWatchOpponent is the one field not marked as required. It holds the name of the flag that
// evaluateEnterWatchMode and endWatchMode set on the stateManager, not an object.
void SimultaneousH2HPoolGameUIController::describe(TypeDescription<SimultaneousH2HPoolGameUIController>& type) {
    type.name("SimultaneousH2HPoolGameUIController")
        .base<CommonPoolGameUIController>()
        .field("playersScoreCard", &Hud::playersScoreCard, required)
        .field("opponentsScoreCard", &Hud::opponentsScoreCard, required)
        .field("playerBallPipsUIWidget", &Hud::playerBallPipsUIWidget, required)
        .field("opponentBallPipsUIWidget", &Hud::opponentBallPipsUIWidget, required)
        .field("flyoutSpawner", &Hud::flyoutSpawner, required)
        .field("tips", &Hud::tips, required)
        .field("animWatchOpponent", &Hud::animWatchOpponent)
        .field("watchOpponentButtonAnimator", &Hud::watchOpponentButtonAnimator, required)
        .field("manualWatchModeToolTip", &Hud::manualWatchModeToolTip, required)
        .field("watchingOpponentUsernameTextField", &Hud::watchingOpponentUsernameTextField, required)
        .field("watchingOpponentProfilePicController", &Hud::watchingOpponentProfilePicController, required)
        .field("debugOpponentView", &Hud::debugOpponentView, required)
        .field("tieBreakerBumperIndicator", &Hud::tieBreakerBumperIndicator, required)
        .field("tieBreakerCountdownTimerTextField", &Hud::tieBreakerCountdownTimerTextField, required)
        .field("playerBallDistanceWidget", &Hud::playerBallDistanceWidget, required)
        .field("opponentBallDistanceWidget", &Hud::opponentBallDistanceWidget, required)
        .operation("onWatchButton", &Hud::onWatchButton)
        .operation("enterWatchOpponent", &Hud::enterWatchOpponent)
        .operation("enableWatchModeCamera", &Hud::enableWatchModeCamera)
        .operation("disableWatchModeCamera", &Hud::disableWatchModeCamera);
}

PlayerHudElementController& SimultaneousH2HPoolGameUIController::plateOf(const RuzuDuzuPlayer& player) const {
    return player.isLocalPlayer() ? *userHudElement : *opponentHudElement;
}
BallPipsUIWidget& SimultaneousH2HPoolGameUIController::pipsOf(const RuzuDuzuPlayer& player) const {
    return player.isLocalPlayer() ? *playerBallPipsUIWidget : *opponentBallPipsUIWidget;
}

// ---- coming up ----

void SimultaneousH2HPoolGameUIController::setMaxShots(int maxShots) {
    // The limit is held by both players and both cards, so it is changed in all four at once.
    FastBreakPlayer::mainPlayer()->maxShotsAllowed = FastBreakPlayer::otherPlayer()->maxShotsAllowed = maxShots;
    playersScoreCard->setMaxShotsAllowed(maxShots);
    opponentsScoreCard->setMaxShotsAllowed(maxShots);
}

void SimultaneousH2HPoolGameUIController::show() {
    // The cards and pips are filled from the players' current state before the base class shows
    // the HUD, so a resumed match does not come up with empty ones.
    updateScoreCards();
    for (const auto& player : {FastBreakPlayer::mainPlayer(), FastBreakPlayer::otherPlayer()})
        pipsOf(*player).setData(player->targetBalls());
    // The opponent's name is escaped before it goes into the sentence, so that characters in it
    // are not taken for text markup.
    watchingOpponentUsernameTextField->setText(
        localized("fastbreak.watching", {{"name", Text::escape(opponentHudElement->playerName())}}));
    // An empty id means that the plate has no user to load, and the picture is then left alone.
    if (const std::string& id = opponentHudElement->userProfilePic->userId(); !id.empty())
        watchingOpponentProfilePicController->setUserAndImage(id).done();
    CommonPoolGameUIController::show();
}

void SimultaneousH2HPoolGameUIController::displayHUD() {
    // A match can resume in the middle of the tie-break. The distances are then set up at once,
    // and the beginner's tips are not started.
    if (FastBreakPlayer::mainPlayer()->inTieBreak) {
        showDistances();
    } else {
        if (isInWaitingState()) setWaitingState(false);
        tips->begin();
    }
    show();
}

void SimultaneousH2HPoolGameUIController::displayReadyGoMessage(float durationBeforeStartOfTimer) {
    // The intro starts early enough to end when the timer starts. If it took 2 seconds, a lead of
    // 5 would wait 3, and a lead of 1 would not wait at all, since the delay is held at 0 or
    // above.
    invokeAfter(std::max(durationBeforeStartOfTimer - INTRO_ANIMATION_TIME, 0.f), [this] {
        // Asked only after the delay: if the shot timer is already running by then, the intro
        // would come too late and is dropped.
        if (userHudElement->isTimerRunning()) return;
        stateManager->SetBool("intro", true);
        stateManager->SetBool("on", true);
    });
}

void SimultaneousH2HPoolGameUIController::onResumingAnInProgressMatch() {
    const auto main = FastBreakPlayer::mainPlayer();
    displayHUD();
    initBallReturn(main->pocketBallIds());
    if (main->inTieBreak) return;
    // The opponent's break is made up for, so that the watch button appears although his first
    // shot came before the HUD did.
    if (FastBreakPlayer::otherPlayer()->shotsTaken() > 0) onOtherPlayerStartShot();
    // A player who had already used all his shots goes straight to watching, provided the opponent
    // still has some.
    evaluateEnterWatchMode();
}

// ---- shots ----

void SimultaneousH2HPoolGameUIController::onBeginTurn(const std::shared_ptr<H2HTimer>& timer) {
    // The timer carries its player, who decides which plate shows it.
    plateOf(*timer->player).setTimer(timer);
    plateOf(*timer->player).setTurn(true);
    if (!timer->player->isLocalPlayer()) {
        if (FastBreakPlayer::mainPlayer()->isInWatchMode)
            enterWatchOpponent();  // his last shot may have had a close-up
        return;
    }
    // The intro flag is cleared only for the local player; the opponent's turns leave it alone.
    stateManager->SetBool("intro", false);
    CommonPoolGameUIController::onBeginTurn(timer);
}

void SimultaneousH2HPoolGameUIController::onStartShot(const Player& player) {
    // The timer stops on the plate of whoever shoots, before the two players part ways below.
    plateOf(*player).resetTimer();
    if (!player->isLocalPlayer()) return onOtherPlayerStartShot();
    CommonPoolGameUIController::onStartShot(player);
    tips->processBubblesAtStartOfShot(player->shotNumber);
}

void SimultaneousH2HPoolGameUIController::onBallSunk(PoolBall& poolBall) {
    // Only a visible target ball reaches the base class. The pips are not touched here, because
    // updateBallPips finds pocketed balls for both players by itself.
    if (!poolBall.isHidden() && PoolBall::isTargetBall(&poolBall)) CommonPoolGameUIController::onBallSunk(poolBall);
}

void SimultaneousH2HPoolGameUIController::onEndShot(const Player& player) {
    if (player->isLocalPlayer()) tips->processBubblesAtEndOfShot(player->shotNumber);
    // The cast to a reference throws if the player is not a FastBreakPlayer, so this HUD can only
    // be used with fast break's rules.
    endOfPlayersShot(dynamic_cast<FastBreakPlayer&>(*player));
}

void SimultaneousH2HPoolGameUIController::onSkippingShot(const Player& player) {
    const auto& skipped = dynamic_cast<FastBreakPlayer&>(*player);
    if (!skipped.inTieBreak) {
        // The pips are rebuilt from the player's target balls instead of being adjusted one by
        // one, so they match the table whatever the skipped shot changed. The ball return shows
        // the local player's balls only.
        pipsOf(skipped).setData(skipped.targetBalls());
        if (skipped.isLocalPlayer()) initBallReturn(skipped.pocketBallIds());
    }
    endOfPlayersShot(skipped);
}

void SimultaneousH2HPoolGameUIController::onTimeRunningOut(const RuzuDuzuPlayer& player) {
    // Either player's timer is cleared, but the end of time and its message concern the local
    // player alone.
    plateOf(player).resetTimer();
    if (!player.isLocalPlayer()) return;
    onEndTime();
    setGameMessage({localized("gameplay.youRanOutOfTime"), true});
}

void SimultaneousH2HPoolGameUIController::addNewTargetBall(const RuzuDuzuPlayer& player, const PoolBall& poolBall) {
    pipsOf(player).addBallPip(poolBall);
}

void SimultaneousH2HPoolGameUIController::onPerspectiveButton() {
    if (!FastBreakPlayer::mainPlayer()->inTieBreak) CommonPoolGameUIController::onPerspectiveButton();
}

// ---- each frame ----

void SimultaneousH2HPoolGameUIController::onFrame() {
    // Until the table and the players are set up, the frame is skipped for the base class too.
    // updateBallPips relies on this, as it dereferences both players.
    if (!poolEngineManager || !RuzuDuzuPlayer::initialized()) return;
    updateBallPips();
    CommonPoolGameUIController::onFrame();
}

void SimultaneousH2HPoolGameUIController::updateBallPips() {
    // Checks both tables each frame instead of waiting for an event, so a pip also goes out when
    // its ball went down without onBallSunk. Empty references are passed over.
    for (const auto& player : {FastBreakPlayer::mainPlayer(), FastBreakPlayer::otherPlayer()})
        for (const Ref<PoolBall>& ball : player->targetBalls())
            if (ball && ball->inPocket()) pipsOf(*player).removeBallPip(*ball);
}

void SimultaneousH2HPoolGameUIController::onDestroy() {
    // The bumper mark was created without a parent, so it does not go away with the HUD's own
    // objects and has to be destroyed here.
    destroy(bumperTipInstance.get());
    CommonPoolGameUIController::onDestroy();
}
