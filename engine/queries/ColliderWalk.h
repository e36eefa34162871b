// The walk over all colliders that every query makes.
#pragma once
#include <vector>

#include "engine/queries/Collider.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Transform.h"

class ColliderWalk {
public:
    // In order of creation, with those that are switched off and those of templates.
    static std::vector<Collider*>& all();

    static Hit hitOf(const Collider& collider, const Contact& contact) {
        if (!contact) return {};
        return {const_cast<Collider*>(&collider), contact.point, contact.normal, contact.distance};
    }

    // Calls `met` with each contact; it answers how far the cast still needs to look.
    template<class Met>
    static void cast(const Ray& ray, float radius, float maxDistance, LayerMask mask, const Met& met);
    // Until `met` answers true.
    template<class Met>
    static void overlap(const Capsule& volume, LayerMask mask, const Met& met);

private:
    static bool counts(const Collider& collider, LayerMask mask) {
        const Object& object = collider.object();
        return object.isActive() && collider.enabled() && (maskOf(object.layer) & mask);
    }
    static const Sphere& boundOf(const Collider& collider) {
        const Transform& place = collider.object().transform();
        if (collider.boundOf != &place || collider.boundVersion != place.version()) collider.updateBound();
        return collider.knownBound;
    }
};
