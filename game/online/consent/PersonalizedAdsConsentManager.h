// Decides whether ads and analytics may be personalised. Where the GDPR applies the consent platform's form answers,
// elsewhere the consent that the server keeps. Nothing is published before both have reported.
#pragma once
#include "game/core/events/EventHub.h"
#include "game/online/consent/ConsentProviders.h"

enum class GeoConsentPolicy { NONE, GDPR, CCPA };

struct PersonalizedAdsConsentUpdatedEvent : EventHubEvent {
    GeoConsentPolicy policy{};
    bool consent = false;
};

class PersonalizedAdsConsentManager : public ComponentSingleton<PersonalizedAdsConsentManager>,
                                      public EventHubPublisher<PersonalizedAdsConsentUpdatedEvent> {
public:
    // A test may put another one here before the first frame.
    std::shared_ptr<IGoogleAdsConsentProvider> provider = makeOwner<GoogleUMPAdConsentProvider>();

    Promise<> showConsentFormIfRequired();  // at every login, which waits for it
    Promise<> showConsentSettings();
    Promise<> setDebugGeography(int debugGeography) { return provider->setDebugGeography(debugGeography); }
    static void reset();

    static bool cmpGdprApplies();
    static GeoConsentPolicy getGeoConsentPolicy();
    bool canShowPersonalizedAds() const;
    std::string canShowPersonalizedAdsString() const;
    std::string getStatus() const;
    void sendAnalytics(std::optional<int> errorCode, const std::string& error) const;

    Events generateInitialStateEvents(const PersonalizedAdsConsentUpdatedEvent*) override;

protected:
    void onFirstFrame() override;
    void onDestroy() override;

private:
    void takePlatformAnswer(std::optional<bool> consent);
    void tryPublish();

    std::optional<bool> googleConsentGiven, targetedAdsConsentGiven;
    std::shared_ptr<EventHubChannel<PersonalizedAdsConsentUpdatedEvent>> channel;
};
