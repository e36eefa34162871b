// What the player does in a checkpoint challenge besides its matches. His new record follows as sideband data.
#pragma once
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "game/core/errors/ServiceException.h"
#include "game/features/checkpoint/api/CheckpointChallenge.h"
#include "game/online/net/ClientCommand.h"

// It takes all three ids to name a stage, since stages are kept within a cohort and cohorts within
// a challenge.
struct ClaimCheckpointStageRewardParams {
    static void describe(TypeDescription<ClaimCheckpointStageRewardParams>& type);
    std::string checkpointChallengeId;
    std::string checkpointCohortId;
    std::string checkpointStageId;
};
struct ClaimCheckpointStageRewardResult {
    static void describe(TypeDescription<ClaimCheckpointStageRewardResult>& type);
    // Starts with no item and no bag items, so an empty reward is a valid value and must be
    // handled.
    CheckpointChallengeReward checkpointChallengeReward{};
};
struct ClaimCheckpointStageRewardCommand
    : ClientCommand<ClaimCheckpointStageRewardParams, ClaimCheckpointStageRewardResult> {
    using ClientCommand::ClientCommand;
};

struct CheckpointChallengeOutOfLivesResponseParams {
    static void describe(TypeDescription<CheckpointChallengeOutOfLivesResponseParams>& type);
    std::string checkpointChallengeId;
    // False unless set; the checkpoint screen passes true once lives have been bought.
    bool purchasedCurrency = false;
};
// Names no result type, unlike the claim and the restart, so the answer carries no record for the
// caller to look at.
struct CheckpointChallengeOutOfLivesResponseCommand : ClientCommand<CheckpointChallengeOutOfLivesResponseParams> {
    using ClientCommand::ClientCommand;
};

struct ResetCheckpointChallengeParams {
    static void describe(TypeDescription<ResetCheckpointChallengeParams>& type);
    std::string checkpointChallengeId;
};
struct ResetCheckpointChallengeResult {
    static void describe(TypeDescription<ResetCheckpointChallengeResult>& type);
    // Empty when the restart was accepted. Otherwise it holds the refusal, so look here before
    // counting the restart as done, even if the command itself went through.
    std::optional<ServiceException> exception;
};
struct ResetCheckpointChallengeCommand : ClientCommand<ResetCheckpointChallengeParams, ResetCheckpointChallengeResult> {
    using ClientCommand::ClientCommand;
};
