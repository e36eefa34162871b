// Shows and hides a view: it plays the tweens of all its members together, counts them in and out, and tells when the
// view is there and when it has gone. Meanwhile it decides whether the view takes touches.
#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class AudioStateManager;
class CanvasGroup;
class TavTweenComponent;
class VisibilityManager;

enum class OnState { StartOff, PlayAutomatically, StartOn };
enum class PhaseState { Off, Showing, On, Hiding };
enum class PermissionModes { DoNotRequirePermission, RequirePermission };
void describe(EnumDescription<OnState>& type);
void describe(EnumDescription<PhaseState>& type);
void describe(EnumDescription<PermissionModes>& type);

class TavTweenManager : public Component {
public:
    static void describe(TypeDescription<TavTweenManager>& type);

    std::vector<Ref<TavTweenComponent>> tweens;  // in the order in which they start
    OnState startBehavior = OnState::StartOff;   // whenever the object is enabled
    int loops = 0;                               // 0 and 1 show once, -1 is endless
    float delayBetweenLoops = 0;
    bool autoOff = false;  // hides as soon as all is shown
    Ref<CanvasGroup> canvasGroup;
    bool allowInputUponVisible = false;     // takes touches while it comes
    bool allowInputUntilInvisible = false;  // and while it goes
    bool doNotSetBlocksRaycasts = false;
    PermissionModes permissionMode = PermissionModes::DoNotRequirePermission;
    Ref<VisibilityManager> visibilityManager;
    Ref<AudioStateManager> audioStateManager;

    Event<> onVisible, onInvisible, onONTweensComplete, onTweenOn, onTweenOff;

    bool IsVisible() const { return isVisible; }
    PhaseState Phase() const { return phase; }

    void On();
    void Off();
    void Show(bool show) { show ? On() : Off(); }
    void SetOn();
    void SetOff();
    void ShowInstant(bool show) { show ? SetOn() : SetOff(); }
    void Pause();
    void Resume();  // the members start anew
    void Restart();
    void SetShowPermission(bool showAllowed) { preventShow = !showAllowed; }
    bool RequiresPermission() const { return permissionMode == PermissionModes::RequirePermission && preventShow; }
    // The operations of whatever sets parameters of animators, so that either can be wired. Names don't matter here.
    void SetBoolTrue(const std::string&) { On(); }
    void SetBoolFalse(const std::string&) { Off(); }

protected:
    void onWake() override { preventShow = permissionMode == PermissionModes::RequirePermission; }
    void onEnabled() override;
    void onDisabled() override;

private:
    using Step = void (TavTweenManager::*)(const TavTweenComponent& member);

    bool mayShow();
    void playONTweens();
    void listen(Event<>& event, TavTweenComponent& member, Step step);
    void IncrementVisibility(const TavTweenComponent& member);
    void DecrementVisibility(const TavTweenComponent& member);
    void OnTweenOnCompleted(const TavTweenComponent& member);
    void nextCycle();
    void releaseVisibility();
    void fireDelayedEvents();
    void killDelayedEvents();
    void setBlocksRaycasts(bool blocks);

    std::vector<const TavTweenComponent*> countedIn;
    std::vector<Tween> delayTweens;
    PhaseState phase = PhaseState::Off;
    bool isVisible = false, on = false, preventShow = false, wasOnWhenDisabled = false;
    bool holdsVisibility = false;  // one count of the visibility manager is ours
    int completedTweens = 0, loopCount = 0;
};

// Raised some time after the view of the manager on the same object began to show, unless that is hidden before.
class TavTweenManagerDelayedEvent : public Component {
public:
    static void describe(TypeDescription<TavTweenManagerDelayedEvent>& type);
    float delay = 0;  // real seconds
    Event<> callback;
};
