// Single uses of a feature, the tutorial, and what is said in a match.
#pragma once
#include "game/features/analytics/api/Reports.h"

struct ChatMessage;
struct TimingResults;
struct UserCheckpointChallenge;

namespace GameAnalyticsUtils {

// `own` comes first among the parameters.
void sendAnalyticsConsumeUseCountEvent(const std::string& gameMode, bool consumedViaShot,
                                       const AnalyticsParameters& own = {});
void sendAnalyticsCollectMissionEvent(const std::string& missionId);
void sendAnalyticsVideoReward(const std::string& location, bool videoWatched, const std::string& reason);
void sendAnalyticsForLoadTimes(const TimingResults& timings);

void sendAnalyticsTutorialEvent(bool isEntering, const std::string& resultString);
void fillAnalyticsTutorialCommonData(Parameters& data, const std::optional<std::string>& resultString);

void sendAnalyticsH2HChatMessage(const ChatMessage& message);
void sendAnalyticsBattleChatMessage(const ChatMessage& message);

// Whether a match belongs to a checkpoint challenge, and how he stands in that.
void fillCheckpointChallengeFields(const std::string& checkpointChallengeId, Parameters& data);
void fillCheckpointChallengeFields(const UserCheckpointChallenge* challenge, Parameters& data);

}  // namespace GameAnalyticsUtils
