// The states of one turn of 8-ball or 9-ball: pre-shot, play, post-shot, and idle until the next is announced. Their
// driver is an `ITavrixSyncH2HDriver`.
#pragma once
#include "engine/async/Task.h"
#include "game/table/modes/GameStateManager.h"

class ITavrixSyncH2HDriver;

class H2HTurnState : public GameModeState {
protected:
    ITavrixSyncH2HDriver& driver() const;
};

// Is left when the HUD is on display.
class H2HIdleState : public H2HTurnState {
public:
    Promise<> prepareToExit(float seconds, const InputEventInfo& exitInputEventInfo) override;
};

// Lets the turn pass, and says whose it is.
class H2HPreShotState : public H2HTurnState {
public:
    void onEnterState(const Box& data) override;

private:
    Task<> announceTurn();
    void displayMessage();
};

// The clock runs, then the balls. A shot that hasn't ended in the time allowed is skipped to its reported end.
class H2HPlayState : public H2HTurnState {
public:
    Promise<> prepareToExit(float seconds, const InputEventInfo& exitInputEventInfo) override;

private:
    Task<> finishShot(float seconds, InputEventInfo input);
};

// Shows the `MessageInfo` that it is entered with, if any, and gives way at once.
class H2HPostShotState : public H2HTurnState {
public:
    void onEnterState(const Box& data) override;
};
