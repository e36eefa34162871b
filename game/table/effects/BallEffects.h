// How a ball of the table looks: its paint, its shadow, and when it is out of sight. All three stand on the ball.
#pragma once
#include <memory>

#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class Camera;
class PoolBall;
class Renderer;
struct BallSetData;

// Paints the ball, and lets it show in the coats of the other balls that the same camera sees.
class BallEffects : public Component {
public:
    static void describe(TypeDescription<BallEffects>& type);
    static constexpr float TableWorldSpaceY = 0;

    void updateBallBlock();
    float getDistFromGround(float ballRadius) const;  // of its lowest point
    void setDebugEnabled(bool enabled);

protected:
    void onWake() override;
    void onLate() override;
    LateStage lateStage() const override { return LateStage::followers; }

private:
    static void tellNeighbours(const Camera& camera);
    void fallBesideTable();

    std::shared_ptr<BallSetData> ballSetData;
    Ref<PoolBall> poolBall;
    Ref<Renderer> resin;
    bool isDebugEnabled = true, isObstacle = false;
    float secondsFallen = 0;
};

// The spot that a ball darkens on the cloth, while it is above it.
class BallShadows : public Component {
public:
    static void describe(TypeDescription<BallShadows>& type);
    void setDebugEnabled(bool enabled) { isDebugEnabled = enabled; }

protected:
    void onLate() override;

private:
    Ref<Renderer> shadow;
    bool isDebugEnabled = true;
};

// Takes the picture of a ball away when it lies deep in a pocket.
class BallOptimizer : public Component {
public:
    static void describe(TypeDescription<BallOptimizer>& type);
    void setHidden(bool hidden);

protected:
    void onLate() override;

private:
    float hideBallAtDepth = 0.2f;
    Ref<BallEffects> ballEffects;
    Ref<PoolBall> poolBall;
};
