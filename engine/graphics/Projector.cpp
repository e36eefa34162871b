/*
 * Keeps a list of projectors and repeats the solid draw items in each one's box with that
 * projector's material. Constructor and destructor maintain the list. addDrawItems() puts the
 * matrix for the shader into values, and the new items only point to it, so a projector must
 * outlive them.
 */
#include "engine/graphics/Projector.h"

#include <algorithm>

#include "engine/base/PerRun.h"
#include "engine/math/Plane.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

namespace {
PerRun<std::vector<Projector*>> projectors;
}

Projector::Projector() { projectors->push_back(this); }
Projector::~Projector() { std::erase(*projectors, this); }

void Projector::addDrawItems(std::vector<DrawItem>& items) {
    static const PropertyId projection = propertyId("_Projection");
    // Counted beforehand, so that the copies added below aren't hit by the next projector in turn.
    const std::size_t count = items.size();
    for (Projector* const projector : *projectors) {
        if (!projector->isActiveAndEnabled() || !projector->material) continue;
        const float height = projector->orthographicSize, width = height * projector->aspect;
        const Transform& place = projector->transform();
        const Matrix4 lens = orthographic(-width, width, -height, height, projector->nearClip, projector->farClip) *
                             viewMatrix(place.position(), place.rotation());
        // Brings the lens's range of -1 to 1 into 0 to 1: -1 * 0.5 + 0.5 = 0 and 1 * 0.5 + 0.5 =
        // 1.
        const Matrix4 toSlide = translation({0.5f, 0.5f, 0.5f}) * scaling({0.5f, 0.5f, 0.5f});
        projector->values.setMatrix(projection, toSlide * lens);
        const FrustumPlanes planes = frustumPlanes(lens);
        for (std::size_t i = 0; i < count; ++i) {
            const DrawItem& hit = items[i];
            const bool isSolid = hit.material && hit.material->renderQueue < 2500;
            // The mask is only asked for layers from 0 up, so items with a negative layer are
            // never ignored.
            const bool isIgnored = hit.layer >= 0 && (projector->ignoredLayers & maskOf(hit.layer));
            if (!isSolid || isIgnored || !overlaps(planes, hit.bounds)) continue;
            DrawItem projected = hit;
            projected.material = projector->material.get();
            projected.partBlock = &projector->values;
            items.push_back(projected);
        }
    }
}

void Projector::describe(TypeDescription<Projector>& type) {
    type.name("Projector")
        .base<Component>()
        .field("material", &Projector::material)
        .field("orthographicSize", &Projector::orthographicSize)
        .field("aspect", &Projector::aspect)
        .field("nearClip", &Projector::nearClip)
        .field("farClip", &Projector::farClip)
        .field("ignoredLayers", &Projector::ignoredLayers);
}
