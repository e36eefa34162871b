/*
 * Gives each camera mode the name used in type descriptions.
 */
#include "game/table/cameras/CamMode.h"

#include "engine/types/TypeDescription.h"

void describe(EnumDescription<CamMode>& type) {
    type.value("TwoD", CamMode::TwoD).value("ThreeD", CamMode::ThreeD).value("Hybrid", CamMode::Hybrid);
}
