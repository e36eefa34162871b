// What is played with where there is no server to hand out equipment: content/table/house.json.
#pragma once
#include <memory>

#include "engine/types/Described.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/MaxPreviewLineLengthSettings.h"

struct HouseEquipment {
    static void describe(TypeDescription<HouseEquipment>& type);
    MaxPreviewLineLengthSettings maxPreviewLineLengthSettings;
    std::shared_ptr<CueProgressionItem> houseCue;
    std::shared_ptr<CueBallProgressionItem> houseCueBall;

    static const HouseEquipment& get();
};
