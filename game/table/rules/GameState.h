// What the rules know of one match between and during its shots. Each mode has its own. Every simulated shot is judged
// on a copy, and online both machines exchange it.
#pragma once
#include <memory>

#include "engine/types/Described.h"

class BallCollisionEventRecorder;
class RuzuDuzuPlayer;

class GameState {
public:
    static void describe(TypeDescription<GameState>& type);

    bool gameIsComplete = false;
    bool needToChangeTurn = false;  // after this shot

    GameState() = default;
    GameState(const GameState&) = delete;
    GameState& operator=(const GameState&) = delete;
    virtual ~GameState() = default;
    virtual std::shared_ptr<GameState> clone() const = 0;

    virtual bool inBreak() const { return isBreak; }  // the next shot is the break, still
    virtual void setInBreak(bool inBreak) { isBreak = inBreak; }
    virtual bool cueBallInPocket() const { return isCueBallInPocket; }
    virtual void setCueBallInPocket(bool inPocket) { isCueBallInPocket = inPocket; }
    // What touched what in the current shot; none before the first one.
    virtual std::shared_ptr<BallCollisionEventRecorder> ballCollisionEventRecorder() const { return recorder; }

    virtual void onStartTurn(RuzuDuzuPlayer& player);
    virtual void onEndTurnTime(RuzuDuzuPlayer& /*player*/) {}
    // Forgets the last shot.
    virtual void resetState() {}
    // After an end that the server doesn't see.
    virtual void goOn() { gameIsComplete = false; }
    virtual bool relocatePocketedCueBallBeforeShot() const { return true; }

protected:
    void copy(const GameState& other);  // but for the log of collisions
    void setBallCollisionEventRecorder(std::shared_ptr<BallCollisionEventRecorder> newRecorder) {
        recorder = std::move(newRecorder);
    }

private:
    bool isBreak = true;
    bool isCueBallInPocket = false;
    std::shared_ptr<BallCollisionEventRecorder> recorder;
};
