// What the server tells every client about the game. Until there is one it is read from content/table/house.json.
#pragma once
#include <memory>

#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"

struct GlobalGameData {
    static void describe(TypeDescription<GlobalGameData>& type);

    MaxPreviewLineLengthSettings maxPreviewLineLengthSettings;
    std::shared_ptr<CueProgressionItem> houseCue;
    std::shared_ptr<CueBallProgressionItem> houseCueBall;

    static const GlobalGameData& get();
};
