// What the screens of battles are opened with.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "game/features/battles/api/BattleStageLeaderboard.h"
#include "game/online/models/BattleConfig.h"

// TemplatePaths::BattleGameMode, once the service plays that battle.
struct BattleGameModeLoadData {
    std::string battleId;
};

// TemplatePaths::BattleEventEndFlow. His place and his prize come with the battle's grant.
struct BattleEndFlowLoadData {
    std::string battleId;
    bool gotoStandingScreen = false;  // past the results and the prize
};

// TemplatePaths::BattleEventResultsModal
struct BattleEventResultsLoadData {
    std::string winnerUserId = {};
    std::optional<int> usersRank = {};
    bool isLastStage = false;
    std::optional<BagType> bagTypeToClaim = {};
    std::int64_t coinsToClaim = 0;
};

// One stage of a division: for its rules, and with its standings for its results.
struct BattleStageLoadData {
    std::shared_ptr<const BattleConfig> battle;
    std::shared_ptr<const BattleConfig::DivisionConfig> division;
    int stageIndex = 0;
    Instant inputStartTime = {};
    BattleStageLeaderboard leaderboard = {};
    bool isEliminated = false;

    const PoolBattleStageConfig& stageConfig() const {
        return *division->stages.at(static_cast<std::size_t>(stageIndex));
    }
    int number() const { return stageIndex + 1; }
    bool isLastStage() const { return number() >= std::ssize(battle->stages); }
};

// TemplatePaths::BattleStageOverModal, and for the winner and the top ten TemplatePaths::BattleOverModal.
enum class BattleStageResult { NONE, TIMES_UP, ADVANCED, ELIMINATED, OVER_WINNER, OVER_TOP_10, OVER_TOP_25 };
