// A box that turns and scales with its object.
#pragma once
#include "engine/queries/Collider.h"

// Holds a box by its center and full edge lengths in the object's own space, from which `shape`
// derives the box in the world; both setters call `reshaped` after a change.
class BoxCollider : public ShapeCollider<OrientedBox> {
public:
    static void describe(TypeDescription<BoxCollider>& type);

    Vec3 center() const { return middle; }
    void setCenter(Vec3 center) { middle = center, reshaped(); }
    Vec3 size() const { return lengths; }
    void setSize(Vec3 size) { lengths = size, reshaped(); }

    OrientedBox shape() const override;

protected:
    Sphere boundingSphere() const override;

private:
    Vec3 middle;
    Vec3 lengths = Vec3::one();
};
