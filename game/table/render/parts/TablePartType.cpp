#include "game/table/render/parts/TablePartType.h"

#include "engine/types/TypeDescription.h"

void describe(EnumDescription<TablePartType>& type) {
    type.value("cornerPocket", TablePartType::cornerPocket)
        .value("sidePocket", TablePartType::sidePocket)
        .value("felt", TablePartType::felt)
        .value("bumper", TablePartType::bumper)
        .value("frame", TablePartType::frame);
}

void describe(EnumDescription<TableLoadMethod>& type) {
    type.value("SetOfComponents", TableLoadMethod::SetOfComponents)
        .value("MainTableWithOptionalComponents", TableLoadMethod::MainTableWithOptionalComponents);
}
