/*
 * Passes chosen game events, purchases, ad revenue and consent on to the Adjust SDK, and brings
 * the install's attribution back to the user's data. initialize() reads the game config and,
 * unless that disables Adjust, starts the SDK and opens the event queue of the base class. Events
 * then arrive through the send() overloads and leave through track(), which swaps a type for its
 * token. Attribution and login can come in either order; both end in
 * updateAttributionDataIfRequired(), which compares with the stored data once it has the two.
 */
#include <cmath>
#include <map>

#include "engine/app/Application.h"
#include "engine/data/NumberText.h"
#include "engine/device/Device.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/analytics/service/OutsideProviders.h"
#include "game/features/analytics/service/ProviderTools.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/consent/CMPDataAccess.h"
#include "game/online/debug/DebugServiceApi.h"
#include "game/online/links/DeepLinkingService.h"
#include "game/online/models/AttributionData.h"
#include "game/online/models/GlobalGameData.h"

namespace {

// The settings hold a token for each type, and one for "revenue".
const std::map<std::string, const char*> eventTypes{{"first-facebook-login", "facebook_login_enabled"},
                                                    {"first-purchase", "first_time_purchase"},
                                                    {"ftue-complete", "ftue_completed"},
                                                    {"entered-8ball-x", "entered_8ball_5"},
                                                    {"entered-fastbreak-x", "entered_fastbreak_5"},
                                                    {"entered-solo-x", "entered_solo_10"},
                                                    {"entered-battle-x", "entered_battle_15"},
                                                    {"purchase-flow-d1", "purchase_flow_d1"},
                                                    {"entered-h2h-x-d1", "entered_h2h_8_d1"},
                                                    {"entered-h2h-x", "entered_h2h_8"},
                                                    {"entered-tournaments-x", "entered_tournament_4"},
                                                    {"entered-tournaments-x-d1", "entered_tournament_d1"},
                                                    {"collect-mission-d1", "mission_collect_d1"},
                                                    {"ad-impression-revenue", "ad_view_revenue"},
                                                    {"purchase-iap-usd-a", "purchase_iap_usd_a"},
                                                    {"purchase-iap-usd-b", "purchase_iap_usd_b"},
                                                    {"purchase-iap-usd-c", "purchase_iap_usd_c"},
                                                    {"claim-bag-rewards-x", "claim_bag_rewards_4"},
                                                    {"view-store-item-x", "view_store_items_4"}};

Analytics& adjust() { return device().analytics("adjust"); }

// The two choices of the user travel as the texts "1" and "0", not as booleans, while the region
// flag is fixed at "1".
void shareConsent(const ConsentMode& mode) {
    adjust().record("partnerSharing", asMembers({{"partner", "google_dma"},
                                                 {"eea", "1"},
                                                 {"ad_personalization", mode.AdPersonalization ? "1" : "0"},
                                                 {"ad_user_data", mode.AdUserData ? "1" : "0"}}));
}

// The revenue comes as text in "value". A missing value becomes an empty text, so it ends in the
// same error as an unreadable one and no revenue is recorded.
void sendAdRevenue(const GeneralAnalyticsEvent& event) {
    double revenue = 0;
    if (!parseNumber(event.getValue<std::string>("value").value_or(""), revenue))
        return logError("AdjustAnalyticsProvider: Failed to send Adjust.trackAdRevenue event. ex: it has no value");
    adjust().record("adRevenue", asMembers({{"source", "applovin_max_sdk"},
                                            {"revenue", revenue},
                                            {"currency", event.getValue<std::string>("currency")},
                                            {"network", event.getValue<std::string>("providerName")},
                                            {"unit", event.getValue<std::string>("ad_unit")}}));
}

void deferredDeepLinkCB(const std::string& url) {
    logInfo("AdjustAnalyticsProvider: deferredDeepLinkCB calling setDeepLinkMaybeWayTooEarly");  // links hold tokens
    DeepLinkingService::setDeepLinkMaybeWayTooEarly(url);
}

}  // namespace

// Consent is followed from construction on, without waiting for initialize().
AdjustAnalyticsProvider::AdjustAnalyticsProvider() : AnalyticsProvider("AdjustAnalyticsProvider") {
    followConsentMode(*this, shareConsent);
}

void AdjustAnalyticsProvider::initialize() {
    const auto data = currentGameData();
    // Missing game data or a missing analytics config counts as disabled, just like the explicit
    // switch.
    isEnabled = data && data->analyticsClientConfig && !data->analyticsClientConfig->adjustDisabled;
    adjust().setCollecting(isEnabled);
    // Leaves readyForEvents false, so the base class keeps queueing up to its limit and sends
    // nothing.
    if (!isEnabled) return logInfo("Adjust: Disabled. in config");

    logInfo("Initializing Adjust SDK");
    const Settings& settings = device().settings;
    // The app token depends on the platform: iOS has its own, and other platforms share the second
    // one.
    adjust().start(
        application().facts.platform == PlatformKind::ios ? settings.adjustAppTokenIOS : settings.adjustAppToken,
        asMembers({{"environment", "production"}}));
    adjust().onDeferredLink.add(*this, deferredDeepLinkCB);
    adjust().onAttributionChanged.add(*this, [this](const InstallAttribution& changed) {
        takeAttribution(changed, "Adjust.AttributionChangedDelegate");
    });
    // Events needn't wait for the attribution, which is only asked for in the next step and may
    // arrive later or change again.
    readyForEvents = true;
    adjust().getAttribution().done(*this, [this](const InstallAttribution& current) {
        takeAttribution(current, "Initial Adjust.GetAttribution fetch");
    });
}

// The user is kept for the "UID" of later events and for the country in the attribution data.
void AdjustAnalyticsProvider::handleUserLogin(const std::shared_ptr<User>& loggedIn) {
    user = loggedIn;
    updateAttributionDataIfRequired();
}

void AdjustAnalyticsProvider::cleanup() {
    // The base class sends what is still queued, so this must come before the SDK is told to stop.
    AnalyticsProvider::cleanup();
    if (isEnabled) adjust().record("disable");
}

// ---- attribution ----

void AdjustAnalyticsProvider::takeAttribution(const InstallAttribution& attribution, const std::string& debugString) {
    // A later attribution replaces the earlier one, and the id is read again along with it. Both
    // the listener and the first fetch come through here.
    attributionData = attribution;
    adjustADID = OnlineCore::localId("adjust");
    logInfo(
        formatText("{0}: results => Adgroup='{1}' ClickLabel='{2}' FbInstallReferrer={3} Network='{4}' "
                   "TrackerName='{5}'",
                   debugString, attribution.adgroup, attribution.clickLabel, attribution.fbInstallReferrer,
                   attribution.network, attribution.trackerName));
    updateAttributionDataIfRequired();
}

// Once for each login.
void AdjustAnalyticsProvider::updateAttributionDataIfRequired() {
    // The order of the tests matters: the flag is set only when user and attribution are both
    // there. A login that comes before the attribution therefore doesn't use up the comparison;
    // the attribution then triggers it. Once the flag is set, calls end here.
    if (!user || !attributionData || std::exchange(hasComparedAttribution, true)) return;
    // Combines the campaign from the attribution with the country from the user. The user must
    // have attribution data to compare with.
    const AttributionData fresh{attributionData->campaign, user->countryCodeIso2};
    // Equal data saves the call to the server. Otherwise the user's own copy is changed first and
    // then sent.
    if (fresh == *user->attributionData) return;
    *user->attributionData = fresh;
    service<UserServiceApi>().updateAttributionData(fresh).done();
}

// Adds what is known of the install to an event, under keys with a common prefix: a campaign
// "spring" becomes ADJUST_MP_CAMPAIGN = "spring". Empty texts are left out, and before the first
// attribution nothing is added.
void AdjustAnalyticsProvider::addAdjustAttributionParams(AnalyticsEvent& event) const {
    if (!attributionData) return;
    const auto add = [&](const std::string& key, const std::string& text) {
        if (!text.empty()) event.addIfMissing("ADJUST_MP_" + key, text);
    };
    add("TRACKER_NAME", attributionData->trackerName);
    add("NETWORK", attributionData->network);
    add("CAMPAIGN", attributionData->campaign);
    add("ADGROUP", attributionData->adgroup);
    add("CREATIVE", attributionData->creative);
    add("CLICK_LABEL", attributionData->clickLabel);
    add("IDFA", device().tracking.advertisingId);
    add("ADID", adjustADID);
    add("FB_INSTALL_REFERRER", attributionData->fbInstallReferrer);
    // A missing cost counts as 0. Type and currency say nothing without an amount, so they are
    // skipped along with it.
    if (attributionData->costAmount.value_or(0) <= 0) return;
    event.addIfMissing("ADJUST_MP_COST_AMOUNT", attributionData->costAmount);
    add("COST_TYPE", attributionData->costType);
    add("COST_CURRENCY", attributionData->costCurrency);
}

// ---- events ----

void AdjustAnalyticsProvider::track(const char* eventType, JsonValue::Members details) const {
    // A type without a token in the settings is recorded under its own name. The event goes to the
    // front of the details, and the user's id to the end if somebody has logged in.
    const std::string* const token = device().settings.adjustEventTokens.find(eventType);
    details.emplace(details.begin(), "event", JsonValue(token ? *token : eventType));
    if (user) details.emplace_back("UID", JsonValue(user->id));
    adjust().record("track", std::move(details));
}

void AdjustAnalyticsProvider::send(GeneralAnalyticsEvent& event) {
    // The table is also the filter: an event whose name isn't in it is dropped. For example
    // "entered-h2h-x" becomes "entered_h2h_8", and track() looks up the token for that.
    const auto type = eventTypes.find(event.eventName);
    if (type == eventTypes.end()) return;
    track(type->second);
    // An ad impression is recorded twice, as a plain event above and here with its amount, network
    // and currency.
    if (event.eventName == "ad-impression-revenue") sendAdRevenue(event);
}

void AdjustAnalyticsProvider::send(SpendAnalyticsEvent& event) {
    const std::optional<TrackedPurchase> purchase =
        purchaseOf(event, isEnabled, AnalyticsName::ADJUST_TRACKING_FAILURE);
    // Without a purchase from purchaseOf() neither the SDK nor our own analytics hear of a
    // revenue.
    if (!purchase) return;
    // Rounds to whole cents. In the default rounding mode 0.125 gives 12.5, then 12 and so 0.12,
    // while 0.375 gives 37.5, then 38 and so 0.38.
    const double amount = std::nearbyint(double{event.spendValue} * 100) / 100;  // halves to even
    // This second event carries the purchase's parameters together with the rounded revenue. It is
    // used for the log and for the purchase-flow event below, and isn't posted itself.
    GeneralAnalyticsEvent copy(nullptr, AnalyticsName::ADJUST_TRACK, event.getDictionary());
    copy.addIfMissing(AnalyticsKey::REVENUE, toText(amount));
    DebugServiceApi::logInfo("adjust-track -> " + copy.getSimpleString());
    track(
        "revenue",
        asMembers({{"revenue", amount}, {"currency", purchase->currency}, {"transactionId", purchase->transactionId}}));
    // Reports the purchase as an event of our own while the base class is still sending its queue,
    // so posting may lead back into this provider.
    analyticsService().sendPurchaseFlowEvent(AnalyticsName::ADJUST_REVENUE, copy.getDictionary());
}
