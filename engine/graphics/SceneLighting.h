// What surrounds the scene: the sky behind everything, and fog.
#pragma once
#include <memory>
#include <vector>

#include "engine/graphics/Material.h"

struct DrawItem;

enum class FogMode { Linear = 1, Exponential, ExponentialSquared };
void describe(EnumDescription<FogMode>& type);

struct Fog {
    bool on = false;
    FogMode mode = FogMode::Linear;
    Color color = Color::grey();
    float start = 0, end = 300, density = 0.01f;
    bool operator==(const Fog&) const = default;
};

struct SceneLighting {
    std::shared_ptr<Material> skybox;  // none: the camera's background
    Fog fog;
};

SceneLighting& sceneLighting();

// Hands the fog to the shaders.
void sendFog();
// For cameras that clear with the sky.
void addSkybox(std::vector<DrawItem>& items);
