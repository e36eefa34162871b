/*
 * Describes the collider types and turns their local measures into shapes in the world, using the
 * object's transform. The base constructor enters a collider in the list of `ColliderWalk`, and
 * the destructor takes it out. `shape` gives the exact form, `boundingSphere` a sphere around it,
 * and `updateBound` stores that sphere slightly enlarged. Signs of scales and sizes are dropped,
 * so a mirrored object has no negative extents.
 */
#include "engine/queries/Collider.h"

#include <algorithm>
#include <cmath>

#include "engine/queries/BoxCollider.h"
#include "engine/queries/CapsuleCollider.h"
#include "engine/queries/ColliderWalk.h"
#include "engine/queries/SphereCollider.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

static void describe(EnumDescription<ColliderAxis>& type) {
    type.value("X", ColliderAxis::X).value("Y", ColliderAxis::Y).value("Z", ColliderAxis::Z);
}

void Collider::describe(TypeDescription<Collider>& type) { type.name("Collider").base<Component>(); }

void SphereCollider::describe(TypeDescription<SphereCollider>& type) {
    type.name("SphereCollider")
        .base<Collider>()
        .property("center", &SphereCollider::center, &SphereCollider::setCenter)
        .property("radius", &SphereCollider::radius, &SphereCollider::setRadius);
}

// Given by getter and setter, not as bare fields, because the setters also call `reshaped`.
void BoxCollider::describe(TypeDescription<BoxCollider>& type) {
    type.name("BoxCollider")
        .base<Collider>()
        .property("center", &BoxCollider::center, &BoxCollider::setCenter)
        .property("size", &BoxCollider::size, &BoxCollider::setSize);
}

void CapsuleCollider::describe(TypeDescription<CapsuleCollider>& type) {
    type.name("CapsuleCollider")
        .base<Collider>()
        .property("center", &CapsuleCollider::center, &CapsuleCollider::setCenter)
        .property("radius", &CapsuleCollider::radius, &CapsuleCollider::setRadius)
        .property("height", &CapsuleCollider::height, &CapsuleCollider::setHeight)
        .property("axis", &CapsuleCollider::axis, &CapsuleCollider::setAxis);
}

Collider::Collider() { ColliderWalk::all().push_back(this); }
// Without this the list would go on pointing at a destroyed collider.
Collider::~Collider() { std::erase(ColliderWalk::all(), this); }

Hit Collider::rayCast(const Ray& ray, float maxDistance) const {
    // A collider that is switched off gives an empty hit, even when it is asked directly.
    if (!isActiveAndEnabled()) return {};
    return ColliderWalk::hitOf(*this, cast(ray, 0, maxDistance));
}

// The factor widens large spheres and the constant those near zero: a radius of 10 becomes
// 10.00101 and one of 0 becomes 0.00001.
void Collider::updateBound() const {
    knownBound = boundingSphere();
    // a little more, since the exact shapes are measured in higher precision
    knownBound.radius = knownBound.radius * 1.0001f + 1e-5f;
    // The transform and its version are kept beside the sphere to tell which placement it was
    // computed for.
    boundOf = &transform();
    boundVersion = boundOf->version();
}

static Vec3 absolute(Vec3 v) { return {std::fabs(v.x), std::fabs(v.y), std::fabs(v.z)}; }

Sphere SphereCollider::shape() const {
    // A sphere stays round under uneven scale, so the largest axis counts: radius 0.5 under the
    // scale (1, -3, 2) gives 1.5.
    const Vec3 scale = absolute(transform().worldScale());
    return {transform().toWorldPoint(middle), std::fabs(size) * std::max({scale.x, scale.y, scale.z})};
}

OrientedBox BoxCollider::shape() const {
    // Extents reach from the center to the faces, hence the half: a length of 2 under a scale of
    // -3 gives 3.
    const Vec3 extents = absolute(scale(lengths, transform().worldScale())) / 2;
    return {transform().toWorldPoint(middle), transform().rotation(), extents};
}
Sphere BoxCollider::boundingSphere() const {
    const OrientedBox box = shape();
    // The length of the extents is the distance to a corner: (1, 2, 2) gives 3.
    return {box.center, ::length(box.extents)};
}

Capsule CapsuleCollider::shape() const {
    const Vec3 scale = absolute(transform().worldScale());
    // The scale along the axis stretches the height. The larger of the other two stretches the
    // radius, since the cross-section has to stay a circle.
    const auto [along, across, axis] = [&]() -> std::tuple<float, float, Vec3> {
        switch (direction) {
            case ColliderAxis::X:
                return {scale.x, std::max(scale.y, scale.z), Vec3::right()};
            case ColliderAxis::Y:
                return {scale.y, std::max(scale.x, scale.z), Vec3::up()};
            default:
                return {scale.z, std::max(scale.x, scale.y), Vec3::forward()};
        }
    }();
    const float radius = std::fabs(thickness) * across;
    // The height includes the round ends, so the radius comes off each half: unscaled, height 4
    // and radius 0.5 put the end points 1.5 from the center. A height below twice the radius gives
    // 0, which leaves a sphere.
    const Vec3 half = transform().rotation() * axis * std::max(std::fabs(length) * along / 2 - radius, 0.f);
    const Vec3 center = transform().toWorldPoint(middle);
    return {center - half, center + half, radius};
}
Sphere CapsuleCollider::boundingSphere() const {
    const Capsule capsule = shape();
    // Half the distance between the end points plus one round end: 1.5 + 0.5 = 2 for that same
    // rod.
    return {(capsule.a + capsule.b) / 2, distance(capsule.a, capsule.b) / 2 + capsule.radius};
}
