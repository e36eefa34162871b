// Raises events of components by name, as tests and tools do.
#pragma once
#include <string_view>

#include "engine/scene/Object.h"
#include "engine/types/ValueTypes.h"

// Calls all that is wired to the event and all its listeners: fire(button, "onClick"), fire(panel, "onCount", 3).
void fire(Object& object, std::string_view event, const Argument& argument = {});
template<class V>
void fire(Object& object, std::string_view event, const V& value) {
    fire(object, event, Argument{&valueType<V>(), &value});
}
