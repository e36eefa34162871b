// The game states that show a message over the table.
#pragma once
#include "engine/data/Instant.h"
#include "game/flow/modes/GameStateScreens.h"
#include "game/table/modes/GameStateManager.h"

class MessageState : public GameModeState {
public:
    Ref<PreAimStateUI> ui;

    void onEnterState(const Box& data) override;
    void onExitState() override;
    void onCancelState() override;

protected:
    void load() override;
};

// Done when its message has played. The driver fills that in before it enters the state.
class PreAimState : public MessageState, public IStateUIDone {
public:
    PreShotMessage& preShotMessage() const { return ui->preShotMessage; }
    void uiDone() override { raiseDoneEvent(); }
};

// A shot's time has run out: there is a sound, and a pause before the match goes on.
class TimesUpState : public MessageState, public IStateUIDone {
public:
    static constexpr float MIN_TIMES_UP_DURATION = 5;
    Ref<AnimationAudioPlayer> timerExpiredAudio;

    Promise<> prepareToExit(float seconds, const InputEventInfo& exitInputEventInfo) override;
    void onEnterState(const Box& data) override;
    void onExitState() override;
    void uiDone() override { raiseDoneEvent(); }

private:
    std::optional<Instant> enterInstant;
};

class MatchCompleteState : public MessageState {
public:
    void onEnterState(const Box& data) override;
};
