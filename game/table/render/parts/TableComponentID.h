// Which part of which table something is.
#pragma once
#include <string>

#include "game/table/render/parts/TablePartType.h"

struct TableComponentID {
    TableComponentID() = default;
    TableComponentID(const TableComponentID& other) { *this = other; }
    // The asset's name and whether it may be customized stay those of the copy.
    TableComponentID& operator=(const TableComponentID& other) {
        tableFolderName = other.tableFolderName;
        type = other.type;
        stage = other.stage;
        idx = other.idx;
        return *this;
    }
    static void describe(TypeDescription<TableComponentID>& type);

    std::string tableFolderName, tableAssetName = "Table";
    TablePartType type = TablePartType::cornerPocket;
    int stage = 0;  // the part's level
    int idx = 0;    // the pocket where it stands
    bool isNonCustomizable = true;

    bool isSameRole(const TableComponentID& other) const { return type == other.type && idx == other.idx; }
    bool isEqual(const TableComponentID& other) const {
        return tableFolderName == other.tableFolderName && stage == other.stage && isSameRole(other);
    }
};
