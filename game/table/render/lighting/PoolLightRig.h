// The lamp and the surrounding light of a table: hands them to the shaders when the table is loaded. They stay in force
// until the next rig comes.
#pragma once
#include "engine/graphics/Texture.h"
#include "engine/scene/Component.h"
#include "game/table/render/lighting/RoomRecords.h"

struct LightRigIntensity {
    static void describe(TypeDescription<LightRigIntensity>& type);
    float normalIntensity = 1, overheadIntensity = 1;
    float getMultFactor() const { return normalIntensity - overheadIntensity; }
    float getAddFactor() const { return overheadIntensity; }
};

// What both generations of rigs have in common.
class BaseLightRig : public Component {
public:
    static void describe(TypeDescription<BaseLightRig>& type);

    std::shared_ptr<PoolEnvironmentLightingSetup> data;
    Color ambientGradient0 = Color::black(), ambientGradient1 = Color::black(), ambientGradient2 = Color::black();
    float ambientIntensity = 1;
    float exposure = 1;  // of the whole picture
    LightRigIntensity ballReflections, environmentReflections, environmentSpecular;
    std::shared_ptr<Texture> fillIBLTexture;
    float fillIBLRotation = 0.5f;

    void applyEnvironmentSettings(bool isEditor = false);
    bool environmentSettingsApplied() const { return isApplied; }
    const FogSettings& originalFog() const { return fogBefore; }  // from before the rig's own

protected:
    virtual void applyLightSettings() = 0;
    void sendIntensities() const;
    static void sendSpotlight(const TableSpotlightSettings& spotlight);

private:
    FogSettings fogBefore;
    bool isApplied = false;
};

// Needs `data` for all but the ambient light.
class PoolLightRig : public BaseLightRig {
public:
    static void describe(TypeDescription<PoolLightRig>& type);

private:
    void applyLightSettings() override;
};

// Has a spotlight with a shape, and fixed values where there is none.
class PoolLightRigV2 : public BaseLightRig {
public:
    static void describe(TypeDescription<PoolLightRigV2>& type);
    std::shared_ptr<TableSpotlightSettingsV2> tableSpotlightSettings;

private:
    void applyLightSettings() override;
};
