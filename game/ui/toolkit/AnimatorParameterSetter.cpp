/*
 * Passes parameter values to an animator through routines that wait for frame ends, so that the
 * animator can stay off between uses. The four typed setters wrap their value in a closure and
 * share one path, request and then setLater. Against them runs a countdown that switches the
 * animator off. Its handle, disableRoutine, is the state both sides share, and a request stops the
 * countdown when it is made and again when it is carried out. The derived class adds events,
 * raised at once, and fills in its references on waking.
 */
#include "game/ui/toolkit/AnimatorParameterSetter.h"

#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/AnimationUtils.h"
#include "game/ui/toolkit/UIComponentDisabler.h"
#include "game/ui/toolkit/VisibilityManager.h"

void AnimatorParameterBase::describe(TypeDescription<AnimatorParameterBase>& type) {
    type.base<Component>()
        .field("animator", &AnimatorParameterBase::animator)
        .field("waitFrames", &AnimatorParameterBase::waitFrames)
        .operation("DisableAnimator", &AnimatorParameterBase::DisableAnimator);
}

// Like the next three, binds the call to make but not the animator, which is looked up only when
// the value is due.
void AnimatorParameterBase::setTrigger(Parameter parameter) {
    request(parameter, [](Animator& target, Parameter which) { target.setTrigger(which); });
}
void AnimatorParameterBase::setBool(Parameter parameter, bool value) {
    request(parameter, [value](Animator& target, Parameter which) { target.setBool(which, value); });
}
void AnimatorParameterBase::setInteger(Parameter parameter, int value) {
    request(parameter, [value](Animator& target, Parameter which) { target.setInt(which, value); });
}
void AnimatorParameterBase::setFloat(Parameter parameter, float value) {
    request(parameter, [value](Animator& target, Parameter which) { target.setFloat(which, value); });
}

// Goes through the float getter, so a value other than 0 counts as true and a missing animator
// gives false.
bool AnimatorParameterBase::getBool(Parameter parameter) const { return getFloat(parameter) != 0; }
int AnimatorParameterBase::getInteger(Parameter parameter) const {
    return drivenAnimator() ? drivenAnimator()->getInt(parameter) : 0;
}
float AnimatorParameterBase::getFloat(Parameter parameter) const {
    return drivenAnimator() ? drivenAnimator()->getFloat(parameter) : 0;
}

// Each accepted request runs in a routine of its own, so requests made in the same frame don't
// replace one another. Disabling the component stops all routines and so drops those still
// waiting.
void AnimatorParameterBase::request(Parameter parameter, Setting set) {
    if (!isAlive() || !object().isActive() || parameter.name == "") return;
    // A countdown near its end could otherwise switch the animator off after setLater enables it
    // and before the value is set.
    stopRoutine(disableRoutine);
    // The routine gets a string of its own because it runs on after this call, when the caller's
    // text may be gone.
    startRoutine(setLater(parameter.hash, std::string(parameter.name.value_or("")), std::move(set)));
}

// The animator is looked up again after each wait, as it may have been replaced or removed by
// then; without one the step is skipped. With an empty name the parameter is rebuilt from its
// hash.
Routine AnimatorParameterBase::setLater(int hash, std::string name, Setting set) {
    co_yield endOfFrame();
    if (Animator* const target = drivenAnimator()) target->setEnabled(true);
    co_yield endOfFrame();
    if (Animator* const target = drivenAnimator()) set(*target, name.empty() ? Parameter(hash) : Parameter(name));
    // The state of rest may have been entered while the request waited.
    stopRoutine(disableRoutine);
}

// Starts the countdown afresh: called in frame 0 and again in frame 10, with waitFrames at 20, it
// switches the animator off in frame 30. On an inactive object it only stops a running countdown.
void AnimatorParameterBase::DisableAnimator() {
    stopRoutine(disableRoutine);
    if (object().isActive()) disableRoutine = startRoutine(waitThenDisable());
}

// With waitFrames at 0 or below the loop doesn't wait at all.
Routine AnimatorParameterBase::waitThenDisable() {
    for (int i = 0; i < waitFrames; ++i) co_yield nextFrame();
    if (Animator* const target = drivenAnimator()) target->setEnabled(false);
}

std::string AnimatorParameterBase::getOwnerString() const { return AnimationUtils::getOwnerString(&object()); }

// SetTrigger is overloaded, so taking<std::string> picks the form that takes a name; the one by
// hash isn't registered.
void AnimatorParameterSetter::describe(TypeDescription<AnimatorParameterSetter>& type) {
    type.name("AnimatorParameterSetter")
        .base<AnimatorParameterBase>()
        .field("OnTriggerSet", &AnimatorParameterSetter::OnTriggerSet)
        .field("OnBoolTrue", &AnimatorParameterSetter::OnBoolTrue)
        .field("OnBoolFalse", &AnimatorParameterSetter::OnBoolFalse)
        .field("visibilityManager", &AnimatorParameterSetter::visibilityManager)
        .field("uiComponentDisabler", &AnimatorParameterSetter::uiComponentDisabler)
        .field("doNotDisableAnimator", &AnimatorParameterSetter::doNotDisableAnimator)
        .field("parameterToSet", &AnimatorParameterSetter::parameterToSet)
        .operation("SetTrigger", taking<std::string>(&AnimatorParameterSetter::SetTrigger))
        .operation("SetBoolTrue", &AnimatorParameterSetter::SetBoolTrue)
        .operation("SetBoolFalse", &AnimatorParameterSetter::SetBoolFalse)
        .operation("ToggleBool", &AnimatorParameterSetter::ToggleBool)
        .operation("SetParameterName", &AnimatorParameterSetter::SetParameterName)
        .operation("SetIntValue", &AnimatorParameterSetter::SetIntValue)
        .operation("SetFloatValue", &AnimatorParameterSetter::SetFloatValue)
        .operation("ChangeIntByValue", &AnimatorParameterSetter::ChangeIntByValue)
        .operation("SetAnimator", &AnimatorParameterSetter::SetAnimator)
        .operation("RequestDisableAnimator", &AnimatorParameterSetter::RequestDisableAnimator)
        .operation("OnDisableComponents", &AnimatorParameterSetter::OnDisableComponents)
        .operation("OnEnableComponents", &AnimatorParameterSetter::OnEnableComponents);
}

// Passing the result of drivenAnimator stores an animator found on the object in the field, so
// that it gets keepState like an assigned one.
void AnimatorParameterSetter::onWake() {
    SetAnimator(drivenAnimator());
    if (!visibilityManager) visibilityManager = getComponent<VisibilityManager>();
    if (!uiComponentDisabler) uiComponentDisabler = getComponent<UIComponentDisabler>();
}

// Sets keepState because the base class switches the animator off and on between requests. Null is
// accepted and makes drivenAnimator look on the object again.
void AnimatorParameterSetter::SetAnimator(Ref<Animator> driven) {
    animator = driven;
    if (animator) animator->keepState = true;
}

// Listeners hear of the trigger before the animator gets it, since setTrigger only starts a
// routine that sets it later.
void AnimatorParameterSetter::SetTrigger(const std::string& name) {
    setTrigger(name);
    OnTriggerSet.raise(name);
}

// The event carries text, so listeners get the hash in decimal digits instead of a name.
void AnimatorParameterSetter::SetTrigger(int hash) {
    setTrigger(hash);
    OnTriggerSet.raise(std::to_string(hash));
}

// Only this form raises the events; SetBool by hash and ToggleBool call setBool directly.
void AnimatorParameterSetter::SetBool(const std::string& name, bool value) {
    setBool(name, value);
    (value ? OnBoolTrue : OnBoolFalse).raise(name);
}

void AnimatorParameterSetter::SetParameterName(std::string name) {
    if (!name.empty()) parameterToSet = std::move(name);
}

// The flag guards only this call; DisableAnimator, which is registered too, ignores it.
void AnimatorParameterSetter::RequestDisableAnimator() {
    if (!doNotDisableAnimator) DisableAnimator();
}

void AnimatorParameterSetter::OnDisableComponents() {
    if (uiComponentDisabler) uiComponentDisabler->disableComponentsRoutine();
}

void AnimatorParameterSetter::OnEnableComponents() {
    if (uiComponentDisabler) uiComponentDisabler->enableComponents();
}
