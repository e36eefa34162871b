// Keeps the user's referral record in step with the server.
#pragma once
#include "game/features/friends/api/ReferralServiceApi.h"
#include "game/online/FeatureService.h"

class ReferralService : public FeatureService, public ReferralServiceApi {
public:
    ReferralService();
    Promise<> sendReferUsers(const std::vector<std::string>& userIdsReferred) override;
};
