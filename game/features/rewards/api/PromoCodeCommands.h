// Redeeming a code that the player has typed: one of a promotion, or a friend's.
#pragma once
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "game/core/errors/ServiceException.h"
#include "game/online/models/PromoCodeConfig.h"
#include "game/online/net/ClientCommand.h"

struct PromoCodeServiceException : ServiceException {
    static void describe(TypeDescription<PromoCodeServiceException>& type);
    std::optional<PromoCodeConfig> promoCodeConfig;
};

// One of the four is set; the promotion's two are looked at first. With none, the code has failed all the same.
struct RedeemPromoCodeResponse {
    static void describe(TypeDescription<RedeemPromoCodeResponse>& type);
    std::optional<PromoCodeRedeemResult> promoCodeResult;
    std::optional<PromoCodeServiceException> promoCodeError;
    std::optional<ReferralCodeResult> referralCodeResult;
    std::optional<ServiceException> referralCodeError;
};

struct RedeemPromoCodeParams {
    static void describe(TypeDescription<RedeemPromoCodeParams>& type);
    std::string code;
};
struct RedeemPromoCodeCommand : ClientCommand<RedeemPromoCodeParams, RedeemPromoCodeResponse> {
    using ClientCommand::ClientCommand;
};
