// What the two challenges share: stages with a prize each, and a new start that is paid in a currency or by a token.
#pragma once
#include <string>
#include <string_view>

#include "game/online/models/CurrencyPrice.h"
#include "server/features/Rewards.h"

namespace server {

// "stage_1" for the lowest.
std::string stageIdAt(std::size_t index);

// Splits a prize into its case and all the rest, both as large as that tour makes them.
struct StagePrize {
    StagePrize(const Catalogue& catalogue, Prize prize, int tour);

    template<class Stage>
    void showIn(Stage& stage) const {
        stage.reward = instanceOf(plain);
        if (bag) stage.rewardIds = {bag->id};
    }
    template<class Reward>
    Reward payTo(Transaction& tx, User& user) const {
        Reward paid{pay(tx, user, plain), {}};
        if (bag) paid.rewardedBagItems = {pay(tx, user, *bag)};
        return paid;
    }

    RewardItem plain;
    std::optional<RewardItem> bag;
};

// The beginnings of the ids of the store's tokens; their price follows.
constexpr std::string_view restartToken = "store.checkpointChallengeResetToken.";
constexpr std::string_view refillToken = "store.h2hChallengePointBoostRefill.";
// Takes a token that he has bought, and else the price.
void chargeUnlessPrepaid(Transaction& tx, User& user, const CurrencyPrice& price, std::string_view token);

}  // namespace server
