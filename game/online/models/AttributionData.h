// The advertising campaign that brought the player, and his country.
#pragma once
#include <string>

#include "engine/types/Described.h"

struct AttributionData {
    static void describe(TypeDescription<AttributionData>& type);
    std::string campaign, countryCode;

    bool operator==(const AttributionData&) const = default;
    std::string toString() const {
        return "AttributionData { campaign = " + campaign + ", countryCode = " + countryCode + " }";
    }
};
