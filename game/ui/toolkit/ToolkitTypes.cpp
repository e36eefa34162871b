#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"
#include "game/ui/toolkit/AudioStateManager.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"
#include "game/ui/toolkit/ParticleAnimationAudioPlayer.h"
#include "game/ui/toolkit/RawImageAnimators.h"
#include "game/ui/toolkit/SceneObjectStateManager.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/toolkit/TavToggle.h"
#include "game/ui/toolkit/TavTweenManager.h"
#include "game/ui/toolkit/ToggleHelpers.h"
#include "game/ui/toolkit/UIGradient.h"
#include "game/ui/toolkit/UIMaterialSwitcher.h"
#include "game/ui/toolkit/UIShapes.h"
#include "game/ui/toolkit/VisibilityManager.h"

void registerToolkitTypes() {
    registerType<DelayedActionDispatcher>();
    registerType<TavTweenManager>();
    registerType<TavTweenManagerDelayedEvent>();
    registerType<VisibilityManager>();
    registerType<VisibilityZeroBehaviour>();
    registerType<TavButton>();
    registerType<SingleTouchButton>();
    registerType<TavToggle>();
    registerType<SetAllChildToggles>();
    registerType<FindParentToggleGroup>();
    registerType<ToggleRectSize>();
    registerType<ToggleStateParameterSetter>();
    registerType<ToggleGroupEventMessenger>();
    registerType<SceneObjectStateManager>();
    registerType<AnimationAudioPlayer>();
    registerType<AudioStateManager>();
    registerType<AudioStateBehaviour>();
    registerType<ParticleAnimationAudioPlayer>();
    registerType<RawImageUVScroller>();
    registerType<RawImageUVAnimator>();
    registerType<UIGradient>();
    registerType<UIMaterialSwitcher>();
    registerType<MeshRendererMaterialSwitcher>();
    registerType<UIParallelogram>();
    registerType<RoundedCornerHelper>();
}
