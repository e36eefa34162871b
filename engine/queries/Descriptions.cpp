// The described fields of the colliders.
#include "engine/base/TypeDescription.h"
#include "engine/queries/BoxCollider.h"
#include "engine/queries/CapsuleCollider.h"
#include "engine/queries/QueryTypes.h"
#include "engine/queries/SphereCollider.h"

// Local to this file, as is usual for the description of an enum that only the colliders here use.
static void describe(EnumDescription<ColliderAxis>& type) {
    type.value("X", ColliderAxis::X).value("Y", ColliderAxis::Y).value("Z", ColliderAxis::Z);
}

// Adds no field of its own; it is the link through which the shapes below reach Component.
void Collider::describe(TypeDescription<Collider>& type) { type.name("Collider").base<Component>(); }

// Both values go through their setters, which call reshaped(). Written straight into the members,
// a new radius would leave the known bound at the old size.
void SphereCollider::describe(TypeDescription<SphereCollider>& type) {
    type.name("SphereCollider")
        .base<Collider>()
        .property("center", &SphereCollider::center, &SphereCollider::setCenter)
        .property("radius", &SphereCollider::radius, &SphereCollider::setRadius);
}

// Described by getter and setter too, so a value that comes in by name takes the same way as a
// call.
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

// Collider is not in the list: it is abstract, so no object can hold a bare one.
void registerQueryTypes() { registerTypes<SphereCollider, BoxCollider, CapsuleCollider>(); }
