// An amount of one currency.
#pragma once
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

struct CurrencyPrice {
    static void describe(TypeDescription<CurrencyPrice>& type);
    float price = 0;
    CurrencyType currency{};

    // Compares both members, and the price as an exact float, so equal amounts in different
    // currencies differ.
    bool operator==(const CurrencyPrice&) const = default;
};
