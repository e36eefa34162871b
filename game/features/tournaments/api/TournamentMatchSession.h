// One play of a tournament, as the server's events have told it so far. Its service hands out copies, which share the
// scorecard and the player's events with the session itself.
#pragma once
#include <memory>
#include <optional>

#include "game/features/match/api/MatchSession.h"
#include "game/features/tournaments/api/TournamentMatchEvents.h"
#include "game/features/tournaments/api/TournamentUserData.h"
#include "game/online/models/TournamentConfigItem.h"

// What has last happened in his turn; each may be null.
struct TournamentPlayerEvents {
    std::shared_ptr<TournamentChallengeInputStartedEvent> shotInputStartedEvent;
    std::shared_ptr<TournamentChallengeInputCompleteEvent> shotInputCompleteEvent;
    std::shared_ptr<UserShotTakenAction> shotTakenAction;

    int getShotIndex() const { return shotInputStartedEvent ? shotInputStartedEvent->shotIndex : 0; }
    int getChallengeIndex() const { return shotInputStartedEvent ? shotInputStartedEvent->challengeIndex : -1; }
};

struct TournamentMatchSession : MatchSession {
    std::shared_ptr<TournamentConfigItem> tournamentConfig;
    std::shared_ptr<TournamentConfigItem::DivisionConfig> division;
    int stageIndex = 0;
    std::shared_ptr<TournamentPlayerEvents> playerEvents = std::make_shared<TournamentPlayerEvents>();
    std::optional<TournamentUserData::TournamentEntry> activeUserEntry;  // as it was at the start

    // Null until they have come.
    std::shared_ptr<TournamentScorecard> tournamentScorecard;
    std::shared_ptr<TournamentChallengeStartedEvent> lastChallengeStartedEvent;
    std::shared_ptr<TournamentChallengeCompleteEvent> lastChallengeCompleteEvent;
    std::shared_ptr<TournamentMatchCompleteEvent> matchCompleteEvent;

    const std::string& tournamentId() const { return tournamentConfig->id; }
    TournamentPlayerEvents& getPlayerEvents() const { return *playerEvents; }
    const TournamentConfigItem::DivisionStageConfig& getDivisionStageConfig() const {
        return *division->stages.at(static_cast<std::size_t>(stageIndex));
    }
    std::shared_ptr<TournamentChallengeConfig> getChallengeConfig(int index) const {
        return getDivisionStageConfig().challengeInfo.at(static_cast<std::size_t>(index));
    }
    bool receivedMatchCompleteEvent() const { return matchCompleteEvent != nullptr; }
    bool hasTakenShotThisChallenge() const {
        const auto& shot = playerEvents->shotTakenAction;
        return shot && lastChallengeStartedEvent && shot->stageIndex == lastChallengeStartedEvent->challengeIndex;
    }
    std::shared_ptr<TournamentMatchSession> shallowCopy() const {
        return std::make_shared<TournamentMatchSession>(*this);
    }
};
