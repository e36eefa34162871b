/*
 * Holds what a component offers its users: switching it on and off, and routines and delayed
 * calls. These live in a runner of the component's own, made when first needed, so the functions
 * that stop something have nothing to do while there is none.
 */
#include "engine/scene/Component.h"

#include "engine/async/Routine.h"
#include "engine/base/Log.h"
#include "engine/scene/SceneLife.h"
#include "engine/types/TypeDescription.h"

void Component::describe(TypeDescription<Component>& type) {
    type.name("Component")
        .property("enabled", &Component::enabled, &Component::setEnabled)
        .operation("setEnabled", &Component::setEnabled);
}

Component::Component() = default;
Component::~Component() = default;

Transform& Component::transform() const { return owner->transform(); }

void Component::setEnabled(bool enabled) {
    if (isEnabled == enabled) return;
    isEnabled = enabled;
    // Without an owner only the flag changes, and there is nothing to refresh yet.
    if (isAlive() && owner) SceneLife::current().refresh(*this);
}

RoutineRunner& Component::runner() {
    if (!routines) routines = std::make_unique<RoutineRunner>(*this);
    return *routines;
}

RoutineHandle Component::startRoutine(Routine routine) {
    // Asks for an active object only: a disabled component can still start routines.
    if (isAlive() && owner->isActive()) return runner().start(std::move(routine));
    logWarning("A routine was not started: \"" + owner->name + "\" is inactive");
    // The caller gets an empty handle, not an exception.
    return {};
}
void Component::stopRoutine(const RoutineHandle& routine) {
    if (routines) routines->stop(routine);
}
void Component::stopAllRoutines() {
    if (routines) routines->stopAll();
}
void Component::invokeAfter(float seconds, std::function<void()> call) {
    // Unlike `startRoutine`, this doesn't ask whether the object is active.
    runner().invokeAfter(seconds, std::move(call));
}
void Component::invokeRepeating(float first, float interval, std::function<void()> call) {
    runner().invokeRepeating(first, interval, std::move(call));
}
void Component::cancelInvokes() {
    if (routines) routines->cancelInvokes();
}

bool Component::isActiveAndEnabled() const { return isEnabled && isAlive() && owner->isActive(); }
