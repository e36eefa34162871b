/*
 * Registers the fields of the room records with the type description, each under a text key paired
 * with a pointer to its member. The records are nested: a room setup leads to its lighting setup,
 * which leads to the lamp, the ambient light and the fog. Ambient light and camera, which other
 * records hold by value, register no type name, while those reached through shared pointers do.
 */
#include "game/table/render/lighting/RoomRecords.h"

#include "engine/types/TypeDescription.h"

void AmbientLightSettings::describe(TypeDescription<AmbientLightSettings>& type) {
    type.field("ambientLighting", &AmbientLightSettings::ambientLighting)
        .field("foliageAmbientLighting", &AmbientLightSettings::foliageAmbientLighting);
}
void TableSpotlightSettings::describe(TypeDescription<TableSpotlightSettings>& type) {
    type.name("TableSpotlightSettings")
        .field("color", &TableSpotlightSettings::color)
        .field("intensity", &TableSpotlightSettings::intensity)
        .field("specularMultiplier", &TableSpotlightSettings::specularMultiplier)
        .field("cutoff", &TableSpotlightSettings::cutoff)
        .field("Q", &TableSpotlightSettings::Q);
}
// The base call brings in the five lamp fields registered above, so only the shape of the light is
// listed here.
void TableSpotlightSettingsV2::describe(TypeDescription<TableSpotlightSettingsV2>& type) {
    type.name("TableSpotlightSettingsV2")
        .base<TableSpotlightSettings>()
        .field("scaleX", &TableSpotlightSettingsV2::scaleX)
        .field("scaleZ", &TableSpotlightSettingsV2::scaleZ)
        .field("spotlightElevation", &TableSpotlightSettingsV2::spotlightElevation);
}
// The keys follow the spelling of the members, capitals included: "Skybox" here and "CameraSetup"
// below. A key is a string of its own, so renaming a member leaves it unchanged.
void PoolEnvironmentLightingSetup::describe(TypeDescription<PoolEnvironmentLightingSetup>& type) {
    type.name("PoolEnvironmentLightingSetup")
        .field("Skybox", &PoolEnvironmentLightingSetup::Skybox)
        .field("tableSpotlightSettings", &PoolEnvironmentLightingSetup::tableSpotlightSettings)
        .field("ambientSettings", &PoolEnvironmentLightingSetup::ambientSettings)
        .field("fogSettings", &PoolEnvironmentLightingSetup::fogSettings);
}
void PoolRoomCameraSetup::describe(TypeDescription<PoolRoomCameraSetup>& type) {
    type.field("farClip3D", &PoolRoomCameraSetup::farClip3D)
        .field("farClip2D", &PoolRoomCameraSetup::farClip2D)
        .field("startIn3DView", &PoolRoomCameraSetup::startIn3DView)
        .field("depthTextureMode", &PoolRoomCameraSetup::depthTextureMode);
}
void PoolRoomSetup::describe(TypeDescription<PoolRoomSetup>& type) {
    type.name("PoolRoomSetup")
        .field("rootFolderName", &PoolRoomSetup::rootFolderName)
        .field("environmentLighting", &PoolRoomSetup::environmentLighting)
        .field("CameraSetup", &PoolRoomSetup::CameraSetup);
}
