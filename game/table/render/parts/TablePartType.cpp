/*
 * Gives each way of loading a table the name by which type descriptions know it.
 */
#include "game/table/render/parts/TablePartType.h"

#include "engine/types/TypeDescription.h"

void describe(EnumDescription<TableLoadMethod>& type) {
    type.value("SetOfComponents", TableLoadMethod::SetOfComponents)
        .value("MainTableWithOptionalComponents", TableLoadMethod::MainTableWithOptionalComponents);
}
