#include "game/table/modes/PoolGameSettings.h"

#include <algorithm>

void PoolGameSettings::setSimPlaybackSpeedScale(float scale) { playbackSpeed = std::clamp(scale, 1.0f, 2.0f); }

std::string PoolGameSettings::getTableFolderSuffix(int size) {
    return size == MIN_TABLE_SIZE ? "" : std::to_string(size) + "Foot";
}
