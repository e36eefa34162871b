#include "game/features/friends/service/SocialUserService.h"
#include "game/features/season/service/RewardSeasonService.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/AuthServiceApi.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/config/GlobalDataServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/UserSummary.h"
#include "tests/support/ScriptedLinkTest.h"

namespace {

using testing::ElementsAre;

// Answers at once with a profile that the test can reach and change. Left alone it has no name,
// which one of the failed logins below relies on.
struct Profiles : SocialUserService {
    Promise<OwnInfo> getMySocialUserInfo() override { return Promise<OwnInfo>::resolved({profile, {}}); }
    std::shared_ptr<SocialUserInfo> profile = std::make_shared<SocialUserInfo>();
};
// Both perks return the same settable number, so one assignment changes pins and opening time
// together.
struct Seasons : RewardSeasonService {
    float getPinPerkMult() const override { return perk; }
    float getOpenBagPerkMult() const override { return perk; }
    float perk = 1;
};

class Users : public ScriptedLinkTest {
protected:
    UserServiceApi& users() { return service<UserServiceApi>(); }
};

TEST_F(Users, OneLoginServesAllCallersAndIsPublishedWhenItIsFinalized) {
    link->add<SocialUserServiceApi, Profiles>().profile->name = "Ada";
    std::vector<std::string> logins;
    link->subscribe<UserLoginEvent>([&](const auto& event) { logins.push_back(event.user->username); });
    const auto login = users().loginUser("FRIEND");
    // This call joins the login already waiting for the connection: a single command goes out,
    // with the referral code of the first caller.
    users().loginUser({});
    connect();
    ASSERT_EQ(sentCommands().size(), 1u);
    EXPECT_EQ(toJson(sentCommands()[0]["command"]["params"]), R"({"referralCode":"FRIEND"})");
    answer(sentCommands()[0], R"("result":{"user":{"id":"u1"},"isNewUser":true,"countryCode":"NZ"})");
    push("user", "UserStateUpdatedMessage", R"("sideband":{"pinsEarned":3})");  // right behind the answer
    settle();
    const User& user = *login.value().user;
    EXPECT_TRUE(user.isNewUser && user.countryCodeIso2 == "NZ");
    EXPECT_EQ(user.numberOfPinsEarned, 3);
    // The login promise has resolved by now, but listeners hear nothing before finalizeLogin().
    EXPECT_TRUE(logins.empty());

    users().finalizeLogin();
    settle();
    // Subscribing after the event was published still delivers it, so the latest one is kept for
    // late listeners.
    link->subscribe<TavUserLoginEvent>([&](const auto& event) { logins.push_back("late " + event.user->id); });
    settle();
    EXPECT_THAT(logins, ElementsAre("Ada", "late u1"));
}

TEST_F(Users, AFailedLoginSignsOutUnlessTheAccountIsNotToBlame) {
    // The flag says whether the player is signed out. Maintenance and suspension keep the login
    // and leave the failure being handled; a refused login, an answer without a user or a profile
    // without a name drop it.
    const std::pair<std::string, bool> cases[] = {
        {R"("exception":{"errorCode":"MAINTENANCE_MODE"})", false},
        {R"("exception":{"errorCode":"USER_SUSPENDED"})", false},
        {R"("exception":{"errorCode":"AUTH_FAILURE"})", true},
        {R"("result":{})", true},
        {R"("result":{"user":{"id":"u1"}})", true},  // his profile has no name
    };
    for (const auto& [members, signsOut] : cases) {
        SCOPED_TRACE(members);
        reload();
        link->add<SocialUserServiceApi, Profiles>();
        users().loginUser({}).fail(*link, [] {});
        connect();
        answer(sentCommands().at(0), members);
        settle();
        EXPECT_EQ(service<AuthServiceApi>().getActiveNetworkId().has_value(), !signsOut);
        EXPECT_EQ(users().isHandlingLoginFailure(), !signsOut);
        // After a failure a new call must start over and wait, not return the old rejection.
        EXPECT_TRUE(users().loginUser({}).isPending());
    }
}

TEST_F(Users, SidebandDataChangesBalancesInPlaceAndListenersHearOfIt) {
    connect();
    logIn(
        R"({"id":"u1","globalProgress":{"virtual":100},"luckyShot":{"freeShotsRemaining":1,"paidShotsRemaining":2}})");
    // Taken before the pushes. Finding the new premium amount through this pointer later shows
    // that the same object was changed and not replaced.
    const auto held = users().getUser()->globalProgress;
    std::vector<std::int64_t> coins;
    std::vector<bool> consents;
    link->subscribe<GlobalProgressUpdatedEvent>(
        [&](const auto& event) { coins.push_back(event.globalProgress->virtualCoins); });
    link->subscribe<TargetAdsConsentStateUpdatedEvent>(
        [&](const auto& event) { consents.push_back(event.targetedAdsAllowed); });
    // Only the second and third entries cause an event. A consent without "allow" and a progress
    // sent as an array are passed over. The 100 in the expected coins is the balance from the
    // login, delivered to the listener although it subscribed later.
    for (const char* sideband :
         {R"({"targetedAdsConsentState":{}})", R"({"globalProgress":{"virtual":70,"premium":5}})",
          R"({"targetedAdsConsentState":{"allow":true}})", R"({"globalProgress":[]})"}) {
        // Events point to the progress object that the pushes change in place. Each must be
        // delivered before the next push, or the listener would read the later number.
        settle();
        push("user", "UserStateUpdatedMessage", std::string(R"("sideband":)") + sideband);
    }
    settle();
    EXPECT_THAT(coins, ElementsAre(100, 70));
    EXPECT_THAT(consents, ElementsAre(true));
    EXPECT_EQ(held->premium, 5);
    // One free and two paid shots are added together.
    EXPECT_EQ(users().getCurrency(CurrencyType::LuckyShots), 3);
}

TEST_F(Users, WhileSettingsAreSavedOnlyTheNewestWait) {
    connect();
    logIn();
    std::vector<Promise<bool>> saves;
    // Settles after each save, so a request that may go out at once is already sent when the next
    // save comes.
    const auto save = [&](int hash) {
        users().getUser()->clientSettings->newFriendsHash = hash;
        saves.push_back(users().updateClientSettings(*users().getUser()->clientSettings));
        saves.back().fail(*link, [] {});
        settle();
    };
    const auto sent = [&] {
        std::vector<int> hashes;
        for (const JsonValue& request : sentCommands())
            if (text(request["command"]["type"]) == "UpdateClientSettingsCommand")
                hashes.push_back(request["command"]["params"]["settings"]["newFriendsHash"].to<int>());
        return hashes;
    };
    for (const int hash : {1, 2, 3}) save(hash);
    // Save 1 is under way, so 2 and 3 have to wait, and 3 takes the place of 2.
    EXPECT_THAT(sent(), ElementsAre(1));
    answer(sentCommands().back(), R"("exception":{"errorCode":"REFUSED"})");
    settle();
    EXPECT_THAT(sent(), ElementsAre(1, 3)) << "also after one that has failed";
    EXPECT_EQ(saves[0].state(), PromiseState::rejected);
    // The replaced save is not rejected. It stays open and resolves together with the newest one,
    // when 3 is answered.
    EXPECT_TRUE(saves[1].isPending());
    answer(sentCommands().back(), R"("result":{})");
    settle();
    EXPECT_TRUE(saves[1].value() && saves[2].value());
    save(4);
    EXPECT_THAT(sent(), ElementsAre(1, 3, 4));
}

TEST_F(Users, SummariesAreFetchedEightAtATimeAndTheOwnOneAgainAfterAChange) {
    connect();
    logIn();
    for (int i = 1; i <= 9; ++i) users().getUserSummary("u" + std::to_string(i)).fail(*link, [] {});
    headless.run(0.5f);
    // Nine ids make two requests after the command sent before them: eight together, then u9
    // alone.
    ASSERT_EQ(sentCommands().size(), 3u);
    EXPECT_EQ(toJson(sentCommands()[2]["command"]["params"]), R"({"userIds":["u9"]})");
    answer(sentCommands()[1], R"("result":{"userSummaries":{"u1":{"battleWins":4}}})");
    settle();
    // Read without waiting, so it has to come from the summaries already fetched.
    EXPECT_EQ(users().getUserSummary("u1").value()->battleWins, 4);
    // Even an empty sideband counts as a change of the user, so the next call for u1 has to fetch
    // again.
    push("user", "UserStateUpdatedMessage", R"("sideband":{})");
    settle();
    EXPECT_TRUE(users().getUserSummary("u1").isPending());
}

TEST_F(Users, ThePassShortensTheWayToChestAndCase) {
    Seasons& seasons = link->add<RewardSeasonServiceApi, Seasons>();
    service<GlobalDataServiceApi>().setData(
        fromJson<GlobalDataServiceApi::Data>(R"({"featureFlags":[],"settings":{"pinsEarnedRequired":"15"}})"));
    const auto pinsAndSeconds = [&](float perk) {
        seasons.perk = perk;
        return std::pair(users().getPinsRequired(),
                         users().getDurationToOpenBag(Duration::fromSeconds(61)).totalSeconds());
    };
    // Without the pass the perk has no effect.
    EXPECT_EQ(pinsAndSeconds(2), std::pair(15, 61.));
    connect();
    logIn(R"({"id":"u1","rewardSeason":{"activeEntry":{"boughtSeasonPass":true}}})");
    // The perk divides and the remainder is dropped: 15 / 2 gives 7 pins and 61 / 2 gives 30
    // seconds. A perk of 0, in the next check, leaves both values whole instead of dividing by it.
    EXPECT_EQ(pinsAndSeconds(2), std::pair(7, 30.));
    EXPECT_EQ(pinsAndSeconds(0), std::pair(15, 61.));
}

}  // namespace
