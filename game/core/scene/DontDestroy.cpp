/*
 * Gives the component its name and its base; it lists no fields.
 */
#include "game/core/scene/DontDestroy.h"

#include "engine/types/TypeDescription.h"

void DontDestroy::describe(TypeDescription<DontDestroy>& type) { type.name("DontDestroy").base<Component>(); }
