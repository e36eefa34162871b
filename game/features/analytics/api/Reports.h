// How the builders of `GameAnalyticsUtils` post: none of them may disturb the game, so an event whose builder fails is
// dropped. The builders of a mode lie with its feature (`H2HAnalytics.h`, `CampaignAnalytics.h` ...).
#pragma once
#include <functional>

#include "game/features/analytics/api/GameAnalyticsUtils.h"

namespace GameAnalyticsUtils {

using Parameters = AnalyticsEvent::Parameters;

void guarded(const std::function<void()>& builder);
void report(const std::string& eventName, const std::function<void(Parameters&)>& fill);

void addUserTrophies(Parameters& data);
// An empty id leaves the last one.
void addMatchId(Parameters& data, const std::string& matchId);

}  // namespace GameAnalyticsUtils
