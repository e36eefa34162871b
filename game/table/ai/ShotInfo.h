// A shot that somebody thought out: from where the cue ball is struck, where to, how hard, and for which ball and
// pocket.
#pragma once
#include <memory>

#include "engine/base/Ref.h"
#include "engine/math/Vec.h"

class PocketListener;
class PoolBall;
class RuzuDuzuPlayer;

enum class ShotType { Unknown, Straight, Break, Combo, Carom, Bank, Kick };

struct ShotInfo {
    ShotInfo(std::shared_ptr<RuzuDuzuPlayer> player, Vec3 cueBallPosition, Vec3 aimPoint, ShotType shotType);

    std::shared_ptr<RuzuDuzuPlayer> player;
    Vec3 cueBallPosition;
    ShotType shotType;
    Ref<PoolBall> targetBall;  // the ball meant for the pocket
    Ref<PocketListener> pocket;
    Vec3 shotPoint;            // on the surface of the cue ball
    float shotImpulse = 0;     // 0 to 1, of the player's strongest shot
    float hitAngleCosine = 1;  // 1 for a full hit

    Vec3 aimPoint() const { return aim; }
    void setAimPoint(Vec3 aimPoint);
    Vec3 shotDirection() const { return direction; }
    Vec3 shotDirection2D() const;  // level
    Vec3 cueHitDirection() const { return shotDirection2D(); }
    float verticalAngle() const { return 0; }

    ShotInfo& alterAim(float degrees);
    ShotInfo& setDefaultShotPoint();  // the middle

    bool isStraightShot() const { return shotType == ShotType::Straight; }
    bool isBreakShot() const { return shotType == ShotType::Break; }

private:
    Vec3 aim, direction;
};
