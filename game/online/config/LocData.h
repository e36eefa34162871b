// The server's own table of texts for a language, where it has one.
#pragma once
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "game/core/text/LocManager.h"
#include "game/online/net/ClientCommand.h"

struct StartLocDataSubscriptionParams {
    static void describe(TypeDescription<StartLocDataSubscriptionParams>& type);
    std::string language;
    std::int64_t userLocState = 0;
};
struct StartLocDataSubscriptionResult {
    static void describe(TypeDescription<StartLocDataSubscriptionResult>& type);
    std::optional<LocFileData> updatedLocData;  // none when the client's is current
};
struct StartLocDataSubscriptionCommand : ClientCommand<StartLocDataSubscriptionParams, StartLocDataSubscriptionResult> {
    using ClientCommand::ClientCommand;
};
