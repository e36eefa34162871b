#include "game/features/friends/service/FlaggedContentService.h"
#include "game/features/friends/service/FriendService.h"
#include "game/features/friends/service/ReferralService.h"
#include "game/features/leaderboards/service/GameLeaderboardService.h"
#include "game/features/news/service/MessagingService.h"
#include "game/online/assets/DownloadInfo.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "tests/support/GameTest.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using Texts = std::vector<std::string>;

class SocialServicesTest : public ScriptedServiceTest {
protected:
    void SetUp() override {
        friends = &link->add<FriendServiceApi, FriendService>();
        logInWith("{}");
        takeCommands();
    }
    void pushFriends(const std::string& members) {
        pushNow("friend", "FriendDataUpdatedMessage", R"("updatedFriendData": {)" + members + "}");
    }
    void pushPresence(const std::string& members) {
        pushNow("friend", "FriendPresenceUpdatedMessage", R"("updatedPresenceInfo": {)" + members + "}");
    }

    FriendServiceApi* friends = nullptr;
};

TEST_F(SocialServicesTest, NewFriendsAndRequestsAreMarkedOnceAndOnlyLaterInvitationsAreAnnounced) {
    const auto& accepted = listenTo<AcceptedInviteUpdateEvent>();
    pushFriends(R"("friends": {"a": {"source": "Invited"}})");
    EXPECT_TRUE(accepted.empty());
    EXPECT_EQ(takeCommands().size(), 1u);
    answerNext();

    const std::string more = R"("friends": {"b": {"source": "Invited"}, "c": {"source": "ingame"}},
        "messages": [{"type": "ReceivedFriendRequestMessage", "userId": "d"}])";
    pushFriends(more);
    answerNext();
    answerNext();
    takeCommands();
    pushFriends(more);
    EXPECT_TRUE(takeCommands().empty());
    ASSERT_EQ(accepted.size(), 1u);
    EXPECT_EQ(accepted[0].acceptedInviteFriends, Texts{"b"});
    EXPECT_EQ(user().clientSettings->newFriends, (Texts{"b", "c"})) << "the first is a friend no more";
    EXPECT_EQ(friends->getNewFriends().size(), 2u);
    EXPECT_EQ(friends->getNewFriendRequests().size(), 1u);

    friends->clearNewFriendsList();
    friends->clearNewFriendsList();
    settle();
    answerNext();
    EXPECT_EQ(takeCommands().size(), 1u);
}

TEST_F(SocialServicesTest, LoginsAreReportedTogetherAndNotAgainSoonAfter) {
    int calls = 0;
    const auto logins = friends->subscribeForFriendLogin([&] { ++calls; });
    pushPresence(R"("a": {"connected": true}, "b": {"connected": true}, "c": {"connected": false})");
    EXPECT_EQ(logins->getLoginsAndMarkSeen(), (Texts{"a", "b"}));
    pushPresence(R"("a": {"connected": false})");
    pushPresence(R"("a": {"connected": true})");
    EXPECT_TRUE(logins->getLoginsAndMarkSeen().empty());
    logins->unsubscribe();
    pushPresence(R"("c": {"connected": true})");
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(friends->GetCurrentPresenceInfos().at("c").connected);
}

TEST_F(SocialServicesTest, SidebandDataAndReportsFindTheirPlaces) {
    link->add<ReferralServiceApi, ReferralService>();
    const auto& referrals = listenTo<ReferralUserDataUpdatedEvent>();
    sideband(
        R"({"referralUserData": {"code": "X"}, "updateFriendChallengeStats": {"first": "a", "second": {"wins": 3}}})");
    EXPECT_EQ(referrals.back().referralUserData->code, "X");
    EXPECT_EQ(user().friendChallenge->stats.at("a").wins, 3);

    link->add<FlaggedContentServiceApi, FlaggedContentService>().reportUserContent("a", {ReportedArea::PLAYER_NAME},
                                                                                   "rude", {});
    settle();
    EXPECT_EQ(
        takeCommands(),
        Texts{
            R"(AddFlaggedContentCommand {"flaggedContentParams":{"flaggedUserId":"a","reasons":["PLAYER_NAME"],"notes":"rude"}})"});
}

TEST_F(SocialServicesTest, MessagesAreMergedInTheServersOrder) {
    auto& messaging = link->add<MessagingServiceApi, MessagingService>();
    const auto& updates = listenTo<MessagingUpdatedEvent>();
    sideband(R"({"messagingUserState": {"m": {"id": "m", "timesSeen": 2}}})");
    EXPECT_TRUE(updates.empty());

    pushNow("messaging", "MessagesUpdatedMessage", R"("orderedIds": ["m", "n"], "updatedMessages": {
        "m": {"type": "MOTDMessageItem", "id": "m", "contextualOffer": {"storeItemIds": ["s"]}},
        "n": {"type": "NewsMessageItem", "id": "n"}})");
    pushNow("messaging", "MessagesUpdatedMessage",
            R"("orderedIds": ["o", "m"], "updatedMessages": {"o": {"type": "NewsMessageItem", "id": "o"}})");
    ASSERT_EQ(updates.size(), 2u);
    ASSERT_EQ(updates[1].messages.size(), 2u);
    EXPECT_EQ(updates[1].messages[1], updates[0].messages[0]);
    EXPECT_EQ(messaging.getContextualOfferState(user(), "s").first.value().timesSeen, 2);
    EXPECT_FALSE(messaging.getContextualOfferState(user(), "other").second);

    pushNow("messaging", "DLCManifestUpdatedMessage", R"("unused": 0)");
    EXPECT_EQ(listenTo<DLCManifestUpdatedEvent>().size(), 1u);
}

TEST_F(SocialServicesTest, BoardsReadTheirRowsAndReckonTheEarlierPlace) {
    auto& boards = link->add<GameLeaderboardServiceApi, GameLeaderboardService>();
    const auto asked = boards.getFriendsLeaderboardEntries(TrophyLeaderboardDefinition(), "h2h");
    settle();
    EXPECT_EQ(takeCommands(), Texts{R"(GetFriendsLeaderboardEntriesCommand {"leaderboardId":"TROPHY","uids":[]})"});
    answerNext(R"({"entries": [{"userId": "me", "rowData": {"trophies": 90, "tiebreaker": 1}},
        {"userId": "a", "rowData": {"trophies": 80, "tiebreaker": 2}}, {"userId": "z", "rowData": {"trophies": 70, "tiebreaker": 1}}]})");
    ASSERT_EQ(asked.state(), PromiseState::resolved);
    for (const auto& [gained, index] : {std::pair{9, 0}, {10, 1}, {20, 1}, {21, 2}})
        EXPECT_EQ(boards.calculatePreviousFriendsIndex(asked.value(), "me", gained, 1, 0), index) << gained;
    EXPECT_THROW(boards.calculatePreviousFriendsIndex(asked.value(), "nobody", 0, 0, 0), Exception);

    const auto withoutRow = boards.getTopLeaderboardEntries(TrophyLeaderboardDefinition());
    withoutRow.fail(*link, [] {});
    settle();
    answerNext(R"({"entries": [{"userId": "a"}]})");
    EXPECT_EQ(withoutRow.state(), PromiseState::rejected);
}

using FriendLinkTest = GameTest;

TEST_F(FriendLinkTest, ALinkWithAPlayersCodeMakesHimAFriend) {
    const TestUser other = server.makeUser();
    boot();
    auto& friends = service<FriendServiceApi>();
    EXPECT_TRUE(await(friends.consumeFriendReferralCode(currentUser()->referralUserData->code)))
        << "his own is refused";
    service<DeepLinkingServiceApi>().setDeepLinkDescriptionFromString("corvane://invite?rid=" +
                                                                      server.user(other.id).referralUserData->code);
    waitUntil("they are friends", [&] { return friends.isFriend(other.id); });
    EXPECT_EQ(friends.getNewFriends().size(), 1u);
}

TEST_F(FriendLinkTest, WhoStartsTheGameByAFriendsLinkIsHisFriend) {
    const TestUser other = server.makeUser();
    headless.application.facts.launchLink = "corvane://invite?rid=" + server.user(other.id).referralUserData->code;
    boot();
    EXPECT_TRUE(service<FriendServiceApi>().isFriend(other.id));
    EXPECT_EQ(currentUser()->referralUserData->referrerUserId, other.id);
}

}  // namespace
