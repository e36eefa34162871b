// The fog of a room.
#pragma once
#include <memory>
#include <vector>

#include "engine/graphics/SceneLighting.h"

// Only Override reaches the shaders as 0 in the last packed number; the other three all give 1.
enum class FogHeightType { None, Multiply, Add, Override };
void describe(EnumDescription<FogHeightType>& type);

struct FogSettings {
    static void describe(TypeDescription<FogSettings>& type);
    bool fogEnabled = false;
    FogMode fogMode = FogMode::Linear;
    Color fogTint = Color::white();
    float fogStartDistance = 200, fogEndDistance = 2300;
    FogHeightType fogHeightType = FogHeightType::None;
    float fogHeightFactor = 0, fogStartHeight = -100, fogEndHeight = 0;
    std::vector<std::shared_ptr<Material>> unlitFogMaterials;

    // Replaces the fog of the whole scene, so of two rooms that apply theirs the last one counts.
    void applySettings() const;
    Vec4 getFogParams() const;
    Vec4 getFogHeightPacked() const;
    static FogSettings getCurrentFogSettings();  // without the kind of height fog
};
