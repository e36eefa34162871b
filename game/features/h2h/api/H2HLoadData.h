// What the screens of head-to-head play are opened with.
#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"
#include "game/features/h2h/api/H2HMatchResults.h"
#include "game/online/models/ModelEnums.h"

struct GameLayout;
struct H2HConfigItem;
struct H2HMatchRewardGrant;
struct H2HMatchSession;
struct MatchBotConfig;
struct MatchInfo;

// What the screen is opened with that looks for an opponent.
struct LoadingVsMatchLoadData {
    std::shared_ptr<H2HConfigItem> h2hConfigItem;
    CurrencyType currencyType{};
    std::optional<std::string> rematchMatchId = {};
    TourType tourType{};                                         // the tab of the tours to go back to
    std::optional<std::string> userLobbyId = {}, friendId = {};  // of a friend match
    std::optional<UserCheckpointChallenge> userCheckpointChallenge = {};
};

class IMatchResults;

struct MatchResultsLoadData {
    virtual ~MatchResultsLoadData() = default;

    std::string localUserId, opponentUserId;
    int userTrophies = 0, opponentTrophies = 0;  // of all tours, before the match
    std::string matchId;
    std::shared_ptr<H2HConfigItem> h2hConfig;
    std::int64_t coinPurse = 0;
    int startingTrophiesThisTourForUser = 0, startingTrophiesThisTourOpponent = 0;
    int trophiesLost = 0, trophiesEarned = 0, maxTrophies = 0;
    Ref<IMatchResults> matchResultsHandler;
    bool byForfeit = false, isInTutorial = false, isOpponentABot = false;
    std::shared_ptr<H2HMatchRewardGrant> userRewardGrant;  // the screen finds it itself
};

// Also of nine ball.
struct EightBallMatchResultLoadData : MatchResultsLoadData {};

struct FastBreakMatchResultLoadData : MatchResultsLoadData {
    std::shared_ptr<MatchInfo> matchInfo;
    std::vector<MatchLeaderboardEntry> matchLeaderboardEntries;
};

// The game mode, as the screen of results sees it.
class IMatchResults {
public:
    virtual ~IMatchResults() = default;
    virtual std::shared_ptr<MatchResultsLoadData> getLoadData() = 0;
    virtual std::shared_ptr<H2HMatchSession> getMatchSession() = 0;
    virtual void exit() = 0;
    // Leaves the results for the screen that looks for an opponent, with that match to play again.
    virtual void rematch(const std::string& matchId) = 0;
};

struct TourSelectLoadData {
    TourType tab = TourType::eightball;            // or fastbreak
    std::shared_ptr<H2HConfigItem> config = {};    // the tour to show first
    std::optional<std::string> friendUserId = {};  // whom he is about to challenge
};

// What a fast break on this device, against the computer, is opened with.
struct FastPlayLoadData {
    std::shared_ptr<const GameLayout> layout = {};        // none: a rack of six
    std::shared_ptr<const MatchBotConfig> computer = {};  // none: one that never misses on purpose
    std::string tableId = {};                             // empty: the one that the player has chosen
    bool hasTableBonuses = true;
    // In place of the way to the tours. Is told whether the rack was played to its end.
    std::function<void(bool)> onQuit = {};
};

struct FastBreakRulesLoadData {
    std::shared_ptr<H2HConfigItem> config;
    CurrencyType currencyType{};
    std::function<void(CurrencyType)> onContinueAction = {};
};
