/*
 * Builds the general, spend, ad, store and purchase-flow events and hands them to the virtual
 * postAnalyticsEvent, so an implementation of the service only has to deal with finished events.
 * Each event built here gets nullptr as its first argument, where the method names speak of the
 * default user. The free functions at the end look the service up for callers that don't hold it,
 * and then take the same path.
 */
#include "game/features/analytics/api/AnalyticsServiceApi.h"

#include "game/core/startup/ServiceLocator.h"

void AnalyticsServiceApi::postGeneralEventWithDefaultUser(std::string eventName,
                                                          const AnalyticsParameters& parameters) {
    postAnalyticsEvent(std::make_shared<GeneralAnalyticsEvent>(nullptr, std::move(eventName), parameters));
}

void AnalyticsServiceApi::postSpendEventWithDefaultUser(float value, const AnalyticsParameters& parameters) {
    postAnalyticsEvent(std::make_shared<SpendAnalyticsEvent>(nullptr, value, parameters));
}

void AnalyticsServiceApi::postAdEventWithDefaultUser(std::string eventName, double amount, std::string currency) {
    postAnalyticsEvent(std::make_shared<AdAnalyticsEvent>(nullptr, std::move(eventName), amount, std::move(currency)));
}

void AnalyticsServiceApi::sendAnalyticsViewStoreItem(const std::string& itemName, const std::string& itemType) {
    postGeneralEventWithDefaultUser(AnalyticsName::VIEW_STORE_ITEM,
                                    {{AnalyticsKey::ITEM_NAME, itemName}, {AnalyticsKey::ITEM_TYPE, itemType}});
    // The event above goes out at each view; this one takes the once-per-account path, with no
    // hours limit, and names no item.
    postOneTimeEventIfNecessary(std::make_shared<GeneralAnalyticsEvent>(nullptr, AnalyticsName::VIEW_STORE_ITEM_1));
}

void AnalyticsServiceApi::sendPurchaseFlowInfo(const std::string& stepName, const std::string& message,
                                               std::optional<int> stage) {
    sendPurchaseFlowEvent(stepName, {{AnalyticsKey::TYPE, AnalyticsWord::INFO},
                                     {AnalyticsKey::WHAT, message},
                                     {AnalyticsKey::STAGE_NUMBER, stage}});
}

// Differs from sendPurchaseFlowInfo only in the TYPE word.
void AnalyticsServiceApi::sendPurchaseFlowError(const std::string& stepName, const std::string& message,
                                                std::optional<int> stage) {
    sendPurchaseFlowEvent(stepName, {{AnalyticsKey::TYPE, AnalyticsWord::ERROR},
                                     {AnalyticsKey::WHAT, message},
                                     {AnalyticsKey::STAGE_NUMBER, stage}});
}

void AnalyticsServiceApi::sendPurchaseFlowEvent(const std::string& stepName, const AnalyticsParameters& extra) {
    const auto event = std::make_shared<GeneralAnalyticsEvent>(nullptr, AnalyticsName::PURCHASE_FLOW);
    // The step goes in before `extra`, so it is already in place when the caller's parameters are
    // merged.
    event->addIfMissing(AnalyticsKey::STEP, stepName);
    event->addIfMissing(extra);
    postAnalyticsEvent(event);
    // Has to follow the post: a flush before it would not cover this event.
    flush();
}

void postAnalytics(std::string eventName, const AnalyticsParameters& parameters) {
    if (auto* const analytics = ServiceLocator::safeGetService<AnalyticsServiceApi>())
        analytics->postGeneralEventWithDefaultUser(std::move(eventName), parameters);
}

void postEnterMenu(const std::string& menu, const AnalyticsValue& what) {
    postAnalytics(AnalyticsName::ENTER_MENU, {{AnalyticsKey::MENU, menu}, {AnalyticsKey::WHAT, what}});
}
