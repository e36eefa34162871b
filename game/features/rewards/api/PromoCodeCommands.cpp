/*
 * Ties the members of the promo code request, reply and refusal to the field names under which a
 * TypeDescription knows them. The refusal names ServiceException as its base, so it adds its
 * config to what that type describes.
 */
#include "game/features/rewards/api/PromoCodeCommands.h"

#include "engine/types/TypeDescription.h"

void PromoCodeServiceException::describe(TypeDescription<PromoCodeServiceException>& type) {
    type.base<ServiceException>().field("promoCodeConfig", &PromoCodeServiceException::promoCodeConfig);
}

void RedeemPromoCodeResponse::describe(TypeDescription<RedeemPromoCodeResponse>& type) {
    type.field("promoCodeResult", &RedeemPromoCodeResponse::promoCodeResult)
        .field("promoCodeError", &RedeemPromoCodeResponse::promoCodeError)
        .field("referralCodeResult", &RedeemPromoCodeResponse::referralCodeResult)
        .field("referralCodeError", &RedeemPromoCodeResponse::referralCodeError);
}

void RedeemPromoCodeParams::describe(TypeDescription<RedeemPromoCodeParams>& type) {
    type.field("code", &RedeemPromoCodeParams::code);
}
