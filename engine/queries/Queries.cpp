/*
 * Answers ray casts, sphere casts and overlap tests by going through one list of colliders in
 * order of creation. Two walks share the work: they drop a collider by mask and bounding sphere
 * first, then ask its exact shape, and hand what is met to a lambda. That lambda steers the walk,
 * by a new distance limit or by a stop. The public functions differ mainly in what it does: keep
 * the nearest, collect, or end at the first.
 */
#include "engine/queries/Queries.h"

#include <algorithm>

#include "engine/queries/ColliderWalk.h"

std::vector<Collider*>& ColliderWalk::all() {
    static std::vector<Collider*> colliders;
    return colliders;
}

template<class Met>
void ColliderWalk::cast(const Ray& ray, float radius, float maxDistance, LayerMask mask, const Met& met) {
    // Directions come in at any length, so the test below multiplies by this instead of dividing.
    const float squared = squaredLength(ray.direction);
    for (const Collider* const collider : all()) {
        if (!counts(*collider, mask)) continue;
        // most colliders are far beside the path, or behind its start
        const Sphere& bound = boundOf(*collider);
        const Vec3 way = bound.center - ray.origin;
        const float reach = bound.radius + radius, ahead = dot(way, ray.direction);
        const float away = squaredLength(way), near = reach * reach;
        // Compares squared distances from the line, scaled by `squared`. With direction (0, 0, 2),
        // way (3, 0, 4) and reach 2 it is 25 * 4 - 8 * 8 = 36 against 4 * 4 = 16: skipped, being 3
        // beside the path. A start within reach goes on to the exact test.
        if (away > near && (ahead < 0 || away * squared - ahead * ahead > near * squared)) continue;
        if (!collider->isAlive()) continue;
        if (const Contact contact = collider->cast(ray, radius, maxDistance)) maxDistance = met(*collider, contact);
    }
}

template<class Met>
void ColliderWalk::overlap(const Capsule& volume, LayerMask mask, const Met& met) {
    const Vec3 middle = (volume.a + volume.b) / 2;
    // The sphere around the whole capsule: ends 4 apart with radius 1 give 3.
    const float size = distance(volume.a, volume.b) / 2 + volume.radius;
    for (Collider* const collider : all()) {
        if (!counts(*collider, mask)) continue;
        const Sphere& bound = boundOf(*collider);
        const float reach = bound.radius + size;
        if (squaredLength(bound.center - middle) > reach * reach) continue;
        if (collider->isAlive() && collider->overlaps(volume) && met(*collider)) return;
    }
}

static Hit nearest(const Ray& ray, float radius, float maxDistance, LayerMask mask) {
    const Collider* first = nullptr;
    Contact best;
    ColliderWalk::cast(ray, radius, maxDistance, mask, [&](const Collider& collider, const Contact& contact) {
        // Strictly less, so at equal distance the older collider stays.
        if (!first || contact.distance < best.distance) {
            first = &collider;
            best = contact;
        }
        return best.distance;
    });
    return first ? ColliderWalk::hitOf(*first, best) : Hit();
}

Hit rayCast(const Ray& ray, float maxDistance, LayerMask mask) { return nearest(ray, 0, maxDistance, mask); }

Hit sphereCast(Vec3 origin, float radius, Vec3 direction, float maxDistance, LayerMask mask) {
    Ray path;
    path.origin = origin;
    path.direction = direction;  // however short
    return nearest(path, radius, maxDistance, mask);
}

std::vector<Hit> rayCastAll(const Ray& ray, float maxDistance, LayerMask mask) {
    std::vector<Hit> hits;
    ColliderWalk::cast(ray, 0, maxDistance, mask, [&](const Collider& collider, const Contact& contact) {
        hits.push_back(ColliderWalk::hitOf(collider, contact));
        // The limit stays as it was, since farther hits count too.
        return maxDistance;
    });
    // Stable, so hits at equal distance keep the order of creation.
    std::ranges::stable_sort(hits, {}, &Hit::distance);
    return hits;
}

// A capsule whose ends coincide is a sphere.
bool checkSphere(Vec3 center, float radius, LayerMask mask) { return checkCapsule(center, center, radius, mask); }

bool checkCapsule(Vec3 a, Vec3 b, float radius, LayerMask mask) {
    bool any = false;
    ColliderWalk::overlap({a, b, radius}, mask, [&](const Collider&) { return any = true; });
    return any;
}

std::vector<Collider*> overlapSphere(Vec3 center, float radius, LayerMask mask) {
    std::vector<Collider*> met;
    ColliderWalk::overlap({center, center, radius}, mask, [&](Collider& collider) {
        met.push_back(&collider);
        // Keeps the walk going to the last collider.
        return false;
    });
    return met;
}
