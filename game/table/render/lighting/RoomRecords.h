// What a room asks for: of the cameras, of the lamp above its table, of fog and sky.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/table/render/lighting/FogSettings.h"

class ShaderVariantCollection;

struct AmbientLightSettings {
    static void describe(TypeDescription<AmbientLightSettings>& type);
    float ambientLighting = 0.5f, foliageAmbientLighting = 0.5f;
};

struct TableSpotlightSettings {
    static void describe(TypeDescription<TableSpotlightSettings>& type);
    Color color = Color::white();
    float intensity = 1.2375f, specularMultiplier = 1, cutoff = 0.753786f, Q = 4.35f;
};

// Also says how far the light reaches along and across the table, and from how high it comes.
struct TableSpotlightSettingsV2 : TableSpotlightSettings {
    static void describe(TypeDescription<TableSpotlightSettingsV2>& type);
    float scaleX = 0.7f, scaleZ = 1, spotlightElevation = 2;
};

struct PoolEnvironmentLightingSetup {
    static void describe(TypeDescription<PoolEnvironmentLightingSetup>& type);
    std::shared_ptr<Material> Skybox;
    std::shared_ptr<TableSpotlightSettings> tableSpotlightSettings;
    AmbientLightSettings ambientSettings;
    FogSettings fogSettings;
    void applyFogSettings() const { fogSettings.applySettings(); }
};

struct PoolRoomCameraSetup {
    static void describe(TypeDescription<PoolRoomCameraSetup>& type);
    float farClip3D = 25, farClip2D = 10;
    bool startIn3DView = true, depthTextureMode = false;
};

struct PoolRoomSetup {
    static void describe(TypeDescription<PoolRoomSetup>& type);
    std::string rootFolderName;
    std::shared_ptr<PoolEnvironmentLightingSetup> environmentLighting;
    PoolRoomCameraSetup CameraSetup;
};
