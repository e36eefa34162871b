// What analytics are told of purchases for real money. Without an analytics service nothing is sent.
#pragma once
#include <optional>
#include <string>

#include "engine/device/AppStore.h"
#include "game/features/store/api/PurchaseServiceApi.h"

struct StoreItemDefn;

namespace PurchaseAnalytics {

// One step of the flow. An error also goes to the log.
void logStep(const std::string& step, std::optional<int> stage, const std::string& message);
void logStepError(const std::string& step, std::optional<int> stage, const std::string& message);

// Once for each order, also across restarts.
void sendPurchaseSucceeded(const std::string& storeItemId, const PurchaseDetails& purchase,
                           const StoreProduct& product);
void sendPurchaseConfirm(int errorCode, const std::string& errorMessage, const std::string& action,
                         const std::string& storeItemId, const StoreProduct& product);
void sendPurchaseConfirmFail(int errorCode, const std::string& errorMessage, const std::string& action,
                             const std::string& storeItemId);

// How the server's part has ended.
void sendFulfilled(const StoreItemDefn& item, float price, const LocalPrice& paid);
void sendFulfillmentFailed(const std::exception_ptr& failure);

}  // namespace PurchaseAnalytics
