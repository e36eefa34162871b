// Which table to load: the folder of its assets, and whether it comes in parts.
#pragma once
#include <optional>
#include <string>

#include "game/table/render/parts/TablePartType.h"

struct TableDescriptor {
    // `asset` and `configurable` are those of the table item. The suffix tells the size: none for 7 feet, else 8Foot.
    TableDescriptor(std::string id, const std::string& asset, bool configurable, const std::string& folderSuffix)
        : tableId(std::move(id)),
          tableFolder(asset + folderSuffix),
          loadMethod(configurable ? TableLoadMethod::SetOfComponents
                                  : TableLoadMethod::MainTableWithOptionalComponents) {}
    TableDescriptor(std::string folder, TableLoadMethod method) : tableFolder(std::move(folder)), loadMethod(method) {}

    const std::optional<std::string> tableId;
    std::string tableFolder, slateTexture;
    TableLoadMethod loadMethod;
};
