// With which scene, table and speed matches are played.
#pragma once
#include <string>

#include "game/core/startup/ComponentSingleton.h"

class PoolGameSettings : public ComponentSingleton<PoolGameSettings> {
public:
    static void describe(TypeDescription<PoolGameSettings>& type);
    static constexpr const char* cTABLE_RENDER_SCENE = "TableRenderScene";  // loaded with every table
    static constexpr int MIN_TABLE_SIZE = 7, DEFAULT_TABLE_SIZE = 8, MAX_TABLE_SIZE = 9;

    int tableSizeToUse = DEFAULT_TABLE_SIZE;  // in feet
    std::string playScene = "PoolEngineScene";

    // How much faster than real shots are played back: 1 to 2.
    float simPlaybackSpeedScale() const { return playbackSpeed; }
    void setSimPlaybackSpeedScale(float scale);

    static bool isValidTableSize(int size) { return size >= MIN_TABLE_SIZE && size <= MAX_TABLE_SIZE; }
    static int validateTableSizeSetting(int size) { return isValidTableSize(size) ? size : DEFAULT_TABLE_SIZE; }
    static std::string getTableFolderSuffix(int size);

private:
    float playbackSpeed = 1.6f;
};
