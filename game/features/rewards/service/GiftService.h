// Keeps the user's gifts in step with the server, and exchanges them.
#pragma once
#include "game/features/rewards/api/GiftServiceApi.h"
#include "game/online/FeatureService.h"

class GiftService : public FeatureService, public GiftServiceApi {
public:
    GiftService();

    bool isEligibleForInitialGift(const std::string& friendId) const override;
    Promise<Results> sendInitialGifts(const std::vector<std::string>& friendUserIds) override;
    Promise<Results> acceptAndSend(const std::vector<std::string>& friendUserIds) override;

private:
    void awaitNextGift();
    Promise<Results> exchange(bool initialSend, const std::vector<std::string>& friendUserIds);
};
