// The prizes of the last two reward tables. An event may come with no more than the hash of its table, which is then
// fetched once for all events that share it.
#pragma once
#include <memory>
#include <vector>

#include "game/online/models/RecordHelpers.h"

template<class Config>
class RewardTables {
public:
    void keep(std::shared_ptr<const Config> config) {
        if (!config || !config->hasRewardsDefined() || find(*config)) return;
        if (tables.size() == capacity) tables.erase(tables.begin());
        tables.push_back(std::move(config));
    }

    // Returns whether the configuration has its prizes now.
    bool fill(Config& config) const {
        if (config.hasRewardsDefined()) return true;
        const auto table = find(config);
        if (table) copy(*table, config);
        return table != nullptr;
    }

    static void copy(const Config& from, Config& to) {
        for (const auto& division : to.divisions)
            if (const auto same =
                    firstWhere(from.divisions, &Config::DivisionConfig::divisionType, division->divisionType))
                division->rewardPreview = same->rewardPreview;
    }

private:
    static constexpr std::size_t capacity = 2;

    std::shared_ptr<const Config> find(const Config& config) const {
        return firstWhere(tables, &Config::rewardTableHash, config.rewardTableHash);
    }

    std::vector<std::shared_ptr<const Config>> tables;  // the oldest first
};
