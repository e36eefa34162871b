// The commands of head-to-head play.
#pragma once
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/net/ClientCommand.h"

// What is asked and what is answered are separate records, which the command below joins as its
// template arguments.
struct InitiateFriendMatchParams {
    static void describe(TypeDescription<InitiateFriendMatchParams>& type);
    std::string matchConfigId, friendUserId;
    CurrencyPrice entryCost;
};
struct InitiateFriendMatchResult {
    static void describe(TypeDescription<InitiateFriendMatchResult>& type);
    // LoadingVsMatchLoadData has a field of the same name for a friend match.
    std::string userLobbyId;
};
struct InitiateFriendMatchCommand : ClientCommand<InitiateFriendMatchParams, InitiateFriendMatchResult> {
    using ClientCommand::ClientCommand;
};

// For developers.
struct ClaimTableBonusRewardParams {
    static void describe(TypeDescription<ClaimTableBonusRewardParams>& type);
    TableBonusType tableBonusType{};
    int level = 0;
};
struct ClaimTableBonusRewardResult {
    static void describe(TypeDescription<ClaimTableBonusRewardResult>& type);
    // Optional, so an answer can come without a reward and has to be tested.
    std::optional<RewardedItem> rewardedItem;
};
// Adds nothing but a type of its own, which registerH2HTypes needs to tell the commands apart.
struct ClaimTableBonusRewardCommand : ClientCommand<ClaimTableBonusRewardParams, ClaimTableBonusRewardResult> {
    using ClientCommand::ClientCommand;
};
