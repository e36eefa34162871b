/*
 * Keeps a list of probes and answers which one counts at a given place. Constructor and destructor
 * maintain the list, and valuesAt() searches it from end to end at each call. The type
 * descriptions of probes and lights stand here too.
 */
#include "engine/graphics/ReflectionProbe.h"

#include <algorithm>

#include "engine/base/PerRun.h"
#include "engine/graphics/Light.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

namespace {
PerRun<std::vector<ReflectionProbe*>> probes;
}

ReflectionProbe::ReflectionProbe() { probes->push_back(this); }
ReflectionProbe::~ReflectionProbe() { std::erase(*probes, this); }

// The result belongs to the probe and must not be kept beyond its life. It is filled anew at each
// call, so changes to texture or intensity show at the next one.
const PropertySet* ReflectionProbe::valuesAt(Vec3 place) {
    static const PropertyId cube = propertyId("_ReflectionCube"), strength = propertyId("_ReflectionIntensity");
    ReflectionProbe* nearest = nullptr;
    float least = 0;
    for (ReflectionProbe* const probe : *probes) {
        if (!probe->isActiveAndEnabled() || !probe->texture) continue;
        const float distance = squaredLength(probe->transform().position() - place);
        // Squared lengths keep the order of the distances without a root: 3 and 5 units compare as
        // 9 and 25. At equal distance the probe earlier in the list wins.
        if (nearest && distance >= least) continue;
        nearest = probe;
        least = distance;
    }
    if (!nearest) return nullptr;
    nearest->values.setTexture(cube, nearest->texture);
    nearest->values.setFloat(strength, nearest->intensity);
    return &nearest->values;
}

void ReflectionProbe::describe(TypeDescription<ReflectionProbe>& type) {
    type.name("ReflectionProbe")
        .base<Component>()
        .field("texture", &ReflectionProbe::texture)
        .field("intensity", &ReflectionProbe::intensity)
        .operation("renderProbe", &ReflectionProbe::renderProbe);
}

void describe(EnumDescription<LightType>& type) {
    type.value("Directional", LightType::Directional).value("Point", LightType::Point).value("Spot", LightType::Spot);
}

void Light::describe(TypeDescription<Light>& type) {
    type.name("Light")
        .base<Component>()
        .field("type", &Light::type)
        .field("color", &Light::color)
        .field("intensity", &Light::intensity)
        .field("range", &Light::range)
        .field("spotAngle", &Light::spotAngle);
}
