/*
 * Plays the part of an ad network without showing an ad. A request is kept as a pending promise,
 * which is settled either by a three-second timer with the preset result or earlier by a click on
 * the local page. The page's handler may run on another thread, so it only leaves the choice under
 * the mutex, and a routine that looks once a frame settles the promise. Apart from that, ads can
 * be made to come and go to exercise the status event.
 */
#include "game/features/ads/service/AdvertisingServiceDummyProvider.h"

#include "engine/async/Wait.h"
#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/net/WebServer.h"
#include "game/core/errors/Rejected.h"

namespace {

using enum AdResult::RESULT_CODE;

struct Choice {
    const char *word, *button, *answer;
    AdResult::RESULT_CODE code;
};
// The word is both the link on the page and what the handler looks for in the target, so no word
// may contain another.
constexpr Choice choices[] = {{"CANCEL", "CANCEL AD", "Cancelled the Ad", USER_CANCELLED},
                              {"WATCH", "WATCH WHOLE AD", "Viewed the Ad", USER_SEEN},
                              {"CLICKTHROUGH", "CLICKED THROUGH AD", "Clicked the Ad", USER_CLICKED_THROUGH},
                              {"ERROR", "AD SERVICE ERROR", "Ad service returns an error.", AD_ERROR}};

Promise<AdResult> refusal(const std::string& why) {
    const std::string text = "AdvertisingServiceDummyProvider: " + why;
    logError(text);
    return rejectedWith<AdResult>(text);
}

std::string chooserPage() {
    std::string page = "<p>Click on an advertising result.</p>";
    for (const Choice& choice : choices)
        page += std::string("<a href=\"/") + choice.word + "\"><button>" + choice.button + "</button></a> ";
    return page;
}

std::string withoutTags(std::string text) {
    // Without '<' an id can't open a tag in the page: "<b>gem" becomes "b>gem".
    std::erase(text, '<');
    return text;
}

}  // namespace

Promise<AdResult> AdvertisingServiceDummyProvider::showRewardedAd(const std::string& placement,
                                                                  const std::string& rewardId, int) {
    {
        // The page's handler reads the id, perhaps on another thread.
        const std::lock_guard lock(mutex);
        potentialRewardId = rewardId;
    }
    if (!adsAvailable) return refusal("showRewardAd - Ads arent available yet, you cant call this!");
    if (currentResult && currentResult->isPending())
        return refusal("Trying to start a new rewarded ad before previous one is done");
    placementName = placement;
    answerLater(currentResult.emplace(), placement).forget();
    return *currentResult;
}

Task<> AdvertisingServiceDummyProvider::answerLater(Promise<AdResult> result, std::string placement) {
    co_await seconds(3, TimeKind::unscaled, lifeToken());
    // Settles the promise it was started with, not currentResult, which may belong to a later ad
    // by now.
    result.resolve(resultOf(resultCode, placement));
    // If the page answered the first ad after one second and another began at two, the pending one
    // found here is kept.
    if (currentResult && !currentResult->isPending()) currentResult.reset();  // its result holds this provider
}

void AdvertisingServiceDummyProvider::cleanup() {
    stopCallbacks();
    webServer.reset();
    currentResult.reset();
    endLife();
}

bool AdvertisingServiceDummyProvider::setAdsAvailable(bool available) {
    const bool before = std::exchange(adsAvailable, available);
    // Raised even when the value stays the same.
    statusChanged.raise();
    return before;
}

void AdvertisingServiceDummyProvider::makeCallbacks() {
    // While toggling is set, a further call starts no second loop.
    if (!toggling) toggle(toggling.emplace().token()).forget();
}

void AdvertisingServiceDummyProvider::stopCallbacks() {
    if (toggling) toggling->cancel();
    toggling.reset();
}

Task<> AdvertisingServiceDummyProvider::toggle(CancellationToken token) {
    for (;;) {
        // Cancelling the token ends this wait, and with it the endless loop.
        co_await seconds(20, TimeKind::scaled, token);
        setAdsAvailable(!adsAvailable);
    }
}

// ---- the page ----

std::string AdvertisingServiceDummyProvider::serveTestPage() {
    if (!webServer) {
        // Port 0 lets the system pick a free port, so the address must be asked of the server.
        // Later calls reuse the server.
        webServer = std::make_shared<WebServer>(
            "http://127.0.0.1:0/", [this](const std::string& target) { return advertisingHandler(target); });
        webServer->Run();
        webParseRoutine().forget();
    }
    return webServer->prefix();
}

std::string AdvertisingServiceDummyProvider::advertisingHandler(const std::string& target) {
    const std::lock_guard lock(mutex);
    for (const Choice& choice : choices) {
        // A choice that hasn't been picked up yet blocks further ones; such a click just gets the
        // chooser again.
        if (incomingResult || target.find(choice.word) == std::string::npos) continue;
        incomingResult = choice.code;
        const std::string reward =
            choice.code == USER_SEEN ? "<p>Will receive " + withoutTags(potentialRewardId) + "</p>" : "";
        return std::string("<p>") + choice.answer + "</p>" + reward + "<p>Close This Window</p>";
    }
    return chooserPage();
}

Task<> AdvertisingServiceDummyProvider::webParseRoutine() {
    for (;;) {
        co_await nextFrame(lifeToken());
        std::unique_lock lock(mutex);
        const std::optional<AdResult::RESULT_CODE> chosen = std::exchange(incomingResult, std::nullopt);
        // Unlocked before the promise is settled, since a listener that starts the next ad would
        // need the mutex in showRewardedAd.
        lock.unlock();
        // currentResult is emptied before the promise resolves, so a new ad can be accepted from
        // then on. A choice made while no ad is waiting is dropped.
        if (chosen && currentResult)
            std::exchange(currentResult, std::nullopt)->resolve(resultOf(*chosen, placementName));
    }
}
