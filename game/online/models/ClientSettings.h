// The settings that follow a player from device to device, and what he has seen already. The client changes them in
// place and sends them whole; the server only keeps them.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "engine/types/JsonValue.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/online/models/ModelEnums.h"
#include "game/table/cameras/CamMode.h"

// The initial values are what a player has for whom nothing is stored, so changing one changes the
// behaviour for such players.
struct ClientSettings {
    static void describe(TypeDescription<ClientSettings>& type);

    struct Analytics {
        static void describe(TypeDescription<Analytics>& type);
        OrderedMap<std::string, Instant> purchaseServiceTransactionsSucceeded;
    };

    OrderedMap<std::string, bool> tutorialStepData;
    bool dontShowRateUs = false;
    // Empty means that no cooldown was set, which a plain `Instant` couldn't tell from a real
    // time.
    std::optional<Instant> rateUsCooldown;
    bool isReturningUser = false, facebookSocialMsgHandled = false, hasAttemptedBattle = false;
    // Kept apart from the overall `hasAttemptedBattle`; setting one doesn't set the other.
    OrderedMap<DivisionType, bool> hasAttemptedBattleDivision;
    OrderedMap<int, bool> toursEntered, challengesEntered;
    OrderedMap<std::string, Instant> alertsSeen;
    std::vector<std::string> achievementItemNotifsSeen;
    // Stored as text, so a renamed notification type no longer matches what players have already
    // saved.
    std::vector<std::string> notificationsDisabled;  // names of NotificationType
    int perspectiveTutorialShowCount = 0;
    bool perspectiveTutorialShowThisMatch = true;
    int perspectiveTutorialMatchCount = 0;
    bool perspectiveTutorialCompleted = false;
    // These four start as true: a player shares his status and gets these notifications until he
    // turns them off.
    bool showOnlineStatus = true, showFriendsPushNotifications = true;
    bool showFriendsOnlinePushNotifications = true, showFriendsOnlineInGameNotifications = true;
    OrderedMap<std::string, bool> tipsShown;  // "tipsCompleted" in JSON
    std::vector<std::string> royaleSoonBannersSeen;
    CamMode perspectiveState = CamMode::TwoD;
    float aimSensitivity = 0.2f;  // 0 to 1
    // A set takes each id once. The vectors in this struct keep duplicates, so code that appends
    // to one has to look first if an entry may occur only once.
    OrderedSet<std::string> hiddenTournamentIds;
    std::string lastUserTimedGoalChallengeId;
    // -1 stands for no entry, because 0 is a valid index.
    int lastUserTimedGoalEntryIndex = -1;
    std::vector<std::string> listOfCollectedGoals, shownToolTips;
    bool hasVisitedRoyale = false;
    std::vector<std::string> viewedNewCues;
    OrderedMap<std::string, int> viewedUpgradableCueLevels;
    std::vector<std::string> firstTimeCueUnlock;
    bool hasSeenHDMsg = false, useOpponentStickLocation = false, useTopAccuracyMeterLocation = false;
    // Three states: on, off, and empty while nothing has been chosen. Reading an empty one as
    // false would lose that difference.
    std::optional<bool> useHd;
    bool isTutorialFinished = false;
    std::string lastSeenLockedLevel;
    std::vector<std::string> oldFriendsList, newFriends;
    OrderedMap<std::int64_t, std::string> newFriendRequests;
    OrderedMap<std::string, int> viewedIds;
    OrderedMap<std::string, std::string> tooltipValues;
    std::vector<std::string> favoriteCueBalls;
    OrderedSet<std::string> flags;
    // The values can be JSON of different kinds, so a reader has to check the kind it finds. A new
    // key needs no new member here.
    OrderedMap<std::string, JsonValue> keyValues;
    int newFriendsHash = 0;
    OrderedMap<std::string, UserCheckpointChallenge> lastSeenUserCheckpointChallenges;
    std::int64_t lastSeenCheckpointChallengeTokens = 0;
    std::optional<H2HChallengeLastSeenPoints> lastSeenH2HChallengePoints;
    std::string lastSeenH2HChallengeToolTip;
    bool hasSeenH2HChallenge = false;
    std::string lastSeenPurchaseRefillTooltip;  // "hasSeenPurchaseRefillAnim" in JSON
    OrderedMap<std::string, Instant> singleSendAnalyticsEvents;
    Analytics analytics;
    std::optional<CurrencyType> customizeCurrencySelected;  // "customizeCurrencyBarOrder" in JSON

    // Whether this very text is stored under the key; a stored number never equals.
    bool isKeyValuesEqual(const std::string& key, const std::string& text) const;
    // Returns a separate object, so flags and numbers changed in place afterwards don't show up in
    // the copy.
    ClientSettings clone() const { return *this; }
};
