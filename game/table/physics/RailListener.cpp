/*
 * Describes the rail marker as a Component whose one field is its id.
 */
#include "game/table/physics/RailListener.h"

#include "engine/types/TypeDescription.h"

void RailListener::describe(TypeDescription<RailListener>& type) {
    type.name("RailListener").base<Component>().field("id", &RailListener::id);
}
