/*
 * Sends a code to the server as typed and hands back the answer; the claim history is filled
 * separately, from sideband entries filed under their codeId.
 */
#include "game/features/rewards/service/PromoCodeService.h"

#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

PromoCodeService::PromoCodeService() {
    onSideband(&SidebandData::updatedPromoCodeEntries, [](User& user, const std::vector<PromoCodeEntry>& entries) {
        for (const PromoCodeEntry& entry : entries) user.promoCodes->claimHistory.set(entry.codeId, entry);
    });
}

Promise<RedeemPromoCodeResponse> PromoCodeService::redeemPromoCode(const std::string& promoCode) {
    return runCommand(RedeemPromoCodeCommand({promoCode}));
}
