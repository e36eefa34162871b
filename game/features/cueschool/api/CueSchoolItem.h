// A tier of the cue school: so many matches for a reward and some features.
#pragma once
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/features/cueschool/api/CueSchoolUnlock.h"

struct CueSchoolItem {
    static void describe(TypeDescription<CueSchoolItem>& type);
    struct Metadata {
        static void describe(TypeDescription<Metadata>& type);
        std::string detailsLink, locTitle, locBody;
    };

    std::string id, group;
    int h2hRequired = 0;
    std::vector<CueSchoolUnlock> unlocks;
    std::string rewardId;
    Metadata metadata;

    std::string localizedName() const;
    std::string localizedDescription() const;
};
