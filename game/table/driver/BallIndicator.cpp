/*
 * Places a marker under its parent ball and switches it through a state manager.
 */
#include "game/table/driver/BallIndicator.h"

#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/StateManagers.h"

void BallIndicator::describe(TypeDescription<BallIndicator>& type) {
    type.name("BallIndicator")
        .base<Component>()
        .field("ps", &BallIndicator::ps)
        .field("goStateMgr", &BallIndicator::goStateMgr);
}

void BallIndicator::highlight(bool enable) {
    // The ball may have rolled since the last time, so the place is refreshed before the marker
    // shows.
    if (enable) adjustPosition();
    if (goStateMgr) goStateMgr->GoToState(enable ? 0 : -1);
}

void BallIndicator::adjustPosition() {
    constexpr float OFFSET_FROM_TABLE = 0.030000001f;
    const Object* const ball = object().parent();
    // The offset is along the world's up, not the ball's, which turns as it rolls. Without a
    // parent the position falls back to the default one.
    transform().setPosition(ball ? ball->transform().position() - Vec3::up() * OFFSET_FROM_TABLE : Vec3());
    transform().setRotation({});
}
