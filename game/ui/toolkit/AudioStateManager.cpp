/*
 * Holds one live sound cue for each play state and switches between them. Waking instantiates the
 * templates that are set as children of the object and stores their players in live, indexed by
 * the state's number. PlayState, reached from the Play methods or from an animator state through
 * AudioStateBehaviour, stores the new state and lets OnStateChanged act on it.
 */
#include "game/ui/toolkit/AudioStateManager.h"

#include "engine/motion/Animator.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

void describe(EnumDescription<PlayStates>& type) {
    type.value("mute", PlayStates::mute)
        .value("enter", PlayStates::enter)
        .value("exit", PlayStates::exit)
        .value("idle", PlayStates::idle)
        .value("press", PlayStates::press)
        .value("release", PlayStates::release)
        .value("refresh", PlayStates::refresh)
        .value("toggle", PlayStates::toggle)
        .value("custom1", PlayStates::custom1)
        .value("custom2", PlayStates::custom2)
        .value("custom3", PlayStates::custom3);
}

void AudioStateManager::describe(TypeDescription<AudioStateManager>& type) {
    type.name("AudioStateManager")
        .base<Component>()
        .field("playState", &AudioStateManager::playState)
        .field("enter", &AudioStateManager::enter)
        .field("exit", &AudioStateManager::exit)
        .field("idle", &AudioStateManager::idle)
        .field("press", &AudioStateManager::press)
        .field("release", &AudioStateManager::release)
        .field("refresh", &AudioStateManager::refresh)
        .field("toggle", &AudioStateManager::toggle)
        .field("custom1", &AudioStateManager::custom1)
        .field("custom2", &AudioStateManager::custom2)
        .field("custom3", &AudioStateManager::custom3)
        .operation("PlayState", &AudioStateManager::PlayState)
        .operation("PlayEnter", &AudioStateManager::PlayEnter)
        .operation("PlayExit", &AudioStateManager::PlayExit)
        .operation("PlayIdle", &AudioStateManager::PlayIdle)
        .operation("PlayPress", &AudioStateManager::PlayPress)
        .operation("PlayRelease", &AudioStateManager::PlayRelease)
        .operation("PlayRefresh", &AudioStateManager::PlayRefresh)
        .operation("PlayToggle", &AudioStateManager::PlayToggle)
        .operation("PlayCustom1", &AudioStateManager::PlayCustom1)
        .operation("PlayCustom2", &AudioStateManager::PlayCustom2)
        .operation("PlayCustom3", &AudioStateManager::PlayCustom3)
        .operation("OnStateChanged", &AudioStateManager::OnStateChanged);
}

void AudioStateManager::onWake() {
    // Must follow the order of PlayStates, as the position is the state's number: press is 4 and
    // finds its template at index 4. A new state needs an entry here, in the enum and in its
    // description, and a longer live array.
    const std::shared_ptr<Template>* const cues[] = {nullptr,  &enter,  &exit,    &idle,    &press,  &release,
                                                     &refresh, &toggle, &custom1, &custom2, &custom3};
    // Starts at 1 because mute has no template; its entry in the table is null and must not be
    // dereferenced.
    for (std::size_t state = 1; state < live.size(); ++state)
        if (*cues[state]) live[state] = instantiate(*cues[state], &object())->getComponent<AnimationAudioPlayer>();
    // A state that was set before waking, when there were no cues yet, gets its sound now.
    if (playState != PlayStates::mute) OnStateChanged();
}

void AudioStateManager::PlayState(PlayStates newState) {
    playState = newState;
    OnStateChanged();
}

// Called again for an unchanged state, it plays that cue once more and doesn't fade it. For mute
// the slot at 0 is empty, so nothing starts and all cues fade out.
void AudioStateManager::OnStateChanged() {
    const auto current = static_cast<std::size_t>(playState);
    // The checked access throws for a number outside the array, which also covers the plain index
    // after it.
    if (live.at(current)) live[current]->playClip();
    for (std::size_t state = 1; state < live.size(); ++state)
        if (state != current && live[state]) live[state]->fadeOut();
}

void AudioStateBehaviour::describe(TypeDescription<AudioStateBehaviour>& type) {
    type.name("AudioStateBehaviour").base<StateBehaviour>().field("state", &AudioStateBehaviour::state);
}

// Without a manager on the animator's object, entering the state changes no sound.
void AudioStateBehaviour::entered(Animator& animator) {
    if (auto* const sounds = animator.getComponent<AudioStateManager>()) sounds->PlayState(state);
}
