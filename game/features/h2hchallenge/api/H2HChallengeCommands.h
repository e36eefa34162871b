// Collecting a stage and buying the multiplier back. The player's new entry follows as sideband data.
#pragma once
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "game/core/errors/ServiceException.h"
#include "game/features/h2hchallenge/api/H2HChallenge.h"
#include "game/online/net/ClientCommand.h"

// Names the stage by its id together with the challenge it belongs to.
struct ClaimH2HChallengeStageRewardParams {
    static void describe(TypeDescription<ClaimH2HChallengeStageRewardParams>& type);
    std::string h2hChallengeId;
    std::string h2hChallengeStageId;
};
struct ClaimH2HChallengeStageRewardResult {
    static void describe(TypeDescription<ClaimH2HChallengeStageRewardResult>& type);
    // Starts with no item and no bag items, so an answer without a reward reads as an empty one.
    H2HChallengeReward h2hChallengeReward{};
};
// Adds nothing to its base; it exists as a type of its own so that it can be registered.
struct ClaimH2HChallengeStageRewardCommand
    : ClientCommand<ClaimH2HChallengeStageRewardParams, ClaimH2HChallengeStageRewardResult> {
    using ClientCommand::ClientCommand;
};

struct ResetH2HChallengeMultiplierResult {
    static void describe(TypeDescription<ResetH2HChallengeMultiplierResult>& type);
    // Empty when the answer reports no error, so test it before taking a reset as done.
    std::optional<ServiceException> exception;
};
// Carries no parameters: the client names neither the challenge nor the price it expects to pay.
struct ResetH2HChallengeMultiplierCommand : ClientCommand<Empty, ResetH2HChallengeMultiplierResult> {
    using ClientCommand::ClientCommand;
};
