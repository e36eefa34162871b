// The shots of the match, numbered from 1, for replays and for taking a shot back.
#pragma once
#include <vector>

#include "game/table/physics/ShotData.h"

class ReplayManager {
public:
    int replayDataCount() const { return static_cast<int>(replayData.size()); }
    void saveReplay(ShotData shotData) { replayData.push_back(std::move(shotData)); }
    const ShotData& getReplayShotData(int shotNumber) const;
    void reset() { replayData.clear(); }

private:
    std::vector<ShotData> replayData;
};
