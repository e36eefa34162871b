// A challenge of the campaign: a table to clear, and what its three stars ask for.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/Described.h"

struct CampaignChallengeConfig {
    static void describe(TypeDescription<CampaignChallengeConfig>& type);

    struct Rules {
        static void describe(TypeDescription<Rules>& type);
        std::string star1Rule, star2Rule, star3Rule;          // see ChallengeExpressionEvaluator
        int maxShots = 0;                                     // 0: no limit
        int timeLimit = 0;                                    // in seconds; 0: no limit
        std::optional<std::vector<int>> validPocketIds = {};  // none: all

        bool hasShotLimit() const { return maxShots > 0; }
        bool isTimedEvent() const { return timeLimit > 0; }
        static bool isAllTargetBallsClearedRule(std::string_view rule) { return rule == "allTargetBallsCleared()"; }
    };

    std::string id;
    Rules rules;
};
