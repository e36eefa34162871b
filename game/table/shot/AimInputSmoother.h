// Makes of the pointer's way over the table the degrees that the cue turns: smoothly, sooner at rest when a ball is in
// the line, and finer in the close view of the target ball.
#pragma once
#include "engine/base/Ref.h"
#include "engine/math/Vec.h"

class PoolBall;
struct PreviewLineInfo;

class AimInputSmoother {
public:
    // 0 to 1; 0.3 is the ordinary speed.
    void setSpeedScaleFactor(float scaleFactor);
    // A gesture starts.
    void init(const PoolBall& cueBall, const PreviewLineInfo& previewLineInfo);
    // Degrees about the upward axis for this frame.
    float getAngleToRotate(const PoolBall& cueBall, const PreviewLineInfo& previewLineInfo);

private:
    Vec3 getPivotPosition(const PoolBall& cueBall, const PreviewLineInfo& info) const;
    void initZoomViewDampeners(const PoolBall& cueBall, Vec3 targetBallPosition, const PreviewLineInfo& info);
    float dampedAngle(Vec3 from, Vec3 to, const PreviewLineInfo& info) const;
    bool isSettled() const;
    float release(float angleToAdd, const PreviewLineInfo& info);

    Vec2 previousMousePos;
    Vec3 previousKickLineCollisionNormal;
    float totalRotAngle = 0, rotatedAngle = 0;  // of this gesture: asked for, and handed out
    bool inZoomView = false;
    Ref<PoolBall> targetBall;
    float zoomViewDampener = 1, zoomKickLineDampener = 1, zoomComboViewDampener = 1;
    float userSpeedFactor = 1;
};
