#include "engine/graphics/SceneLighting.h"

#include "engine/base/PerRun.h"
#include "engine/base/TypeDescription.h"
#include "engine/graphics/Drawing.h"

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

void addSkybox(std::vector<DrawItem>& items) {
    if (lighting->skybox) items.push_back({.mesh = &skyMesh(), .material = lighting->skybox.get(), .layer = -1});
}

void describe(EnumDescription<FogMode>& type) {
    type.value("Linear", FogMode::Linear)
        .value("Exponential", FogMode::Exponential)
        .value("ExponentialSquared", FogMode::ExponentialSquared);
}
