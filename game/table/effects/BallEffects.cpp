/*
 * Paints the table's balls, tells the shaders where the visible ones are, and decides what is
 * drawn once a ball leaves the cloth. Balls join a shared list for the run when they wake, and a
 * single shader callback reads it for the camera it is given. In the late step BallEffects updates
 * the resin and the fall to the floor, BallShadows switches the spot on the cloth, and
 * BallOptimizer hides a sunken ball by the height that BallEffects measures.
 */
#include "game/table/effects/BallEffects.h"

#include "engine/async/Clock.h"
#include "engine/base/PerRun.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/render/TableBalls.h"
#include "game/table/render/meshes/RoomMeshes.h"
#include "game/table/render/parts/BallSetData.h"

namespace {

struct AllBalls {
    std::vector<Ref<BallEffects>> balls;
    bool isHooked = false;
};
PerRun<AllBalls> painted;

}  // namespace

void BallEffects::describe(TypeDescription<BallEffects>& type) {
    type.name("BallEffects")
        .base<Component>()
        .field("ballSetData", &BallEffects::ballSetData)
        .field("poolBall", &BallEffects::poolBall)
        .field("resin", &BallEffects::resin);
}

// Entries of balls that are gone are swept out before this one joins. The exchange lets just the
// first ball of a run add the shader callback; a second one would repeat the same upload.
void BallEffects::onWake() {
    updateBallBlock();
    std::erase_if(painted->balls, [](const Ref<BallEffects>& ball) { return !ball; });
    painted->balls.emplace_back(this);
    if (!std::exchange(painted->isHooked, true)) addShaderTeller(tellNeighbours);
}

void BallEffects::updateBallBlock() {
    // Stored before the early return below, so a role without a paint isn't looked up again every
    // frame by onLate.
    isObstacle = PoolBall::isObstacleBall(poolBall.get());
    const BallInstanceData* const paint = ballSetData->lookOf(*poolBall);
    if (!paint) return;
    PropertySet block;
    paint->applyToPropertyBlock(block);
    if (poolBall->isCueBall()) block.setColor(propertyId("_DotColor"), {0.76f, 0.125f, 0.125f, 1});
    resin->setBlock(block);
}

// Zero when the ball rests on the cloth, negative once it sinks. With radius 0.03, a centre at y =
// 0.03 gives 0 and one at y = -0.2 gives -0.23.
float BallEffects::getDistFromGround(float ballRadius) const {
    return transform().position().y - TableWorldSpaceY - ballRadius;
}

void BallEffects::setDebugEnabled(bool enabled) {
    isDebugEnabled = enabled;
    if (auto* const shadows = getComponent<BallShadows>()) shadows->setDebugEnabled(enabled);
}

void BallEffects::onLate() {
    if (PoolBall::isObstacleBall(poolBall.get()) != isObstacle) updateBallBlock();  // it gets its role after its look
    resin->setEnabled(isDebugEnabled && !poolBall->hasOwnMesh());
    fallBesideTable();
}

// The simulation gives up a ball that has left the table at the height of the cloth. Its picture goes on to the floor.
void BallEffects::fallBesideTable() {
    constexpr float gravity = 9.81f, drift = 0.6f, longest = 1;
    const Vec3 place = transform().position();
    // A resting ball has its centre one radius above the cloth, so a centre below half a radius
    // means it has dropped. Balls in a pocket or in space are left out.
    const bool isFalling =
        poolBall->listener && !poolBall->inPocket() && place.y < TableBalls::radius / 2 && !poolBall->inSpace();
    Transform& look = poolBall->look->transform();
    if (!isFalling) {
        // Puts the picture back on its ball once, in the first frame after a fall; later frames
        // find zero seconds and leave it alone.
        if (std::exchange(secondsFallen, 0.f) > 0) look.setLocalPosition({});
        return;
    }
    // The picture is computed afresh from the simulated place and the time fallen, so no error
    // adds up. After 0.5 s it has drifted 0.3 outwards and dropped 9.81 / 2 * 0.25, about 1.23,
    // unless the floor stops it first. The time stops growing at one second, which also ends the
    // drift at 0.6.
    secondsFallen = std::min(secondsFallen + gameClock().deltaTime(), longest);
    Vec3 shown = place + normalize(Vec3{place.x, 0, place.z}) * (drift * secondsFallen);
    shown.y = std::max(place.y - gravity / 2 * secondsFallen * secondsFallen, floorHeight + TableBalls::radius);
    look.setPosition(shown);
}

void BallEffects::tellNeighbours(const Camera& camera) {
    static const PropertyId placesId = propertyId("_Balls"), colorsId = propertyId("_BallColors");
    std::vector<Vec4> places, colors;
    for (const Ref<BallEffects>& ball : painted->balls) {
        // A ball is left out when its resin object is inactive or its layer isn't drawn by this
        // camera, so it doesn't show in the other balls' coats.
        if (!ball || !ball->resin->object().isActive() || !(camera.cullingMask & maskOf(ball->object().layer)))
            continue;
        const BallInstanceData* const paint = ball->ballSetData->lookOf(*ball->poolBall);
        const Color light = gammaToLinear(paint ? paint->instanceColor : Color::white());
        const Vec3 place = ball->resin->transform().position();
        places.push_back({place.x, place.y, place.z, TableBalls::radius});
        colors.push_back({light.r, light.g, light.b, 1});
    }
    // Both arrays are brought to the same fixed length. Unused places get a tiny sphere 100 below
    // the table, where it can't show up among the balls.
    places.resize(TableBalls::count, {0, -100, 0, 0.001f});
    colors.resize(TableBalls::count);
    globalProperties().setVectorArray(placesId, std::move(places));
    globalProperties().setVectorArray(colorsId, std::move(colors));
}

void BallShadows::describe(TypeDescription<BallShadows>& type) {
    type.name("BallShadows").base<Component>().field("shadow", &BallShadows::shadow);
}

void BallShadows::onLate() { shadow->setEnabled(isDebugEnabled && transform().position().y > 0); }

void BallOptimizer::describe(TypeDescription<BallOptimizer>& type) {
    type.name("BallOptimizer")
        .base<Component>()
        .field("hideBallAtDepth", &BallOptimizer::hideBallAtDepth)
        .field("ballEffects", &BallOptimizer::ballEffects)
        .field("poolBall", &BallOptimizer::poolBall);
}

void BallOptimizer::setHidden(bool hidden) { poolBall->look->setActive(!hidden); }

// This runs in every late step, so a setHidden call from elsewhere holds only until the next one.
// At the default depth of 0.2, a lowest point at -0.23 hides the ball and one at -0.1 shows it.
void BallOptimizer::onLate() { setHidden(ballEffects->getDistFromGround(TableBalls::radius) < -hideBallAtDepth); }
