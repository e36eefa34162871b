// Playing a challenge of the campaign. Each outcome follows as sideband data.
#pragma once
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "game/core/errors/ServiceException.h"
#include "game/features/campaign/api/CampaignActiveChallenge.h"
#include "game/online/models/GameplayStats.h"
#include "game/online/net/ClientCommand.h"

// The one result type of the four commands here. It has room for a failure and nothing else, so a
// caller can't read from it what has changed.
struct ChallengeResult {
    static void describe(TypeDescription<ChallengeResult>& type);
    std::optional<ServiceException> exception;
};

struct PlayChallengeParams {
    static void describe(TypeDescription<PlayChallengeParams>& type);
    std::string challengeId;
};
struct PlayChallengeCommand : ClientCommand<PlayChallengeParams, ChallengeResult> {
    using ClientCommand::ClientCommand;
};

// A new kind also needs its value in describe, which names them one by one.
enum class ChallengeUpdateType { challengeComplete, aimOrCueBallUpdated, saveProgress, resumeChallenge };
void describe(EnumDescription<ChallengeUpdateType>& type);

// Each kind of update has only the members that it needs.
struct UpdateActiveChallengeParams {
    static void describe(TypeDescription<UpdateActiveChallengeParams>& type);
    // The empty braces give the first enumerator, challengeComplete, so a sender must set the kind
    // for any other update.
    ChallengeUpdateType updateType{};
    std::optional<CampaignActiveChallenge::ProgressData> progressData;
    std::optional<GameplayStats> shotStats;
    std::optional<int> starsEarned;
    std::optional<std::string> consumedCueBallId;
    std::optional<std::string> attemptId = {};  // he may have begun another one before it arrives
};
// The only command here that names its kind, persistent; the others take the default of
// ClientCommand.
struct UpdateActiveChallengeCommand
    : ClientCommand<UpdateActiveChallengeParams, ChallengeResult, CommandKind::persistent> {
    using ClientCommand::ClientCommand;
};

// Without parameters it can't say which challenge it gives up, unlike PlayChallengeCommand, which
// carries an id.
struct ForfeitChallengeCommand : ClientCommand<Empty, ChallengeResult> {
    using ClientCommand::ClientCommand;
};

struct ConsumeRewindCommand : ClientCommand<Empty, ChallengeResult> {
    using ClientCommand::ClientCommand;
};
