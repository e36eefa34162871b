/*
 * Copies position and rotation from the match's physics to the shown balls before the inherited
 * late step runs. It starts anew each time, so a ball that left the match needs no special care.
 */
#include "game/table/render/MatchBalls.h"

#include "engine/graphics/Renderer.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameManager.h"

namespace {
constexpr float outOfSight = -0.12f;  // height of a pocketed ball that has gone
}

void MatchBalls::describe(TypeDescription<MatchBalls>& type) { type.name("MatchBalls").base<TableBalls>(); }

void MatchBalls::onLate() {
    follow();
    TableBalls::onLate();
}

void MatchBalls::follow() {
    // Hiding all of them first means that the early return below leaves an empty table.
    for (int number = 0; number < count; ++number) ball(number).setActive(false);
    const RuzuDuzuGameManager* const match = RuzuDuzuGameManager::instance();
    if (!match || !match->poolEngineManager) return;
    for (const Ref<PoolBall>& poolBall : match->PoolBalls()) {
        if (!poolBall || !poolBall->listener || !poolBall->object().isActive()) continue;
        // The id must be from 0 to 15, or `at` throws.
        Object& shown = ball(poolBall->id);
        shown.transform().setPosition(poolBall->position());
        shown.transform().setRotation(poolBall->rotation());
        shown.setActive(shown.transform().position().y > outOfSight);
        shown.getComponent<Renderer>()->setEnabled(!poolBall->hasOwnMesh());  // shadow and mirror image stay
    }
}
