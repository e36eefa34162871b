// Codes of promotions and of friends.
#pragma once
#include <string>

#include "engine/async/Promise.h"
#include "game/features/rewards/api/PromoCodeCommands.h"

// The two refusals as failures.
class PromoCodeServiceApiException : public ServiceApiException {
public:
    explicit PromoCodeServiceApiException(const PromoCodeServiceException& refusal)
        : ServiceApiException(refusal), promoCodeConfig(refusal.promoCodeConfig) {}
    const std::optional<PromoCodeConfig> promoCodeConfig;
};
class ReferralCodeServiceApiException : public ServiceApiException {
public:
    using ServiceApiException::ServiceApiException;
};

class PromoCodeServiceApi {
public:
    virtual ~PromoCodeServiceApi() = default;
    // A code that the server refuses resolves too, with its reason.
    virtual Promise<RedeemPromoCodeResponse> redeemPromoCode(const std::string& promoCode) = 0;
};
