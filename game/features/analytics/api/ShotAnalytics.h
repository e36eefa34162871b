// The event "shot". Each mode gathers its own parameters and then hands over to what all shots share.
#pragma once
#include "game/features/analytics/api/Reports.h"

struct ShotSimResults;

namespace GameAnalyticsUtils {

// Without results for a turn that ran out. It also reports the frames since the last shot.
void sendAnalyticsEndOfShotData(const ShotSimResults* results, const std::function<void(Parameters&)>& fillForMode);
void sendAnalyticsTutorialEndOfShotData(const ShotSimResults& results);

void addAim(Parameters& data, const ShotSimResults& results);
void addGamePlayCueBall(const ShotSimResults* results, Parameters& data);  // the one that was played, not the chosen one
// The "RESULT" of a shot in a game with a black ball.
const char* shotResultOf(bool isScratch, bool hasRightBallInPocket, bool blackBallInPocket);

}  // namespace GameAnalyticsUtils
