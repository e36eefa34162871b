// Records that pass between the drivers of the game modes, their engine adapters and the rules.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/features/h2h/api/H2HShotResult.h"
#include "game/features/match/api/UserShotTakenAction.h"
#include "game/online/models/GameLayout.h"
#include "game/online/models/Rules.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/rules/bonuses/TableBonusesManager.h"

class Scene;
struct MatchBotConfig;

// What a driver hands to its engine adapter.
struct AdapterConfig {
    explicit AdapterConfig(Scene& scene, std::optional<int> tableSize = {});  // else the size of the settings
    virtual ~AdapterConfig() = default;

    Scene& scene;
    const int tableSize;
};

struct H2HUserInfo {
    std::string name, userId;
    std::shared_ptr<const MatchBotConfig> botConfig;  // none for a human
};

struct H2HAdapterConfig : AdapterConfig {
    using AdapterConfig::AdapterConfig;

    H2HUserInfo localPlayerInfo, otherPlayerInfo;
    std::string matchId;  // the seed of the rack
    std::shared_ptr<const GameLayout> gameLayout;
    bool isFTUEMatch = false;
    Rules rules;
    TableBonusConfig bonusConfig;
};

// The judgement of a simulated shot, for the mode's service.
struct H2HSimResults {
    H2HShotResult shotResults = H2HShotResult::CONTINUE_TURN;
    UserShotTakenAction::ShotStats shotStats;
    std::vector<int> countedBalls;  // ids of those in `shotStats.ballsPocketed`
};

// Which shot of the match an input belongs to.
struct InputEventInfo {
    std::string userId;
    int shotIndex = 0, stageIndex = 0;
    auto operator<=>(const InputEventInfo&) const = default;
};
