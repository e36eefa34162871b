/*
 * Rolls a pocketed ball along a curve and then drops it from view. The physics manager announces
 * pocketed balls to all pockets; the one with the right id starts a routine that moves the ball's
 * transform step by step. The ball can be taken back at any time, so the routine asks `isRolling`
 * again after its waits.
 */
#include "game/table/physics/Pocket.h"

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/QuadraticCurve.h"

void Pocket::describe(TypeDescription<Pocket>& type) {
    type.name("Pocket")
        .base<Component>()
        .field("id", &Pocket::id)
        .field("physicsManager", &Pocket::physicsManager)
        .field("nodeLocators", &Pocket::nodeLocators);
}

namespace {
constexpr float rollSpeed = 0.5f;  // metres a second
}

void Pocket::init() {
    // Dropping the earlier subscription lets `init` run again without a ball being rolled twice.
    physicsManager->OnBallHitPocket.remove(listening);
    listening = physicsManager->OnBallHitPocket.add(*this, [this](BallListener& ball, PocketListener& pocket) {
        if (pocket.id == id) OnBallHit(ball);
    });
}

void Pocket::OnBallHit(BallListener& ball) { startRoutine(RollTheBall(&ball)); }

Routine Pocket::RollTheBall(Ref<BallListener> ball) {
    const auto show = [&](Vec3 position) {
        ball->transform().setPosition(position);
        ball->OnBallMove();
    };
    // False once the ball is destroyed, has lost its `poolBall` or is out of the pocket again.
    const auto isRolling = [&] { return ball && ball->poolBall && ball->ballInPocket(); };
    co_yield nextFixedStep();
    co_yield endOfFrame();
    if (!isRolling()) co_return;
    std::vector<Vec3> path{ball->transform().position()};
    for (const Ref<Transform>& node : nodeLocators) path.push_back(node->position());
    const float length = QuadraticCurve::CalculateLength(path);
    for (float way = 0; way < length && isRolling();) {
        Transform& place = ball->transform();
        const Vec3 next = QuadraticCurve::CalculateValue(way / length, path), step = next - place.position();
        // Rolling without slipping: the angle is the way divided by the radius. A step of 0.01
        // with a radius of 0.0285 gives 0.351 radians, about 20 degrees.
        const float degrees = ::length(step) / ball->radius() * radiansToDegrees;
        place.setRotation(angleAxis(degrees, cross(Vec3::up(), step)) * place.rotation());
        show(next);
        way += gameClock().fixedTimeStep * rollSpeed;
        co_yield nextFixedStep();
    }
    // Whoever put the ball back on the table meanwhile has placed it.
    if (isRolling()) show(ball->transform().position() - Vec3::up() * 100);
}
