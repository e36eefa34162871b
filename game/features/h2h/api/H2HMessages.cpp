// What is said to the server about head-to-head matches before and after them.
#include "engine/types/TypeDescription.h"
#include "game/features/h2h/api/H2HCommands.h"
#include "game/features/h2h/api/H2HTopicMessages.h"

// Describes the join, cancel and rematch messages, and the parameters and results for friend
// matches and table bonuses, field by field. Each concrete message names H2HTopicMessage as its
// base, which in turn names ApplicationMessage, and is also entered as a variant of
// ApplicationMessage under its own name. The quoted names are separate from the C++ ones, so
// renaming a member alone leaves its described name as it was.
void H2HTopicMessage::describe(TypeDescription<H2HTopicMessage>& type) { type.base<ApplicationMessage>(); }

// A tour, a rematch and a friend's lobby share this one request, so matchConfigId,
// matchIdForRematch and userLobbyId are optional, while allowBot is a plain bool that stays false
// unless set.
void JoinH2HMatchRequest::describe(TypeDescription<JoinH2HMatchRequest>& type) {
    using Record = JoinH2HMatchRequest;
    type.base<H2HTopicMessage>()
        .variantOf<ApplicationMessage>("JoinH2HMatchRequest")
        .field("matchConfigId", &Record::matchConfigId)
        .field("allowBot", &Record::allowBot)
        .field("matchIdForRematch", &Record::matchIdForRematch)
        .field("userLobbyId", &Record::userLobbyId)
        .field("currencyType", &Record::currencyType)
        .field("checkpointChallengeId", &Record::checkpointChallengeId);
}

void JoinH2HMatchResponse::describe(TypeDescription<JoinH2HMatchResponse>& type) {
    type.base<H2HTopicMessage>()
        .variantOf<ApplicationMessage>("JoinH2HMatchResponse")
        .field("requestId", &JoinH2HMatchResponse::requestId)
        .field("matchInfo", &JoinH2HMatchResponse::matchInfo)
        .field("exception", &JoinH2HMatchResponse::exception);
}

// It has no fields and so names no match or request: it can only mean the join that waits.
void CancelH2HMatchRequest::describe(TypeDescription<CancelH2HMatchRequest>& type) {
    type.base<H2HTopicMessage>().variantOf<ApplicationMessage>("CancelH2HMatchRequest");
}

void RejectH2HRematchMatchRequest::describe(TypeDescription<RejectH2HRematchMatchRequest>& type) {
    type.base<H2HTopicMessage>()
        .variantOf<ApplicationMessage>("RejectH2HRematchMatchRequest")
        .field("matchId", &RejectH2HRematchMatchRequest::matchId);
}

void H2HOpponentRematchStatusMessage::describe(TypeDescription<H2HOpponentRematchStatusMessage>& type) {
    type.base<H2HTopicMessage>()
        .variantOf<ApplicationMessage>("H2HOpponentRematchStatusMessage")
        .field("matchId", &H2HOpponentRematchStatusMessage::matchId)
        .field("userId", &H2HOpponentRematchStatusMessage::userId)
        .field("status", &H2HOpponentRematchStatusMessage::status);
}

// An enum can't hold a static describe, so this is a free function; the friend declaration in the
// struct lets it be found through the enum's type.
void describe(EnumDescription<H2HOpponentRematchStatusMessage::Status>& type) {
    using enum H2HOpponentRematchStatusMessage::Status;
    type.value("ACCEPTED", ACCEPTED).value("REJECTED", REJECTED);
}

// This and the three descriptions below have neither base nor variant name: they are plain
// records, not kinds of ApplicationMessage.
void InitiateFriendMatchParams::describe(TypeDescription<InitiateFriendMatchParams>& type) {
    type.field("matchConfigId", &InitiateFriendMatchParams::matchConfigId)
        .field("friendUserId", &InitiateFriendMatchParams::friendUserId)
        .field("entryCost", &InitiateFriendMatchParams::entryCost);
}

void InitiateFriendMatchResult::describe(TypeDescription<InitiateFriendMatchResult>& type) {
    type.field("userLobbyId", &InitiateFriendMatchResult::userLobbyId);
}

void ClaimTableBonusRewardParams::describe(TypeDescription<ClaimTableBonusRewardParams>& type) {
    type.field("tableBonusType", &ClaimTableBonusRewardParams::tableBonusType)
        .field("level", &ClaimTableBonusRewardParams::level);
}

void ClaimTableBonusRewardResult::describe(TypeDescription<ClaimTableBonusRewardResult>& type) {
    type.field("rewardedItem", &ClaimTableBonusRewardResult::rewardedItem);
}
