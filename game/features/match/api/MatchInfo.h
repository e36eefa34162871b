// A match as the server describes it, and those who play it.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Period.h"
#include "engine/types/Described.h"
#include "game/online/models/GameLayout.h"

struct Inventory;
struct MatchBotConfig;

struct MatchPlayerInfo {
    static void describe(TypeDescription<MatchPlayerInfo>& type);
    enum class MatchStatus { ACTIVE, ELIMINATED, FORFEITED, DISCONNECTED };
    friend void describe(EnumDescription<MatchStatus>& type);

    std::string userId;
    std::shared_ptr<MatchBotConfig> botConfig;  // null for a person
    std::shared_ptr<Inventory> inventory;
    OrderedMap<int, int> trophies;  // by tour number
    bool areTableBonusesUnlocked = false, isIntroMatch = false;

    int getTotalTrophies() const;
    int getTrophiesForTour(int tour) const;
};

struct MatchInfo {
    static void describe(TypeDescription<MatchInfo>& type);
    static constexpr int DEFAULT_STAGE_INDEX = 0;

    struct LayoutInfo {
        static void describe(TypeDescription<LayoutInfo>& type);
        std::string name;
        GameLayout layout;
    };

    std::string id;
    std::vector<MatchPlayerInfo> players;  // a player's place here is his player index
    Period shotTimerDuration;
    int maxAllowedShots = 0;    // in fast break
    std::string chatChannelId;  // empty: no chat
    bool isFriendMatch = false;
    std::string checkpointChallengeMatchId;  // empty: it belongs to no such challenge
    std::string hostPlayerId;                // on whose table it is played
    bool ftueMatch = false, zeroTrophiesToLose = false;
    std::optional<int> coinRewardMultiplier;
    std::vector<LayoutInfo> gameLayouts;

    const LayoutInfo* defaultGameLayoutInfo() const { return gameLayouts.empty() ? nullptr : &gameLayouts.front(); }
};
