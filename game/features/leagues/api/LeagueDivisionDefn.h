// A division of the leagues, and what its ranks win.
#pragma once
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

struct LeagueDivisionDefn {
    static void describe(TypeDescription<LeagueDivisionDefn>& type);

    struct RewardDefn {
        static void describe(TypeDescription<RewardDefn>& type);
        int max = 0;  // how many ranks the band covers
        BagType bagType{};
    };

    int id = 0;  // from 1; a higher one is better
    DivisionType divisionType{};
    int maxParticipants = 0;
    float promotionPercent = 0, relegationPercent = 0;
    int bonusCardPrct = 0, ticketCapacity = 0;
    std::vector<RewardDefn> rewards;  // from the first rank on

    std::string getDivisionTypeName() const;
    std::string getDivisionName() const;
};
