// Sends the player's codes, and keeps the history of those that he has redeemed.
#pragma once
#include "game/features/rewards/api/PromoCodeServiceApi.h"
#include "game/online/FeatureService.h"

class PromoCodeService : public FeatureService, public PromoCodeServiceApi {
public:
    PromoCodeService();

    Promise<RedeemPromoCodeResponse> redeemPromoCode(const std::string& promoCode) override;
};
