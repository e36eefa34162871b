/*
 * Describes a trap ring by its centre and radius for reading and writing.
 */
#include "game/table/physics/NoStopForce.h"

#include "engine/types/TypeDescription.h"

void NoStopForce::describe(TypeDescription<NoStopForce>& type) {
    type.field("pointOfOrigin", &NoStopForce::pointOfOrigin).field("radius", &NoStopForce::radius);
}
