// A ball in a model's window. It turns by itself, follows a finger, spins on after a flick, and after a while
// without a touch goes back to its first pose.
#pragma once
#include <optional>

#include "engine/canvas/PointerEvents.h"
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

class UIBall3D : public Component,
                 public PointerDownHandler,
                 public PointerUpHandler,
                 public BeginDragHandler,
                 public DragHandler,
                 public EndDragHandler {
public:
    static void describe(TypeDescription<UIBall3D>& type);

    void resetAutoRotationNow();  // quickly back, and on by itself from there
    void clearTorque();

    void onPointerDown(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;
    void onBeginDrag(PointerEvent& event) override { onDrag(event); }
    void onDrag(PointerEvent& event) override;
    void onEndDrag(PointerEvent& event) override { onPointerUp(event); }

protected:
    void onWake() override;
    void onFrame() override;
    void onDisabled() override { touch.reset(); }

private:
    struct Touch {
        Vec2 start;  // in shares of the screen
        double time;
        std::optional<Vec3> pointOnBall;
    };
    // From the ball's centre, of length 1.
    std::optional<Vec3> getCorrespondingMousePositionOnBall(const PointerEvent& event) const;
    void setTorque(const Touch& flick, Vec2 end);
    void turn(Quat by);
    void returnToFirstPose(float seconds);

    Ref<Transform> ball;
    float radius = 150;  // in the window's units
    bool autoRotate = true, allowManualRotation = true, applyTorque = true;

    Quat originalRotation;
    std::optional<Touch> touch;
    Vec3 torqueAxis;
    float torqueSpeed = 0;  // degrees in a sixtieth of a second; it loses one each second
    float untilReturn = 0;
    float degreesDue = 0;  // that it will turn by itself
    bool returnsQuickly = false;
};
