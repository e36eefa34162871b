#include "game/ui/toolkit/ToolkitTypes.h"

#include "engine/base/TypeDescription.h"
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
    registerTypes<DelayedActionDispatcher, TavTweenManager, TavTweenManagerDelayedEvent, VisibilityManager,
                  VisibilityZeroBehaviour>();
    registerTypes<TavButton, SingleTouchButton, TavToggle, SetAllChildToggles, FindParentToggleGroup, ToggleRectSize,
                  ToggleStateParameterSetter, ToggleGroupEventMessenger>();
    registerTypes<SceneObjectStateManager>();
    registerTypes<AnimationAudioPlayer, AudioStateManager, AudioStateBehaviour, ParticleAnimationAudioPlayer>();
    registerTypes<RawImageUVScroller, RawImageUVAnimator, UIGradient, UIMaterialSwitcher, MeshRendererMaterialSwitcher,
                  UIParallelogram, RoundedCornerHelper>();
}
