/*
 * Hands the toolkit's component classes to the engine's type registry, one registerType call for
 * each class. The classes come from the seven component headers included here, and the calls
 * follow roughly the order of those headers. Nothing is returned or kept in this code.
 */
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/components/ImageHelpers.h"
#include "game/ui/toolkit/components/ItemCards.h"
#include "game/ui/toolkit/components/Proximity.h"
#include "game/ui/toolkit/components/RectTrackers.h"
#include "game/ui/toolkit/components/SceneHelpers.h"
#include "game/ui/toolkit/components/Screenshots.h"
#include "game/ui/toolkit/components/TextHelpers.h"

// A class gets in by its own line alone. Nothing here searches for components, so a new one in
// these headers stays out of this list until a line is added for it.
void registerComponentsTypes() {
    registerType<SwingCurlIndicator>();
    registerType<ImageBinder>();
    registerType<ImageFillToAnchor>();
    registerType<ImageSwapper>();
    registerType<SpriteAspectRatioSetter>();
    registerType<SimpleImageColorSetter>();
    registerType<ParticleController>();
    registerType<ParticleShapeSpriteSetter>();
    registerType<ParticleEmmisionRateSetter>();
    registerType<InventoryItemBasic>();
    registerType<PoolInventoryItemCue>();
    registerType<TransformProximityAction>();
    // This marker describes no fields, yet it is listed like the others, because scaled elements
    // look it up by its type.
    registerType<TransformProximityScaleTarget>();
    registerType<TransformProximityScale>();
    registerType<AlignToCamera>();
    registerType<AlignToTarget>();
    // The shared base AnchorSetter has no line of its own: its describe gives no name, and the two
    // classes here refer to it as their base.
    registerType<AnchorOnAwake>();
    registerType<AnchorOnEnable>();
    registerType<RectLookAtTarget>();
    registerType<RectLookAtWorldPosition>();
    registerType<RectOverlapTarget>();
    registerType<RectOverlapEvent>();
    registerType<MatchRectPosition>();
    registerType<SnapToPointerLocation>();
    registerType<OpposeParentZRotation>();
    registerType<RectSizeToParticleSystem>();
    registerType<CameraRenderRateLimiter>();
    registerType<UISceneLoader>();
    registerType<DestroyIfGameScene>();
    registerType<LayerSetter>();
    registerType<RuntimeObjectName>();
    registerType<UINote>();
    registerType<RectClipWebFix>();
    registerType<ScreenshotToImage>();
    registerType<SimpleScreenshot>();
    registerType<AnimateTextValues>();
    registerType<AnimateTextOffset>();
    registerType<CircularText>();
    registerType<TextBalancedWrap>();
    registerType<TextValueSizeFitter>();
    registerType<TextValueRelay>();
    registerType<MatchTextValue>();
    registerType<TextValueChangedParameterSetter>();
    registerType<AnimateTextCharacters>();
    registerType<TextColorSetter>();
}
