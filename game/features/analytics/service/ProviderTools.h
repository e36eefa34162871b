// What the providers of outside services share.
#pragma once
#include <functional>

#include "engine/types/JsonValue.h"
#include "game/features/analytics/api/AnalyticsEvent.h"

class AnalyticsServiceApi;
class Owner;
struct ConsentMode;

JsonValue::Members asMembers(const AnalyticsParameters& parameters);
AnalyticsServiceApi& analyticsService();

struct TrackedPurchase {
    std::string transactionId, currency;
};
// None when it can't be tracked; that has then been reported as a purchase-flow error of this step.
std::optional<TrackedPurchase> purchaseOf(const SpendAnalyticsEvent& event, bool isEnabled, const char* failureStep);

// Whenever the player's consent may have changed, and only where the GDPR applies.
void followConsentMode(const Owner& provider, std::function<void(const ConsentMode&)> handler);
