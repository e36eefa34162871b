/*
 * Sends wired calls and events when a component is enabled, disabled, clicked, switched or timed.
 * Two kinds of timer carry the delays: `sendGroups` and the cascade go through
 * `DelayedActionDispatcher` and are taken back with its `cancel`, while the switch, the loop and
 * the rate limit use tweens, which `killTweensOf` or the stored handle ends. Pending calls must
 * therefore be cleared by the means that started them. Where a new state replaces an old one, the
 * old calls are cleared before the new ones are sent.
 */
#include "game/ui/toolkit/Messengers.h"

#include <algorithm>

#include "engine/base/PerRun.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/ActionsType.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"
#include "game/ui/toolkit/ToolkitUtil.h"

namespace {

PerRun<Ref<UIEventAnnouncer>> announcer;

void sendLater(const Owner& owner, const Actions& actions, float seconds) {
    // The lambda holds its own copy of the actions, so the group or element they came from need
    // not outlast the delay. With a delay of about 0, `start` raises them before it returns.
    DelayedActionDispatcher::start(owner, [actions] { actions.raise(); }, seconds);
}

void sendGroups(const Owner& owner, const std::vector<MessageGroup>& groups) {
    // Each delay counts from this call, not from the group before it: delays of 0.5, 0 and 0.2
    // send the second group inside the call, the third after 0.2 s and the first after 0.5 s.
    for (const MessageGroup& group : groups) sendLater(owner, group.send, group.delayTime);
}

}  // namespace

void MessageGroup::describe(TypeDescription<MessageGroup>& type) {
    type.field("groupName", &MessageGroup::groupName)
        .field("delayTime", &MessageGroup::delayTime)
        .field("send", &MessageGroup::send);
}

void EventMessenger::describe(TypeDescription<EventMessenger>& type) {
    type.name("EventMessenger")
        .base<Component>()
        .field("events", &EventMessenger::events)
        .operation("SendMessages", &EventMessenger::SendMessages);
}

void EventMessenger::SendMessages() { sendGroups(*this, events); }

void EnableDisableMessenger::describe(TypeDescription<EnableDisableMessenger>& type) {
    type.name("EnableDisableMessenger")
        .base<Component>()
        .field("enableMessages", &EnableDisableMessenger::enableMessages)
        .field("disableMessages", &EnableDisableMessenger::disableMessages)
        .operation("FireEnableMessages", &EnableDisableMessenger::FireEnableMessages)
        .operation("FireDisableMessages", &EnableDisableMessenger::FireDisableMessages);
}

void EnableDisableMessenger::FireEnableMessages() { sendGroups(*this, enableMessages); }

void EnableDisableMessenger::FireDisableMessages() {
    // Enable messages still waiting would otherwise arrive after the disable messages. The groups
    // below are raised directly, past the dispatcher, so their `delayTime` has no effect.
    DelayedActionDispatcher::cancel(*this);
    for (const MessageGroup& group : disableMessages) group.send.raise();
}

void EnableDisableMessenger::onDisabled() {
    // Once `onQuit` has run, being disabled sends nothing. A direct call of `FireDisableMessages`
    // still does.
    if (!quitting) FireDisableMessages();
}

// ---- cascade ----

void CascadeEventMessengerEnableItem::describe(TypeDescription<CascadeEventMessengerEnableItem>& type) {
    type.field("guideObject", &CascadeEventMessengerEnableItem::guideObject)
        .field("onGuideObjectActive", &CascadeEventMessengerEnableItem::onGuideObjectActive);
}

void CascadeEventMessenger::describe(TypeDescription<CascadeEventMessenger>& type) {
    type.name("CascadeEventMessenger")
        .base<Component>()
        .field("initialDelay", &CascadeEventMessenger::initialDelay)
        .field("delayIncrement", &CascadeEventMessenger::delayIncrement)
        .field("elements", &CascadeEventMessenger::elements)
        .field("onDisable", &CascadeEventMessenger::onDisable)
        .operation("SendEvents", &CascadeEventMessenger::SendEvents)
        .operation("DisableWithoutNotification", &CascadeEventMessenger::DisableWithoutNotification);
}

void CascadeEventMessenger::onEnabled() {
    // A negative `initialDelay` counts as 0, and 0 sends inside this call. The captured `this` is
    // not used after its time: `onDisabled` cancels the start, and the dispatcher skips owners
    // that are no longer alive.
    DelayedActionDispatcher::start(*this, [this] { SendEvents(); }, std::max(initialDelay, 0.f));
}

void CascadeEventMessenger::SendEvents() {
    float delay = 0;
    // The delay grows only for elements that are sent, so inactive guides leave no gap. With an
    // increment of 0.2 and the second of three guides inactive, the first element goes after 0.2 s
    // and the third after 0.4 s. Guides are checked now, not when the message falls due.
    for (const auto& element : elements)
        if (element.guideObject && element.guideObject->isActiveSelf())
            sendLater(*this, element.onGuideObjectActive, delay += delayIncrement);
}

void CascadeEventMessenger::onDisabled() {
    // Also stops a cascade whose initial delay has not yet run out.
    DelayedActionDispatcher::cancel(*this);
    // Reads and clears the flag in one step, so that one silent disable does not mute the next.
    if (!std::exchange(disableWithoutNotification, false)) onDisable.raise();
}

void CascadeEventMessenger::DisableWithoutNotification() {
    // Raised only where `onDisabled` can be expected to clear it. Left standing on a component
    // that was already inactive, it would silence a later, ordinary disable.
    disableWithoutNotification = isActiveAndEnabled();
    setEnabled(false);
}

// ---- states and switches ----

void StateEnteredMessenger::describe(TypeDescription<StateEnteredMessenger>& type) {
    type.name("StateEnteredMessenger")
        .base<Component>()
        .field("activeStates", &StateEnteredMessenger::activeStates)
        .field("stateEnteredMessages", &StateEnteredMessenger::stateEnteredMessages)
        .field("stateExitedMessages", &StateEnteredMessenger::stateExitedMessages)
        .operation("StateChanged", &StateEnteredMessenger::StateChanged)
        .operation("ForceEnterState", &StateEnteredMessenger::ForceEnterState)
        .operation("SendStateEnteredMessages", &StateEnteredMessenger::SendStateEnteredMessages)
        .operation("SendStateExitedMessages", &StateEnteredMessenger::SendStateExitedMessages);
}

void StateEnteredMessenger::StateChanged(const std::string& name) {
    // Names are compared, not the side they fall on: with A and B both in `activeStates`, going
    // from A to B sends the entered messages again. Likewise, each change to another unlisted name
    // sends the exited ones.
    if (name == lastState) return;
    lastState = name;
    ForceEnterState(name);
}

void StateEnteredMessenger::ForceEnterState(const std::string& name) {
    std::ranges::find(activeStates, name) != activeStates.end() ? SendStateEnteredMessages()
                                                                : SendStateExitedMessages();
}

void StateEnteredMessenger::SendStateEnteredMessages() {
    // Drops what the previous state still had waiting, so that its late messages do not mix with
    // those of the new one. `SendStateExitedMessages` does the same the other way round.
    DelayedActionDispatcher::cancel(*this);
    sendGroups(*this, stateEnteredMessages);
}

void StateEnteredMessenger::SendStateExitedMessages() {
    DelayedActionDispatcher::cancel(*this);
    sendGroups(*this, stateExitedMessages);
}

void BooleanEventMessenger::describe(TypeDescription<BooleanEventMessenger>& type) {
    type.name("BooleanEventMessenger")
        .base<Component>()
        .field("isTrue", &BooleanEventMessenger::isTrue)
        .field("allowRefresh", &BooleanEventMessenger::allowRefresh)
        .field("trueEvents", &BooleanEventMessenger::trueEvents)
        .field("falseEvents", &BooleanEventMessenger::falseEvents)
        .field("childMessengers", &BooleanEventMessenger::childMessengers)
        .operation("InvokeEvents", &BooleanEventMessenger::InvokeEvents)
        .operation("InvokeTrueEvents", &BooleanEventMessenger::InvokeTrueEvents)
        .operation("InvokeFalseEvents", &BooleanEventMessenger::InvokeFalseEvents)
        .operation("Cleanup", &BooleanEventMessenger::Cleanup);
}

void BooleanEventMessenger::InvokeEvents(bool value) {
    // A repeated value leaves pending calls and children untouched unless `allowRefresh` is set.
    // As `isTrue` is false by default, a first `InvokeEvents(false)` then sends nothing.
    if (value == isTrue && !allowRefresh) return;
    // Must come before the loop, whose new delayed calls belong to the same owner and would be
    // killed as well.
    Cleanup();
    // Stored before anything is raised, so a listener that calls back with the same value is
    // stopped by the check above, unless `allowRefresh` is set.
    isTrue = value;
    for (const MessageGroup& group : value ? trueEvents : falseEvents) {
        // Only a delay of exactly 0 is sent inside the call. Other delays become tweens tied to
        // this component, where `Cleanup` can reach them.
        if (group.delayTime == 0)
            group.send.raise();
        else
            delayedCall(*this, group.delayTime, [send = group.send] { send.raise(); });
    }
    // Children get the value after this component's undelayed events. Each applies its own
    // `isTrue` and `allowRefresh`, so one that already holds the value may stay silent.
    for (const auto& child : childMessengers)
        if (child) child->InvokeEvents(value);
}

// ---- clicks ----

void ClicksRequiredEventMessenger::describe(TypeDescription<ClicksRequiredEventMessenger>& type) {
    type.name("ClicksRequiredEventMessenger")
        .base<Component>()
        .field("clicksRequired", &ClicksRequiredEventMessenger::clicksRequired)
        .field("autoReset", &ClicksRequiredEventMessenger::autoReset)
        .field("onFirstClick", &ClicksRequiredEventMessenger::onFirstClick)
        .field("onSubsequentClick", &ClicksRequiredEventMessenger::onSubsequentClick)
        .field("onRequiredClicks", &ClicksRequiredEventMessenger::onRequiredClicks)
        .field("onReset", &ClicksRequiredEventMessenger::onReset)
        .field("onOrderedClickFail", &ClicksRequiredEventMessenger::onOrderedClickFail)
        .operation("OnClick", &ClicksRequiredEventMessenger::OnClick)
        .operation("OnOrderedClick", &ClicksRequiredEventMessenger::OnOrderedClick)
        .operation("ResetClicks", &ClicksRequiredEventMessenger::ResetClicks)
        .operation("SetRequiredClicks", &ClicksRequiredEventMessenger::SetRequiredClicks);
}

// With `clicksRequired` at 3, click 1 raises `onFirstClick`, click 2 `onSubsequentClick` and click
// 3 `onRequiredClicks`. After that, clicks are ignored, or with `autoReset` the count returns to 0
// and the next click is a first one again. With 1 required, the click raises `onRequiredClicks`
// and not `onFirstClick`.
void ClicksRequiredEventMessenger::OnClick() {
    if (clicksReceived >= clicksRequired && !autoReset) return;
    if (++clicksReceived != clicksRequired) return (clicksReceived == 1 ? onFirstClick : onSubsequentClick).raise();
    onRequiredClicks.raise();
    // Comes after the event, so listeners of `onRequiredClicks` run before those of `onReset`.
    if (autoReset) ResetClicks();
}

void ClicksRequiredEventMessenger::OnOrderedClick(int clickNumber) {
    if (clickNumber == clicksReceived + 1) return OnClick();
    // With `autoReset` a wrong number loses all progress; without it the count stays and only the
    // failure is raised. With 3 required and clicks 1 and 2 received, a click numbered 5 either
    // resets the count to 0 or leaves it at 2, where 3 is still accepted.
    autoReset ? ResetClicks() : onOrderedClickFail.raise();
}

void ClicksRequiredEventMessenger::ResetClicks() {
    // The count is cleared before listeners run, and a reset at 0 stays silent.
    if (std::exchange(clicksReceived, 0) != 0) onReset.raise();
}

void ClicksRequiredEventMessenger::SetRequiredClicks(int count) {
    clicksRequired = count;
    // Progress toward the old number must not be measured against the new one.
    ResetClicks();
}

// ---- by the clock ----

void describe(EnumDescription<LoopedEventMode>& type) {
    type.value("infinite", LoopedEventMode::infinite).value("fixedLoopCount", LoopedEventMode::fixedLoopCount);
}

void LoopedEventMessenger::describe(TypeDescription<LoopedEventMessenger>& type) {
    type.name("LoopedEventMessenger")
        .base<Component>()
        .field("mode", &LoopedEventMessenger::mode)
        .field("loops", &LoopedEventMessenger::loops)
        .field("startDelay", &LoopedEventMessenger::startDelay)
        .field("minLoopDuration", &LoopedEventMessenger::minLoopDuration)
        .field("maxLoopDuration", &LoopedEventMessenger::maxLoopDuration)
        .field("loopProbability", &LoopedEventMessenger::loopProbability)
        .field("events", &LoopedEventMessenger::events)
        .operation("On", &LoopedEventMessenger::On)
        .operation("Off", &LoopedEventMessenger::Off)
        .operation("KillSequence", &LoopedEventMessenger::Off);
}

void LoopedEventMessenger::On() {
    // Starting again replaces the running timer instead of adding a second loop beside it.
    Off();
    loopCount = loops;
    timer = delayedCall(*this, startDelay, [this] { LoopIteration(); });
}

void LoopedEventMessenger::LoopIteration() {
    // Rounds are counted before the draw below, so a round that loses the draw is used up too.
    // With `loops` at 2, the first two calls find 2 and 1 and go on; the third finds 0 and ends
    // without setting a new timer. In infinite mode the count is not touched.
    if (mode == LoopedEventMode::fixedLoopCount && loopCount-- <= 0) return;
    // Before the event, whose listeners may switch it off.
    timer = delayedCall(*this, looksRandom().range(minLoopDuration, maxLoopDuration), [this] { LoopIteration(); });
    // A lost draw skips only this round, as the next one is already set. The draw stays within 0
    // to 100, so the default `loopProbability` of 100 lets every round fire.
    if (looksRandom().range(0.f, 100.f) <= loopProbability) events.raise();
}

void RateLimitedEventMessenger::describe(TypeDescription<RateLimitedEventMessenger>& type) {
    type.name("RateLimitedEventMessenger")
        .base<Component>()
        .field("eventMessage", &RateLimitedEventMessenger::eventMessage)
        .field("rateLimitSeconds", &RateLimitedEventMessenger::rateLimitSeconds)
        .operation("SendMessages", &RateLimitedEventMessenger::SendMessages)
        .operation("InvokeEventMessage", &RateLimitedEventMessenger::InvokeEventMessage)
        .operation("SetBusyFalse", &RateLimitedEventMessenger::Cleanup)
        .operation("Cleanup", &RateLimitedEventMessenger::Cleanup);
}

void RateLimitedEventMessenger::SendMessages() {
    // Calls during the window are dropped, not kept for later. At the default 0.1 s, of calls at
    // 0, 0.05 and 0.2 s the first and the third get through.
    if (window.isActive()) return;
    // The empty call serves only to keep a tween active for the length of the window. It starts
    // before the event is raised, so that a listener calling `SendMessages` again is held off too.
    window = delayedCall(*this, rateLimitSeconds, [] {}, TimeKind::scaled);
    eventMessage.raise();
}

// ---- others ----

void UIEventAnnouncer::describe(TypeDescription<UIEventAnnouncer>& type) {
    type.name("UIEventAnnouncer")
        .base<Component>()
        .field("eventName", &UIEventAnnouncer::eventName)
        .field("Activate", &UIEventAnnouncer::Activate)
        .field("Deactivate", &UIEventAnnouncer::Deactivate)
        .operation("ActivateUI", &UIEventAnnouncer::ActivateUI)
        .operation("DeactiveUI", &UIEventAnnouncer::DeactiveUI);
}

UIEventAnnouncer* UIEventAnnouncer::Announcer() { return announcer->get(); }
void UIEventAnnouncer::onWake() { *announcer = this; }

void ParticleMessenger::describe(TypeDescription<ParticleMessenger>& type) {
    type.name("ParticleMessenger")
        .base<Component>()
        .field("particles", &ParticleMessenger::particles)
        .operation("PlayNow", &ParticleMessenger::PlayNow)
        .operation("StopNow", &ParticleMessenger::StopNow)
        .operation("PlayParticles", &ParticleMessenger::PlayParticles)
        .operation("StopParticles", &ParticleMessenger::StopParticles);
}

void ParticleMessenger::PlayNow() {
    // `PlayParticles` alone would call `play` on systems that may still be running.
    StopParticles();
    PlayParticles();
}

void ParticleMessenger::PlayParticles() {
    // Empty entries in the list are skipped, here and in `StopParticles`.
    for (const auto& system : particles)
        if (system) system->play();
}

void ParticleMessenger::StopParticles() {
    for (const auto& system : particles)
        if (system) system->stop();
}
