// The consent platform, as the consent manager sees it. Made by `makeOwner`.
#pragma once
#include <optional>

#include "engine/async/Promise.h"

class IGoogleAdsConsentProvider : public Owner {
public:
    virtual Promise<> LoadConsent() = 0;
    virtual Promise<> setDebugGeography(int debugGeography) = 0;
    virtual Promise<> showConsentFormIfRequired() = 0;
    virtual Promise<> showConsentSettings() = 0;
    virtual std::optional<bool> didConsent() const = 0;  // to personalised ads; none before a form's step has ended
    virtual std::string getStatus() const = 0;           // for the log
};

class GoogleUMPAdConsentProvider : public IGoogleAdsConsentProvider {
public:
    Promise<> LoadConsent() override;  // a form that is required shows at once, before the login
    Promise<> setDebugGeography(int debugGeography) override;  // throws for all but 1, the EEA
    Promise<> showConsentFormIfRequired() override;
    Promise<> showConsentSettings() override;
    std::optional<bool> didConsent() const override { return consentGiven; }
    std::string getStatus() const override;

private:
    void takeAnswer();
    std::optional<bool> consentGiven;
};

// For tests: everything succeeds at once, and consent is given.
class DummyGoogleAdsConsentProvider : public IGoogleAdsConsentProvider {
public:
    Promise<> LoadConsent() override { return Promise<>::resolved(); }
    Promise<> setDebugGeography(int) override { return Promise<>::resolved(); }
    Promise<> showConsentFormIfRequired() override { return Promise<>::resolved(); }
    Promise<> showConsentSettings() override { return Promise<>::resolved(); }
    std::optional<bool> didConsent() const override { return true; }
    std::string getStatus() const override { return " provider consentGiven = True\n"; }
};
