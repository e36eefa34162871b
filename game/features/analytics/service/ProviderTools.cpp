/*
 * Turns analytics parameters into JSON members and gives the providers common ways to read a
 * purchase and to follow the player's consent. Failed purchases are reported through the analytics
 * service, and consent changes arrive over the event hub. Nothing is stored here between calls.
 */
#include "game/features/analytics/service/ProviderTools.h"

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "game/core/events/EventHub.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/online/consent/CMPDataAccess.h"
#include "game/online/consent/PersonalizedAdsConsentManager.h"

namespace {

// Visits the variant inside a parameter. The plain overloads win over the generic one when the
// type fits exactly, so int and float are widened to the 64-bit integer and the double, and a list
// of texts is converted item by item.
struct AsJson {
    JsonValue operator()(const auto& same) const { return JsonValue(same); }
    JsonValue operator()(int number) const { return JsonValue(std::int64_t{number}); }
    JsonValue operator()(float number) const { return JsonValue(double{number}); }
    JsonValue operator()(const std::vector<std::string>& texts) const {
        JsonValue::List list;
        for (const std::string& text : texts) list.emplace_back(text);
        return JsonValue(std::move(list));
    }
};

}  // namespace

JsonValue::Members asMembers(const AnalyticsParameters& parameters) {
    JsonValue::Members members;
    for (const auto& [key, value] : parameters) members.emplace_back(key, std::visit(AsJson(), value.content));
    return members;
}

AnalyticsServiceApi& analyticsService() { return service<AnalyticsServiceApi>(); }

std::optional<TrackedPurchase> purchaseOf(const SpendAnalyticsEvent& event, bool isEnabled, const char* failureStep) {
    const auto id = event.getValue<std::string>(AnalyticsKey::TRANSACTION_ID),
               currency = event.getValue<std::string>(AnalyticsKey::CURRENCY);
    // All three conditions must hold. When the provider is disabled that is the reason reported,
    // even if the id or currency is missing too.
    if (isEnabled && id && currency) return TrackedPurchase{*id, *currency};
    analyticsService().sendPurchaseFlowError(
        failureStep,
        isEnabled ? "Could not get all properties from event " + event.getSimpleString() : "System disabled");
    return std::nullopt;
}

void followConsentMode(const Owner& provider, std::function<void(const ConsentMode&)> handler) {
    EventHub::instance()->subscribe<PersonalizedAdsConsentUpdatedEvent>(provider, [handler](const auto&) {
        // Asked at each event and not at the subscription, so an answer that changes later is
        // respected. The consent mode is read just as late, and the handler gets the current one.
        if (!PersonalizedAdsConsentManager::cmpGdprApplies()) return;
        const ConsentMode mode = CMPDataAccess::getConsentMode();
        logInfo(formatText("AnalyticsStorage={0} AdStorage={1} AdPersonalization={2} AdUserData={3}",
                           mode.AnalyticsStorage, mode.AdStorage, mode.AdPersonalization, mode.AdUserData));
        handler(mode);
    });
}
