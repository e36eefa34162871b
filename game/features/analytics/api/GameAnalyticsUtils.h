// What the builders of the game's analytics events share. None of it fails for want of a user or a service: what has no
// source is left out.
#pragma once
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/online/models/ModelEnums.h"

class GameModeBaseDriver;
struct CampaignProgressionItem;

namespace GameAnalyticsUtils {

// Builders name so many words that they do it in short.
using Name = AnalyticsName;
using Key = AnalyticsKey;
using Word = AnalyticsWord;
using Mode = AnalyticsMode;
using GameAnalyticsConstants::AcquiredByCategory, GameAnalyticsConstants::UserValue;
using GameAnalyticsConstants::MatchEndReason, GameAnalyticsConstants::MatchStatus;
using GameAnalyticsConstants::OpponentType, GameAnalyticsConstants::ResultStringValues;

constexpr int defaultAdjustSendHour = 24;  // the window of the events whose names end in -d1

// Carries facts from one event to the next.
struct Context {
    std::shared_ptr<const CampaignProgressionItem> lastSelectedLevel;
    std::string lastMatchId;
    int userStarsEarnedWhenEntering = 0;
};
Context& context();

// His equipment and division, and the result.
void fillAnalyticsCommonData(AnalyticsEvent::Parameters& data, const std::optional<std::string>& resultString);
void fillGameSpecificUserFields(AnalyticsEvent& event, const User& user);
void fillGameSpecificUserUpdateEvent(UserUpdateEvent& update);

std::string getGameModeNameString(const GameModeBaseDriver* driver);
std::string getLocationName(const std::string& defaultLocation = "");  // the mode that is being played, if any
std::string getH2HGameMode(TourType tourType);

int getEventThreshold(const std::string& eventName, int defaultValue);
// Once on this device: at the first call, or with a count at that call. True when it was posted.
bool sendUniqueAnalyticsEventIfNecessary(const std::string& eventName, int countToTrigger = 0);
bool sendUniqueTimeBasedAnalyticsEventIfNecessary(const std::string& eventName, int hoursLimit = defaultAdjustSendHour,
                                                  int countToTrigger = 0);
bool isNewUserWithinFirstDuration(int hoursLimit);

int getPlayerCurrentDivision();  // both -1 without one
int getPlayerMaxDivision();
std::string getDivisionName(int divisionId);
inline std::string getPlayerCurrentDivisionName() { return getDivisionName(getPlayerCurrentDivision()); }
inline std::string getPlayerMaxDivisionName() { return getDivisionName(getPlayerMaxDivision()); }
std::int64_t getPlayerVirtual();
std::int64_t getPlayerPremium();
std::int64_t getPlayerH2HTickets();

}  // namespace GameAnalyticsUtils
