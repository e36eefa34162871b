/*
 * Holds the sky and the fog of the scene and turns them into what drawing needs: a keyword and two
 * global properties for the fog, and one more draw item for the sky.
 */
#include "engine/graphics/SceneLighting.h"

#include <algorithm>

#include "engine/base/PerRun.h"
#include "engine/graphics/Drawing.h"
#include "engine/types/TypeDescription.h"

namespace {

PerRun<SceneLighting> lighting;

// Covers the view; sky shaders put it at the far end, in clip space.
const Mesh& skyMesh() {
    static const Mesh mesh = [] {
        Mesh quad("Sky");
        quad.vertices = {{-1, -1, 1}, {-1, 1, 1}, {1, 1, 1}, {1, -1, 1}};
        quad.uvs[0] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        quad.triangles() = {0, 1, 2, 0, 2, 3};
        quad.apply();
        return quad;
    }();
    return mesh;
}

}  // namespace

SceneLighting& sceneLighting() { return *lighting; }

void sendFog() {
    static const PropertyId color = propertyId("_FogColor"), range = propertyId("_FogRange");
    const Fog& fog = lighting->fog;
    // Set in both cases, as the shaders would otherwise keep the fog after it was switched off.
    setGlobalKeyword("_FOG", fog.on);
    if (!fog.on) return;
    globalProperties().setColor(color, fog.color);
    // Shaders get the inverse length: 0 to 300 gives 1/300, and an end at or before the start
    // counts as 0.001, which gives 1000. Modes are sent from 0, so Linear is 0.
    const float length = std::max(0.001f, fog.end - fog.start);
    globalProperties().setVector(range, {fog.start, 1 / length, fog.density, static_cast<float>(fog.mode) - 1});
}

void addSkybox(std::vector<DrawItem>& items) {
    if (lighting->skybox) items.push_back({.mesh = &skyMesh(), .material = lighting->skybox.get(), .layer = -1});
}

void describe(EnumDescription<FogMode>& type) {
    type.value("Linear", FogMode::Linear)
        .value("Exponential", FogMode::Exponential)
        .value("ExponentialSquared", FogMode::ExponentialSquared);
}
