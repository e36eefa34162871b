/*
 * Leads a view through its phases by listening to its members. On() starts every member; each
 * one's play event puts it into countedIn, and its completion is counted until the number matches,
 * which ends the showing, begins another cycle or, with autoOff, hides the view. Off() starts the
 * way back, on which each finished member leaves countedIn and the last one makes the view
 * invisible. Waiting starts and cycles run through DelayedActionDispatcher under this component,
 * so one cancel drops them. SetOn() and SetOff() skip the tweens.
 */
#include "game/ui/toolkit/TavTweenManager.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/Canvas.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/AudioStateManager.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"
#include "game/ui/toolkit/TavTweenComponent.h"
#include "game/ui/toolkit/VisibilityManager.h"

void describe(EnumDescription<OnState>& type) {
    type.value("StartOff", OnState::StartOff)
        .value("PlayAutomatically", OnState::PlayAutomatically)
        .value("StartOn", OnState::StartOn);
}
void describe(EnumDescription<PhaseState>& type) {
    type.value("Off", PhaseState::Off)
        .value("Showing", PhaseState::Showing)
        .value("On", PhaseState::On)
        .value("Hiding", PhaseState::Hiding);
}
void describe(EnumDescription<PermissionModes>& type) {
    type.value("DoNotRequirePermission", PermissionModes::DoNotRequirePermission)
        .value("RequirePermission", PermissionModes::RequirePermission);
}

void TavTweenManager::describe(TypeDescription<TavTweenManager>& type) {
    type.name("TavTweenManager")
        .base<Component>()
        .field("tweens", &TavTweenManager::tweens)
        .field("startBehavior", &TavTweenManager::startBehavior)
        .field("loops", &TavTweenManager::loops)
        .field("delayBetweenLoops", &TavTweenManager::delayBetweenLoops)
        .field("autoOff", &TavTweenManager::autoOff)
        .field("canvasGroup", &TavTweenManager::canvasGroup)
        .field("allowInputUponVisible", &TavTweenManager::allowInputUponVisible)
        .field("allowInputUntilInvisible", &TavTweenManager::allowInputUntilInvisible)
        .field("doNotSetBlocksRaycasts", &TavTweenManager::doNotSetBlocksRaycasts)
        .field("permissionMode", &TavTweenManager::permissionMode)
        .field("visibilityManager", &TavTweenManager::visibilityManager)
        .field("audioStateManager", &TavTweenManager::audioStateManager)
        .field("onVisible", &TavTweenManager::onVisible)
        .field("onInvisible", &TavTweenManager::onInvisible)
        .field("onONTweensComplete", &TavTweenManager::onONTweensComplete)
        .field("onTweenOn", &TavTweenManager::onTweenOn)
        .field("onTweenOff", &TavTweenManager::onTweenOff)
        .operation("On", &TavTweenManager::On)
        .operation("Off", &TavTweenManager::Off)
        .operation("Show", &TavTweenManager::Show)
        .operation("SetOn", &TavTweenManager::SetOn)
        .operation("SetOff", &TavTweenManager::SetOff)
        .operation("ShowInstant", &TavTweenManager::ShowInstant)
        .operation("Pause", &TavTweenManager::Pause)
        .operation("Resume", &TavTweenManager::Resume)
        .operation("Restart", &TavTweenManager::Restart)
        .operation("SetShowPermission", &TavTweenManager::SetShowPermission)
        .operation("SetBoolTrue", &TavTweenManager::SetBoolTrue)
        .operation("SetBoolFalse", &TavTweenManager::SetBoolFalse);
}

void TavTweenManagerDelayedEvent::describe(TypeDescription<TavTweenManagerDelayedEvent>& type) {
    type.name("TavTweenManagerDelayedEvent")
        .base<Component>()
        .field("delay", &TavTweenManagerDelayedEvent::delay)
        .field("callback", &TavTweenManagerDelayedEvent::callback);
}

// ---- showing ----

bool TavTweenManager::mayShow() {
    // A missing permission refuses the call but leaves a waiting start alone; a dead or inactive
    // object cancels that as well.
    if (isAlive() && object().isActiveSelf()) return !RequiresPermission();
    DelayedActionDispatcher::cancel(*this);
    return false;
}

void TavTweenManager::On() {
    // With loops at 0, a second call while the view is on does nothing. With any other value it
    // begins the whole run again.
    if (!mayShow() || (on && loops == 0)) return;
    completedTweens = loopCount = 0;
    countedIn.clear();
    playONTweens();
}

// Also the way into each further cycle, so it leaves loopCount alone; On() and Off() reset it. The
// emptied countedIn makes the first member count as first again, which raises onVisible anew and
// takes back the visibility released here.
void TavTweenManager::Restart() {
    if (!mayShow()) return;
    completedTweens = 0;
    countedIn.clear();
    releaseVisibility();
    playONTweens();
}

void TavTweenManager::playONTweens() {
    // Set before the event, so that a listener which calls On() with loops at 0 is turned away
    // instead of starting the members twice.
    on = true;
    onTweenOn.raise();
    phase = PhaseState::Showing;
    // Delayed events left from an earlier cycle would otherwise fire beside those started below.
    killDelayedEvents();
    setBlocksRaycasts(allowInputUponVisible);
    for (const Ref<TavTweenComponent>& member : tweens) {
        if (!member) continue;
        // Both listeners must be in place before TweenOn(), which raises OnONTweenPlay at once; a
        // member heard too late would not be counted in.
        listen(member->OnONTweenPlay, *member, &TavTweenManager::IncrementVisibility);
        listen(member->OnONTweenComplete, *member, &TavTweenManager::OnTweenOnCompleted);
        member->TweenOn();
    }
    if (audioStateManager) audioStateManager->PlayEnter();
    fireDelayedEvents();
}

void TavTweenManager::OnTweenOnCompleted(const TavTweenComponent&) {
    // With three members counted in, the first two completions stop here and the third goes on.
    if (++completedTweens != static_cast<int>(countedIn.size())) return;
    const bool isEndless = loops < 0;
    // With loops at 3, loopCount becomes 1 and 2 and starts another cycle each time; at 3 the test
    // fails, so the view has played three times. With loops at 1 it fails at once.
    if (isEndless || (loops > 0 && ++loopCount < loops)) return nextCycle();
    phase = PhaseState::On;
    setBlocksRaycasts(true);
    onONTweensComplete.raise();
    if (autoOff) Off();
}

void TavTweenManager::nextCycle() {
    // A cycle that waits here can still be dropped by Off() or by disabling the component.
    if (delayBetweenLoops > 0)
        DelayedActionDispatcher::start(*this, [this] { Restart(); }, delayBetweenLoops);
    else
        Restart();
}

// ---- hiding ----

void TavTweenManager::Off() {
    if (!isAlive() || !object().isActive()) return;
    // Done even when the view is not on: under PlayAutomatically, on stays false until the start a
    // frame later, and an Off() in between has to stop that start.
    DelayedActionDispatcher::cancel(*this);
    // A repeated call does not play the OFF tweens again, but still reaches the touch setting
    // below.
    if (on) {
        on = false;
        completedTweens = loopCount = 0;
        phase = PhaseState::Hiding;
        onTweenOff.raise();
        killDelayedEvents();
        if (audioStateManager) audioStateManager->PlayExit();
        for (const Ref<TavTweenComponent>& member : tweens) {
            if (!member) continue;
            listen(member->OnOFFTweenComplete, *member, &TavTweenManager::DecrementVisibility);
            member->TweenOff();
        }
    }
    // If touches are allowed until the end, DecrementVisibility() shuts them off once the last
    // member is gone.
    if (!allowInputUntilInvisible) setBlocksRaycasts(false);
}

// ---- counting ----

void TavTweenManager::listen(Event<>& event, TavTweenComponent& member, Step step) {
    // Each play adds its listeners again; without the removal, one completion would count twice on
    // the second play.
    event.removeCodeListeners();  // also those of another manager that played the member before
    event.add(*this, [this, &member, step] { (this->*step)(member); });
}

void TavTweenManager::IncrementVisibility(const TavTweenComponent& member) {
    // A member that starts again while counted in, as after Resume(), is not counted twice. Of
    // members A and B, A raises onVisible and takes the visibility, and B is only added.
    if (std::ranges::count(countedIn, &member)) return;
    const bool isFirst = countedIn.empty();
    countedIn.push_back(&member);
    if (!isFirst) return;
    onVisible.raise();
    isVisible = true;
    // A count already held is enough only while the manager still reports itself visible;
    // otherwise a new one is taken.
    if (!visibilityManager || (holdsVisibility && visibilityManager->IsVisible())) return;
    holdsVisibility = true;
    visibilityManager->IncrementVisible();
}

void TavTweenManager::DecrementVisibility(const TavTweenComponent& member) {
    // erase() returns 0 for a member that was not counted in, so its completion changes nothing.
    // With A and B counted in, A's leaving stops here and B's goes on to hide the view.
    if (std::erase(countedIn, &member) == 0 || !countedIn.empty()) return;
    phase = PhaseState::Off;
    onInvisible.raise();
    isVisible = false;
    releaseVisibility();
    setBlocksRaycasts(false);
}

void TavTweenManager::releaseVisibility() {
    // The flag is cleared as it is read, so each count taken is given back at most once.
    if (std::exchange(holdsVisibility, false) && visibilityManager) visibilityManager->DecrementVisible();
}

// ---- at once ----

void TavTweenManager::SetOn() {
    if (!mayShow()) return;
    // While the component is disabled, the choice is kept in startBehavior, which onEnabled()
    // reads.
    if (!enabled()) startBehavior = OnState::StartOn;
    on = true;
    phase = PhaseState::Showing;
    for (const Ref<TavTweenComponent>& member : tweens) {
        if (!member) continue;
        // Called directly, because the base SetOn() of a member raises no play event that could do
        // it.
        IncrementVisibility(*member);
        member->SetOn();
    }
    setBlocksRaycasts(true);
}

void TavTweenManager::SetOff() {
    if (!isAlive() || !object().isActive()) return;
    if (!enabled()) startBehavior = OnState::StartOff;
    on = false;
    completedTweens = 0;
    phase = PhaseState::Hiding;
    for (const Ref<TavTweenComponent>& member : tweens)
        if (member) member->SetOff();
    setBlocksRaycasts(false);
}

void TavTweenManager::Pause() {
    // The delayed events stand still together with the members, so they keep their distance from
    // the start.
    for (const Tween& delay : delayTweens) delay.pause();
    for (const Ref<TavTweenComponent>& member : tweens)
        if (member) member->Pause();
}

void TavTweenManager::Resume() {
    for (const Tween& delay : delayTweens) delay.play();
    for (const Ref<TavTweenComponent>& member : tweens)
        if (member) member->TweenOn();
}

// ---- life ----

void TavTweenManager::onEnabled() {
    // The state at the time of disabling goes before startBehavior.
    if (wasOnWhenDisabled) return SetOn();
    if (startBehavior == OnState::PlayAutomatically) {
        DelayedActionDispatcher::startFrames(*this, [this] { On(); }, 1);
        return;
    }
    // on has to agree with the members, since Off() plays the OFF tweens only when it is set.
    on = startBehavior == OnState::StartOn;
    for (const Ref<TavTweenComponent>& member : tweens)
        if (member) on ? member->SetOn() : member->SetOff();
    if (!on) setBlocksRaycasts(false);
}

void TavTweenManager::onDisabled() {
    // Remembers the state for onEnabled() and clears on in one step.
    wasOnWhenDisabled = std::exchange(on, false);
    killDelayedEvents();
    DelayedActionDispatcher::cancel(*this);
}

void TavTweenManager::fireDelayedEvents() {
    // The tweens are kept so that Pause(), Resume() and killDelayedEvents() can reach them. They
    // start anew with every cycle.
    for (TavTweenManagerDelayedEvent* const event : object().getComponents<TavTweenManagerDelayedEvent>())
        delayTweens.push_back(delayedCall(*event, event->delay, [event] { event->callback.raise(); }));
}

void TavTweenManager::killDelayedEvents() {
    for (const Tween& delay : std::exchange(delayTweens, {})) delay.kill();
}

void TavTweenManager::setBlocksRaycasts(bool blocks) {
    // The one place that writes the canvas group; without a group, or with doNotSetBlocksRaycasts,
    // touches stay as they were.
    if (canvasGroup && !doNotSetBlocksRaycasts) canvasGroup->blocksRaycasts = blocks;
}
