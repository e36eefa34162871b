// Leads a match in turns between two players: eight-ball or nine-ball, against a person or a computer.
#pragma once
#include <optional>

#include "game/table/rules/IPoolSimulation.h"
#include "game/table/rules/RuzuDuzuGameManager.h"

class AIChatController;
class H2HTimer;
class PocketListener;
class SyncH2HPoolPlayer;
class SyncH2HRuzuDuzuGameLogic;
class SyncH2HRuzuDuzuGameState;
class TargetRingController;

// Of every match between two.
class H2HGameManager : public RuzuDuzuGameManager, public IPoolSimulation {};

class SyncH2HGameManager : public H2HGameManager {
public:
    virtual SyncH2HRuzuDuzuGameLogic& syncH2HGameLogic() const = 0;
    virtual std::shared_ptr<SyncH2HRuzuDuzuGameState> syncH2HGameState() const = 0;
    std::shared_ptr<GameState> currentGameState() const override;
    ShotController* getShotController() const override;
    PoolEngineManager* getPoolEngineManager() const override { return poolEngineManager.get(); }

    void start() override;
    void update(float deltaTime) override;
    void stopGame() override;
    void forfeit(const Player& winner) override;
    void OnDisable() override;

    // The server's word, if it has one: who shoots first, where the match stands, who may place the cue ball.
    void initTurns(std::optional<int> turnId);
    bool initialized() const { return hasFirstTurn; }
    void setBallInHand(bool cueBallInHand);
    void updateGameState(const SyncH2HRuzuDuzuGameState& newGameState);
    void updatePlayersState(const std::vector<std::shared_ptr<SyncH2HPoolPlayer>>& players);

    // The turn passes when the mode asks for it, before the next shot.
    void changeTurnsifRequired();
    bool isNextShotBy(const RuzuDuzuPlayer& player) const;
    void playNextShot(std::shared_ptr<GameTimer> timer) override;
    Vec3 getDefaultAimDirection() const override;
    void onRepositioningPocketedBall(int ballId) override;
    void endTimer(const Player& player) override;
    void callOnEndTimer(bool forceEndTime);

    void OnStartShot(const Player& player) override;
    void OnEndShot(const Player& player, const MessageInfo* messageInfo) override;
    void callOnUpdatingActiveBallsIds();

protected:
    virtual bool canPlayPocketCongratulation(const Player& player, const BallListener& ball) const;
    virtual void playCrowdReactionOnPocketing(BallListener& ball, PocketListener& pocket, const Player& player);

private:
    bool hasFirstTurn = false;
};
