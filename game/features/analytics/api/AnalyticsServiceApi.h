// Reports what the player does to all analytics providers. Posting returns at once and never throws; what is posted
// before the login waits for it. Events that are published on the bus are posted too.
#pragma once
#include "game/features/analytics/api/AnalyticsEvent.h"

class AnalyticsServiceApi {
public:
    virtual ~AnalyticsServiceApi() = default;

    virtual void postAnalyticsEvent(std::shared_ptr<AnalyticsEvent> event) = 0;
    void postGeneralEventWithDefaultUser(std::string eventName, const AnalyticsParameters& parameters = {});
    void postSpendEventWithDefaultUser(float value, const AnalyticsParameters& parameters);
    void postAdEventWithDefaultUser(std::string eventName, double amount, std::string currency);
    // Once in the life of the account; with a limit, only within so many hours after he joined. True when it was
    // posted.
    virtual bool postOneTimeEventIfNecessary(std::shared_ptr<AnalyticsEvent> event,
                                             std::optional<int> hoursLimit = {}) = 0;

    virtual void postUserProfileUpdate(std::shared_ptr<User> user) = 0;
    virtual void postUserSummaryUpdate(std::shared_ptr<User> user) = 0;

    void sendAnalyticsViewStoreItem(const std::string& itemName, const std::string& itemType);
    void sendPurchaseFlowInfo(const std::string& stepName, const std::string& message, std::optional<int> stage = {});
    void sendPurchaseFlowError(const std::string& stepName, const std::string& message, std::optional<int> stage = {});
    void sendPurchaseFlowEvent(const std::string& stepName, const AnalyticsParameters& extra);
    virtual void flush() = 0;

    // The player's switch in the settings; the device remembers it.
    virtual bool isGoogleAnalyticsEnabled() const = 0;
    virtual void setGoogleAnalyticsEnabled(bool enabled) = 0;
};

// The short way to a general event. Without an analytics service nothing happens.
//
//     postAnalytics(AnalyticsName::RATE_PROMPT_RESPONSE, {{AnalyticsKey::RATING, rating}});
void postAnalytics(std::string eventName, const AnalyticsParameters& parameters = {});
// He has opened a menu, or `what` of it.
void postEnterMenu(const std::string& menu, const AnalyticsValue& what = {});
