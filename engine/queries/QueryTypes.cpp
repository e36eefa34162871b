/*
 * Registers the sphere, box and capsule colliders as described types, one call for each.
 */
#include "engine/queries/BoxCollider.h"
#include "engine/queries/CapsuleCollider.h"
#include "engine/queries/SphereCollider.h"
#include "engine/types/TypeDescription.h"

void registerQueryTypes() {
    registerType<SphereCollider>();
    registerType<BoxCollider>();
    registerType<CapsuleCollider>();
}
