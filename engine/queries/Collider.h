// A shape that casts and overlap tests meet. It follows its object: pose, scale, layer and flags count as they are at
// the time of the query.
#pragma once
#include <limits>

#include "engine/queries/Shapes.h"
#include "engine/scene/Component.h"

class Collider;

// What a cast met. Without a hit all is zero, the distance too.
struct Hit {
    Ref<Collider> collider;
    Vec3 point;          // on the collider's surface
    Vec3 normal;         // out of the collider; a cast sphere's middle is then at point + normal * radius
    float distance = 0;  // the way of the sphere's middle
    explicit operator bool() const { return static_cast<bool>(collider); }
};

constexpr float anyDistance = std::numeric_limits<float>::infinity();

class Collider : public Component {
public:
    static void describe(TypeDescription<Collider>& type);
    ~Collider() override;

    // Asks this collider alone; one that is switched off is never hit.
    Hit rayCast(const Ray& ray, float maxDistance = anyDistance) const;

protected:
    Collider();
    // To be called when a size changed.
    void reshaped() { boundOf = nullptr; }

    virtual Sphere boundingSphere() const = 0;
    virtual Contact cast(const Ray& ray, float radius, float maxDistance) const = 0;
    virtual bool overlaps(const Capsule& volume) const = 0;

private:
    friend class ColliderWalk;
    void updateBound() const;

    mutable Sphere knownBound;  // as long as its transform is the one below, at that version
    mutable const Transform* boundOf = nullptr;
    mutable unsigned boundVersion = 0;
};

// A collider made of one of the plain shapes.
template<class Shape>
class ShapeCollider : public Collider {
public:
    virtual Shape shape() const = 0;  // in the world

protected:
    Contact cast(const Ray& ray, float radius, float maxDistance) const final {
        return ::cast(ray, radius, maxDistance, shape());
    }
    bool overlaps(const Capsule& volume) const final { return ::overlaps(volume, shape()); }
};
