// What the server keeps of a purchase from its announcement until it is paid.
#pragma once
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"

struct PurchaseContext {
    static void describe(TypeDescription<PurchaseContext>& type);
    static constexpr const char* firstPartyIdKey = "firstPartyId";
    OrderedMap<std::string, std::string> context;
};
