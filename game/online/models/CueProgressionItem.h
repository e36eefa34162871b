// A cue at one level: what it can do, 0 to 100, and what that level costs.
#pragma once
#include <memory>
#include <string>

#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

struct CueProgressionItem {
    static void describe(TypeDescription<CueProgressionItem>& type);

    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);
        int orderId = 0;
        std::string name;
        int foundInTour = 0;
    };

    std::string cueId;
    CardType cardType{};
    int level = 0;
    bool hidden = false;
    int instances = 0;  // the upgrade points that this level takes
    int cost = 0;       // in coins
    int power = 0, spin = 0, stickAngle = 0, time = 0, meterSize = 0;
    static constexpr int plainTime = 30;
    int addedSeconds() const { return time - plainTime; }  // to the tour's clock, for each shot
    MetaData metadata;
    std::shared_ptr<CueProgressionItem> nextLevelCueProgressionItem;  // not in JSON

    const CueProgressionItem* highestLevelCueProgressionItem() const;
    std::string getName() const;
};
