/*
 * On waking, subscribes to two events that switch the orbiting component on and off. The events
 * carry no data; their type alone decides, and the component must be assigned before one arrives.
 */
#include "game/table/cameras/CameraOrbitEventListener.h"

#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"

void CameraOrbitEventListener::describe(TypeDescription<CameraOrbitEventListener>& type) {
    type.name("CameraOrbitEventListener")
        .base<Component>()
        .field("loopTweenOnEnable", &CameraOrbitEventListener::loopTweenOnEnable);
}

void CameraOrbitEventListener::onWake() {
    EventBus& bus = EventBusRef::instance()->eventBus();
    bus.subscribe<CameraOrbitEnableEvent>(*this, [this](const auto&) { loopTweenOnEnable->setEnabled(true); });
    bus.subscribe<CameraOrbitDisableEvent>(*this, [this](const auto&) { loopTweenOnEnable->setEnabled(false); });
}
