/*
 * Finds the forgiveness for a player's trophies in a small table, which a configuration update can
 * replace as a whole.
 */
#include "game/features/tutorial/api/TrainingWheelsSupport.h"

#include "engine/types/Json.h"
#include "game/core/events/EventHub.h"
#include "game/online/Current.h"
#include "game/online/config/VantelServiceApi.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"

void TrainingWheelsSupport::Config::describe(TypeDescription<Config>& type) {
    type.field("maxTrophies", &Config::maxTrophies).field("ticksFromCenter", &Config::ticksFromCenter);
}

TrainingWheelsSupport::TrainingWheelsSupport() {
    EventHub::instance()->subscribe<VantelUpdatedEvent>(*this, [this](const VantelUpdatedEvent& event) {
        const auto table = tryFromJson<std::optional<std::vector<Config>>>(event["trainingWheelsSettings"].stringVal);
        // Settings that cannot be read leave the present table in place.
        if (table && *table) configs = **table;
    });
}

std::optional<int> TrainingWheelsSupport::getSweetSpotForgiveness() const {
    const int trophies = currentUser()->h2hUserData->getAllTourMaxTrophies();
    // Rows have to ascend by maxTrophies. With the defaults, 30 trophies pass over {5, 20} and
    // give 15; 101 give nothing.
    for (const Config& config : configs)
        if (trophies <= config.maxTrophies) return config.ticksFromCenter;
    return std::nullopt;
}
