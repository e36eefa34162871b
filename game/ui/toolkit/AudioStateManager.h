// The sounds of a control or a view by what it does: a new state plays its cue and fades out those of all others.
#pragma once
#include <array>
#include <memory>

#include "engine/motion/StateBehaviour.h"
#include "engine/scene/Component.h"

class AnimationAudioPlayer;
class Template;

enum class PlayStates { mute, enter, exit, idle, press, release, refresh, toggle, custom1, custom2, custom3 };
void describe(EnumDescription<PlayStates>& type);

class AudioStateManager : public Component {
public:
    static void describe(TypeDescription<AudioStateManager>& type);

    PlayStates playState = PlayStates::mute;  // changing it alone plays nothing
    void PlayState(PlayStates newState);
    void PlayEnter() { PlayState(PlayStates::enter); }
    void PlayExit() { PlayState(PlayStates::exit); }
    void PlayIdle() { PlayState(PlayStates::idle); }
    void PlayPress() { PlayState(PlayStates::press); }
    void PlayRelease() { PlayState(PlayStates::release); }
    void PlayRefresh() { PlayState(PlayStates::refresh); }
    void PlayToggle() { PlayState(PlayStates::toggle); }
    void PlayCustom1() { PlayState(PlayStates::custom1); }
    void PlayCustom2() { PlayState(PlayStates::custom2); }
    void PlayCustom3() { PlayState(PlayStates::custom3); }
    void OnStateChanged();

protected:
    void onWake() override;

private:
    // Templates with an `AnimationAudioPlayer`, so that controls share their cues.
    std::shared_ptr<Template> enter, exit, idle, press, release, refresh, toggle, custom1, custom2, custom3;
    std::array<Ref<AnimationAudioPlayer>, 11> live;  // by state
};

// Changes the state of the sounds on the animator's object when its own state begins.
class AudioStateBehaviour : public StateBehaviour {
public:
    static void describe(TypeDescription<AudioStateBehaviour>& type);
    PlayStates state = PlayStates::mute;
    void entered(Animator& animator) override;
};
