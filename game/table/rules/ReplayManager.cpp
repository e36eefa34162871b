/*
 * Looks up a stored shot by its number, and throws for one outside the stored range.
 */
#include "game/table/rules/ReplayManager.h"

#include "engine/base/Exception.h"

const ShotData& ReplayManager::getReplayShotData(int shotNumber) const {
    if (shotNumber < 1 || shotNumber > replayDataCount()) {
        throw Exception(
            "Trying to access replay data for shot: " + std::to_string(shotNumber) +
            " which doesn't exist;\t Number of replay shots available: " + std::to_string(replayDataCount()));
    }
    // Shot 1 is at index 0. The reference holds only until the next `saveReplay` or `reset`.
    return replayData[shotNumber - 1];
}
