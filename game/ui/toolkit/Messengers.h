// Components that make the calls which a template wired to them at the right moment: later, in turn, on a switch. Views
// chain sounds, particles and animations with them, without code.
#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Component.h"

class ParticleSystem;

// {delayTime: 0.5, send: "Bell.playClip"}. Without a delay it is sent inside the call.
struct MessageGroup {
    static void describe(TypeDescription<MessageGroup>& type);
    std::string groupName;  // a label for the reader
    float delayTime = 0;
    Actions send;
};

class EventMessenger : public Component {
public:
    static void describe(TypeDescription<EventMessenger>& type);
    std::vector<MessageGroup> events;
    void SendMessages();
};

class EnableDisableMessenger : public Component {
public:
    static void describe(TypeDescription<EnableDisableMessenger>& type);
    std::vector<MessageGroup> enableMessages;
    std::vector<MessageGroup> disableMessages;  // always sent at once
    void FireEnableMessages();
    void FireDisableMessages();  // cancels what is pending

protected:
    void onEnabled() override { FireEnableMessages(); }
    void onDisabled() override;
    void onQuit() override { quitting = true; }

private:
    bool quitting = false;
};

struct CascadeEventMessengerEnableItem {
    static void describe(TypeDescription<CascadeEventMessengerEnableItem>& type);
    Ref<Object> guideObject;
    Actions onGuideObjectActive;
};

// When enabled it sends for each element whose guide is active, one after the other.
class CascadeEventMessenger : public Component {
public:
    static void describe(TypeDescription<CascadeEventMessenger>& type);
    float initialDelay = 0, delayIncrement = 0.2f;
    std::vector<CascadeEventMessengerEnableItem> elements;
    Event<> onDisable;
    void SendEvents();
    void DisableWithoutNotification();

protected:
    void onEnabled() override;
    void onDisabled() override;

private:
    bool disableWithoutNotification = false;
};

// Hears the names of states from a `StateEnteredReporter` on its parent.
class StateEnteredMessenger : public Component {
public:
    static void describe(TypeDescription<StateEnteredMessenger>& type);
    std::vector<std::string> activeStates;
    std::vector<MessageGroup> stateEnteredMessages, stateExitedMessages;
    void StateChanged(const std::string& name);     // the same name twice is ignored
    void ForceEnterState(const std::string& name);  // never ignored, and not remembered
    void SendStateEnteredMessages();
    void SendStateExitedMessages();

private:
    std::string lastState;
};

// A switch with calls for both sides. Its delays are real time, and a flip cancels all that are pending.
class BooleanEventMessenger : public Component {
public:
    static void describe(TypeDescription<BooleanEventMessenger>& type);
    bool isTrue = false;
    bool allowRefresh = false;  // the same value again counts too
    std::vector<MessageGroup> trueEvents, falseEvents;
    std::vector<Ref<BooleanEventMessenger>> childMessengers;
    void InvokeEvents(bool value);
    void InvokeTrueEvents() { InvokeEvents(true); }
    void InvokeFalseEvents() { InvokeEvents(false); }
    void Cleanup() { killTweensOf(*this); }

protected:
    void onDisabled() override { Cleanup(); }
};

class ClicksRequiredEventMessenger : public Component {
public:
    static void describe(TypeDescription<ClicksRequiredEventMessenger>& type);
    int clicksRequired = 1;
    bool autoReset = false;
    Event<> onFirstClick, onSubsequentClick, onRequiredClicks, onReset, onOrderedClickFail;
    void OnClick();
    void OnOrderedClick(int clickNumber);  // counts only as the click of that number, from 1
    void ResetClicks();
    void SetRequiredClicks(int count);

private:
    int clicksReceived = 0;
};

enum class LoopedEventMode { infinite, fixedLoopCount };

// Between `On` and `Off` it fires again and again, after random waits and with a probability.
class LoopedEventMessenger : public Component {
public:
    static void describe(TypeDescription<LoopedEventMessenger>& type);
    LoopedEventMode mode = LoopedEventMode::infinite;
    int loops = 2;
    float startDelay = 0, minLoopDuration = 1, maxLoopDuration = 5;
    float loopProbability = 100;  // percent
    Event<> events;
    void On();
    void Off() { timer.kill(); }

protected:
    void onDisabled() override { Off(); }

private:
    void LoopIteration();
    Tween timer;
    int loopCount = 0;
};

class RateLimitedEventMessenger : public Component {
public:
    static void describe(TypeDescription<RateLimitedEventMessenger>& type);
    Event<> eventMessage;
    float rateLimitSeconds = 0.1f;
    void SendMessages();
    void InvokeEventMessage() { eventMessage.raise(); }  // outside the limit
    void Cleanup() { window.kill(); }

protected:
    void onEnabled() override { Cleanup(); }
    void onDisabled() override { Cleanup(); }

private:
    Tween window;  // active while calls are ignored
};

class UIEventAnnouncer : public Component {
public:
    static void describe(TypeDescription<UIEventAnnouncer>& type);
    static UIEventAnnouncer* Announcer();  // the one that woke last, or none
    std::string eventName;
    Event<> Activate, Deactivate;
    void ActivateUI() { Activate.raise(); }
    void DeactiveUI() { Deactivate.raise(); }

protected:
    void onWake() override;
    void onEnabled() override { ActivateUI(); }
    void onDisabled() override { DeactiveUI(); }
};

class ParticleMessenger : public Component {
public:
    static void describe(TypeDescription<ParticleMessenger>& type);
    std::vector<Ref<ParticleSystem>> particles;
    void PlayNow();  // from the start
    void StopNow() { StopParticles(); }
    void PlayParticles();
    void StopParticles();
};
