/*
 * Works out the geometry for aiming at a pocket. `setMouthEdges` derives the aim point and the
 * directions to both edges once; `getTarget` and `canTargetFrom` then rely on them, so it has to
 * be called first, and again if the pocket moves.
 */
#include "game/table/physics/PocketListener.h"

#include "engine/queries/SphereCollider.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/physics/Pocket.h"

namespace {

constexpr float ballHeight = 0.035f;
// The square of 0.11, to be compared with squared distances.
constexpr float closeBySquared = 0.0121f;
constexpr float furtherIntoCornerMouth = 0.0175f;
constexpr float edgesIntoTable = ballHeight * 0.6f;

constexpr Vec3 atBallHeight(Vec3 v) { return {v.x, ballHeight, v.z}; }

}  // namespace

void PocketListener::describe(TypeDescription<PocketListener>& type) {
    type.name("PocketListener")
        .base<Component>()
        .field("pocketCollider", &PocketListener::pocketCollider)
        .field("pocket", &PocketListener::pocket);
}

// Corner pockets leave out three of the six rails, the side pockets 1 and 4 just two.
const std::map<int, std::set<int>> PocketListener::nonAdjacentRailsForPocket{
    {0, {2, 3, 4}}, {1, {2, 3, 4, 5}}, {2, {3, 4, 5}}, {3, {5, 0, 1}}, {4, {5, 0, 1, 2}}, {5, {0, 1, 2}}};

float PocketListener::pocketRadius() const { return pocketCollider->radius() * transform().worldScale().x; }

Vec3 PocketListener::pocketCenter() const { return atBallHeight(transform().position()); }

Vec3 PocketListener::getTarget(Vec3 position) const {
    const Vec3 center = pocketCenter();
    return squaredLength(position - center) < closeBySquared ? center : aimPoint;
}

void PocketListener::setMouthEdges(std::vector<Vec3> positions) {
    mouth = std::move(positions);
    for (Vec3& edge : mouth) edge = atBallHeight(edge);
    const Vec3 first = mouth.at(0), second = mouth.at(1);
    // A corner pocket with a radius of 0.07 gets a reach of 0.0875, a side pocket 0.07.
    const float reach = pocketRadius() + (Pocket::isCornerPocket(id) ? furtherIntoCornerMouth : 0);
    aimPoint = moveTowards(pocketCenter(), (first + second) * 0.5f, reach);
    const Vec3 inwards = getInwardsNormal() * edgesIntoTable;
    toFirstEdge = normalize(first + inwards - aimPoint);
    toSecondEdge = normalize(second + inwards - aimPoint);
}

Vec3 PocketListener::getInwardsNormal() const {
    const Vec3 normal = cross(normalize(flatten(mouth.at(1) - mouth.at(0))), Vec3::up());
    // Of the two normals it takes the one towards the origin, the centre of the table, so the
    // order of the edges doesn't matter.
    return dot(normal, flatten(-pocketCenter())) > 0 ? normal : -normal;
}

bool PocketListener::canTargetFrom(Vec3 position) const {
    if (Pocket::isCornerPocket(id)) return true;
    const Vec3 direction = normalize(position - getTarget(position)), axis = cross(toFirstEdge, toSecondEdge);
    // Both products are positive when the direction lies strictly between the two edges. Swapping
    // the edges flips the axis as well and gives the same answer.
    return dot(cross(toFirstEdge, direction), axis) > 0 && dot(cross(direction, toSecondEdge), axis) > 0;
}
