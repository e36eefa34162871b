// Turns fingers or the mouse into the moves of a free camera: it keeps the grabbed point of the ground under the
// finger, zooms with a pinch or the wheel, and turns with two fingers or the right button. All values are of this
// frame.
#pragma once
#include <optional>

#include "engine/math/Plane.h"
#include "engine/scene/Component.h"

class Camera;

class InputPanZoomRotate : public Component {
public:
    static void describe(TypeDescription<InputPanZoomRotate>& type);

    Ref<Camera> cameraContext;        // without one nothing happens
    std::optional<Vec3> panPosition;  // where the camera should move
    float zoomDelta = 0, twoFingerZoomDelta = 0, twoFingerPinchDelta = 0;
    float rotationDelta = 0;  // degrees
    bool isBeingUsed = false;

    void setOrigin(Vec3 origin);  // the ground lies at its height

protected:
    void onFrame() override;

private:
    void followTouches(float timestep);
    void followMouse(float timestep);
    void pinch(float timestep);
    void pan(Vec2 screen);
    std::optional<float> distanceToGround(const Ray& ray) const;

    Vec3 origin;
    std::optional<Vec3> grabbed;  // the point of the ground below the finger
    std::optional<int> panFinger;
    bool twoFingersWereOnScreen = false;
    Vec2 lastRotatePosition, lastPinchPosition;
};
