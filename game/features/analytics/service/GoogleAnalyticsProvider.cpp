/*
 * Sends events, purchases and user properties to the device's "google" analytics once Firebase is
 * available. Collecting starts switched off; initialize() consults the game config and starts
 * Firebase, and handleReadiness() then applies the player's stored choice. Parameters of general
 * events and profiles pass through a priority table, which turns them into texts and stops at a
 * limit. There are two separate gates: readyForEvents belongs to the provider, while the
 * collecting switch belongs to the device's analytics and is reached through static methods,
 * without an instance.
 */
#include <set>

#include "engine/data/NumberText.h"
#include "engine/data/Utf.h"
#include "engine/device/Device.h"
#include "engine/preferences/Preferences.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/analytics/service/OutsideProviders.h"
#include "game/features/analytics/service/ProviderTools.h"
#include "game/online/Current.h"
#include "game/online/consent/CMPDataAccess.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/User.h"
#include "game/online/platform/FirebaseInitializerManager.h"

namespace {

// Chooses the parameters that go out where there are more than the service takes.
struct FieldPriorityMap {
    std::size_t limit;
    std::vector<std::set<std::string>> levels;  // the most important first; names without a level come last
    // Counts only in the last round: a name that has a level goes out even if it stands here too.
    std::set<std::string> doNotInclude = {};

    AnalyticsParameters rankedAsTexts(const AnalyticsParameters& source) const {
        AnalyticsParameters chosen;
        // Runs one round more than there are levels, and that extra round takes the names without
        // a level. Within a round the order of the source decides. With a limit of 25, 22 ranked
        // names and 10 others, only the first 3 of the others get a place.
        for (std::size_t level = 0; level <= levels.size(); ++level)
            for (const auto& [name, value] : source) {
                if (chosen.size() == limit) return chosen;
                // Names chosen earlier match again in the last round, but they are set to the same
                // text under the same name and so use up no further place.
                const bool belongs =
                    level < levels.size() ? levels[level].contains(name) : !doNotInclude.contains(name);
                if (belongs) chosen.set(name, value.text());
            }
        return chosen;
    }
};

// The two levels hold 7 and 3 names, so when all of them are present 10 places remain for the
// rest.
const FieldPriorityMap userPriorityRules{
    20,
    {{"UID", "PLATFORM", "FRIEND_COUNT", "DIVISION_CURRENT", "TOTAL_TROPHIES", "WALLET_PC", "WALLET_VC"},
     {"H2H_CHALLENGE_ENTERED", "TOTAL_H2H_LOSSES", "TOTAL_H2H_WINS"}}};

const FieldPriorityMap eventPriorityRules{
    25,
    {{"REWARD_AMOUNT", "REWARD_ITEM", "REWARD_TYPE", "TIME", "CURRENCY", "PRICE", "BAG_TYPE", "WHAT", "ACTION",
      "ITEM_TYPE", "ITEM_ID", "STEP", "REVENUE"},
     {"SOURCE", "STAGE_NUMBER", "TRANSACTION_ID", "LOCAL_CURRENCY", "LOCAL_PRICE"},
     {"LOCATION_OPENED", "MESSAGE", "ERROR_CODE", "TYPE"}},
    {"PLAYER_DEVICE_NAME"}};

constexpr const char* choiceKey = "GoogleAnalyticsEnabled";

Analytics& google() { return device().analytics("google"); }

void logEvent(const std::string& name, const AnalyticsParameters& parameters = {}) {
    google().record("event " + name, asMembers(parameters));
}

// Each run of ASCII signs other than letters, digits and underscores becomes a single underscore,
// also at the ends: "Ad - Shown!" gives "Ad_Shown_". An underscore already in the name is no gap,
// so "a_ b" gives "a__b".
std::string sanitizeEventName(const std::string& name) {
    std::string clean;
    bool isInGap = false;
    // The signs are read as unsigned because std::isalnum is undefined for negative values. Bytes
    // from 0x80 up, which make up the non-ASCII letters in UTF-8, are kept whole.
    for (const unsigned char sign : name) {
        const bool isGap = !std::isalnum(sign) && sign != '_' && sign < 0x80;
        if (!isGap) clean += static_cast<char>(sign);
        if (!std::exchange(isInGap, isGap) && isGap) clean += '_';
    }
    return clean;
}

void shareConsent(const ConsentMode& mode) {
    google().configure("consent", asMembers({{"analyticsStorage", mode.AnalyticsStorage},
                                             {"adStorage", mode.AdStorage},
                                             {"adPersonalization", mode.AdPersonalization},
                                             {"adUserData", mode.AdUserData}}));
}

}  // namespace

// The consent handler is registered here and not in initialize(), so consent changes are passed on
// even where the config disables this provider.
GoogleAnalyticsProvider::GoogleAnalyticsProvider() : AnalyticsProvider("GoogleAnalyticsProvider") {
    setGoogleAnalyticsEnabled(false);
    followConsentMode(*this, shareConsent);
}

void GoogleAnalyticsProvider::setGoogleAnalyticsEnabled(bool enabled) { google().setCollecting(enabled); }
void GoogleAnalyticsProvider::choose(bool enabled) {
    // Saved at once, because handleReadiness() reads this key in later runs to restore the choice.
    preferences().setInt(choiceKey, enabled);
    preferences().save();
    setGoogleAnalyticsEnabled(enabled);
}
bool GoogleAnalyticsProvider::isGoogleAnalyticsEnabled() { return google().isCollecting(); }

void GoogleAnalyticsProvider::initialize() {
    setGoogleAnalyticsEnabled(false);
    const auto data = currentGameData();
    // Missing game data or a missing config counts as disabled. Firebase is then not started from
    // here, and readyForEvents isn't touched.
    if (!data || !data->analyticsClientConfig || data->analyticsClientConfig->googleAnalyticsDisabled)
        return logInfo("GoogleAnalyticsProvider: Disabled. in config");
    FirebaseInitializerManager::initFirebase().done(
        *this, [this](bool isAvailable) { handleReadiness(isAvailable); },
        [](std::exception_ptr failure) {
            logError("GoogleAnalyticsProvider: Firebase init threw exception: " + describeFailure(failure));
        });
}

void GoogleAnalyticsProvider::handleReadiness(bool isAvailable) {
    readyForEvents = isAvailable;
    // Without a stored choice collecting is on. A player who has opted out still leaves
    // readyForEvents true, so a later choose(true) only has to flip the switch.
    setGoogleAnalyticsEnabled(isAvailable && preferences().getInt(choiceKey, true));
    if (isAvailable)
        return logInfo("GoogleAnalyticsProvider: FirebaseApp initialized and ready for events (app:local)");
    logError(
        "GoogleAnalyticsProvider: Could not resolve all Firebase dependencies: Unavailable. events will not fire!");
}

void GoogleAnalyticsProvider::handleUserLogin(const std::shared_ptr<User>& user) {
    if (user) logEvent("login");
}

void GoogleAnalyticsProvider::send(GeneralAnalyticsEvent& event) {
    constexpr std::size_t longestText = 100;
    AnalyticsParameters parameters = eventPriorityRules.rankedAsTexts(event.getDictionary());
    for (auto& [name, value] : parameters) value = std::string(utf16Prefix(value.text(), longestText));
    if (event.eventName != "ad-impression-revenue") return logEvent(sanitizeEventName(event.eventName), parameters);
    // The ranking has made the amount a text, and here it becomes a number again: "0.015" is sent
    // as 0.015. A text that doesn't parse throws before anything is logged.
    if (AnalyticsValue* const value = parameters.find("value")) {
        double revenue = 0;
        if (!parseNumber(value->text(), revenue)) throw Exception("An ad's revenue is no number: " + value->text());
        *value = revenue;
    }
    logEvent("ad_impression", parameters);
}

void GoogleAnalyticsProvider::send(AdAnalyticsEvent& event) { logEvent(event.eventName); }

void GoogleAnalyticsProvider::send(SpendAnalyticsEvent& event) {
    // With collecting off, or with the id or currency missing, purchaseOf() has already reported
    // the failure, so the method can leave quietly.
    const auto purchase = purchaseOf(event, isGoogleAnalyticsEnabled(), "firebase-tracking-failure");
    if (!purchase) return;
    const std::string price = toText(event.spendValue);
    analyticsService().sendPurchaseFlowEvent(
        "firebase-revenue",
        {{"CURRENCY", purchase->currency}, {"TRANSACTION_ID", purchase->transactionId}, {"REVENUE", price}});
    logEvent("purchase",
             {{"transaction_id", purchase->transactionId}, {"currency", purchase->currency}, {"value", price}});
}

bool GoogleAnalyticsProvider::updateUserProfile(const User& user, const AnalyticsParameters& details) {
    // The switch is checked here as well, since the player can turn collecting off after the
    // provider became ready. False tells the caller that nothing was recorded.
    if (!isGoogleAnalyticsEnabled()) {
        logError("GoogleAnalyticsProvider: updateUserProfile called without GoogleAnalytics enabled");
        return false;
    }
    google().record("userId", asMembers({{"id", user.id}}));
    google().record("userProperties", asMembers(userPriorityRules.rankedAsTexts(details)));
    return true;
}
