/*
 * Writes a light rig's settings into the global shader properties. applyEnvironmentSettings is the
 * entry point: it sets skybox and fog from data, lets the rig send its spotlight through
 * applyLightSettings, then sends fill light, ambient colours and exposure. The two rigs share
 * sendIntensities and sendSpotlight and differ in where the spotlight comes from: PoolLightRig
 * reads it from data, PoolLightRigV2 from its own field.
 */
#include "game/table/render/lighting/PoolLightRig.h"

#include "engine/types/TypeDescription.h"
#include "game/table/render/quality/PoolRenderManager.h"

namespace {

const PropertyId spotColor = propertyId("_PoolTableSpotColor"), attenuation = propertyId("_PoolTableAttenValues"),
                 shape = propertyId("_PoolTableDirValues"), specular = propertyId("_GlobalSpecularSettings"),
                 reflection = propertyId("_GlobalReflectionSettings"), fill = propertyId("_Global_Fill_IBL"),
                 fillRotation = propertyId("_Global_Fill_IBL_Rotation"), exposureId = propertyId("_Exposure");
// The index matches the gradient colour whose step is stored there.
const PropertyId ambient[] = {propertyId("_GlobalAmbientLight0"), propertyId("_GlobalAmbientLight1"),
                              propertyId("_GlobalAmbientLight2")};

}  // namespace

void BaseLightRig::applyEnvironmentSettings(bool isEditor) {
    if (data) {
        sceneLighting().skybox = data->Skybox;
        // The current fog must be saved before the next line replaces it.
        fogBefore = FogSettings::getCurrentFogSettings();
        data->applyFogSettings();
    }
    applyLightSettings();

    PropertySet& globals = globalProperties();
    // Without a texture of its own, the rig leaves the previous fill texture in place; the
    // rotation is sent either way.
    if (fillIBLTexture) globals.setTexture(fill, fillIBLTexture);
    globals.setFloat(fillRotation, fillIBLRotation);
    // The shaders add the steps from one colour to the next.
    Color before = {0, 0, 0, 0};
    const Color gradient[] = {ambientGradient0, ambientGradient1, ambientGradient2};
    for (int i = 0; i < 3; ++i) {
        // The intensity scales the difference, while before keeps the unscaled colour. Reds of
        // 0.2, 0.5 and 0.4 with intensity 2 give steps of 0.4, 0.6 and -0.2, which add up to 0.4,
        // 1.0 and 0.8. A step may therefore be negative and must not be clamped.
        const Color step = (gradient[i] - before) * ambientIntensity;
        globals.setVector(ambient[i], {step.r, step.g, step.b, 0});
        before = gradient[i];
    }
    globals.setFloat(exposureId, exposure);
    if (isEditor) PoolRenderManager::setCameraState(true);
    isApplied = true;
}

void BaseLightRig::sendIntensities() const {
    globalProperties().setVector(specular,
                                 {environmentSpecular.getMultFactor(), environmentSpecular.getAddFactor(), 0, 1});
    // Environment factors go in the first two components, those of the balls in the last two.
    globalProperties().setVector(reflection,
                                 {environmentReflections.getMultFactor(), environmentReflections.getAddFactor(),
                                  ballReflections.getMultFactor(), ballReflections.getAddFactor()});
}

void BaseLightRig::sendSpotlight(const TableSpotlightSettings& spotlight) {
    const Color color = spotlight.color;
    // The colour's own alpha is not used; the shaders receive 1.
    globalProperties().setVector(spotColor, {color.r, color.g, color.b, 1});
    globalProperties().setVector(attenuation,
                                 {spotlight.intensity, spotlight.specularMultiplier, spotlight.cutoff, spotlight.Q});
}

// Without data nothing is sent, not even the intensities. If only the spotlight settings are
// missing, the spotlight globals keep their earlier values.
void PoolLightRig::applyLightSettings() {
    if (!data) return;
    sendIntensities();
    if (data->tableSpotlightSettings) sendSpotlight(*data->tableSpotlightSettings);
}

// Works without data. A rig without spotlight settings gets the defaults of
// TableSpotlightSettingsV2 with an intensity of 1.75.
void PoolLightRigV2::applyLightSettings() {
    TableSpotlightSettingsV2 fallback;
    fallback.intensity = 1.75f;
    const TableSpotlightSettingsV2& spotlight = tableSpotlightSettings ? *tableSpotlightSettings : fallback;
    sendIntensities();
    sendSpotlight(spotlight);
    // Only this rig writes the shape; PoolLightRig leaves it as it is.
    globalProperties().setVector(shape, {spotlight.scaleX, spotlight.scaleZ, spotlight.spotlightElevation, 1});
}

void LightRigIntensity::describe(TypeDescription<LightRigIntensity>& type) {
    type.field("normalIntensity", &LightRigIntensity::normalIntensity)
        .field("overheadIntensity", &LightRigIntensity::overheadIntensity);
}
void BaseLightRig::describe(TypeDescription<BaseLightRig>& type) {
    type.base<Component>()
        .field("data", &BaseLightRig::data)
        .field("ambientGradient0", &BaseLightRig::ambientGradient0)
        .field("ambientGradient1", &BaseLightRig::ambientGradient1)
        .field("ambientGradient2", &BaseLightRig::ambientGradient2)
        .field("ambientIntensity", &BaseLightRig::ambientIntensity)
        .field("exposure", &BaseLightRig::exposure)
        .field("ballReflections", &BaseLightRig::ballReflections)
        .field("environmentReflections", &BaseLightRig::environmentReflections)
        .field("environmentSpecular", &BaseLightRig::environmentSpecular)
        .field("fillIBLTexture", &BaseLightRig::fillIBLTexture)
        .field("fillIBLRotation", &BaseLightRig::fillIBLRotation);
}
// Adds no fields, since its spotlight is part of data.
void PoolLightRig::describe(TypeDescription<PoolLightRig>& type) { type.name("PoolLightRig").base<BaseLightRig>(); }
void PoolLightRigV2::describe(TypeDescription<PoolLightRigV2>& type) {
    type.name("PoolLightRigV2")
        .base<BaseLightRig>()
        .field("tableSpotlightSettings", &PoolLightRigV2::tableSpotlightSettings);
}
