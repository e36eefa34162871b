#include "game/table/ai/ShotInfo.h"

#include "engine/math/Quat.h"
#include "game/table/driver/PoolEngineManager.h"

ShotInfo::ShotInfo(std::shared_ptr<RuzuDuzuPlayer> player, Vec3 cueBallPosition, Vec3 aimPoint, ShotType shotType)
    : player(std::move(player)), cueBallPosition(cueBallPosition), shotType(shotType) {
    setAimPoint(aimPoint);
    setDefaultShotPoint();
    shotImpulse = isBreakShot() ? 1 : 0.5f;
}

void ShotInfo::setAimPoint(Vec3 aimPoint) {
    aim = aimPoint;
    direction = normalize(aimPoint - cueBallPosition);
}

Vec3 ShotInfo::shotDirection2D() const { return normalize(Vec3{direction.x, 0, direction.z}); }

ShotInfo& ShotInfo::alterAim(float degrees) {
    const float reach = distance(aim, cueBallPosition);
    direction = angleAxis(degrees, Vec3::up()) * direction;
    aim = cueBallPosition + direction * reach;
    return *this;
}

ShotInfo& ShotInfo::setDefaultShotPoint() {
    shotPoint = cueBallPosition - shotDirection2D() * PoolEngineManager::Default_Ball_Radius;
    return *this;
}
