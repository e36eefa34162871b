// Sets the parameters of an animator that is switched off while its view rests. A request switches it on at the end of
// the frame and sets the value at the end of the next one; on an inactive object it is dropped.
#pragma once
#include <string>

#include "engine/async/Routine.h"
#include "engine/motion/Animator.h"

class UIComponentDisabler;
class VisibilityManager;

namespace AnimationPropertyUtil {

constexpr int getLazyAnimationProperty(std::string_view name) { return parameterHash(name); }
constexpr int ANIM_PROPERTY_REFRESH = parameterHash("refresh");
constexpr int ANIM_PROPERTY_ON = parameterHash("on");
constexpr int ANIM_PROPERTY_READY = parameterHash("ready");
constexpr int ANIM_PROPERTY_SEARCH = parameterHash("search");
constexpr int ANIM_PROPERTY_FOUND = parameterHash("found");
constexpr int ANIM_PROPERTY_CONNECTED = parameterHash("connected");
constexpr int ANIM_PROPERTY_DEFAULT = parameterHash("default");
inline bool doesAnimatorHaveProperty(const Animator& animator, std::string_view name) {
    return animator.hasParameter(name);
}

}  // namespace AnimationPropertyUtil

class AnimatorParameterBase : public Component {
public:
    static void describe(TypeDescription<AnimatorParameterBase>& type);
    Ref<Animator> animator;  // that of its object unless set
    int waitFrames = 20;

    void setTrigger(Parameter parameter);
    void setBool(Parameter parameter, bool value);
    void setInteger(Parameter parameter, int value);
    void setFloat(Parameter parameter, float value);
    // What the animator has now; without one 0.
    bool getBool(Parameter parameter) const;
    int getInteger(Parameter parameter) const;
    float getFloat(Parameter parameter) const;

    // After `waitFrames` frames, unless a request comes first.
    void DisableAnimator();
    std::string getOwnerString() const;

protected:
    Animator* drivenAnimator() const { return animator ? animator.get() : getComponent<Animator>(); }
    void onDisabled() override { stopAllRoutines(); }

private:
    using Setting = std::function<void(Animator&, Parameter)>;
    void request(Parameter parameter, Setting set);
    Routine setLater(int hash, std::string name, Setting set);
    Routine waitThenDisable();
    RoutineHandle disableRoutine;
};

// The form that templates and screens call. Its events tell of the request, also of one that is dropped.
class AnimatorParameterSetter : public AnimatorParameterBase {
public:
    static void describe(TypeDescription<AnimatorParameterSetter>& type);
    Event<std::string> OnTriggerSet, OnBoolTrue, OnBoolFalse;
    Ref<VisibilityManager> visibilityManager;  // that of its object unless set, like the next
    Ref<UIComponentDisabler> uiComponentDisabler;
    bool doNotDisableAnimator = false;

    void SetTrigger(const std::string& name);
    void SetTrigger(int hash);
    void SetBool(const std::string& name, bool value);
    void SetBool(int hash, bool value) { setBool(hash, value); }
    void SetBoolTrue(const std::string& name) { SetBool(name, true); }
    void SetBoolFalse(const std::string& name) { SetBool(name, false); }
    void ToggleBool(const std::string& name) { setBool(name, !getBool(name)); }

    // The parameter of the three value operations. An empty name is ignored.
    const std::string& ParameterToSet() const { return parameterToSet; }
    void SetParameterName(std::string name);
    void SetIntValue(int value) { setInteger(parameterToSet, value); }
    void SetFloatValue(float value) { setFloat(parameterToSet, value); }
    void ChangeIntByValue(int delta) { SetIntValue(getInteger(parameterToSet) + delta); }

    void SetAnimator(Ref<Animator> driven);
    void RequestDisableAnimator();
    void OnDisableComponents();
    void OnEnableComponents();

protected:
    void onWake() override;

private:
    std::string parameterToSet;
};
