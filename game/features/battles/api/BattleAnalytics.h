// What analytics are told of the battle that is being played.
#pragma once
#include "game/features/analytics/api/Reports.h"

struct ShotSimResults;

// The game mode, as the reports see it.
class IBattleShots {
public:
    virtual ~IBattleShots() = default;
    virtual int getShotsThisStage() const = 0;
};

namespace GameAnalyticsUtils {

// Without a stage it is the one that was started last.
void sendAnalyticsBattleEvent(const std::string& eventType, const std::optional<std::string>& resultString = {},
                              std::optional<int> stageIndex = {});
void sendAnalyticsEndOfBattleShotData(int pocketedBalls, bool fouled, int targetHitCount,
                                      const ShotSimResults& results);

}  // namespace GameAnalyticsUtils
