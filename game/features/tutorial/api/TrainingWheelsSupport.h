// How many ticks beside the sweet spot are forgiven a player who has few trophies.
#pragma once
#include <optional>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/types/Described.h"

// Made by `makeOwner`. The remote configuration may replace its table.
class TrainingWheelsSupport : public Owner {
public:
    struct Config {
        static void describe(TypeDescription<Config>& type);
        int maxTrophies = 0, ticksFromCenter = 0;
    };

    TrainingWheelsSupport();
    std::optional<int> getSweetSpotForgiveness() const;

private:
    std::vector<Config> configs{{5, 20}, {50, 15}, {100, 10}};  // the first that fits counts
};
