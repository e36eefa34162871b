// The touch target of a ball, larger than the ball: a tap aims at it, and where a mode allows that, it can be dragged.
#pragma once
#include "game/table/shot/InputControl.h"
#include "game/table/shot/TapTimer.h"

class BallListener;
class PoolBall;
class SphereCollider;

class BallInputControl : public InputControl {
public:
    static void describe(TypeDescription<BallInputControl>& type);

    void init(bool allowDragging);
    void changePoolBallInputRadius(bool maximum);

    void onPointerDown(PointerEvent& event) override;
    void onPointerClick(PointerEvent& event) override;

protected:
    bool canBeDragged() const override;
    bool isInsideBoundary(Vec3 position, float radius) const override;
    void onUpdatingPosition() override;
    void onDropped() override;
    Transform& inputObjectTransform() const override;

private:
    PoolBall& ball() const;
    bool isAtRest() const;
    void snapToSafePosition();

    Ref<BallListener> listener;
    Ref<SphereCollider> touchArea;
    TapTimer tap;
    bool positionUpdated = false;
};
