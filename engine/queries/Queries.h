// What lies in the way: casts and overlap tests over all colliders that are switched on. They read the poses of this
// very moment. What a cast touches or overlaps at its start is not reported, and touching is no overlap.
#pragma once
#include <vector>

#include "engine/queries/Collider.h"
#include "engine/scene/Layers.h"

// The nearest hit; at equal distance the older collider. Directions may have any length, a zero one hits nothing.
Hit rayCast(const Ray& ray, float maxDistance = anyDistance, LayerMask mask = allLayers);
Hit sphereCast(Vec3 origin, float radius, Vec3 direction, float maxDistance = anyDistance, LayerMask mask = allLayers);
// All hits, the nearest first.
std::vector<Hit> rayCastAll(const Ray& ray, float maxDistance = anyDistance, LayerMask mask = allLayers);

bool checkSphere(Vec3 center, float radius, LayerMask mask = allLayers);
bool checkCapsule(Vec3 a, Vec3 b, float radius, LayerMask mask = allLayers);
// In order of creation.
std::vector<Collider*> overlapSphere(Vec3 center, float radius, LayerMask mask = allLayers);
