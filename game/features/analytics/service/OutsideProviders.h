// The providers of outside services. Each speaks to its own `device().analytics(name)`.
#pragma once
#include "engine/device/Reports.h"
#include "game/features/analytics/service/AnalyticsProvider.h"

// Milestones, purchases and ad revenue, for knowing which campaign brought the player.
class AdjustAnalyticsProvider : public AnalyticsProvider {
public:
    AdjustAnalyticsProvider();
    void initialize() override;
    void handleUserLogin(const std::shared_ptr<User>& loggedIn) override;
    void cleanup() override;
    void addAdjustAttributionParams(AnalyticsEvent& event) const;

protected:
    void send(GeneralAnalyticsEvent& event) override;
    void send(SpendAnalyticsEvent& event) override;

private:
    void takeAttribution(const InstallAttribution& attribution, const std::string& debugString);
    void updateAttributionDataIfRequired();
    void track(const char* eventType, JsonValue::Members details = {}) const;

    std::optional<InstallAttribution> attributionData;
    std::shared_ptr<User> user;
    std::string adjustADID;
    bool isEnabled = false, hasComparedAttribution = false;
};

// All events and the player's profile, from ten seconds after the login.
class MixPanelAnalyticsProvider : public AnalyticsProvider {
public:
    explicit MixPanelAnalyticsProvider(std::shared_ptr<AdjustAnalyticsProvider> attribution = nullptr);
    void initialize() override;
    void handleUserLogin(const std::shared_ptr<User>& user) override;
    void sendUserProfile(std::shared_ptr<User> user, Details details) override;
    void flush() override;
    void cleanup() override;
    static void trackPeoplePropertiesForPurchases(float price);

protected:
    void send(GeneralAnalyticsEvent& event) override { track(event); }
    void send(SpendAnalyticsEvent& event) override { track(event); }
    bool updateUserProfile(const User& user, const AnalyticsParameters& details) override;
    void handlePeriodicPingEvent() override;

private:
    void track(AnalyticsEvent& event) const;

    const std::shared_ptr<AdjustAnalyticsProvider> attribution;
    std::optional<Instant> startupTime;
    std::string distinctId = "unknown";
};

// All events, with as many parameters as it takes, the important ones first.
class GoogleAnalyticsProvider : public AnalyticsProvider {
public:
    GoogleAnalyticsProvider();
    void initialize() override;
    void handleUserLogin(const std::shared_ptr<User>& user) override;
    static void setGoogleAnalyticsEnabled(bool enabled);
    static void choose(bool enabled);  // the player does, for good
    static bool isGoogleAnalyticsEnabled();

protected:
    void send(GeneralAnalyticsEvent& event) override;
    void send(AdAnalyticsEvent& event) override;
    void send(SpendAnalyticsEvent& event) override;
    bool updateUserProfile(const User& user, const AnalyticsParameters& details) override;

private:
    void handleReadiness(bool isAvailable);
};

// Sends no events: it links the device to the player, for push messages.
class OneSignalAnalyticsProvider : public AnalyticsProvider {
public:
    OneSignalAnalyticsProvider() : AnalyticsProvider("OneSignalAnalyticsProvider") {}
    void initialize() override;
    void handleUserLogin(const std::shared_ptr<User>& loggedIn) override { user = loggedIn; }

private:
    void grantConsent(bool targetedAdsAllowed);

    std::shared_ptr<User> user;
};
