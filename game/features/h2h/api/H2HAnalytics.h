// What analytics are told of the head-to-head match that is being played.
#pragma once
#include "game/features/analytics/api/Reports.h"

struct ShotSimResults;

namespace GameAnalyticsUtils {

// "start-h2h" or "exit-h2h"; `own` comes first among the parameters.
void sendAnalyticsH2HEvent(bool isEntering, const std::string& resultString, bool fastbreak,
                           const AnalyticsParameters& own = {});
void sendAnalyticsH2HEndOfShotData(const ShotSimResults& results, bool fastbreak);
void sendAnalyticsH2HShotTimerExpired(bool fastbreak);  // and the shot that wasn't played

}  // namespace GameAnalyticsUtils
