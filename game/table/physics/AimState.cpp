/*
 * Works out from a stored aim whether a point lies off the ball's centre line and the cut angle.
 */
#include "game/table/physics/AimState.h"

#include "engine/math/Numbers.h"

bool AimState::isHitAwayFromCenter(Vec3 point) const {
    // Both directions have length 1, so a dot product of about 1 means that they coincide: a
    // centre hit.
    return !approximately(dot(-cuePivotForward, normalize(point - cueBallPosition)), 1);
}

std::optional<float> AimState::getCutAngle() const {
    if (!targetBallPosition) return {};
    return signedAngle(cueBallHitDirection, targetBallDirection, Vec3::up());
}
