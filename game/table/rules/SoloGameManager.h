// Leads a match that one player plays alone: there is one turn, and it stays his.
#pragma once
#include "game/table/rules/IPoolSimulation.h"
#include "game/table/rules/RuzuDuzuGameManager.h"

class BallCollisionEventRecorder;
class ISoloGameUI;
class PocketListener;

class SoloGameManager : public RuzuDuzuGameManager, public IPoolSimulation {
public:
    ShotController* getShotController() const override;
    PoolEngineManager* getPoolEngineManager() const override { return poolEngineManager.get(); }

    void start() override {}
    // Nothing once the game is complete.
    void playNextShot(std::shared_ptr<GameTimer> timer) override;

protected:
    void giveTurnToPlayer();
    void setActiveBalls(const std::vector<Ref<PoolBall>>& targetBalls);
    // For matches whose turns have no clock. The cue turns to the ball to aim at.
    void startNextShot(ISoloGameUI& screen, bool changeCamera);
    // From now on the balls sound, and the functions below hear of them.
    void listenToBalls();
    void stopListeningToBalls() { ballsListener.reset(); }
    virtual void onBallHitBall(BallListener& /*ball*/, BallListener& /*hitBall*/, Vec3 /*contactPoint*/) {}
    virtual void onBallHitRail(BallListener& /*ball*/, int /*railId*/) {}
    virtual void onBallHitPocket(BallListener& /*ball*/, PocketListener& /*pocket*/) {}
    virtual void onBallJumpOutOfTable(BallListener& /*ball*/) {}

    // Tells the player at the pocket what kind of shot he made, when it was a special one.
    void praisePot(const BallListener& ball, const PocketListener& pocket, const BallCollisionEventRecorder& shot);

private:
    std::shared_ptr<Owner> ballsListener;
};
