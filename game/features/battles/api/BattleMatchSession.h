// The battle being played, as the server's events tell it. Its service hands out copies: their plain members stay as
// they were, while the events are shared and go on growing.
#pragma once
#include <memory>
#include <optional>

#include "game/features/battles/api/BattleMatchEvents.h"
#include "game/features/match/api/MatchSession.h"
#include "game/online/models/BattleConfig.h"

struct BattleMatchSession : MatchSession {
    std::shared_ptr<const BattleConfig> battleConfig;
    std::shared_ptr<const BattleConfig::DivisionConfig> division;
    std::shared_ptr<MatchEvents> receivedMatchEvents = std::make_shared<MatchEvents>();  // but rankings and actions
    std::shared_ptr<BattleStageRankingUpdatedEvent> lastBattleStageRankingUpdatedEvent;
    std::optional<BattleStageLeaderboard> lastBattleStageLeaderboard;
    bool isEliminated = false;
    std::optional<BagRewardPreview::RewardDefn> rewardToClaim;  // the prize that he has reached

    // The last of its class; null when there is none.
    template<class T>
    std::shared_ptr<const T> getLastBattleStageEvent() const {
        return lastEvent<T>([](const T&) { return true; });
    }
    template<class T>
    std::shared_ptr<const T> getBattleStageEvent(int stageIndex) const {
        return lastEvent<T>([stageIndex](const T& event) { return event.stageIndex == stageIndex; });
    }
    template<class T>
    bool isStageEventQueued(int stageIndex) const {
        return getBattleStageEvent<T>(stageIndex) != nullptr;
    }
    auto getBattleMatchStartedEvent() const { return getLastBattleStageEvent<BattleMatchStartedEvent>(); }
    auto getBattleMatchCompletedEvent() const { return getLastBattleStageEvent<BattleMatchCompleteEvent>(); }

    int numStages() const { return static_cast<int>(battleConfig->stages.size()); }
    const BattleConfig::StageSettings& getStageSettings(int stageIndex) const {
        return battleConfig->stages.at(static_cast<std::size_t>(stageIndex));
    }
    std::shared_ptr<const PoolBattleStageConfig> getStageConfig(int stageIndex) const {
        return division->stages.at(static_cast<std::size_t>(stageIndex));
    }
    int maxPlayersForStage(int stageIndex) const {
        return stageIndex == 0 ? division->maxParticipants : getStageConfig(stageIndex - 1)->cutLine;
    }

    // His own row; null where he has none.
    const BattleStageLeaderboard::Row* rowIn(const BattleStageLeaderboard& leaderboard) const {
        for (const auto& row : leaderboard.rows)
            if (row.userId == localUserId) return &row;
        return nullptr;
    }
    const BattleStageLeaderboard::Row* getCurrentStageLBEntry() const {
        return lastBattleStageLeaderboard ? rowIn(*lastBattleStageLeaderboard) : nullptr;
    }
    std::shared_ptr<BattleMatchSession> shallowCopy() const { return std::make_shared<BattleMatchSession>(*this); }

private:
    template<class T, class Fits>
    std::shared_ptr<const T> lastEvent(Fits fits) const {
        for (auto event = receivedMatchEvents->rbegin(); event != receivedMatchEvents->rend(); ++event)
            if (auto found = std::dynamic_pointer_cast<const T>(*event); found && fits(*found)) return found;
        return nullptr;
    }
};
