// A ball around its object. It stays round: its radius grows with the largest axis of the object's scale.
#pragma once
#include "engine/queries/Collider.h"

class SphereCollider : public ShapeCollider<Sphere> {
public:
    static void describe(TypeDescription<SphereCollider>& type);

    Vec3 center() const { return middle; }
    void setCenter(Vec3 center) { middle = center, reshaped(); }
    float radius() const { return size; }
    void setRadius(float radius) { size = radius, reshaped(); }

    Sphere shape() const override;

protected:
    Sphere boundingSphere() const override { return shape(); }

private:
    Vec3 middle;
    float size = 0.5f;
};
