/*
 * Numbers the stages of a challenge, splits a stage's prize for showing and paying, and takes the
 * payment for a new start. Tokens bought in the store are noted per user when the purchase event
 * arrives, and chargeUnlessPrepaid uses them up before it touches any currency.
 */
#include "server/features/Ladders.h"

#include "engine/types/TypeDescription.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/Store.h"

namespace server {

namespace {

// Bought, and not used yet.
struct LadderTokens {
    static constexpr const char* kind = "ladderTokens";
    std::string id;
    // The same id may stand here more than once: each purchase adds one, and each use removes one.
    std::vector<std::string> storeItemIds;

    static void describe(TypeDescription<LadderTokens>& type) {
        type.field("id", &LadderTokens::id).field("storeItemIds", &LadderTokens::storeItemIds);
    }
};

void keepToken(Transaction& tx, const ItemPurchased& event) {
    if (event.storeItemId.starts_with(restartToken) || event.storeItemId.starts_with(refillToken))
        tx.open<LadderTokens>(event.user.id).storeItemIds.push_back(event.storeItemId);
}

}  // namespace

std::string stageIdAt(std::size_t index) { return "stage_" + std::to_string(index + 1); }

StagePrize::StagePrize(const Catalogue& catalogue, Prize prize, int tour) {
    // Takes the case out of the prize, which is a copy, so that rewardOf below doesn't count it a
    // second time in plain.
    if (const auto type = std::exchange(prize.bag, std::nullopt))
        bag = catalogue.reward(Catalogue::caseId({*type, tour}), 0);
    plain = catalogue.rewardOf(prize, tour);
}

void chargeUnlessPrepaid(Transaction& tx, User& user, const CurrencyPrice& price, std::string_view token) {
    if (LadderTokens* const bought = tx.find<LadderTokens>(user.id)) {
        auto& ids = bought->storeItemIds;
        // Only the beginning is compared, so a token counts whatever price its id ends with.
        const auto found = std::ranges::find_if(ids, [&](const std::string& id) { return id.starts_with(token); });
        if (found != ids.end()) return void(ids.erase(found));
    }
    charge(user, price.currency, static_cast<std::int64_t>(price.price));
}

void addLadderTokens(Routes& routes) { routes.on<ItemPurchased>(keepToken); }

}  // namespace server
