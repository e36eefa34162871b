// Leads a fast break. Both players have the turn all the time, each with a clock of his own; who is done watches the
// other one.
#pragma once
#include "game/table/rules/fastbreak/SimultaneousH2HPenalty.h"
#include "game/table/rules/online/H2HGameManager.h"

class IMiscForce;
class PocketListener;
class SimConfig;
class SimultaneousH2HGameLogic;
class SimultaneousH2HGameState;
class SimultaneousH2HPoolEngineManagerAdapter;
class SimultaneousH2HPoolPlayer;
struct GameLayout;

class SimultaneousH2HGameManager : public H2HGameManager {
public:
    using FastBreakPlayer = std::shared_ptr<SimultaneousH2HPoolPlayer>;

    SimultaneousH2HGameLogic& simultaneousH2HGameLogic() const;
    SimultaneousH2HGameState& gameState() const;
    std::shared_ptr<GameState> currentGameState() const override;
    static FastBreakPlayer getPlayer(const PoolBall& ball);
    static FastBreakPlayer getOtherPlayer(const RuzuDuzuPlayer& player);

    void start() override;
    void update(float /*deltaTime*/) override { updateTimer(); }

    // The server's word on a match that goes on.
    void updateGameState(std::shared_ptr<GameLayout> gameLayout, int tieBreakNum);
    void updatePlayerState(const SimultaneousH2HPoolPlayer& player);
    void setupTieBreakLayout();

    // The timer names its player.
    void playNextShot(std::shared_ptr<GameTimer> timer) override;
    void playNextShot(const FastBreakPlayer& player);  // with a new timer from here
    Vec3 getDefaultAimDirection() const override;
    std::vector<NoStopForce> getMiscForces(const RuzuDuzuPlayer& player) const override;

    bool isTimerRunning() const override;  // of the main player
    void setTimer(std::shared_ptr<GameTimer> timer) override;
    using H2HGameManager::stopTimer;
    void stopTimer(const Player& player) { player->timer.reset(); }
    void updateTimer() override;
    void endTimer(const Player& player) override;
    // The time of a player elsewhere is ended by the server.
    void endPlayersTimer(const FastBreakPlayer& player);

    void CallOnEnableControl(const Player& player, bool value) override;
    void OnStartShot(const Player& player) override;
    void OnEndShot(const Player& player, const MessageInfo* messageInfo) override;
    void OnPhysicsManagerOnOnBallMove(BallListener& ball) override;

private:
    SimultaneousH2HPoolEngineManagerAdapter& table() const;
    void attachEventListeners();
    void onBallHitBall(BallListener& ball, BallListener& hitBall, Vec3 contactPoint);
    void onBallHitPocket(BallListener& ball, PocketListener& pocket);
    void playCrowdReactionOnPocketing(const FastBreakPlayer& owner, BallListener& ball, const PocketListener& pocket,
                                      const std::optional<SimultaneousH2HPenalty>& penalty);
    void checkIfGameEnded(const FastBreakPlayer& player);
    void onGameOver();
    void onTie();
    Task<> onTimeout(FastBreakPlayer player);

    std::map<int, std::shared_ptr<GameTimer>> expiredTimers;  // by player; their end is under way
};
