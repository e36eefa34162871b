#include "game/table/rules/ReplayManager.h"

#include <format>

#include "engine/base/Exception.h"

const ShotData& ReplayManager::getReplayShotData(int shotNumber) const {
    if (shotNumber < 1 || shotNumber > replayDataCount()) {
        throw Exception(
            std::format("Trying to access replay data for shot: {} which doesn't exist;"
                        "\t Number of replay shots available: {}",
                        shotNumber, replayDataCount()));
    }
    return replayData[shotNumber - 1];
}
