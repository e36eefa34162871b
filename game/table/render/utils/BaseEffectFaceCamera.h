// For effects that turn to whoever looks at them.
#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class BaseEffectFaceCamera : public Component {
public:
    enum class AxisType { X, Y, Z };

    void faceCamera(const Transform& camera);
    // Only about one axis of the parent.
    void faceTargetAroundSingleAxis(const Transform& camera, AxisType axis);

    // From straight up to the offset, in degrees, positive to the left.
    static float getAngleFromLocalOffset(Vec2 offset);
    static float getAngleFromLocalOffset(Vec3 displacement, Vec3 horizontalAxis, Vec3 verticalAxis);
};
