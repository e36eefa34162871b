/*
 * Gives state behaviours their type name; the base describes no fields.
 */
#include "engine/motion/StateBehaviour.h"

#include "engine/types/TypeDescription.h"

void StateBehaviour::describe(TypeDescription<StateBehaviour>& type) { type.name("StateBehaviour"); }
