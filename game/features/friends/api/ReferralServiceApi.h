// The code that the player hands out, and those whom he has invited.
#pragma once
#include <vector>

#include "engine/async/Promise.h"
#include "game/core/events/EventHubChannel.h"
#include "game/features/friends/api/ReferralUserData.h"

struct ReferralUserDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<ReferralUserData> referralUserData;
};

class ReferralServiceApi {
public:
    virtual ~ReferralServiceApi() = default;
    virtual Promise<> sendReferUsers(const std::vector<std::string>& userIdsReferred) = 0;
};
