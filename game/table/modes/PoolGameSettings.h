// With which scene, table and speed matches are played.
#pragma once
#include <optional>
#include <string>

#include "engine/base/OrderedMap.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/online/models/ModelEnums.h"

struct Inventory;
struct InventoryTable;
struct TableItem;

// A table to load. Those who make one from an id throw when the catalogue lacks it.
struct TableSceneLoaderInfo {
    std::shared_ptr<const TableItem> tableItem;  // its asset is the name of its scene
    std::optional<OrderedMap<TablePartType, int>> tablePartTypeLevelIndexMap = {};  // none: the table's defaults

    static TableSceneLoaderInfo createFromInventoryTable(const InventoryTable& inventoryTable);
    // With the parts that its owner has chosen, if it has parts and he owns it.
    static TableSceneLoaderInfo createFromInventory(const Inventory& inventory, const std::string& tableId);
    static TableSceneLoaderInfo createFromUsersSelectedTable();
    static TableSceneLoaderInfo createFromDefaultTable();
    // With the best of all parts.
    static TableSceneLoaderInfo createFromTableId(const std::string& tableId);
    static TableSceneLoaderInfo createForFTUE();
};

class PoolGameSettings : public ComponentSingleton<PoolGameSettings> {
public:
    static constexpr const char* FTUE_TABLE_ID = "table_1";
    static constexpr const char* cTABLE_RENDER_SCENE = "TableRenderScene";  // loaded with every table
    static constexpr int MIN_TABLE_SIZE = 7, DEFAULT_TABLE_SIZE = 8, MAX_TABLE_SIZE = 9;

    int tableSizeToUse = DEFAULT_TABLE_SIZE;  // in feet
    std::string playScene = "PoolEngineScene";
    TableSceneLoaderInfo tableSceneLoaderInfo;  // of the current or last match

    // How much faster than real shots are played back: 1 to 2.
    float simPlaybackSpeedScale() const { return playbackSpeed; }
    void setSimPlaybackSpeedScale(float scale);

    static bool isValidTableSize(int size) { return size >= MIN_TABLE_SIZE && size <= MAX_TABLE_SIZE; }
    static int validateTableSizeSetting(int size) { return isValidTableSize(size) ? size : DEFAULT_TABLE_SIZE; }
    static std::string getTableFolderSuffix(int size);

protected:
    void onFirstFrame() override;

private:
    float playbackSpeed = 1.6f;
};
