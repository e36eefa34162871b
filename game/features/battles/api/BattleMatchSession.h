// The battle being played, as the server's events tell it.
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/data/Instant.h"
#include "game/online/models/BattleConfig.h"
#include "game/online/models/PoolBattleClientProgress.h"

struct BattleStageEvent {
    int stageIndex = 0;
    virtual ~BattleStageEvent() = default;
};
struct BattleStageStartedEvent : BattleStageEvent {
    struct LeaderboardRow {
        int points = 0, attemptsCount = 0;
    };
    std::optional<LeaderboardRow> userLeaderboardRow;  // of the player here; none before his first shot
    std::shared_ptr<const PoolBattleClientProgress> userClientState;
};
struct BattleStageInputStartedEvent : BattleStageEvent {
    Instant inputStartTime, inputEndTime;
};

class BattleMatchSession {
public:
    std::vector<std::shared_ptr<const BattleStageEvent>> receivedMatchEvents;
    std::shared_ptr<const BattleConfig> battleConfig;
    std::shared_ptr<const BattleConfig::DivisionConfig> division;

    // Null before the first one.
    template<class T>
    std::shared_ptr<const T> getLastBattleStageEvent() const {
        for (auto event = receivedMatchEvents.rbegin(); event != receivedMatchEvents.rend(); ++event)
            if (auto found = std::dynamic_pointer_cast<const T>(*event)) return found;
        return nullptr;
    }
    std::shared_ptr<const PoolBattleStageConfig> getStageConfig(int stageIndex) const {
        return division->stages.at(static_cast<std::size_t>(stageIndex));
    }
};
