/*
 * Connects animators with the components around them, in both directions. Some components write
 * layer weights or parameters into an animator, mostly when a watched value changes rather than
 * each frame. The behaviours go the other way: when a state is entered or left, they look on the
 * animator's own object for a setter, messenger or reporter and skip what isn't there. The players
 * start clips and particles, by direct calls or by a flag that an animation switches.
 */
#include "game/ui/toolkit/AnimatorHelpers.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/ParticleSystem.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/SceneObjectExtensions.h"
#include "game/ui/toolkit/Messengers.h"
#include "game/ui/toolkit/ToolkitUtil.h"
#include "game/ui/toolkit/UIComponentDisabler.h"
#include "game/ui/toolkit/VisibilityManager.h"

static void setWeightOf(Animator& animator, const std::string& layerName, float weight) {
    // A name that the animator doesn't have gives a negative index and is passed over, so one list
    // of names can serve animators with different layers.
    if (const int layer = animator.layerIndex(layerName); layer >= 0) animator.setLayerWeight(layer, weight);
}

void AnimatorParameterSetterChildBinder::describe(TypeDescription<AnimatorParameterSetterChildBinder>& type) {
    type.name("AnimatorParameterSetterChildBinder")
        .base<Component>()
        .field("animatorParameterSetter", &AnimatorParameterSetterChildBinder::animatorParameterSetter);
}

void AnimatorParameterSetterChildBinder::onWake() {
    // Looked up once, on waking: an animator that is added below later isn't picked up.
    auto* const childAnimator = getComponentInChildren<Animator>();
    if (animatorParameterSetter && childAnimator) animatorParameterSetter->SetAnimator(childAnimator);
}

void AnimatorLayerWeightSetter::describe(TypeDescription<AnimatorLayerWeightSetter>& type) {
    type.name("AnimatorLayerWeightSetter")
        .base<AnimatorParameterBase>()
        .field("setLayerNamed", &AnimatorLayerWeightSetter::setLayerNamed)
        .field("watchIntNamed", &AnimatorLayerWeightSetter::watchIntNamed)
        .field("setWeightWhenIntIs", &AnimatorLayerWeightSetter::setWeightWhenIntIs);
}

void AnimatorLayerWeightSetter::onFrame() {
    const int value = getInteger(watchIntNamed);
    // The order matters: without an animator the value isn't remembered, so the weight is still
    // set in the first frame that has one. `lastIntValue` starts empty and thus differs from every
    // int, 0 included. With `setWeightWhenIntIs` at 2, going from 1 to 2 sets the weight 1, and
    // from 2 to 3 sets 0.
    if (!drivenAnimator() || std::exchange(lastIntValue, value) == value) return;
    setWeightOf(*drivenAnimator(), setLayerNamed, value == setWeightWhenIntIs ? 1 : 0);
}

void AnimatorLayerWeightToggle::describe(TypeDescription<AnimatorLayerWeightToggle>& type) {
    type.name("AnimatorLayerWeightToggle")
        .base<Component>()
        .field("animator", &AnimatorLayerWeightToggle::animator)
        .field("layerNames", &AnimatorLayerWeightToggle::layerNames);
}

void AnimatorLayerWeightToggle::setWeights(float weight) {
    if (!animator) return;
    for (const std::string& name : layerNames) setWeightOf(*animator, name, weight);
}

void OscillateAnimatorFloat::describe(TypeDescription<OscillateAnimatorFloat>& type) {
    type.name("OscillateAnimatorFloat")
        .base<AnimatorParameterBase>()
        .field("oscillate", &OscillateAnimatorFloat::oscillate)
        .field("minValue", &OscillateAnimatorFloat::minValue)
        .field("maxValue", &OscillateAnimatorFloat::maxValue)
        .field("seconds", &OscillateAnimatorFloat::seconds)
        .field("floatName", &OscillateAnimatorFloat::floatName);
}

void OscillateAnimatorFloat::onFrame() {
    // The exchange comes first so that it also runs while `oscillate` is false; that is what arms
    // the next turn to true. In between, the float keeps the one value it was given.
    if (std::exchange(lastOscillate, oscillate) || !oscillate) return;
    // Half the span, used both to find the middle and as the swing around it: for 2 to 6 it is 2,
    // so a sine of 0.5 gives 2 + 2 + 1 = 5.
    const float range = (maxValue - minValue) / 2;
    setFloat(floatName, minValue + range + range * static_cast<float>(std::sin(gameClock().time() * 3.3333 * seconds)));
}

void StateEnteredReporter::describe(TypeDescription<StateEnteredReporter>& type) {
    type.name("StateEnteredReporter")
        .base<Component>()
        .field("reportInsteadTo", &StateEnteredReporter::reportInsteadTo)
        .operation("StateChanged", &StateEnteredReporter::StateChanged);
}

void StateEnteredReporter::StateChanged(const std::string& name) {
    currentState = name;
    // Each reporter on the way notes the state, but only the last one tells its direct children.
    // The references must not form a circle, or the call would never end.
    if (reportInsteadTo) return reportInsteadTo->StateChanged(name);
    for (auto* const messenger : GetComponentsInDirectChildren<StateEnteredMessenger>(object()))
        messenger->StateChanged(name);
}

// ---- behaviours of states ----

void AnimatorDisablerBehaviour::describe(TypeDescription<AnimatorDisablerBehaviour>& type) {
    type.name("AnimatorDisablerBehaviour").base<StateBehaviour>();
}

void AnimatorDisablerBehaviour::entered(Animator& animator) {
    // Only asks the setter; on an object without one the animator stays on.
    if (auto* const setter = animator.getComponent<AnimatorParameterSetter>()) setter->RequestDisableAnimator();
}

void DisableAnimatorBehaviour::describe(TypeDescription<DisableAnimatorBehaviour>& type) {
    type.name("DisableAnimatorBehaviour").base<StateBehaviour>();
}

void OffStateBehaviour::describe(TypeDescription<OffStateBehaviour>& type) {
    type.name("OffStateBehaviour").base<StateBehaviour>();
}

void OffStateBehaviour::entered(Animator& animator) {
    auto* const setter = animator.getComponent<AnimatorParameterSetter>();
    if (setter) setter->OnDisableComponents();
    if (auto* const messenger = animator.getComponent<UIComponentDisablerMessenger>()) messenger->OnDisableComponents();
    // A view that starts hidden has not been counted as visible yet, so there is nothing to take
    // back. After the first exit each entry undoes the increment of the exit before it: the count
    // goes 0, then 1 on leaving, then 0 on coming back.
    if (!firstEntry && setter && setter->visibilityManager) setter->visibilityManager->DecrementVisible();
}

void OffStateBehaviour::exited(Animator& animator) {
    // Cleared on leaving, not on entering, so that a decrement can only follow an increment.
    firstEntry = false;
    auto* const setter = animator.getComponent<AnimatorParameterSetter>();
    if (setter) setter->OnEnableComponents();
    if (auto* const messenger = animator.getComponent<UIComponentDisablerMessenger>()) messenger->OnEnableComponents();
    if (setter && setter->visibilityManager) setter->visibilityManager->IncrementVisible();
}

void OnStateEnteredIntRandomizer::describe(TypeDescription<OnStateEnteredIntRandomizer>& type) {
    type.name("OnStateEnteredIntRandomizer")
        .base<StateBehaviour>()
        .field("minValue", &OnStateEnteredIntRandomizer::minValue)
        .field("maxValue", &OnStateEnteredIntRandomizer::maxValue)
        .field("intName", &OnStateEnteredIntRandomizer::intName);
}

void OnStateEnteredIntRandomizer::machineEntered(Animator& animator) {
    // The last value is kept here and not read from the animator, so other writers of the int
    // don't affect the choice. The initial 0 lies outside the default range of 1 to 3 and rules
    // out none of its values.
    previousValue = randomOtherThan(previousValue, minValue, maxValue + 1);
    animator.setInt(intName, previousValue);
}

void StateEnteredReporterBehaviour::describe(TypeDescription<StateEnteredReporterBehaviour>& type) {
    type.name("StateEnteredReporterBehaviour")
        .base<StateBehaviour>()
        .field("stateName", &StateEnteredReporterBehaviour::stateName);
}

void StateEnteredReporterBehaviour::entered(Animator& animator) {
    if (auto* const reporter = animator.getComponent<StateEnteredReporter>()) reporter->StateChanged(stateName);
}

// ---- players ----

void describe(EnumDescription<AnimationStartState>& type) {
    type.value("StartOff", AnimationStartState::StartOff)
        .value("AutoOn", AnimationStartState::AutoOn)
        .value("StartOn", AnimationStartState::StartOn);
}

void LegacyAnimationPlayer::describe(TypeDescription<LegacyAnimationPlayer>& type) {
    type.name("LegacyAnimationPlayer")
        .base<Component>()
        .field("startBehavior", &LegacyAnimationPlayer::startBehavior)
        .field("animationComponent", &LegacyAnimationPlayer::animationComponent)
        .field("off", &LegacyAnimationPlayer::off)
        .field("on", &LegacyAnimationPlayer::on)
        .field("press", &LegacyAnimationPlayer::press)
        .field("refresh", &LegacyAnimationPlayer::refresh)
        .field("release", &LegacyAnimationPlayer::release)
        .field("toggle", &LegacyAnimationPlayer::toggle)
        .field("turnOff", &LegacyAnimationPlayer::turnOff)
        .field("turnOn", &LegacyAnimationPlayer::turnOn)
        .field("aux1", &LegacyAnimationPlayer::aux1)
        .field("aux2", &LegacyAnimationPlayer::aux2)
        .field("aux3", &LegacyAnimationPlayer::aux3)
        .field("audioStateManager", &LegacyAnimationPlayer::audioStateManager)
        .operation("PlayOff", &LegacyAnimationPlayer::PlayOff)
        .operation("PlayOn", &LegacyAnimationPlayer::PlayOn)
        .operation("PlayTurnOn", &LegacyAnimationPlayer::PlayTurnOn)
        .operation("PlayTurnOff", &LegacyAnimationPlayer::PlayTurnOff)
        .operation("PlayRefresh", &LegacyAnimationPlayer::PlayRefresh)
        .operation("PlayPress", &LegacyAnimationPlayer::PlayPress)
        .operation("PlayRelease", &LegacyAnimationPlayer::PlayRelease)
        .operation("PlayToggleOn", &LegacyAnimationPlayer::PlayToggleOn)
        .operation("PlayToggleOff", &LegacyAnimationPlayer::PlayToggleOff)
        .operation("PlayAux1", &LegacyAnimationPlayer::PlayAux1)
        .operation("PlayAux2", &LegacyAnimationPlayer::PlayAux2)
        .operation("PlayAux3", &LegacyAnimationPlayer::PlayAux3);
}

void LegacyAnimationPlayer::onEnabled() {
    // Runs at every enabling, not just the first. `AutoOn` plays the transition with its enter
    // sound, while the other two go to the resting clip without a sound.
    if (startBehavior == AnimationStartState::AutoOn) return PlayTurnOn();
    startBehavior == AnimationStartState::StartOn ? PlayOn() : PlayOff();
}

// Clip and sound are independent: a view without a clip for an action still makes its sound, and
// `PlayOn` and `PlayOff` pass no sound at all.
void LegacyAnimationPlayer::play(const Clip& clip, std::optional<PlayStates> sound, float speed) {
    ClipPlayer* const player = animationComponent ? animationComponent.get() : getComponent<ClipPlayer>();
    if (clip && player) {
        // The player has to know the clip before its state is asked for by name. The search keeps
        // repeated plays from adding it again.
        if (std::ranges::find(player->clips, clip) == player->clips.end()) player->clips.push_back(clip);
        player->clip = clip;
        ClipState& state = player->state(clip->name);
        // Set on every play because `PlayToggleOn` and `PlayToggleOff` share one clip and its
        // state; a -1 left over from the latter would turn the former around.
        state.speed = speed;
        // Backwards has to begin at the end: a toggle clip of 0.4 seconds starts at 0.4 and runs
        // down to 0.
        if (speed < 0) state.time = state.length;
        player->playOnly(clip->name);  // after the speed, which decides at which end it starts
    }
    if (sound && audioStateManager) audioStateManager->PlayState(*sound);
}

void AnimationParticlePlayer::describe(TypeDescription<AnimationParticlePlayer>& type) {
    type.name("AnimationParticlePlayer").base<Component>().field("play", &AnimationParticlePlayer::play);
}

void AnimationParticlePlayer::onFrame() {
    if (play != prevPlayState) apply();
}

// Also called on waking, whatever the flag says, so particles whose `play` is false then are
// stopped.
void AnimationParticlePlayer::apply() {
    // Noted before the search, so an object without particles isn't searched again each frame,
    // only at the next change of the flag.
    prevPlayState = play;
    auto* const particles = getComponent<ParticleSystem>();
    if (!particles) return;
    if (!play) return particles->stop();
    // Removes what is left of an earlier run, so that each start looks the same.
    particles->clear();
    particles->play();
}

void AnimationParticlePlayer2::describe(TypeDescription<AnimationParticlePlayer2>& type) {
    type.name("AnimationParticlePlayer2")
        .base<Component>()
        .field("play", &AnimationParticlePlayer2::play)
        .field("particles", &AnimationParticlePlayer2::particles)
        .field("onPlay", &AnimationParticlePlayer2::onPlay)
        .field("onStop", &AnimationParticlePlayer2::onStop)
        .operation("PlayNow", &AnimationParticlePlayer2::PlayNow)
        .operation("StopNow", &AnimationParticlePlayer2::StopNow);
}

void AnimationParticlePlayer2::onFrame() {
    // Reacts to changes only and does nothing on waking: with `play` false from the start, the
    // systems are left as they are and `onStop` isn't raised.
    if (std::exchange(prevPlayState, play) != play) play ? PlayNow() : StopNow();
}

// Can be called directly as well. That leaves `play` and `prevPlayState` alone, so the next frame
// doesn't undo it.
void AnimationParticlePlayer2::PlayNow() {
    // Raised before any system starts, and even if the list is empty. Unlike
    // `AnimationParticlePlayer`, this doesn't clear older particles first.
    onPlay.raise();
    for (const auto& system : particles)
        if (system) system->play();
}

void AnimationParticlePlayer2::StopNow() {
    // Listeners hear of the stop before the systems get it.
    onStop.raise();
    for (const auto& system : particles)
        if (system) system->stop();
}
