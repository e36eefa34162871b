/*
 * Works out from the stored consent strings whether ads may be shown and personalised. In such a
 * string each place holds '1' for a yes, and the place is the number of a vendor or a purpose. The
 * checks build on each other, from one place up to whole lists of purposes, and read the strings
 * anew at each call, so that a changed answer counts at once.
 */
#include "game/online/consent/CMPDataAccess.h"

#include <algorithm>

#include "engine/data/NumberText.h"
#include "engine/preferences/Preferences.h"

std::string ConsentMode::toString() const {
    return formatText("[\n\tanalyticsStorage: {0},\n\tadStorage: {1},\n\tadUserData: {2},\n\tadPersonalization: {3}\n]",
                      AnalyticsStorage, AdStorage, AdUserData, AdPersonalization);
}

namespace CMPDataAccess {

namespace {

constexpr std::size_t adVendor = 755;
using Purposes = std::initializer_list<std::size_t>;

// Places count from 1, so 0 must not be passed. A string that is too short means no: with "101",
// place 3 reads bits[2] and is true, place 4 is false.
bool hasAttribute(const std::string& bits, std::size_t place) { return bits.size() >= place && bits[place - 1] == '1'; }

// The vendor and the purpose must both have a yes; one alone is not enough.
bool hasConsent(std::size_t purpose) {
    return hasAttribute(GetVendorConsents(), adVendor) && hasAttribute(GetPurposeConsents(), purpose);
}

bool hasLegitimateInterest(std::size_t purpose) {
    return hasAttribute(GetVendorLegitimateInterests(), adVendor) &&
           hasAttribute(GetPurposeLegitimateInterests(), purpose);
}

bool hasConsentFor(Purposes purposes) { return std::ranges::all_of(purposes, hasConsent); }

// The basis may differ from purpose to purpose: consent for 2 and legitimate interest for 7 pass
// together.
bool hasConsentOrLegitimateInterestFor(Purposes purposes) {
    return std::ranges::all_of(purposes, [](std::size_t one) { return hasConsent(one) || hasLegitimateInterest(one); });
}

}  // namespace

// Purpose 1 needs real consent; legitimate interest does not count for it.
bool canShowAds() { return hasConsentFor({1}) && hasConsentOrLegitimateInterestFor({2, 7, 9, 10}); }
bool canShowPersonalizedAds() { return canShowAds() && hasConsentFor({3, 4}); }

ConsentMode getConsentMode() {
    // `AdUserData` asks for consent to purpose 2, where `canShowAds` also takes legitimate
    // interest, so ads may be allowed while this is false. `AnalyticsStorage` is not set here and
    // keeps its default.
    return {
        .AdStorage = hasConsentFor({1}), .AdUserData = hasConsentFor({2}), .AdPersonalization = hasConsentFor({3, 4})};
}

void reset() { preferences().deleteKeysThatBeginWith("IABTCF_"); }

std::string GetHumanReadableTCString() {
    const std::pair<const char*, std::string> values[] = {
        {"CmpSdkID", std::to_string(GetCmpSdkID())},
        {"CmpSdkVersion", std::to_string(GetCmpSdkVersion())},
        {"PolicyVersion", std::to_string(GetPolicyVersion())},
        {"gdprApplies", std::to_string(GetGDPRApplicability())},
        {"PublisherCC", GetPublisherCC()},
        {"PurposeOneTreatment", std::to_string(GetPurposeOneTreatment())},
        {"UseNonStandardTexts", std::to_string(GetUseNonStandardTexts())},
        {"TCString", GetTCString()},
        {"VendorConsents", GetVendorConsents()},
        {"VendorLegitimateInterests", GetVendorLegitimateInterests()},
        {"PurposeConsents", GetPurposeConsents()},
        {"PurposeLegitimateInterests", GetPurposeLegitimateInterests()},
        {"SpecialFeaturesOptIns", GetSpecialFeaturesOptIns()},
        {"PublisherRestrictions", GetPublisherRestrictions(0)},
        {"PublisherConsent", GetPublisherConsent()},
        {"PublisherLegitimateInterests", GetPublisherLegitimateInterests()},
        {"PublisherCustomPurposesConsents", GetPublisherCustomPurposesConsents()},
        {"PublisherCustomPurposesLegitimateInterests", GetPublisherCustomPurposesLegitimateInterests()}};
    std::string text =
        formatText("canShowAds: {0}\ncanShowPersonalizedAds: {1}\n", canShowAds(), canShowPersonalizedAds());
    for (const auto& [key, value] : values) text += formatText("IABTCF_{0}: {1}\n", key, value);
    return text;
}

int GetInt(const std::string& key, int defaultValue) { return preferences().getInt(key, defaultValue); }

std::string GetString(const std::string& key, const std::string& defaultValue) {
    return preferences().getString(key, defaultValue);
}

}  // namespace CMPDataAccess
