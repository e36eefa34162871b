// The base of components that lead one aspect of an object, such as its size, between a shown (ON) and a hidden (OFF)
// state. A `TavTweenManager` plays those of a view together.
#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/math/Curve.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

// How one of the two ways runs.
struct TavTweenTiming {
    static void describe(TypeDescription<TavTweenTiming>& type);
    float startDelay = 0, duration = 1;
    Ease easeMethod = Ease::OutQuint;
    Curve easeCurve;  // takes the place of the ease when it has keys
    Easing easing() const { return easeCurve.keys().empty() ? Easing(easeMethod) : Easing(easeCurve); }
};

class TavTweenComponent : public Component {
public:
    static void describe(TypeDescription<TavTweenComponent>& type);

    int managerId = 0;     // tells the managers of a template apart
    bool autoOff = false;  // the ON tween is followed by the OFF tween
    int loops = 0;         // of the ON tween; -1 is endless
    LoopType loopType = LoopType::Restart;

    Event<> OnONTweenPlay, OnOFFTweenPlay, OnTweenPaused, OnTweenResume, OnONTweenComplete, OnOFFTweenComplete,
        OnTweenRestart;

    // Members call the base, then do their own work. A killed tween leaves its value as it is and completes nothing.
    virtual void KillTweens();
    virtual void TweenOn();
    virtual void TweenOff();
    virtual void SetOn() { KillTweens(); }
    virtual void SetOff() { KillTweens(); }
    virtual void Pause();
    virtual void Resume();
    virtual void Restart();
    virtual void Rewind();

protected:
    // Finds what is to be moved, where the template names nothing.
    virtual void CheckReferences() {}
    virtual void DoONComplete();
    virtual void DoOFFComplete();
    void onWake() override { CheckReferences(); }
    void onDisabled() override { KillTweens(); }

    // For the tween on which the completion of that way depends.
    TweenOptions onOptions(const TavTweenTiming& timing);
    TweenOptions offOptions(const TavTweenTiming& timing);

    std::vector<Tween> tweens;  // those of the latest way; members add theirs
};
