/*
 * Describes the aim sensitivity and the camera mode to the type system, by name.
 */
#include "game/online/models/ClientSettings.h"

#include "engine/types/TypeDescription.h"

void ClientSettings::describe(TypeDescription<ClientSettings>& type) {
    type.field("aimSensitivity", &ClientSettings::aimSensitivity)
        .field("perspectiveState", &ClientSettings::perspectiveState);
}
