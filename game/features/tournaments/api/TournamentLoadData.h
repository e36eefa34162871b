// What the screens of tournaments are opened with.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "game/features/tournaments/api/TournamentInfo.h"

struct TournamentMatchSession;

struct TournamentHubLoadData {
    std::shared_ptr<TournamentInfo> tournamentInfo = {};  // whose details open at once
    bool saved = false;                                   // he has left a round that he can go on with
};

enum class TournamentEndState {
    TOURNAMENT_ROUND_ENDED,
    TOURNAMENT_ENDED,
    TOURNAMENT_STAGE_ENDED,
    TOURNAMENT_TABLE_ENDED
};

// Without a `dismissAction` the screen closes itself after its last panel, with the answer true.
struct TournamentEndLoadData {
    TournamentEndState tournamentEndState{};
    std::shared_ptr<TournamentConfigItem> tournamentConfig;
    std::shared_ptr<TournamentMatchSession> matchSession = {};  // after a round or a table
    std::function<void()> dismissAction = {};
    std::optional<int> bestScore = {};  // of his earlier rounds
    bool isHigherScoreBetter = false;
    std::optional<int> stageIndex = {};  // that has ended; -1 for the whole tournament
};

struct TournamentRulesLoadData {
    std::shared_ptr<TournamentConfigItem> tournamentConfig;
    std::shared_ptr<TournamentConfigItem::DivisionStageConfig> divisionStageConfig;
    int challengeIndex = 0;
    std::function<void()> dismissAction = {};  // in place of closing
};

struct TournamentPauseLoadData {
    std::shared_ptr<TournamentMatchSession> matchSession;
    std::function<void()> quitAction = {}, rulesAction = {};
};
