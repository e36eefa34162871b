/*
 * Keeps the running tweens of one component and raises an event at each step of their life.
 * TweenOn() and TweenOff() first kill what is in tweens; a derived class then adds the tweens of
 * the new way, built with onOptions() or offOptions(), whose callbacks lead back to DoONComplete()
 * and DoOFFComplete(). Pause(), Resume() and Rewind() act on whatever the list holds at that
 * moment.
 */
#include "game/ui/toolkit/TavTweenComponent.h"

#include <utility>

#include "engine/types/TypeDescription.h"

void TavTweenTiming::describe(TypeDescription<TavTweenTiming>& type) {
    type.field("startDelay", &TavTweenTiming::startDelay)
        .field("duration", &TavTweenTiming::duration)
        .field("easeMethod", &TavTweenTiming::easeMethod)
        .field("easeCurve", &TavTweenTiming::easeCurve);
}

void TavTweenComponent::describe(TypeDescription<TavTweenComponent>& type) {
    type.base<Component>()
        .field("managerId", &TavTweenComponent::managerId)
        .field("autoOff", &TavTweenComponent::autoOff)
        .field("loops", &TavTweenComponent::loops)
        .field("loopType", &TavTweenComponent::loopType)
        .field("OnONTweenPlay", &TavTweenComponent::OnONTweenPlay)
        .field("OnOFFTweenPlay", &TavTweenComponent::OnOFFTweenPlay)
        .field("OnTweenPaused", &TavTweenComponent::OnTweenPaused)
        .field("OnTweenResume", &TavTweenComponent::OnTweenResume)
        .field("OnONTweenComplete", &TavTweenComponent::OnONTweenComplete)
        .field("OnOFFTweenComplete", &TavTweenComponent::OnOFFTweenComplete)
        .field("OnTweenRestart", &TavTweenComponent::OnTweenRestart)
        .operation("KillTweens", &TavTweenComponent::KillTweens)
        .operation("TweenOn", &TavTweenComponent::TweenOn)
        .operation("TweenOff", &TavTweenComponent::TweenOff)
        .operation("SetOn", &TavTweenComponent::SetOn)
        .operation("SetOff", &TavTweenComponent::SetOff)
        .operation("Pause", &TavTweenComponent::Pause)
        .operation("Resume", &TavTweenComponent::Resume)
        .operation("Restart", &TavTweenComponent::Restart)
        .operation("Rewind", &TavTweenComponent::Rewind);
}

void TavTweenComponent::KillTweens() {
    // The list is emptied before the first kill, so nothing that a kill sets off can find the old
    // tweens in it.
    for (const Tween& tween : std::exchange(tweens, {})) tween.kill();
}

void TavTweenComponent::TweenOn() {
    KillTweens();
    // Raised before a derived class has added its tweens; TavTweenManager counts the member in on
    // this event.
    OnONTweenPlay.raise();
}

void TavTweenComponent::TweenOff() {
    KillTweens();
    OnOFFTweenPlay.raise();
}

void TavTweenComponent::DoONComplete() {
    // Listeners hear that the ON way has ended before autoOff starts the OFF way.
    OnONTweenComplete.raise();
    if (autoOff) TweenOff();
}

void TavTweenComponent::DoOFFComplete() { OnOFFTweenComplete.raise(); }

void TavTweenComponent::Pause() {
    OnTweenPaused.raise();
    for (const Tween& tween : tweens) tween.pause();
}

void TavTweenComponent::Resume() {
    OnTweenResume.raise();
    for (const Tween& tween : tweens) tween.play();
}

void TavTweenComponent::Restart() {
    // Both calls are virtual, so a derived class first goes to its hidden state and its ON tween
    // sets out from there.
    SetOff();
    TweenOn();
    OnTweenRestart.raise();
}

void TavTweenComponent::Rewind() {
    for (const Tween& tween : tweens) tween.rewind();
}

// The duration is not among the options, so whoever builds the tween has to take it from timing.
TweenOptions TavTweenComponent::offOptions(const TavTweenTiming& timing) {
    return {.delay = timing.startDelay,
            .ease = timing.easing(),
            .onComplete = [this] { DoOFFComplete(); },
            .alsoOwnedBy = this};
}

TweenOptions TavTweenComponent::onOptions(const TavTweenTiming& timing) {
    TweenOptions options = offOptions(timing);
    options.loops = loops;
    options.loopType = loopType;
    // Replaces the callback copied from offOptions(), which would report the end of an ON tween as
    // OnOFFTweenComplete.
    options.onComplete = [this] { DoONComplete(); };
    return options;
}
