// A rod with round ends along one axis of its object.
#pragma once
#include "engine/queries/Collider.h"

enum class ColliderAxis { X, Y, Z };

class CapsuleCollider : public ShapeCollider<Capsule> {
public:
    static void describe(TypeDescription<CapsuleCollider>& type);

    Vec3 center() const { return middle; }
    void setCenter(Vec3 center) { middle = center, reshaped(); }
    float radius() const { return thickness; }
    void setRadius(float radius) { thickness = radius, reshaped(); }
    float height() const { return length; }  // with the round ends; never less than these
    void setHeight(float height) { length = height, reshaped(); }
    ColliderAxis axis() const { return direction; }
    void setAxis(ColliderAxis axis) { direction = axis, reshaped(); }

    Capsule shape() const override;

protected:
    Sphere boundingSphere() const override;

private:
    Vec3 middle;
    float thickness = 0.5f, length = 1;
    ColliderAxis direction = ColliderAxis::Y;
};
