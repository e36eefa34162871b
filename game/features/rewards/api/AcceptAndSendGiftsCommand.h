// Sends friends a first gift, or accepts theirs and sends one back.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/core/errors/ServiceException.h"
#include "game/features/rewards/api/GiftUserData.h"
#include "game/online/net/ClientCommand.h"

// The outcome for a single friend. Each part is optional, so one friend's refusal can be recorded
// beside the gifts that went through for others.
struct GiftResultNode {
    static void describe(TypeDescription<GiftResultNode>& type);
    std::optional<ServiceException> exception;
    std::optional<GiftEntry> receivedGift;
    std::optional<GiftEntry> sentGift;
};

struct AcceptAndSendGiftsParams {
    static void describe(TypeDescription<AcceptAndSendGiftsParams>& type);
    // Chooses between the command's two uses: true for a first gift, false, the default, for
    // accepting and sending back.
    bool initialSend = false;
    std::vector<std::string> friendUserIds;
};
struct AcceptAndSendGiftsResult {
    static void describe(TypeDescription<AcceptAndSendGiftsResult>& type);
    // A command without an exception of its own may still hold refusals, so look into each node.
    OrderedMap<std::string, GiftResultNode> giftResults;  // by friend
};
struct AcceptAndSendGiftsCommand : ClientCommand<AcceptAndSendGiftsParams, AcceptAndSendGiftsResult> {
    using ClientCommand::ClientCommand;
};
