// What the table tells the game mode in play, and asks of it. Every mode's driver implements what concerns it; see
// `PoolEngineManager::tavrixDriver`.
#pragma once
#include <memory>
#include <string>

#include "engine/math/Vec.h"

class GameTimer;
class PoolBall;
class RuzuDuzuPlayer;
struct MessageInfo;
struct ShotSimResults;

class ITavrixDriver {
public:
    using Player = std::shared_ptr<RuzuDuzuPlayer>;
    using Timer = std::shared_ptr<GameTimer>;  // none in modes without a clock

    virtual ~ITavrixDriver() = default;

    virtual void gameIsOver() {}  // the table does nothing more
    virtual void onBeginTurn(const Timer& /*timer*/) {}
    virtual void onInitiatingShot(const Player& /*player*/) {}  // the cue is released
    virtual void onStartShot(const Player& /*player*/) {}       // the playback starts
    // The message says how the shot was judged; none when there is nothing to say.
    virtual void onEndShot(const Player& /*player*/, const MessageInfo* /*message*/, const Timer& /*timer*/) {}
    virtual void onBallSunk(PoolBall& /*ball*/, const Player& /*player*/) {}

    virtual void onAimStart() {}
    virtual void onAimChange(Vec3 /*aimDirection*/) {}
    virtual void onAimStop() {}
    // The outcome of a shot is known; its playback has just begun.
    virtual void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& /*results*/) {}

    virtual void setGameMessage(const MessageInfo& /*message*/) {}
    virtual void setHint(bool /*enable*/, const std::string& /*text*/) {}
    virtual bool isSpinOrAnglePopOverOn() { return false; }
};
