/*
 * Registers the tween members and their companions with the type system in a single call, one line
 * for each type.
 */
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/tweens/OnEnableTweens.h"
#include "game/ui/toolkit/tweens/SpawnedObjects.h"
#include "game/ui/toolkit/tweens/TavDoTextCharacterEffects.h"
#include "game/ui/toolkit/tweens/TweenMembers.h"

void registerTweenMemberTypes() {
    registerType<LoopTweenOnEnable>();
    registerType<TweenTransformOnEnable>();
    registerType<TweenTransformOnUpdate>();
    registerType<TweenCameraFOVOnEnable>();
    registerType<TweenLayoutElement>();
    registerType<TweenTextNumericalValue>();
    registerType<AnimateLayoutElement>();
    registerType<UISpawnedObjectDestination>();
    registerType<UISpawnedObjectOrigin>();
    registerType<TemplateInstantiator>();
    // The effect structs that this component holds have no line of their own here; its `describe`
    // names the fields that contain them.
    registerType<TavDoTextCharacterEffects>();
    registerType<TavDoMoveTransform>();
    registerType<TavDoRotate>();
    registerType<TavDoRotateWorldSpace>();
    registerType<TavDoScale>();
    registerType<TavDoPivot>();
    registerType<TavDoRectTransform>();
    registerType<TavDoLayoutElement>();
    registerType<TavDoFade>();
    registerType<TavDoRawImageUV>();
    registerType<TavDoVariableExpandCollapse>();
    // This and `TavDoTextColor` share the base `TavColorTween`, which gives itself no name in its
    // `describe` and isn't registered here.
    registerType<TavDoImageColor>();
    registerType<TavDoTextColor>();
}
