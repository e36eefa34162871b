// The gifts of coins that friends exchange.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/core/events/EventHubChannel.h"
#include "game/features/rewards/api/AcceptAndSendGiftsCommand.h"

// Also when the next gift that waits can be accepted.
struct UserGiftDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<GiftUserData> giftUserData;
};

class GiftServiceApi {
public:
    using Results = OrderedMap<std::string, GiftResultNode>;  // by friend; each may be a refusal
    virtual ~GiftServiceApi() = default;

    // No gift has passed between the two yet.
    virtual bool isEligibleForInitialGift(const std::string& friendId) const = 0;
    virtual Promise<Results> sendInitialGifts(const std::vector<std::string>& friendUserIds) = 0;
    virtual Promise<Results> acceptAndSend(const std::vector<std::string>& friendUserIds) = 0;
};
