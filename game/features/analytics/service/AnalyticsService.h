// Completes each event and hands it to every provider. The providers start with the first tick after the login.
#pragma once
#include <set>

#include "engine/types/JsonValue.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/analytics/service/AnalyticsProvider.h"
#include "game/online/FeatureService.h"

// Stands between the game, which posts through AnalyticsServiceApi, and a list of providers that
// is settled at construction. The set of posted events and the three flags belong to the service
// object, so a new one begins with an empty set and every flag false.
class AnalyticsService : public FeatureService, public AnalyticsServiceApi {
public:
    using Providers = std::vector<std::shared_ptr<AnalyticsProvider>>;
    static Providers gameProviders();

    // Default arguments are evaluated at each call, so without a list of its own each service gets
    // the result of a fresh gameProviders() call.
    explicit AnalyticsService(Providers providers = gameProviders());
    void destroy() override;

    void postAnalyticsEvent(std::shared_ptr<AnalyticsEvent> event) override;
    bool postOneTimeEventIfNecessary(std::shared_ptr<AnalyticsEvent> event, std::optional<int> hoursLimit) override;
    void postUserProfileUpdate(std::shared_ptr<User> user) override;
    void postUserSummaryUpdate(std::shared_ptr<User> user) override;
    void flush() override;
    bool isGoogleAnalyticsEnabled() const override;
    void setGoogleAnalyticsEnabled(bool enabled) override;

private:
    template<class E>
    void postFromBus();
    void copyMarkers(User& user);
    void start(const std::shared_ptr<User>& user);
    void startProvider(AnalyticsProvider& provider, const std::shared_ptr<User>& user);
    void postFirstLogin(User& user);
    void sendProfile(UserUpdateEvent& update);
    void forEachProvider(const std::function<void(AnalyticsProvider&)>& action);
    static void saveClientSettings(const User& user);

    // Shared pointers, since one provider can hold another: MixPanelAnalyticsProvider keeps the
    // AdjustAnalyticsProvider it asks for attribution. The const fixes the list, not the
    // providers, which go on changing their own state.
    const Providers providers;
    // Inserting the same text twice leaves one entry. This set lives in memory and goes with the
    // service.
    std::set<std::string> postedThisRun;  // of the events that are posted only once
    bool hasSentUserProfile = false, hasUserLoggedIn = false, readyForProcessing = false;
};

// For the server's own analytics. The client doesn't send it.
struct PostAnalyticParams {
    static void describe(TypeDescription<PostAnalyticParams>& type);
    std::string eventName;
    OrderedMap<std::string, JsonValue> parameters;
};
struct PostAnalyticCommand : ClientCommand<PostAnalyticParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
