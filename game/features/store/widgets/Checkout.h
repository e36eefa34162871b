// The steps that every screen which sells an item of the store goes through.
#pragma once
#include "engine/async/Task.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/flow/FlowManager.h"

constexpr const char* PURCHASE_LOCK = "PURCHASE_LOCK";

StoreServiceApi& storeService();

// Leads a player who is short of it to the store first. False when he gives up.
Task<bool> canAfford(CurrencyPrice price, FlowManager::PaymentOptions options = {});
// The same for an item. False also when it costs real money and the device's store is closed, which he is told.
Task<bool> canPayFor(std::shared_ptr<StoreItemDefn> item, FlowManager::PaymentOptions options = {});
// For a price that a command of the server takes afterwards: he can afford it, or has bought the token that stands for
// it in real money.
Task<bool> securePayment(CurrencyPrice price, std::shared_ptr<StoreItemDefn> token);
// At its first cost.
StoreServiceApi::Purchase purchase(std::shared_ptr<StoreItemDefn> item);
// None after a failure, which he has been shown.
Task<std::optional<std::vector<RewardedItem>>> rewardsOf(StoreServiceApi::Purchase purchase);
// Both steps, reported to analytics under that source and location.
Task<std::optional<std::vector<RewardedItem>>> checkOut(std::shared_ptr<StoreItemDefn> item,
                                                        std::string source = "store", std::string location = "store");
