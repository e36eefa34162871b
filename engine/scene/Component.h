// What gives an object its behaviour. Every callback is optional, and a subclass need never call that of its base.
#pragma once
#include <functional>
#include <string_view>

#include "engine/base/Owner.h"
#include "engine/base/Ref.h"

class Component;
class ComponentKind;
class Object;
class Routine;
class RoutineHandle;
class RoutineRunner;
class Transform;
template<class T>
class TypeDescription;

// When a component's late callback runs, among those of the same frame.
enum class LateStage { ordinary, followers, cameras, last };

class Component : public Owner {
public:
    static void describe(TypeDescription<Component>& type);
    ~Component() override;

    // Objects and templates make their components through this.
    template<class T>
    static std::shared_ptr<T> create();

    Object& object() const { return *owner; }
    Transform& transform() const;
    const ComponentKind& kind() const { return *ownKind; }
    // T may be a class, a base class or an interface; see `Object`.
    template<class T>
    T* getComponent() const;
    template<class T>
    T* getComponentInChildren(bool withInactive = false) const;
    template<class T>
    T* getComponentInParent() const;

    bool enabled() const { return isEnabled; }
    void setEnabled(bool enabled);
    bool isActiveAndEnabled() const;

    // Routines end when the object is deactivated or destroyed, not when only the component is disabled.
    RoutineHandle startRoutine(Routine routine);
    void stopRoutine(const RoutineHandle& routine);
    void stopAllRoutines();
    void invokeAfter(float seconds, std::function<void()> call);
    void invokeRepeating(float first, float interval, std::function<void()> call);
    void cancelInvokes();

protected:
    friend class ComponentKind;
    friend class SceneLife;
    friend class TemplateLoader;
    friend class TreeCopy;

    Component();

    // Once, when the component is first on an active object. All of a new tree exists and its fields are filled.
    virtual void onWake() {}
    virtual void onEnabled() {}
    // Once, in the first frame that finds the component active and enabled, before its other frame callbacks.
    virtual void onFirstFrame() {}
    virtual void onFixedStep() {}
    virtual void onFrame() {}
    virtual void onLate() {}
    virtual void onDisabled() {}
    // At the end of the frame in which the component was destroyed, only if it ever woke.
    virtual void onDestroy() {}
    virtual void onPause(bool /*paused*/) {}
    virtual void onFocus(bool /*focused*/) {}
    virtual void onQuit() {}
    // Once on the loaded template itself, which never wakes: fill in and check what can be derived.
    virtual void onTemplateLoaded() {}
    virtual LateStage lateStage() const { return LateStage::ordinary; }

private:
    friend class Object;

    RoutineRunner& runner();

    Object* owner = nullptr;
    const ComponentKind* ownKind = nullptr;
    std::unique_ptr<RoutineRunner> routines;
    bool isEnabled = true;
    bool isAwake = false;
    bool isRunning = false;  // between `onEnabled` and `onDisabled`
    bool hadFirstFrame = false;
};

#include "engine/scene/Object.h"

template<class T>
T* Component::getComponent() const {
    return owner->getComponent<T>();
}
template<class T>
T* Component::getComponentInChildren(bool withInactive) const {
    return owner->getComponentInChildren<T>(withInactive);
}
template<class T>
T* Component::getComponentInParent() const {
    return owner->getComponentInParent<T>();
}
