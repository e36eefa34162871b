// The names that the game and its shaders share, looked up once.
#pragma once
#include "engine/graphics/PropertySet.h"

namespace ShaderPropertyConstants {

// Being `inline`, each id is one variable for the whole program, however many files include the
// header. A global defined below the include may use it; one that gets here through a function in
// another file may run before the lookup.
inline const PropertyId kIntensity = propertyId("_Intensity");
inline const PropertyId kGlow = propertyId("_Glow");
inline const PropertyId kIsFadingIn = propertyId("_IsFadingIn");
inline const PropertyId kMainTex = propertyId("_MainTex");
// Four numbers by the usual `_ST` layout: scale in x and y, offset in z and w. setTextureScale of
// the block controllers sends a scale of 2 by 3 as (2, 3, 0, 0), so it also sets the offset to 0.
inline const PropertyId kMainTexScale = propertyId("_MainTex_ST");
inline const PropertyId kTileTex = propertyId("_TileTex");
// Separate from the texture itself: setting kTileTex leaves this value as it was.
inline const PropertyId kTileTexScale = propertyId("_TileTex_ST");
inline const PropertyId kAnimatedFadeOpacity = propertyId("_AnimatedFadeOpacity");
inline const PropertyId kRendererLightmapValue = propertyId("_RendererLightmapValue");
inline const PropertyId kColor = propertyId("_Color");
// The arena's spotlights look up this same name on their own, so a change of the name has to be
// made there too.
inline const PropertyId kTintColor = propertyId("_TintColor");
inline const PropertyId kApproxColor = propertyId("_ApproxColor");
inline const PropertyId kObjectPositionWS = propertyId("_ObjectPositionWS");
// Not the same property as `_Color`: a value set under one is not seen under the other, and the
// shader's own declaration decides which one counts.
inline const PropertyId kBASE_COLOR_PROP = propertyId("_BaseColor");
inline const PropertyId kRADIUS_PROP = propertyId("_Radius");
inline const PropertyId kFADE_IN_PROP = propertyId("_FadeIn");
inline const PropertyId kFADE_IN_DIR_PROP = propertyId("_FadeInDir");
inline const PropertyId kCull = propertyId("_Cull");
inline const PropertyId kUVMovement = propertyId("_UVMovement");
inline const PropertyId kUVWander = propertyId("_UVWander");
inline const PropertyId kLightmap = propertyId("_Lightmap");
inline const PropertyId kLightmapCoords = propertyId("_LightmapCoords");
// An id of its own: setting kLightmap does not carry the old texture over to this one, so whoever
// needs both has to set both.
inline const PropertyId kLightmapPrev = propertyId("_LightmapPrev");
inline const PropertyId kLightmapCoordsPrev = propertyId("_LightmapCoordsPrev");
inline const PropertyId kLightmapUpdateLerp = propertyId("_LightmapUpdateLerp");
inline const PropertyId kAnimLightDecalTexture = propertyId("_AnimLightDecalTexture");
inline const PropertyId kAnimLightDecalCoords = propertyId("_AnimLightDecalCoords");
inline const PropertyId kAnimLightDecalRotationRadians = propertyId("_AnimLightDecalRotationRadians");
inline const PropertyId kAnimLightDecalIntensity = propertyId("_AnimLightDecalIntensity");
inline const PropertyId kPlanarReflectionTexture = propertyId("_PlanarReflectionTexture");
inline const PropertyId kGlobalTerrainZoom = propertyId("_GlobalTerrainZoom");
inline const PropertyId kTerrainFarLODFade = propertyId("_TerrainFarLODFade");
// Constant and shader name differ here and in several lines below. The lookup goes by the text in
// quotes, so search the shaders for that and not for the constant.
inline const PropertyId kGlobalSunDir = propertyId("_GlobalSunDirection");
inline const PropertyId kWaterSunDir = propertyId("_WaterSunDirection");
// The words stand in another order in the shader's name.
inline const PropertyId kGlobalYScaledSunDir = propertyId("_GlobalSunYScaledDirection");
inline const PropertyId kGlobalDynamicShadowIntensity = propertyId("_GlobalDynamicShadowIntensity");
inline const PropertyId kGlobalAmbientLightIntensity = propertyId("_GlobalAmbientLightIntensity");
inline const PropertyId kGlobalAmbientLightOverride = propertyId("_GlobalAmbientLightingOverride");
inline const PropertyId kGlobalTerrainAmbientLightIntensity = propertyId("_GlobalTerrainAmbientLightIntensity");
inline const PropertyId kGlobalFoliageAmbientLightIntensity = propertyId("_GlobalFoliageAmbientLightIntensity");
inline const PropertyId kGlobalLightmapBoost = propertyId("_GlobalLightmapBoost");
inline const PropertyId kGlobalDim = propertyId("_GlobalDim");
// The underscores between the words are part of the name, unlike in most names above; without them
// the lookup would give a different property.
inline const PropertyId kShadowProjectionSubject = propertyId("_Shadow_Projection_Subject");
inline const PropertyId kShadowProjectionSubjectTop = propertyId("_Shadow_Projection_Subject_Top");
inline const PropertyId kShadowProjectionBallPos = propertyId("_Shadow_Projection_BallPos");
inline const PropertyId kCloudShadowTex = propertyId("_CloudShadowTex");
inline const PropertyId kCloudShadowIntensity = propertyId("_CloudShadowIntensity");
inline const PropertyId kCloudShadowScale = propertyId("_CloudShadowScale");
inline const PropertyId kCloudShadowBaseSpeed = propertyId("_CloudShadowBaseSpeed");
inline const PropertyId kCloudShadowWindSensitivity = propertyId("_CloudShadowWindSensitivity");
inline const PropertyId kGlobalWindDirection = propertyId("_GlobalWindDir");
inline const PropertyId kGlobalWindStrength = propertyId("_GlobalWindStrength");
inline const PropertyId kGlobalWindFrequencyMult = propertyId("_GlobalWindFreqMult");
// Strength in the constant, Intensity in the shader's name, while kGlobalWindStrength just above
// keeps the same word in both.
inline const PropertyId kGlobalRandomWindStrength = propertyId("_GlobalRandomWindIntensity");
inline const PropertyId kGlobalRandomWindFrequencyMult = propertyId("_GlobalRandomWindFreqMult");
inline const PropertyId kAnimatedUVPool_UI = propertyId("_Animated_UV_Pool_UI");

// For names that only become known while the game runs.
inline PropertyId getLazyPropertyID(std::string_view name) { return propertyId(name); }

}  // namespace ShaderPropertyConstants
