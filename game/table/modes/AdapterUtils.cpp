/*
 * Takes the table size from the game settings when the caller gives none.
 */
#include "game/table/modes/AdapterUtils.h"

#include "game/table/modes/PoolGameSettings.h"

AdapterConfig::AdapterConfig(Scene& scene, std::optional<int> tableSize)
    : scene(scene), tableSize(tableSize ? *tableSize : PoolGameSettings::instance()->tableSizeToUse) {}
