// The experiments that the player takes part in.
#pragma once
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "engine/types/JsonValue.h"

struct ExperimentUserData {
    static void describe(TypeDescription<ExperimentUserData>& type);
    struct CohortData {
        static void describe(TypeDescription<CohortData>& type);
        std::string cohortId;
        JsonValue data;
        Instant lastUpdated;
    };
    OrderedMap<std::string, CohortData> cohorts;  // by experiment id
};
