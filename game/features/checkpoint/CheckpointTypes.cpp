/*
 * Makes the message, topic, commands, controllers and widgets of checkpoint challenges known to
 * the type registry in one call. Describing a type isn't enough to register it, so a new command
 * or controller needs its own line here. Records that merely travel inside these types, such as
 * `CheckpointStage` or the parameters of a command, have no line in this list.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/checkpoint/api/CheckpointChallengeTopic.h"
#include "game/features/checkpoint/api/CheckpointCommands.h"
#include "game/features/checkpoint/screens/CheckpointChallengeItem.h"
#include "game/features/checkpoint/screens/CheckpointChallengeModals.h"
#include "game/features/checkpoint/screens/CheckpointChallengeScreenController.h"
#include "game/features/checkpoint/widgets/CheckpointChallengeWidgets.h"

void registerCheckpointTypes() {
    registerType<CheckpointChallengeDataUpdatedMessage>();
    registerTopic<CheckpointChallengeTopic>();
    registerType<ClaimCheckpointStageRewardCommand>();
    registerType<CheckpointChallengeOutOfLivesResponseCommand>();
    registerType<ResetCheckpointChallengeCommand>();
    registerType<CheckpointChallengeAnimController>();
    registerType<CheckpointChallengeInfoModalController>();
    registerType<CheckpointChallengeItem>();
    registerType<CheckpointChallengePurchaseItem>();
    registerType<CheckpointChallengePurchaseModalController>();
    registerType<CheckpointChallengeScreenController>();
    registerType<CheckpointChallengeWidget>();
    registerType<CheckpointChallengeWidgets>();
    registerType<CheckpointPrize>();
}
