/*
 * Lists the fields of an id for the type system, including the asset name and isNonCustomizable,
 * which a plain copy of an id doesn't take over.
 */
#include "game/table/render/parts/TableComponentID.h"

#include "engine/types/TypeDescription.h"

void TableComponentID::describe(TypeDescription<TableComponentID>& type) {
    type.field("tableFolderName", &TableComponentID::tableFolderName)
        .field("tableAssetName", &TableComponentID::tableAssetName)
        .field("type", &TableComponentID::type)
        .field("stage", &TableComponentID::stage)
        .field("idx", &TableComponentID::idx)
        .field("isNonCustomizable", &TableComponentID::isNonCustomizable);
}
