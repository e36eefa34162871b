/*
 * Loads and shows AppLovin ads, one request at a time. The network is started by the first consent
 * event, not by the first request. A request is loaded, shown and waited for in one coroutine,
 * while the network's news arrives separately in handleNews, which settles the request's two
 * promises: loaded, then closed. A timer runs beside the load and rejects it after a minute.
 * inFlight links these parts and is cleared when the request ends, well or badly.
 */
#include "game/features/ads/service/AppLovinMaxProvider.h"

#include "engine/async/Wait.h"
#include "engine/data/NumberText.h"
#include "engine/device/Device.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/sound/SoundManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/consent/PersonalizedAdsConsentManager.h"
#include "game/online/models/User.h"

namespace {

constexpr float loadTimeOutSeconds = 60, closingSeconds = 0.25f;

struct KindWords {
    const char *adType, *inMessages, *request;
};
// adType goes into the analytics; the other two appear only in logs and error texts.
KindWords wordsFor(AdKind kind) {
    return kind == AdKind::rewarded ? KindWords{"RewardedAd", "Rewarded ad", "showRewardedAd"}
                                    : KindWords{"InterstitialAd", "Interstitial Ad", "Interstitial"};
}

const std::string& adUnitOf(AdKind kind) {
    return kind == AdKind::rewarded ? device().settings.rewardedAdUnitId : device().settings.interstitialAdUnitId;
}

// Gives the exception instead of throwing it, so that it can reject a promise or be rethrown. E
// matters: load treats a NonFatalException from the loaded promise in its own way.
template<class E>
std::exception_ptr loggedFailure(const std::string& text) {
    logError("AppLovinMaxProvider: " + text);
    return std::make_exception_ptr(E("AppLovinMaxProvider: " + text));
}

// The invariant culture keeps the decimal point on every device, so 60 gives "60.00".
std::string withTwoDecimals(double number) { return formatNumber(number, "N2", Culture::invariant()); }

// Does nothing when there is no sound manager. Each muting needs its restoring call afterwards.
void setGameMuted(bool isMuted) {
    SoundManager* const sound = SoundManager::instance();
    if (!sound) return;
    isMuted ? sound->muteMusic() : sound->restoreMutedMusic();
    isMuted ? sound->muteSFX() : sound->restoreMutedSFX();
}

void sendAdImpressionAnalytic(const AdNews& news) {
    postAnalytics(AnalyticsName::AD_IMPRESSION_REVENUE, {{"providerName", news.networkName},
                                                         {"ad_unit", news.adUnitId},
                                                         {"AdType", wordsFor(news.kind).adType},
                                                         {"ad_platform", "applovin"},
                                                         {"ad_source", news.networkName},
                                                         {"ad_format", wordsFor(news.kind).adType},
                                                         {"currency", "USD"},
                                                         {"value", toText(news.revenue)}});
}

}  // namespace

// ---- the network's start ----

std::shared_ptr<AppLovinMaxProvider> AppLovinMaxProvider::setUpInstance() {
    static PerRun<std::shared_ptr<AppLovinMaxProvider>> instance;
    // The instance is made once and reused, but the subscriptions below are made at each call, so
    // they return after cleanup has dropped them.
    if (!*instance) *instance = makeOwner<AppLovinMaxProvider>();
    AppLovinMaxProvider& self = **instance;
    EventHub::instance()->subscribe<TavUserLoginEvent>(
        self, [](const auto& event) { device().ads.setUserId(event.user->id); });
    EventHub::instance()->subscribe<PersonalizedAdsConsentUpdatedEvent>(self, [&self](const auto& event) {
        // exchange gives the old value, so only the first consent event starts the network.
        if (!std::exchange(self.maxSdkInitialized, true)) self.initMaxSdk(event.consent);
    });
    return *instance;
}

void AppLovinMaxProvider::initMaxSdk(bool consent) {
    // Consent and the news handler are in place before the start, so the network begins with the
    // player's choice and no early news is missed.
    setConsent(consent);
    device().ads.onNews.add(*this, [this](const AdNews& news) { handleNews(news); });
    device().ads.initialize().done(
        *this,
        [this](bool hasWorked) {
            // Stays empty until the start has completed, and also if it threw; false means that it
            // completed without success.
            hasInitializedWell = hasWorked;
            logInfo(formatText("AppLovinMaxProvider: OnSdkInitializedEvent completed. IsSuccessfullyInitialized={0}",
                               hasWorked));
            statusChanged.raise();
        },
        [](std::exception_ptr failure) {
            logError("AppLovinMaxProvider: Exception occured trying to initialize MAds ex:" + describeFailure(failure));
        });
}

void AppLovinMaxProvider::setConsent(bool allowed) {
    logInfo(formatText("AppLovinMaxProvider. SetConsent {0}", allowed));
    device().ads.setUserConsent(allowed);
}

void AppLovinMaxProvider::cleanup() {
    // The hub may already be gone by now.
    if (EventHub* const hub = EventHub::instance()) hub->unsubscribe(*this);
    // Makes a load that is still waiting fail, and so the caller's promise too.
    if (inFlight) inFlight->loaded.reject(std::make_exception_ptr(NonFatalException("AppLovinMaxProvider: cleanup")));
}

Promise<bool> AppLovinMaxProvider::isRewardAdAvailable(const std::string&) {
    // Tests whether there is an outcome at all, not whether it was good: after an unsuccessful
    // start nothing is logged, and the answer is simply false.
    if (!hasInitializedWell) logError("AppLovinMaxProvider: isRewardAdAvailable: sdkConfiguration is null!");
    return Promise<bool>::resolved(hasInitializedWell.value_or(false));
}

// ---- a request ----

Promise<AdResult> AppLovinMaxProvider::showRewardedAd(const std::string& placement, const std::string& rewardId,
                                                      int rewardAmount) {
    return show({AdKind::rewarded, placement, rewardId, rewardAmount});
}

Promise<AdResult> AppLovinMaxProvider::showInterstitialAd(const std::string& placement, const std::string& rewardId,
                                                          int rewardAmount) {
    return show({AdKind::interstitial, placement, rewardId, rewardAmount});
}

Promise<AdResult> AppLovinMaxProvider::show(Request request) {
    // A second request is rejected at once and leaves the running one untouched.
    if (inFlight)
        return Promise<AdResult>::rejected(
            loggedFailure<Exception>(formatText("{0} already in flight so bailing. placementName={1}",
                                                wordsFor(request.kind).request, request.placementName)));
    // Shared, because the load timer may hold the request long after inFlight has let it go.
    inFlight = std::make_shared<Request>(std::move(request));
    // Runs on success and on failure; without it one failed ad would block all later ones.
    return run(inFlight).toPromise().finally(*this, [this] { inFlight.reset(); });
}

Task<AdResult> AppLovinMaxProvider::run(std::shared_ptr<Request> request) {
    using enum AdResult::RESULT_CODE;
    // A load that the network reports as failed ends as a normal result with AD_ERROR, while a
    // time-out or an ad that isn't ready comes out as a rejection.
    if (!co_await load(request)) co_return resultOf(AD_ERROR, "unknown");
    // Only now, so the game keeps its sound during a load that may take up to a minute.
    setGameMuted(true);
    device().ads.show(request->kind, adUnitOf(request->kind));
    co_await request->closed;
    setGameMuted(false);
    co_await seconds(closingSeconds, TimeKind::unscaled);  // the reward may be told after the close
    if (request->wasSeen && request->kind == AdKind::rewarded)
        logInfo(formatText("AppLovinMaxProvider: EventReport.RewardedVideosRewardAttribution currency={0} amount={1}",
                           request->rewardId, request->rewardAmount));
    // wasSeen is read after the wait, so a reward told 0.1 seconds after the close, within the
    // 0.25, still gives USER_SEEN.
    co_return resultOf(request->wasSeen ? USER_SEEN : USER_CANCELLED, "unknown");
}

Task<bool> AppLovinMaxProvider::load(std::shared_ptr<Request> request) {
    const KindWords words = wordsFor(request->kind);
    // The reference stays valid across the waits, as the coroutine holds its own share of the
    // request.
    const std::string& placement = request->placementName;
    const Instant start = TimeUtil::now();
    if (request->kind == AdKind::rewarded)
        postAnalytics("AD_LOAD_START", {{"adType", words.adType}, {"placementName", placement}});
    // Not awaited, since it has to run beside the load.
    limitLoad(request).forget();
    device().ads.load(request->kind, adUnitOf(request->kind));
    try {
        if (!co_await request->loaded) co_return false;
    } catch (const NonFatalException&) {
        // Time-out and cleanup both reject with NonFatalException; the caller gets a plain
        // Exception for either.
        std::rethrow_exception(loggedFailure<Exception>(
            formatText("attempted to show {0} placement '{1}' that was not loaded", words.inMessages, placement)));
    }
    // The network may report a load and yet have nothing to show, so it is asked again just before
    // the ad is shown.
    if (!device().ads.isReady(request->kind))
        std::rethrow_exception(loggedFailure<NonFatalException>(
            formatText("{0} Placement '{1}' is not ready to show. rejecting! loadResult=True placement.IsReady=False",
                       words.inMessages, placement)));
    const std::string loadTime = withTwoDecimals((TimeUtil::now() - start).totalSeconds());
    postAnalytics("AD_LOAD_TIME", {{"adType", words.adType}, {"placementName", placement}, {"loadTime", loadTime}});
    co_return true;
}

Task<> AppLovinMaxProvider::limitLoad(std::shared_ptr<Request> request) {
    co_await seconds(loadTimeOutSeconds, TimeKind::unscaled);
    // The timer isn't stopped when a load ends; it wakes and finds its own request settled. An ad
    // that took 2 seconds to load thus gets no time-out event at 60, even if another request is
    // running by then.
    if (!request->loaded.isPending()) co_return;
    const char* const adType = wordsFor(request->kind).adType;
    request->loaded.reject(loggedFailure<NonFatalException>(
        formatText("{0} ad Placement '{1}' timed out and did not load. rejecting!", adType, request->placementName)));
    postAnalytics("AD_LOAD_TIMED_OUT", {{"adType", adType},
                                        {"placementName", request->placementName},
                                        {"timeout", withTwoDecimals(loadTimeOutSeconds)}});
}

void AppLovinMaxProvider::handleNews(const AdNews& news) {
    using enum AdNews::What;
    const bool isRewarded = news.kind == AdKind::rewarded;
    // A rewarded ad is counted when its revenue is paid, an interstitial when it is displayed.
    // This comes before the check for a request, so the impression is sent even if none is
    // waiting.
    if (news.what == (isRewarded ? revenuePaid : displayed)) sendAdImpressionAnalytic(news);
    // A local share keeps the request alive, even if settling its promises leads to inFlight being
    // cleared.
    const std::shared_ptr<Request> request = inFlight;
    // News of the other kind must not settle this request.
    if (!request || request->kind != news.kind) return;
    if (news.what == loadFailed)
        logError(formatText("AppLovinMaxProvider: {0} Ad failed to load. Message={1}",
                            isRewarded ? "Rewarded" : "Interstitial", news.message));
    // Resolves with false on a failed load, which load passes on without an exception.
    if (news.what == loaded || news.what == loadFailed) request->loaded.resolve(news.what == loaded);
    // Being displayed is enough for an interstitial; a rewarded ad counts as seen only once the
    // reward is granted.
    if (news.what == (isRewarded ? rewarded : displayed)) request->wasSeen = true;
    if (news.what == displayFailed) {
        logError(formatText("AppLovinMaxProvider: {0} ad failed to show.", isRewarded ? "Rewarded" : "interstitial"));
        request->wasSeen = false;
    }
    // A failed display must close the request too: run waits for this without a time limit, with
    // the game muted.
    if (news.what == hidden || news.what == displayFailed) request->closed.resolve();
}
