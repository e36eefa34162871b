// The commands that buy an item, for a currency of the game or for real money.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/core/errors/ServiceException.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/models/StoreItemDefn.h"
#include "game/online/net/ClientCommand.h"

// Buys for a currency of the game; the price goes along with the currency it is meant in.
struct PurchaseItemParams {
    static void describe(TypeDescription<PurchaseItemParams>& type);
    std::string itemId;
    std::string currency;  // the name of a CurrencyType, in lower case
    float price = 0;
};
// Look at errorCode before using the rest: a refusal arrives in the same struct, and an empty list
// of rewards alone doesn't prove one.
struct PurchaseItemResult {
    static void describe(TypeDescription<PurchaseItemResult>& type);
    std::vector<RewardedItem> rewardedItems;
    float newPrice = 0;
    std::vector<std::shared_ptr<StoreItemDefn>> storeItems;
    std::string errorCode;  // empty on success
};
struct PurchaseItemCommand : ClientCommand<PurchaseItemParams, PurchaseItemResult> {
    using ClientCommand::ClientCommand;
};

// Tells the server what the purchase that follows is for.
struct PrePurchaseItemParams {
    static void describe(TypeDescription<PrePurchaseItemParams>& type);
    std::string storeItemId;
    // Starts with an empty map, so a caller may give the item's id alone.
    PurchaseContext purchaseContext{};
};
// Passes no result type, so it uses the default of ClientCommand.
struct PrePurchaseItemCommand : ClientCommand<PrePurchaseItemParams> {
    using ClientCommand::ClientCommand;
};

// Follows a payment that has already been made: the receipt is the proof, and storeName says which
// store it came from.
struct FulfillRealMoneyPurchasedItemParams {
    static void describe(TypeDescription<FulfillRealMoneyPurchasedItemParams>& type);
    std::string storeItemId;
    std::string receipt;
    std::string storeName;
    // Off unless the caller asks for it.
    bool catchAndReturnNullOnAlreadyValidated = false;
    // These three are optional so that a price that isn't known can be left out, which differs
    // from sending an empty text.
    std::optional<std::string> currencyCode;
    std::optional<std::string> localPrice;
    std::optional<std::string> localPriceValue;
};
struct FulfillRealMoneyPurchasedItemResult {
    static void describe(TypeDescription<FulfillRealMoneyPurchasedItemResult>& type);
    std::vector<RewardedItem> rewardedItems;
    // Without a value when the answer names no failure. It is separate from the rewards, so a
    // caller has to check it even though the command was answered.
    std::optional<ServiceException> exception;
};
struct FulfillRealMoneyPurchasedItemCommand
    : ClientCommand<FulfillRealMoneyPurchasedItemParams, FulfillRealMoneyPurchasedItemResult> {
    using ClientCommand::ClientCommand;
};
