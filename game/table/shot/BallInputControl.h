// The touch target of a ball, larger than the ball: a tap aims at it, and where a mode allows that, it can be dragged.
#pragma once
#include "engine/data/Instant.h"
#include "game/table/shot/InputControl.h"

class BallListener;
class SphereCollider;

class BallInputControl : public InputControl {
public:
    static void describe(TypeDescription<BallInputControl>& type);
    static constexpr float MINIMUM_INPUT_RADIUS = 0.05f, MAXIMUM_INPUT_RADIUS = 0.13f;
    static constexpr float maxPointerDownTime = 0.5f, maxTapWay = 6;  // seconds, pixels

    Ref<BallListener> listener;

    void init(bool enableInputControl);
    void changePoolBallInputRadius(bool maximum);

    void onPointerDown(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;
    void onPointerClick(PointerEvent& event) override;

protected:
    void onFirstFrame() override;
    bool isInsideBoundary(Vec3 position, float radius) const override;
    void onUpdatingPosition() override;
    Transform& inputObjectTransform() const override;
    PhysicsManager* table() const override;

private:
    bool canDrag() const;
    float radius() const;
    void snapToSafePosition();

    Ref<SphereCollider> touchCollider;
    double pointerDownTime = 0;
    bool positionUpdated = false;
};
