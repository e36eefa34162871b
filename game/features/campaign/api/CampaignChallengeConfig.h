// A challenge of the campaign: a table to clear, what its three stars ask for, its fees and its rewards.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"
#include "game/features/campaign/api/CampaignUtils.h"

struct CampaignChallengeConfig {
    static void describe(TypeDescription<CampaignChallengeConfig>& type);

    struct Rules {
        static void describe(TypeDescription<Rules>& type);
        std::string id = {};
        std::string ballGroupPrefab = {};  // the name of its layout
        std::string descriptionRule = {};
        std::string star1Rule, star2Rule, star3Rule;          // see ChallengeExpressionEvaluator
        int maxShots = 0;                                     // 0: no limit
        int timeLimit = 0;                                    // in seconds; 0: no limit
        std::optional<std::vector<int>> validPocketIds = {};  // none: all

        bool hasShotLimit() const { return maxShots > 0; }
        bool isTimedEvent() const { return timeLimit > 0; }
        static bool isAllTargetBallsClearedRule(std::string_view rule) { return rule == "allTargetBallsCleared()"; }
    };
    // What the equipment should be able to do: a cue 0 to 100, a cue ball 0 to 10. 0: it doesn't matter.
    struct CueStats {
        static void describe(TypeDescription<CueStats>& type);
        int power = 0, spin = 0, stickAngle = 0;
    };
    struct CueBallStats {
        static void describe(TypeDescription<CueBallStats>& type);
        int bank = 0, kick = 0, carom = 0, combo = 0, cueBallLine = 0;
    };
    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);
        int number = 0;
        std::optional<CueStats> cueStats;
        std::optional<CueBallStats> cueBallStats;
    };
    struct DebugSettings {
        static void describe(TypeDescription<DebugSettings>& type);
        bool autoLineup = false;
    };

    std::string id, ruleId;
    Rules rules;
    std::string unlockRequirements;
    int entryTicketFee = 0, replayTicketFee = 0;
    int rewindCost = 0;  // premium
    OrderedMap<std::string, std::string>
        rewards;  // reward ids: "eventWin1" to 3 for a new star, "replayWin1" to 3 for one earned before
    MetaData metadata;
    DebugSettings debugSettings;

    // The rules in words; stars count from 1.
    std::string getDescription() const;
    std::string getStarDescription(int star) const;

    int getLevel() const { return CampaignUtils::getLevel(id); }
    int getSubLevel() const { return CampaignUtils::getSubLevel(id); }
    int getChallenge() const { return CampaignUtils::getChallenge(id); }
};
