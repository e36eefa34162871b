// The board of coins won in battles, in a week or ever.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/features/friends/api/SocialUserInfo.h"

struct BattleLeaderboardEntry {
    static void describe(TypeDescription<BattleLeaderboardEntry>& type);
    std::string userId;
    int rank = 0;
    std::int64_t coinsEarned = 0;
    std::optional<SocialUserInfo> socialInfo;
};

struct BattleLeaderboardResult {
    static void describe(TypeDescription<BattleLeaderboardResult>& type);
    std::vector<BattleLeaderboardEntry> topEntries, userLocalEntries;
};
