// What the table tells the game mode in play, and asks of it. Every mode's driver implements it; see
// `PoolEngineManager::tavrixDriver`.
#pragma once
#include <memory>
#include <string>

class GameTimer;
class PoolBall;
class RuzuDuzuPlayer;
struct MessageInfo;
struct ShotSimResults;
struct Vec3;

class ITavrixDriver {
public:
    using Player = std::shared_ptr<RuzuDuzuPlayer>;
    using Timer = std::shared_ptr<GameTimer>;  // none in modes without a clock

    virtual ~ITavrixDriver() = default;

    virtual void gameIsOver() = 0;  // the table does nothing more
    virtual void onBeginTurn(const Timer& timer) = 0;
    virtual void onInitiatingShot(const Player& player) = 0;  // the cue is released
    virtual void onStartShot(const Player& player) = 0;       // the playback starts
    // The message says how the shot was judged; none when there is nothing to say.
    virtual void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) = 0;
    virtual void onBallSunk(PoolBall& ball, const Player& player) = 0;

    virtual void onAimStart() = 0;
    virtual void onAimChange(Vec3 aimDirection) = 0;
    virtual void onAimStop() = 0;
    // The outcome of a shot is known; its playback has just begun.
    virtual void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) = 0;

    virtual void setGameMessage(const MessageInfo& message) = 0;
    virtual void setHint(bool enable, const std::string& text) = 0;
    virtual bool isSpinOrAnglePopOverOn() = 0;
};
