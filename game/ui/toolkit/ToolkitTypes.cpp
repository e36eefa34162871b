/*
 * Registers the toolkit's component and behaviour types one by one, in a single function that
 * other code has to call. Each type is given as a template argument, which is why the header of
 * every one is included here.
 */
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"
#include "game/ui/toolkit/AnimatorHelpers.h"
#include "game/ui/toolkit/AnimatorParameterSetter.h"
#include "game/ui/toolkit/AudioStateManager.h"
#include "game/ui/toolkit/CurrencyCounters.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"
#include "game/ui/toolkit/Messengers.h"
#include "game/ui/toolkit/NumberFormatters.h"
#include "game/ui/toolkit/ParticleAnimationAudioPlayer.h"
#include "game/ui/toolkit/RawImageAnimators.h"
#include "game/ui/toolkit/StateManagers.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/toolkit/TavToggle.h"
#include "game/ui/toolkit/TavTweenManager.h"
#include "game/ui/toolkit/ToggleHelpers.h"
#include "game/ui/toolkit/UIComponentDisabler.h"
#include "game/ui/toolkit/UIGradient.h"
#include "game/ui/toolkit/UIMaterialSwitcher.h"
#include "game/ui/toolkit/UIShapes.h"
#include "game/ui/toolkit/UiSounds.h"
#include "game/ui/toolkit/VisibilityManager.h"

// A class is not registered by having a describe(): in the toolkit's sources that function only
// fills in the description it is handed. A new type therefore needs its header above and its own
// line below.
void registerToolkitTypes() {
    registerType<AnimationAudioPlayer>();
    registerType<AnimatorParameterSetterChildBinder>();
    registerType<AnimatorLayerWeightSetter>();
    registerType<AnimatorLayerWeightToggle>();
    registerType<OscillateAnimatorFloat>();
    registerType<StateEnteredReporter>();
    registerType<AnimatorDisablerBehaviour>();
    registerType<DisableAnimatorBehaviour>();
    registerType<OffStateBehaviour>();
    registerType<OnStateEnteredIntRandomizer>();
    registerType<StateEnteredReporterBehaviour>();
    registerType<LegacyAnimationPlayer>();
    registerType<AnimationParticlePlayer>();
    registerType<AnimationParticlePlayer2>();
    registerType<AnimatorParameterSetter>();
    registerType<AudioStateManager>();
    registerType<AudioStateBehaviour>();
    registerType<CurrencyClone>();
    registerType<CurrencyUpdateManager>();
    registerType<DelayedActionDispatcher>();
    registerType<EventMessenger>();
    registerType<EnableDisableMessenger>();
    registerType<CascadeEventMessenger>();
    registerType<StateEnteredMessenger>();
    registerType<BooleanEventMessenger>();
    registerType<ClicksRequiredEventMessenger>();
    registerType<LoopedEventMessenger>();
    registerType<RateLimitedEventMessenger>();
    registerType<UIEventAnnouncer>();
    registerType<ParticleMessenger>();
    registerType<DynamicNumericStringFormatter>();
    registerType<NumericLabelFormatter>();
    registerType<ParticleAnimationAudioPlayer>();
    registerType<RawImageUVScroller>();
    registerType<RawImageUVAnimator>();
    registerType<SceneObjectStateManager>();
    registerType<CanvasStateManager>();
    registerType<BooleanEventStateManager>();
    registerType<ColorStateManager>();
    registerType<ImageStateManager>();
    // These two share TavButton.h. Their base PressableControl<Button> is named in the description
    // of TavButton and has no line here.
    registerType<TavButton>();
    registerType<SingleTouchButton>();
    registerType<TavToggle>();
    // TavTweenComponent has no line in this list: its description sets fields and operations but
    // no type name, as it serves as a base for others. The enums of the manager are described by
    // free functions and are not listed either.
    registerType<TavTweenManager>();
    registerType<TavTweenManagerDelayedEvent>();
    // The five types from here to ToggleGroupEventMessenger come from ToggleHelpers.h, so one
    // header can stand for several lines; a header's presence above does not show that all its
    // types are listed.
    registerType<SetAllChildToggles>();
    registerType<FindParentToggleGroup>();
    registerType<ToggleRectSize>();
    registerType<ToggleStateParameterSetter>();
    registerType<ToggleGroupEventMessenger>();
    registerType<UIComponentDisabler>();
    registerType<UIComponentDisablerMessenger>();
    registerType<UIComponentDisablerIgnore>();
    registerType<UIGradient>();
    registerType<UIMaterialSwitcher>();
    registerType<MeshRendererMaterialSwitcher>();
    registerType<UIParallelogram>();
    registerType<RoundedCornerHelper>();
    registerType<UiSounds>();
    registerType<VisibilityManager>();
    registerType<VisibilityZeroBehaviour>();
}
