// A reward of the catalogue: its amounts, and the ids of the packs from which its cards are drawn.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Period.h"
#include "engine/types/Described.h"

struct RewardItem {
    static void describe(TypeDescription<RewardItem>& type);

    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);
        struct Range {
            static void describe(TypeDescription<Range>& type);
            int min = 0, max = 0;
        };
        std::optional<Range> virtualRange, premiumRange, rewardSeasonPointRange, guildPointsRange;
        int virtualAmount = 0, premiumAmount = 0, rewardSeasonPointAmount = 0, guildPointsAmount = 0;
        int ballPercentage = 0;
    };

    std::string id;
    int virtualCoins = 0;  // "virtual" in JSON
    int premium = 0, tickets = 0, ticketCapacity = 0, ticketsH2H = 0, ticketsBattle = 0, ticketsTournament = 0;
    int rewardSeasonPoints = 0, checkpointChallengeToken = 0, luckyShots = 0;
    std::vector<std::string> cuePackIds, cueBallPackIds, tablePackIds, unlocks;
    int rewardSeasonStageUnlocks = 0;
    std::string watchAndEarnPlacement;
    std::optional<Period> skipTime;
    int guildPoints = 0;
    MetaData metadata;

    // How many different things it holds.
    int getNumberOfRewards() const;
};

// Rewards for one watched ad after the other.
struct ProgressiveRewardTrack {
    static void describe(TypeDescription<ProgressiveRewardTrack>& type);
    std::string id, requirements;
    std::vector<std::string> rewardIds;
};
