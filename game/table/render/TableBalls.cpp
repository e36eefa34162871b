/*
 * Loads the templates numbered 0 to 15 as children on waking; before that, `ball` has no object to
 * return.
 */
#include "game/table/render/TableBalls.h"

#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

void TableBalls::describe(TypeDescription<TableBalls>& type) { type.name("TableBalls").base<Component>(); }

void TableBalls::onWake() {
    for (std::size_t i = 0; i < count; ++i)
        balls[i] = instantiate(resources().load<Template>("table/balls/" + std::to_string(i)), &object());
}
