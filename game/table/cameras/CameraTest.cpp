/*
 * Puts a camera above the sides of a table and then turns it steadily round. On waking, it fits
 * two locators with the help of dummyCamera, moves to a third place, and works out how far the
 * view may turn from there. dummyCamera is the measuring tool: clampRotation changes its direction
 * and reads its frustum, while the component's own transform supplies the axes that say what right
 * and up mean. Both must therefore share one pose before a measurement, which lookAtTableFrom sees
 * to. From then on onFrame alone moves the view, using the two directions kept in turn.
 */
#include "game/table/cameras/CameraTest.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

namespace {

constexpr float cameraHeight = 0.9f, MIN_DIST_FROM_UP_PLANE = 0.8f, degreesASecond = 10;

FrustumSide opposite(FrustumSide side) {
    switch (side) {
        case FrustumSide::Left:
            return FrustumSide::Right;
        case FrustumSide::Right:
            return FrustumSide::Left;
        case FrustumSide::Up:
            return FrustumSide::Down;
        default:
            return FrustumSide::Up;
    }
}

}  // namespace

void CameraTest::describe(TypeDescription<CameraTest>& type) {
    type.name("CameraTest")
        .base<Component>()
        .field("dummyCamera", &CameraTest::dummyCamera)
        .field("planeGO", &CameraTest::planeGO);
}

// Both boxes are centred on the origin, and other code here counts on that: standAt casts its ray
// from there and lookAtTableFrom looks there.
TableBoundsInfo CameraTest::getTableInfo() {
    return {{{}, {1.130885f, 0.25f, 0.6743f}}, {{}, {1.028909f, 0.25f, 0.515378f}}};
}

void CameraTest::onWake() {
    mainCam = getComponent<Camera>();
    if (planeGO) planeGO->setActive(false);
    // Goes from the centre to the edge of the table box, then replaces the height, so the place
    // lies above the edge whatever height the ray met.
    const auto standAt = [this](Vec3 direction) {
        Vec3 position = PoolCameraUtils::getIntersectPointWithBounds({}, direction, tableBoundsInfo.TableBounds);
        position.y = cameraHeight;
        return position;
    };
    using Locator = CameraLocator;
    Locator bottom(standAt({1, 0, 0}), {-1, 0, 0}, Locator::Bottom_Locator_Left_Plane_Normal,
                   Locator::Bottom_Locator_Right_Plane_Normal);
    Locator top(standAt({-1, 0, 0}), {1, 0, 0}, Locator::Top_Locator_Left_Plane_Normal,
                Locator::Top_Locator_Right_Plane_Normal);
    for (Locator* const locator : {&bottom, &top}) {
        locator->setFullViewLocatorPosition(*dummyCamera, tableBoundsInfo.TableBoundaryPoints);
        positionAt(*locator);
    }

    // Replaces the pose left by the last locator, and gives both cameras the same one again, as
    // clampRotation needs.
    lookAtTableFrom(standAt(Vec3::forward()));
    const Vec3 ahead = transform().forward();
    turn = {ahead, angleAxis(140, Vec3::up()) * ahead};
    clampRotation(turn->second);
    transform().setRotation(dummyCamera->transform().rotation());
}

void CameraTest::lookAtTableFrom(Vec3 position) {
    for (Transform* const camera : {&transform(), &dummyCamera->transform()}) {
        camera->setPosition(position);
        camera->lookAt({});
    }
}

void CameraTest::positionAt(const CameraLocator& locator) {
    // A maxY of 1 keeps the locator's height; 1.2 raises the cameras by 0.2 before they look at
    // the centre again.
    lookAtTableFrom(locator.position + Vec3::up() * (locator.maxY - 1));
}

void CameraTest::onFrame() {
    if (!turn) return;
    // Nothing stops the angle at the second direction, which only fixes the plane of the turn: at
    // 10 degrees a second a full circle takes 36 seconds.
    turned += degreesASecond * gameClock().deltaTime();
    transform().setForward(angleAxis(turned, cross(turn->first, turn->second)) * turn->first);
}

void CameraTest::clampRotation(Vec3 forward) {
    Transform& dummy = dummyCamera->transform();
    const Vec3 before = dummy.forward();
    dummy.setForward(forward);
    // Taken after the dummy has turned, so the planes belong to the wanted view and not to the old
    // one.
    const FrustumPlanes planes = dummyCamera->frustumPlanes();
    // Starts from the old direction: a side that yields no point leaves its part of the view
    // unturned.
    Vec3 clamped = before;
    for (const auto side : getClosestFrustumSideCameraIsLookingToward(forward)) {
        const auto point = side ? closestPointOfFullTable(*side, planes) : std::nullopt;
        if (!point) continue;
        const float angle = PoolCameraUtils::getMinAngleToRotateTokeepPointInView(*dummyCamera, forward, before, *point,
                                                                                  opposite(*side));
        // Only towards this side; the other may not be free.
        const Vec3 turnedBack = angleAxis(angle, cross(forward, before)) * forward, normal = getNormal(*side);
        // Swaps only the part along this side's normal, so a result for left or right survives the
        // later one for up or down.
        clamped = projectOnPlane(clamped, normal) + project(turnedBack, normal);
    }
    dummy.setForward(clamped);
}

std::array<std::optional<FrustumSide>, 2> CameraTest::getClosestFrustumSideCameraIsLookingToward(
    Vec3 newForward) const {
    // Of two opposite sides at least one scores 0, so no more than two count. With 0.5 to the
    // right and -0.2 up, the result is Right, then Down. The first entry is filled even if all
    // scores are 0; the stable sort then makes it Right.
    const float toRight = dot(newForward, transform().right()), toUp = dot(newForward, transform().up());
    std::array<std::pair<FrustumSide, float>, 4> scores{{{FrustumSide::Right, std::max(0.f, toRight)},
                                                         {FrustumSide::Left, std::max(0.f, -toRight)},
                                                         {FrustumSide::Up, std::max(0.f, toUp)},
                                                         {FrustumSide::Down, std::max(0.f, -toUp)}}};
    std::ranges::stable_sort(scores, std::greater(), [](const auto& score) { return score.second; });
    return {scores[0].first, scores[1].second > 0 ? std::optional(scores[1].first) : std::nullopt};
}

std::optional<Vec3> CameraTest::closestPointOfFullTable(FrustumSide side, const FrustumPlanes& planes) const {
    // The side's enum value is the index of its plane, so the order of FrustumSide must match that
    // of the planes.
    const Plane &plane = planes[static_cast<std::size_t>(side)], &nearPlane = planes[4];
    const float least = side == FrustumSide::Up ? MIN_DIST_FROM_UP_PLANE : 0;
    std::optional<Vec3> closest;
    for (const Vec3 point : tableBoundsInfo.TableBoundaryPoints) {
        if (nearPlane.signedDistance(point) < 0) continue;
        const float distance = plane.signedDistance(point);
        // One point too near the plane, or beyond it, rejects the whole side; the upper plane asks
        // for a distance of 0.8, the others for 0.
        if (distance < least) return std::nullopt;
        if (!closest || distance < plane.signedDistance(*closest)) closest = point;
    }
    return closest;
}

Vec3 CameraTest::getNormal(FrustumSide side) const {
    switch (side) {
        case FrustumSide::Left:
            return -transform().right();
        case FrustumSide::Right:
            return transform().right();
        case FrustumSide::Up:
            return transform().up();
        default:
            return -transform().up();
    }
}
