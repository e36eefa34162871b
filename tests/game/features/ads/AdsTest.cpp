/*
 * Runs the ad and consent features inside a game that talks to a scripted device and a test
 * server, then checks what the player sees, how each ad promise ends and what the server or the ad
 * network was told. Answers of the device are scripted before the step that uses them, often
 * before the boot itself. An ad request returns a promise, which the fixture turns into a text so
 * that success and failure are compared alike. The consent tests end by asking the consent classes
 * or the server's copy of the user, often after a reload, to show that an answer was kept.
 */
#include <curl/curl.h>

#include "engine/device/Device.h"
#include "engine/preferences/Preferences.h"
#include "game/features/accounts/api/TemplatePaths.h"
#include "game/features/ads/service/AdvertisingServiceDummyProvider.h"
#include "game/features/rewards/api/ClaimWatchAndEarnRewardCommand.h"
#include "game/features/rewards/api/WatchAndEarnServiceApi.h"
#include "game/features/settings/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/consent/CMPDataAccess.h"
#include "game/online/consent/PersonalizedAdsConsentManager.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/models/User.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "tests/support/GameTest.h"

namespace {

using testing::Contains, testing::HasSubstr;
using enum AdResult::RESULT_CODE;

// Called by curl for each piece of the body, with the pointer set as CURLOPT_WRITEDATA in the last
// argument. Curl passes 1 as the size, so count alone is the number of bytes. Returning any other
// number than it was given would make curl abort the transfer.
std::size_t append(char* bytes, std::size_t, std::size_t count, void* page) {
    static_cast<std::string*>(page)->append(bytes, count);
    return count;
}

// Over a real socket, past the test's own network.
std::string fetch(const std::string& url) {
    std::string page;
    CURL* const request = curl_easy_init();
    curl_easy_setopt(request, CURLOPT_URL, url.c_str());
    // The star switches off any proxy the environment names, so the request goes straight to the
    // host in the address.
    curl_easy_setopt(request, CURLOPT_NOPROXY, "*");
    curl_easy_setopt(request, CURLOPT_WRITEDATA, &page);
    curl_easy_setopt(request, CURLOPT_WRITEFUNCTION, append);
    // Blocks this thread until the transfer is over, so the page has to be served by another one
    // meanwhile.
    curl_easy_perform(request);
    curl_easy_cleanup(request);
    return page;
}

class AdsTest : public GameTest {
protected:
    static AdvertisingServiceApi& ads() { return service<AdvertisingServiceApi>(); }
    // Both endings become a text: the code name if the promise resolves, the description of the
    // exception if it fails. The limit has to outlast an ad that never loads, because the service
    // ends such a request by itself and its message is what a test wants to see.
    std::string outcomeOf(const Promise<AdResult>& ad) {
        return await(
            ad.then(headless.application, [](const AdResult& result) { return std::string(result.codeName()); })
                .fail(headless.application, [](std::exception_ptr failure) { return describeFailure(failure); }),
            70 * 60);
    }
};

TEST_F(AdsTest, OnlyAWholeAdEarnsItsReward) {
    boot("veteran");
    ASSERT_TRUE(await(ads().isRewardAdReady("store")));
    const Promise<AdResult> whole = ads().showRewardAd("store");
    ASSERT_TRUE(waitToSee("An ad would play here"));
    picture("stand-in-ad");
    // Asked for while the first ad still plays. The second request fails and the first one goes on
    // to its normal end, which the next line checks.
    EXPECT_THAT(outcomeOf(ads().showInterstitialAd("break")), HasSubstr("already in flight"));
    EXPECT_EQ(outcomeOf(whole), "USER_SEEN");

    const Promise<AdResult> closed = ads().showRewardAd("store");
    // Close has to work even while the game itself has locked its input, or a player could be
    // stuck behind an ad. The lock is taken off again before the outcome is awaited.
    InputLockManager::addLock("test");
    waitAndPress("Close");
    InputLockManager::removeLock("test");
    EXPECT_EQ(outcomeOf(closed), "USER_CANCELLED");
    EXPECT_EQ(outcomeOf(ads().showInterstitialAd("break")), "USER_SEEN");
}

TEST_F(AdsTest, EveryRequestEndsAndLeavesRoomForTheNext) {
    boot("veteran");
    // The failure arrives on another thread, yet the promise must still end for the game with a
    // result and not hang.
    device().ads.fill.failNext("no fill", {.fromAnotherThread = true});
    EXPECT_EQ(outcomeOf(ads().showRewardAd("store")), "AD_ERROR");
    // Here the ad was loaded and only the playing fails. That ends as a cancelled ad, so it earns
    // nothing, while a missing fill above ends as AD_ERROR.
    device().ads.watched.failNext("no player");
    EXPECT_EQ(outcomeOf(ads().showRewardAd("store")), "USER_CANCELLED");
    // With no answer at all the promise fails instead of giving a result, hence the search in the
    // failure text.
    device().ads.fill.neverAnswerNext();
    EXPECT_THAT(outcomeOf(ads().showRewardAd("store")), HasSubstr("'store' that was not loaded"));
    reload();
    EXPECT_EQ(outcomeOf(ads().showRewardAd("store")), "USER_SEEN");
    // Counted over the whole test, reload included: the ad network is started once and then used
    // again.
    EXPECT_EQ(std::ranges::count(device().ads.calls(), "initialize"), 1);
}

TEST_F(AdsTest, AForcedAdPlaysWhereTheServerWantsItAndHoldsNobodyUp) {
    using enum WatchAndEarnServiceApi::DisplayLocation;
    boot("veteran");
    // Only h2h is switched on, so the tournament request below has nothing to show and its promise
    // is already resolved when it is returned.
    currentUser()->watchAndEarnUserData->forceAdConfig.adLocations["h2h"].display = true;
    auto& forced = service<WatchAndEarnServiceApi>();
    EXPECT_EQ(forced.displayInterstitialAdIfRequired(tournament).state(), PromiseState::resolved);

    const Promise<> ad = forced.displayInterstitialAdIfRequired(h2h);
    EXPECT_TRUE(waitToSee("An ad would play here"));
    await(ad);
    // A forced ad that can't be filled must still end its promise, as the player is waiting to go
    // on.
    device().ads.fill.failNext("no fill");
    await(forced.displayInterstitialAdIfRequired(h2h));
    settle();
    // Two requests for h2h make two claims, so the one without a fill is claimed as well.
    EXPECT_EQ(server.count<ClaimWatchAndEarnRewardCommand>(), 2);
}

TEST_F(AdsTest, WithoutANetworkNobodyWaitsForAForcedAd) {
    // Has to be scripted before the boot, which is when the ads are started.
    device().ads.start.answerNext(false);
    boot("veteran");
    currentUser()->watchAndEarnUserData->forceAdConfig.adLocations["h2h"].display = true;
    await(
        service<WatchAndEarnServiceApi>().displayInterstitialAdIfRequired(WatchAndEarnServiceApi::DisplayLocation::h2h),
        60);
    settle();
    EXPECT_EQ(server.count<ClaimWatchAndEarnRewardCommand>(), 0);
}

TEST_F(AdsTest, AVideoButtonAppearsWhenTheAdsHaveBecomeReady) {
    // The ads become ready 60 seconds late, long after the store is open. The button must then
    // turn up on the screen that is already showing, as nobody leaves it or opens it again.
    device().ads.start.answerNext(true, {.lateSeconds = 60});
    boot("veteran");
    press("Store");
    settle();
    scrollTo("Tickets");
    EXPECT_FALSE(sees("Free coins"));
    EXPECT_TRUE(waitToSee("Free coins", 4000));
}

TEST_F(AdsTest, TheTestProviderAnswersAsItIsToldOrAsItsPageChooses) {
    const auto provider = makeOwner<AdvertisingServiceDummyProvider>();
    // This answer ends the first ad only. A request made while that ad is still open is turned
    // down and doesn't change its result.
    provider->setReturn(AD_ERROR);
    const Promise<AdResult> first = provider->showRewardedAd("store", "", 0);
    EXPECT_THAT(outcomeOf(provider->showRewardedAd("store", "", 0)), HasSubstr("before previous one is done"));
    EXPECT_EQ(outcomeOf(first), "AD_ERROR");

    const Promise<AdResult> second = provider->showRewardedAd("store", "", 0);
    // Nothing was set for the second ad, so it stays open until the page is asked for with the
    // name of a result at the end of its address. That name becomes the outcome.
    EXPECT_THAT(fetch(provider->serveTestPage() + "CLICKTHROUGH"), HasSubstr("Clicked the Ad"));
    EXPECT_EQ(outcomeOf(second), "USER_CLICKED_THROUGH");
    provider->cleanup();
}

// ---- consent ----

TEST_F(AdsTest, TheLoginWaitsForTheConsentFormWhichAsksOnce) {
    // The form comes up before the first screen, so the client is started step by step and the
    // form is answered on the way.
    device().settings.askConsent = true;
    makePlayer("veteran");
    startClient();
    ASSERT_TRUE(waitToSee("May ads be chosen for you?"));
    pictureAfter(5, "stand-in-consent");
    // Looks at the last call only: while the form is open there is either none or one that begins
    // with "user", so the ads haven't just been started.
    EXPECT_TRUE(device().ads.calls().empty() || device().ads.calls().back().starts_with("user"));
    // Going back counts as a refusal, and the login goes on.
    pressBack();
    waitForFirstScreen();
    EXPECT_THAT(device().ads.calls(), Contains("consent refused"));

    // Nobody answers a form during this reload, so it gets through only if the refusal was kept.
    reload();
    PersonalizedAdsConsentManager& consent = *PersonalizedAdsConsentManager::instance();
    EXPECT_FALSE(consent.canShowPersonalizedAds());
    const Promise<> settings = consent.showConsentSettings();
    waitAndPress("Allow");
    await(settings);
    headless.run(2);
    EXPECT_TRUE(consent.canShowPersonalizedAds());
    EXPECT_THAT(device().analytics("adjust").calls(), Contains(HasSubstr(R"("ad_personalization":"1")")));
}

TEST_F(AdsTest, WhoRefusesTrackingGetsNoPersonalisedAds) {
    // The consent form is answered with yes by script, the tracking question with no by the Refuse
    // button. The refusal must win, also after the reload.
    device().tracking.asks = device().settings.askConsent = true;
    device().consentForm.choice.answerNext(true);
    makePlayer("veteran");
    startClient();
    waitAndPress("Next");
    waitAndPress("Refuse");
    waitForFirstScreen();
    reload();
    EXPECT_FALSE(PersonalizedAdsConsentManager::instance()->canShowPersonalizedAds());
}

TEST_F(AdsTest, WhereTheLawAsksForItHeAnswersBeforeHisFirstAdAndCanChangeHisMind) {
    server.settings.country = "DE";
    server.restart();
    boot("veteran");
    // Reads the server's copy of the user, so the checks prove that the answer was sent and not
    // just set in the client.
    const auto allows = [&] { return server.user(player.id).targetedAdsConsentState->allow; };
    const Promise<> answered = flow().showTargetedAdsModalIfNeeded(*currentUser());
    waitForView(TemplatePaths::TargetedAdsModal);
    pressBack();  // that is no answer
    waitAndPress("Allow");
    await(answered);
    EXPECT_EQ(allows(), true);

    reload();
    EXPECT_EQ(currentUser()->countryCodeIso2, "DE");
    // The question has been answered, so the promise is finished at once and no modal opens.
    EXPECT_FALSE(flow().showTargetedAdsModalIfNeeded(*currentUser()).isPending());
    waitAndPress("Settings");
    waitForView(TemplatePaths::SettingsScreen);
    settle();
    scrollTo("Personalised ads");
    picture("settings-ads");
    // Looked up below "Ads", so that no other toggle on the screen can be pressed by mistake.
    press(*find("Ads").findChild("Toggle"));
    waitAndPress("Turn off");
    settle();
    EXPECT_EQ(allows(), false);
}

TEST_F(AdsTest, OutsideTheGdprTheServersConsentCounts) {
    boot("veteran");
    const PersonalizedAdsConsentManager& consent = *PersonalizedAdsConsentManager::instance();
    TargetedAdsConsentState& state = *currentUser()->targetedAdsConsentState;
    // A refusal alone changes nothing here. It counts only once requiresCCPAPolicy is set too, and
    // since state is a reference into the current user, each change shows at the next question
    // without a reload.
    state = {.allow = false};
    EXPECT_TRUE(consent.canShowPersonalizedAds());
    state.requiresCCPAPolicy = true;
    EXPECT_EQ(consent.getGeoConsentPolicy(), GeoConsentPolicy::CCPA);
    EXPECT_FALSE(consent.canShowPersonalizedAds());
    state.allow = true;
    EXPECT_TRUE(consent.canShowPersonalizedAds());
}

TEST_F(AdsTest, StoredConsentIsReadByPurposeAndVendor) {
    // In these strings the character at place n stands for purpose or vendor n. The first string
    // grants only the 755th vendor; the second grants 754 others and ends one place before it.
    const std::string vendor = std::string(754, '0') + '1', tooShort(754, '1');
    // In the fourth row purposes 1, 3 and 4 have consent and 2, 7, 9 and 10 come from legitimate
    // interest. That is enough for personalised ads, but not for user data, which the third row
    // gets by consent to all ten. The fifth row lacks 3 and 4, so it may show ads but not
    // personalised ones.
    const struct {
        std::string purposes, vendors, interests, vendorInterests;
        bool ads, personalised, userData;
    } cases[] = {{"", "", "", "", false, false, false},
                 {"1111111111", tooShort, "", "", false, false, false},
                 {"1111111111", vendor, "", "", true, true, true},
                 {"1011", vendor, "0100001011", vendor, true, true, false},
                 {"1", vendor, "0100001011", vendor, true, false, false},
                 {"1111111111", "", "1111111111", vendor, false, false, false}};
    for (const auto& stored : cases) {
        // The reference points into the array, so the difference is the number of the row, counted
        // from 0, and a failure names it.
        SCOPED_TRACE(&stored - cases);
        preferences().setString("IABTCF_PurposeConsents", stored.purposes);
        preferences().setString("IABTCF_VendorConsents", stored.vendors);
        preferences().setString("IABTCF_PurposeLegitimateInterests", stored.interests);
        preferences().setString("IABTCF_VendorLegitimateInterests", stored.vendorInterests);
        EXPECT_EQ(CMPDataAccess::canShowAds(), stored.ads);
        EXPECT_EQ(CMPDataAccess::canShowPersonalizedAds(), stored.personalised);
        EXPECT_EQ(CMPDataAccess::getConsentMode().AdUserData, stored.userData);
    }
    preferences().setString("IABTCF_PublisherRestrictions3", "1");
    // After the reset the restriction written just before reads as empty.
    CMPDataAccess::reset();
    EXPECT_EQ(CMPDataAccess::GetPublisherRestrictions(3), "");
}

}  // namespace
