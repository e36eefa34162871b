/*
 * Turns touches on a ball into clicks and moves that its listener hears of. A press starts the tap
 * timer and clears positionUpdated, and every change of place sets it again. A drop first frees
 * the ball from its neighbours and then reports a finished drag, if the ball has moved at all.
 */
#include "game/table/shot/BallInputControl.h"

#include "engine/queries/Queries.h"
#include "engine/queries/SphereCollider.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/Geometry.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"

void BallInputControl::describe(TypeDescription<BallInputControl>& type) {
    type.name("BallInputControl")
        .base<InputControl>()
        .field("listener", &BallInputControl::listener)
        .field("touchArea", &BallInputControl::touchArea);
}

PoolBall& BallInputControl::ball() const { return *listener->poolBall; }
Transform& BallInputControl::inputObjectTransform() const { return listener->transform(); }

void BallInputControl::init(bool allowDragging) {
    InputControl::init(*listener->physicsManager, listener->radius(), allowDragging);
    const auto* const cameras = PoolCameraManager::instance();
    // Without a camera manager the smaller touch radius is used.
    changePoolBallInputRadius(cameras && cameras->isIn2DView());
}

void BallInputControl::changePoolBallInputRadius(bool maximum) { touchArea->setRadius(maximum ? 0.13f : 0.05f); }

bool BallInputControl::isAtRest() const { return !ball().inPocket() && !physicsManager->shotInProgress(ball()); }
// Stricter than isAtRest, which asks only about the shot of this ball: a drag has to wait until no
// shot is in progress.
bool BallInputControl::canBeDragged() const {
    return InputControl::canBeDragged() && !ball().inPocket() && !physicsManager->anyShotInProgress();
}

bool BallInputControl::isInsideBoundary(Vec3 position, float radius) const {
    return Geometry::SphereInCube(position, radius, physicsManager->clothSpace());
}

void BallInputControl::onPointerDown(PointerEvent& event) {
    tap.press();
    positionUpdated = false;
    InputControl::onPointerDown(event);
}

void BallInputControl::onUpdatingPosition() {
    listener->OnBallMove();
    positionUpdated = true;
}

void BallInputControl::onDropped() {
    // This comes before the flag is read, because a push sets it too: a ball that was only moved
    // by the push still counts as dragged.
    snapToSafePosition();
    if (std::exchange(positionUpdated, false)) listener->onCompletingInputDrag();
}

// A ball that was dropped onto another one is pushed off.
void BallInputControl::snapToSafePosition() {
    const float radius = listener->radius(), diameter = radius * 2;
    Transform& place = listener->transform();
    // A push can land the ball on another neighbour, so the search starts again after each one,
    // ten times at most.
    for (int push = 0; push < 10; ++push) {
        const Collider* neighbour = nullptr;
        // The first overlapping ball is taken. The small tolerance keeps a ball that was just
        // placed exactly one diameter away from counting as overlapping through rounding.
        for (const Collider* const other : overlapSphere(place.position(), radius, GameLayers::Balls_Layer_Mask))
            if (!neighbour && other != listener->ballSphereCollider.get() &&
                distance(place.position(), other->transform().position()) < diameter - 1e-7f)
                neighbour = other;
        if (!neighbour) return;
        const Vec3 from = neighbour->transform().position();
        // The ball goes to one diameter from the neighbour's centre, in the direction it already
        // lies. With a radius of 0.03 and a gap of 0.02 between the centres, it ends 0.06 away; if
        // that is outside the boundary, it goes 0.06 to the opposite side.
        const Vec3 way = normalize(flatten(place.position() - from)) * diameter;
        place.setPosition(isInsideBoundary(from + way, radius) ? from + way : from - way);
        onUpdatingPosition();
    }
}

void BallInputControl::onPointerClick(PointerEvent& event) {
    if (!tap.isTap(event) || !isAtRest()) return;
    listener->onBallClick();
    InputControl::onPointerClick(event);
}
