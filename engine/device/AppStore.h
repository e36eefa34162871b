// Stands in for a phone's store: the prices of content/device/products.json, and a sheet on which no money is taken.
// An order is on disk before it is reported, and stays until it is confirmed.
#pragma once
#include "engine/base/Event.h"
#include "engine/device/Script.h"
#include "engine/types/Described.h"

struct StoreProduct {
    static void describe(TypeDescription<StoreProduct>& type);
    std::string id, titleKey, description;
    double price = 0;
    std::string currencyCode = "USD";

    std::string title() const;  // in the language of the game
    std::string priceText() const;
};

struct StoreOrder {
    static void describe(TypeDescription<StoreOrder>& type);
    std::string store = "local", productId, orderId;

    std::string receipt() const;  // itself, as JSON
};

// Analytics know them by number.
enum class PurchaseFailureReason {
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown
};
const char* nameOf(PurchaseFailureReason reason);

struct FailedPurchase {
    std::string productId;
    PurchaseFailureReason reason;
    std::string message;
};

class AppStore : public StandIn {
public:
    void open(std::string ordersFile);

    // Gives those of the products that are for sale. Rejects when there is no store, or none of them.
    Promise<std::vector<StoreProduct>> initialize(std::vector<std::string> productIds);
    void purchase(const StoreProduct& product);  // one of the two events follows
    Event<StoreOrder> onPurchased;
    Event<FailedPurchase> onPurchaseFailed;

    const std::vector<StoreOrder>& pendingOrders() const { return orders; }
    void confirm(const std::string& orderId);

    Script<bool> start;    // false: there is no store
    Script<bool> payment;  // in place of the sheet: false for Cancel; a failure: it is declined

private:
    Promise<bool> askToPay(const StoreProduct& product);
    void placeOrder(const std::string& productId);
    void keep(std::vector<StoreOrder> pending);

    std::string file;
    std::vector<StoreOrder> orders;
};
