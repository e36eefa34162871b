/*
 * Ties a PreAimStateUI to the life of a game state: the state makes it in load and passes its own
 * enter, exit and cancel on to it.
 */
#include "game/flow/modes/MessageStates.h"

#include "game/core/time/TimeUtil.h"
#include "game/ui/framework/TemplatePaths.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

void MessageState::load() {
    ui = BaseGameStateUI::createFor<PreAimStateUI>(*this, TemplatePaths::GameStatePreAimStateUI);
}

void MessageState::onEnterState(const Box& data) {
    GameModeState::onEnterState(data);
    ui->enterState(*this);
}

void MessageState::onExitState() {
    ui->exitState();
    GameModeState::onExitState();
}

void MessageState::onCancelState() {
    ui->exitState();
    GameModeState::onCancelState();
}

void TimesUpState::onEnterState(const Box& data) {
    enterInstant = TimeUtil::now();
    if (timerExpiredAudio) timerExpiredAudio->playClip();
    MessageState::onEnterState(data);
}

void TimesUpState::onExitState() {
    enterInstant.reset();
    MessageState::onExitState();
}

Promise<> TimesUpState::prepareToExit(float allowed, const InputEventInfo&) {
    const auto elapsed = enterInstant ? static_cast<float>((TimeUtil::now() - *enterInstant).totalSeconds()) : 0;
    if (elapsed <= 0) return Promise<>::resolved();
    // Waits out the rest of the five seconds, but stays 0.1 s within what is allowed: 2 s after
    // entry that is 3 s with 10 allowed, and 1.9 s with 2 allowed.
    return Task<>(seconds(std::min(MIN_TIMES_UP_DURATION - elapsed, allowed - 0.1f), TimeKind::unscaled, lifeToken()));
}

void MatchCompleteState::onEnterState(const Box& data) {
    // The words go in before MessageState enters the screen, whose show reads them.
    ui->preShotMessage.messageType = PreShotMessage::MessageType::preDetermined;
    ui->preShotMessage.message = "Match Complete";
    MessageState::onEnterState(data);
}
