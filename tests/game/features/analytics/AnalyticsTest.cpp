/*
 * Posts analytics events, crash reports and app exits and checks what comes out at the far end.
 * Events go through the analytics service to several providers, each of which gets ready in its
 * own time and records its calls on the scripted device. The tests therefore let the game run for
 * a while between posting and looking, and read the calls back by provider and by how they begin.
 * The crash and exit tests at the end need no logged-in player and use the plain headless fixture.
 */
#include "engine/device/Device.h"
#include "engine/preferences/Preferences.h"
#include "game/core/errors/AppExitInfo.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/analytics/service/AnalyticsProvider.h"
#include "game/online/models/User.h"
#include "tests/support/GameTest.h"

namespace {

using testing::AllOf, testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::Not;

class AnalyticsTest : public GameTest {
protected:
    // Mixpanel is the slow one: in the first test it has nothing after 3 and has its events after
    // 10 more, which makes 13. Tests that expect an event to arrive at once have to start from
    // here.
    void bootUntilAllAreReady() {
        boot("veteran");
        headless.run(13);
    }
    // Works on a copy and keeps the order of the calls, so ElementsAre on the result checks both
    // their order and that there are no others with this beginning.
    static std::vector<std::string> callsOf(const std::string& provider, const std::string& beginning) {
        std::vector<std::string> calls = device().analytics(provider).calls();
        std::erase_if(calls, [&](const std::string& call) { return !call.starts_with(beginning); });
        return calls;
    }
    static AnalyticsServiceApi& analytics() { return service<AnalyticsServiceApi>(); }
};

TEST_F(AnalyticsTest, WhatIsPostedBeforeTheLoginGoesOutInOrderThoughOneProviderFails) {
    // Adjust is the provider that fails in this test, so this has to be set before the client
    // starts. The other providers must get their events all the same.
    device().settings.adjustAppToken = "";
    makePlayer("veteran");
    startClient();
    waitUntil("the service is there", [] { return ServiceLocator::safeGetService<AnalyticsServiceApi>(); });
    // The parameter without a value is left out of the event, and the caller's own SESSION_ID is
    // not replaced.
    postAnalytics("early-one", {{"SESSION_ID", "mine"}, {"ABSENT", std::optional<int>()}});
    postAnalytics("early-two");
    waitForFirstScreen();
    headless.run(3);
    // Dashes in an event's name become underscores for Google, while Mixpanel gets the name as it
    // was posted.
    EXPECT_THAT(callsOf("google", "event early"), ElementsAre(HasSubstr("early_one"), HasSubstr("early_two")));
    EXPECT_THAT(callsOf("mixpanel", "track"), IsEmpty());
    headless.run(10);
    EXPECT_THAT(
        callsOf("mixpanel", "track early-one"),
        ElementsAre(AllOf(HasSubstr(R"("SESSION_ID":"mine")"), HasSubstr(player.id), Not(HasSubstr("ABSENT")))));
    EXPECT_THAT(callsOf("mixpanel", "track login"), ElementsAre(HasSubstr(R"("LOGIN_SOURCE":"guest")")));
    EXPECT_EQ(callsOf("mixpanel", "track new-user").size(), 1);
    EXPECT_THAT(callsOf("mixpanel", "people.set"), Contains(HasSubstr("$onesignal_user_id")));
    EXPECT_THAT(callsOf("adjust", ""), Not(Contains(HasSubstr("track"))));
}

TEST_F(AnalyticsTest, APurchaseReachesEveryProviderAtOnceAndOnlyOnce) {
    bootUntilAllAreReady();
    // The calls are checked with no run in between, so a purchase may not wait in a queue. Adjust
    // is sent 0.12, cut to two places, and Google the full 0.125.
    analytics().postSpendEventWithDefaultUser(0.125f, {{"TRANSACTION_ID", "t1"}, {"CURRENCY", "USD"}});
    EXPECT_THAT(callsOf("adjust", "track"), ElementsAre(HasSubstr(R"("revenue":0.12,)")));
    EXPECT_THAT(callsOf("google", "event purchase "), ElementsAre(HasSubstr(R"("value":"0.125")")));
    EXPECT_THAT(callsOf("mixpanel", "track SpendEvent"), ElementsAre(HasSubstr(R"("ADJUST_MP_NETWORK":"Organic")")));

    // No TRANSACTION_ID this time, and the two tracking failures at the end of the list are the
    // result. The revenue entries before them belong to the first purchase and appear once each.
    analytics().postSpendEventWithDefaultUser(1, {{"CURRENCY", "USD"}});
    EXPECT_THAT(callsOf("mixpanel", "track purchase-flow"),
                ElementsAre(HasSubstr("Initialization"), HasSubstr("QuerySucceeded"),  // the store has started
                            HasSubstr("adjust-revenue"), HasSubstr("firebase-revenue"),
                            HasSubstr("adjust-tracking-failure"), HasSubstr("firebase-tracking-failure")));
}

TEST_F(AnalyticsTest, GoogleGetsTheImportantParametersFirstUntilItIsSwitchedOff) {
    bootUntilAllAreReady();
    // There are 33 parameters in all, and Google takes 25 for an event. BAG_TYPE and TYPE move to
    // the front although they were set last, then P0 to P22 fill the other 23 places.
    // PLAYER_DEVICE_NAME was set first and is still left out. The 150 characters of BAG_TYPE are
    // cut to 100.
    AnalyticsParameters many{{"PLAYER_DEVICE_NAME", "mine"}};
    for (int i = 0; i < 30; ++i) many.set("P" + std::to_string(i), i);
    many.set("TYPE", "low");
    many.set("BAG_TYPE", std::string(150, 'x'));
    postAnalytics("many--words", many);
    headless.run(2);
    // The event before this has had time to go out. The same one posted afterwards must not
    // arrive, which is why a single call is expected.
    analytics().setGoogleAnalyticsEnabled(false);
    postAnalytics("many--words");
    headless.run(2);
    EXPECT_THAT(callsOf("google", "event many_words"),
                ElementsAre(AllOf(HasSubstr(R"({"BAG_TYPE":")" + std::string(100, 'x') + R"(","TYPE":"low","P0":"0")"),
                                  testing::EndsWith(R"("P22":"22"})"))));
}

TEST_F(AnalyticsTest, TheCampaignThatBroughtHimIsStoredOnTheServer) {
    // The attribution comes late and on another thread, and must still find its way to the user on
    // the server.
    device().analytics("adjust").attribution.answerNext({.campaign = "spring"},
                                                        {.lateSeconds = 3, .fromAnotherThread = true});
    bootUntilAllAreReady();
    EXPECT_EQ(server.user(player.id).attributionData->campaign, "spring");
}

TEST_F(AnalyticsTest, OnceOnlyEventsKeepTheirCountAndTheirWindow) {
    using namespace GameAnalyticsUtils;
    EXPECT_FALSE(
        sendUniqueAnalyticsEventIfNecessary("purchase-flow-d1"));  // there is no service yet, so it isn't used up
    bootUntilAllAreReady();
    // Tells which of three calls in a row really posted: "ynn" means the first one did and the
    // other two were refused.
    const auto threeTimes = [](const std::function<bool()>& post) {
        std::string answers;
        for (int i = 0; i < 3; ++i) answers += post() ? 'y' : 'n';
        return answers;
    };
    // May be posted once, and only within 24 hours of the day the player joined.
    const auto inTheAccount = [] {
        return analytics().postOneTimeEventIfNecessary(std::make_shared<GeneralAnalyticsEvent>(nullptr, "kept"), 24);
    };
    EXPECT_EQ(threeTimes([] { return sendUniqueAnalyticsEventIfNecessary("purchase-flow-d1"); }), "ynn");
    // With a count of 2 the first call is only counted, the second one posts, and the third finds
    // it used up.
    EXPECT_EQ(threeTimes([] { return sendUniqueAnalyticsEventIfNecessary("second", 2); }), "nyn");
    // At 25 hours the window is closed, and the three refusals don't use the event up: at 24 hours
    // it still goes out once.
    currentUser()->dateJoined = TimeUtil::now() - Duration::fromHours(25);
    EXPECT_EQ(threeTimes(inTheAccount), "nnn");
    currentUser()->dateJoined = TimeUtil::now() - Duration::fromHours(24);
    EXPECT_EQ(threeTimes(inTheAccount), "ynn");
    headless.run(1);
    reload();
    // Puts the player well inside the window again, so the refusal after the reload can only come
    // from what was stored.
    currentUser()->dateJoined = TimeUtil::now();
    EXPECT_FALSE(inTheAccount());
    EXPECT_FALSE(sendUniqueAnalyticsEventIfNecessary("purchase-flow-d1"));
}

TEST_F(AnalyticsTest, AProviderThatNeverGetsReadyDoesNotKeepEverything) {
    boot("veteran");
    const auto provider = makeOwner<MockAnalyticsProvider>();
    const auto oldest = std::make_shared<GeneralAnalyticsEvent>(nullptr, "oldest");
    provider->postEvent(oldest, false);
    // One owner is this test and the other is the provider's queue.
    EXPECT_EQ(oldest.use_count(), 2);
    // Together with the oldest one that makes one event more than the queue may hold. The oldest
    // is dropped, and the count of its owners falls back to 1.
    for (std::size_t i = 0; i < AnalyticsProvider::mostQueued; ++i)
        provider->postEvent(std::make_shared<GeneralAnalyticsEvent>(nullptr, "later"), false);
    EXPECT_EQ(oldest.use_count(), 1);
}

class CrashReportTest : public HeadlessTest {};

TEST_F(CrashReportTest, OneReportInTwoMinutesWithItsTrail) {
    // A reference to the live list, so the later checks see reports written after this line.
    const auto& reports = device().crashReports.file.lines();
    const auto failure = [](const char* text) { return std::make_exception_ptr(Exception(text)); };
    CrashManager::LoadData data{"key", "prod", 7};
    CrashManager::init(data);
    CrashManager::setUsername("u1", "Anna");
    // The price has no value and is printed as <null> in the trail.
    CrashManager::leaveBreadcrumb("shop", CrashManager::CrashLogType::Log, {{"item", "cue_7"}, {"price", {}}});
    CrashManager::sendHandledCrashReport(failure("first"));
    // At 119 seconds even a fatal exception is dropped. One second later, at 120, the next one is
    // reported, so the dropped one did not start the two minutes again.
    headless.longFrame(119);
    CrashManager::fatalException(failure("too soon"));
    EXPECT_THAT(reports, ElementsAre(AllOf(HasSubstr("Anna"), HasSubstr(R"("buildNumber":7)"),
                                           HasSubstr("BreadCrumb:[Log][shop][(item,cue_7)(price,<null>)]"))));
    headless.longFrame(1);
    // Initialising again with this flag forgets the user name, and the second report no longer
    // contains it.
    data.clearAllPersonalInfo = true;
    CrashManager::init(data);
    CrashManager::fatalException(failure("second"));
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_THAT(reports.back(), AllOf(HasSubstr(R"("failure":"second")"), Not(HasSubstr("Anna"))));
}

TEST_F(CrashReportTest, EachExitIsReportedOnce) {
    using enum AppExitInfo::ExitReason;
    // The newest exit comes first. With 2000 stored as the last time reported, only the exit at
    // 3000 is news; the one at exactly 2000 has been told already.
    const std::vector<AppExitInfo::ExitInfo> exits{{ANR, "hung", 3000}, {ExitSelf, "", 2000}};
    const auto news = AppExitInfo::getLogString("2000", exits);
    ASSERT_TRUE(news);
    EXPECT_THAT(news->logString, AllOf(testing::StartsWith("1. ExitTime: "),
                                       testing::EndsWith("; Reason: ANR; Description: hung \t++++++++++")));
    // Whoever stores the returned time and asks again with the same exits gets nothing, which is
    // what keeps a report from being repeated.
    EXPECT_FALSE(AppExitInfo::getLogString(std::to_string(news->timestampToStore), exits));
    EXPECT_THAT(AppExitInfo::getLogString("", exits)->logString, HasSubstr("2. ExitTime"));
}

}  // namespace
