// What stands around animators: components that watch or drive parameters and layers, behaviours of states, and players
// of clips and particles.
#pragma once
#include "engine/motion/StateBehaviour.h"
#include "game/ui/toolkit/AnimatorParameterSetter.h"
#include "game/ui/toolkit/AudioStateManager.h"

class ClipPlayer;
class ParticleSystem;

// Gives a setter the first animator on or below its own object.
class AnimatorParameterSetterChildBinder : public Component {
public:
    static void describe(TypeDescription<AnimatorParameterSetterChildBinder>& type);
    Ref<AnimatorParameterSetter> animatorParameterSetter;

protected:
    void onWake() override;
};

// A layer has the weight 1 while an int has a certain value, else 0.
class AnimatorLayerWeightSetter : public AnimatorParameterBase {
public:
    static void describe(TypeDescription<AnimatorLayerWeightSetter>& type);
    std::string setLayerNamed, watchIntNamed;
    int setWeightWhenIntIs = 0;

protected:
    void onWake() override { onFrame(); }
    void onFrame() override;

private:
    std::optional<int> lastIntValue;
};

// Layers have the weight 1 while this is enabled, else 0.
class AnimatorLayerWeightToggle : public Component {
public:
    static void describe(TypeDescription<AnimatorLayerWeightToggle>& type);
    Ref<Animator> animator;
    std::vector<std::string> layerNames;

protected:
    void onEnabled() override { setWeights(1); }
    void onDisabled() override { setWeights(0); }

private:
    void setWeights(float weight);
};

// Whenever `oscillate` turns true, a float takes the value that a sine has at that time.
class OscillateAnimatorFloat : public AnimatorParameterBase {
public:
    static void describe(TypeDescription<OscillateAnimatorFloat>& type);
    bool oscillate = false;
    float minValue = 0, maxValue = 1, seconds = 1;
    std::string floatName;

protected:
    void onFrame() override;

private:
    bool lastOscillate = false;
};

// Passes the name of a state to the `StateEnteredMessenger`s of its children, or of another reporter's.
class StateEnteredReporter : public Component {
public:
    static void describe(TypeDescription<StateEnteredReporter>& type);
    std::string currentState;
    Ref<StateEnteredReporter> reportInsteadTo;
    void StateChanged(const std::string& name);
};

// ---- behaviours of states ----

// For a state of rest: the object's setter switches the animator off a little later.
class AnimatorDisablerBehaviour : public StateBehaviour {
public:
    static void describe(TypeDescription<AnimatorDisablerBehaviour>& type);
    void entered(Animator& animator) override;
};

// The same at once.
class DisableAnimatorBehaviour : public StateBehaviour {
public:
    static void describe(TypeDescription<DisableAnimatorBehaviour>& type);
    void updated(Animator& animator) override { animator.setEnabled(false); }
};

// For the state in which a view is hidden: its components are off, and it doesn't count as visible.
class OffStateBehaviour : public StateBehaviour {
public:
    static void describe(TypeDescription<OffStateBehaviour>& type);
    void entered(Animator& animator) override;
    void exited(Animator& animator) override;

private:
    bool firstEntry = true;
};

// Gives an int a random value, never the same twice in a row where there is a choice.
class OnStateEnteredIntRandomizer : public StateBehaviour {
public:
    static void describe(TypeDescription<OnStateEnteredIntRandomizer>& type);
    int minValue = 1, maxValue = 3;
    std::string intName = "int Name";
    void machineEntered(Animator& animator) override;

private:
    int previousValue = 0;
};

class StateEnteredReporterBehaviour : public StateBehaviour {
public:
    static void describe(TypeDescription<StateEnteredReporterBehaviour>& type);
    std::string stateName;
    void entered(Animator& animator) override;
};

// ---- players ----

enum class AnimationStartState { StartOff, AutoOn, StartOn };

// Plays a view's clips by what they are for, each with its sound.
class LegacyAnimationPlayer : public Component {
public:
    static void describe(TypeDescription<LegacyAnimationPlayer>& type);
    using Clip = std::shared_ptr<AnimationClip>;
    AnimationStartState startBehavior = AnimationStartState::StartOff;
    Ref<ClipPlayer> animationComponent;  // that of its object unless set
    Clip off, on, press, refresh, release, toggle, turnOff, turnOn, aux1, aux2, aux3;
    Ref<AudioStateManager> audioStateManager;

    void PlayOff() { play(off); }
    void PlayOn() { play(on); }
    void PlayTurnOn() { play(turnOn, PlayStates::enter); }
    void PlayTurnOff() { play(turnOff, PlayStates::exit); }
    void PlayRefresh() { play(refresh, PlayStates::refresh); }
    void PlayPress() { play(press, PlayStates::press); }
    void PlayRelease() { play(release, PlayStates::release); }
    void PlayToggleOn() { play(toggle, PlayStates::toggle); }
    void PlayToggleOff() { play(toggle, PlayStates::toggle, -1); }
    void PlayAux1() { play(aux1, PlayStates::custom1); }
    void PlayAux2() { play(aux2, PlayStates::custom2); }
    void PlayAux3() { play(aux3, PlayStates::custom3); }

protected:
    void onEnabled() override;

private:
    void play(const Clip& clip, std::optional<PlayStates> sound = {}, float speed = 1);
};

// The particles of its object play while an animation holds `play` true.
class AnimationParticlePlayer : public Component {
public:
    static void describe(TypeDescription<AnimationParticlePlayer>& type);
    bool play = false;

protected:
    void onWake() override { apply(); }
    void onFrame() override;

private:
    void apply();
    bool prevPlayState = false;
};

// The same for any number of systems, with events.
class AnimationParticlePlayer2 : public Component {
public:
    static void describe(TypeDescription<AnimationParticlePlayer2>& type);
    bool play = false;
    std::vector<Ref<ParticleSystem>> particles;
    Event<> onPlay, onStop;
    void PlayNow();
    void StopNow();

protected:
    void onFrame() override;

private:
    bool prevPlayState = false;
};
