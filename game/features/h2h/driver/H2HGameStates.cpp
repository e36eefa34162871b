/*
 * Takes one turn through its states: the idle state brings the HUD back, the pre-shot state passes
 * the turn and announces it, the play state sees the shot to its end, and the post-shot state
 * shows a message and moves on. The states keep no data of their own here. What they know comes
 * from objectData, cast to the driver type they need.
 */
#include "game/features/h2h/driver/H2HGameStates.h"

#include "game/core/time/TimeUtil.h"
#include "game/features/h2h/driver/SyncH2HEventsProcessor.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"

ITavrixSyncH2HDriver& H2HTurnState::driver() const { return dynamic_cast<ITavrixSyncH2HDriver&>(*objectData); }

// A HUD already on display costs no time. One that was waiting is shown and then given a second of
// unscaled time before the state is left; any other is shown without that second.
Promise<> H2HIdleState::prepareToExit(float, const InputEventInfo&) {
    CommonPoolGameUIController& hud = *driver().gameUIController();
    if (hud.isHUDDisplayed()) return Promise<>::resolved();
    const bool wasWaiting = hud.isInWaitingState();
    if (wasWaiting) hud.setWaitingState(false);
    hud.show();
    return wasWaiting ? Task<>(seconds(1, TimeKind::unscaled, lifeToken())) : Task<>();
}

void H2HPreShotState::onEnterState(const Box& data) {
    GameModeState::onEnterState(data);
    // This has to come first, because announceTurn() reads whose turn it is.
    driver().poolEngineManager()->gameManager()->changeTurnsifRequired();
    announceTurn().forget();
}

// The ball in hand is placed from above.
Task<> H2HPreShotState::announceTurn() {
    if (driver().poolEngineManager()->gameState()->cueBallInHand) {
        PoolCameraManager::instance()->setActiveCameraSequence(true).done();
        co_await until([] { return PoolCameraManager::instance()->isIn2DView(); }, lifeToken());
    }
    displayMessage();
}

void H2HPreShotState::displayMessage() {
    const SyncH2HRuzuDuzuGameState& state = *driver().poolEngineManager()->gameState();
    const bool isOwnTurn = driver().isLocalPlayersTurn();
    const std::string who = isOwnTurn ? "you" : "opponent";
    const auto say = [this](const std::string& key) {
        driver().setGameMessage(
            {.message = SyncH2HGameManager::wordsFor(key), .displayAIChatMessageIfApplicable = false});
    };
    // The first case that fits wins: with ball in hand after a change of turn the user reads
    // "youBallInHand", not "youTurn". If none fits, nothing is said.
    if (state.inBreak()) {
        say(who + "Break");
        if (isOwnTurn) say("goodLuck-imperative");
    } else if (driver().isOpponentCallingShot()) {
        say("opponentCallingPocket");
    } else if (state.cueBallInHand) {
        say(who + "BallInHand");
    } else if (state.needToChangeTurn) {
        say(who + "Turn");
    }
}

Promise<> H2HPlayState::prepareToExit(float seconds, const InputEventInfo& exitInputEventInfo) {
    return finishShot(seconds, exitInputEventInfo);
}

// It looks once a frame, so that nothing goes on in the middle of a shot's own ending.
Task<> H2HPlayState::finishShot(float seconds, InputEventInfo input) {
    auto& match = dynamic_cast<SyncH2HEventsProcessor&>(*objectData);
    const Instant end = TimeUtil::now() + Duration::fromSeconds(seconds);
    if (seconds > 0 && match.isShotInPlay())
        co_await until([&] { return !match.isShotInPlay() || TimeUtil::now() >= end; }, lifeToken());
    // Reached whether the shot ended by itself, the time ran out or, with zero seconds, nothing
    // was waited for.
    match.skipToEndOfShotIfRequired(input);
}

void H2HPostShotState::onEnterState(const Box& data) {
    GameModeState::onEnterState(data);
    if (const auto* const message = data.as<MessageInfo>()) driver().setGameMessage(*message);
    driver().exitPostShotState();
}
