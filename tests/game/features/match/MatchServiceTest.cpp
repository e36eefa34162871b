#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/match/api/UserLobby.h"
#include "game/features/match/service/MatchService.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class MatchServiceTest : public ScriptedServiceTest {
protected:
    MatchServiceTest() { logInWith(R"({"match": {"activeMatches": {"early": {}, "lost": {}}}})"); }

    // It notes each batch as its name and the users of the events.
    void subscribe(const std::string& matchId, const Owner& owner, const std::string& name) {
        matches.addMatchEventsSubscriber(matchId, owner, [this, name](const MatchEvents& events) {
            std::string& batch = batches.emplace_back(name + ':');
            for (const auto& event : events) batch += dynamic_cast<UserConnectionStatusEvent&>(*event).userId;
        });
    }
    void pushEventsOfMatchesABA() {
        pushNow("match", "MatchEventsMessage", R"("events": [
            {"type": "UserConnectionStatusEvent", "matchId": "A", "userId": "1"},
            {"type": "UserConnectionStatusEvent", "matchId": "B", "userId": "2"},
            {"type": "UserConnectionStatusEvent", "matchId": "A", "userId": "3"}])");
    }

    MatchServiceApi& matches = link->add<MatchServiceApi, MatchService>();
    Object &first = *createObject("first"), &second = *createObject("second");
    std::vector<std::string> batches;
};

TEST_F(MatchServiceTest, AMatchIsSubscribedFromItsFirstListenerToItsLast) {
    subscribe("B", first, "b");
    subscribe("A", first, "a1");
    subscribe("A", second, "a2");
    EXPECT_THAT(takeCommands(), ElementsAre(R"(StartMatchSubscriptionCommand {"matchId":"B"})",
                                            R"(StartMatchSubscriptionCommand {"matchId":"A"})"));
    refuseNext();  // nobody waits for it
    pushEventsOfMatchesABA();
    EXPECT_THAT(std::exchange(batches, {}), ElementsAre("a1:13", "a2:13", "b:2"));

    matches.removeMatchEventsSubscriber("A", first);
    matches.sendPlayerStateUpdate("A", {});
    EXPECT_THAT(takeCommands(), IsEmpty());
    EXPECT_EQ(takeMessages().size(), 1u);

    matches.removeMatchEventsSubscriber("A", second);
    matches.sendPlayerStateUpdate("A", {});
    pushEventsOfMatchesABA();
    EXPECT_THAT(takeCommands(), ElementsAre(R"(StopMatchSubscriptionCommand {"matchId":"A"})"));
    EXPECT_THAT(takeMessages(), IsEmpty());
    EXPECT_THAT(batches, ElementsAre("b:2"));
}

TEST_F(MatchServiceTest, WhoSubscribesWithinADeliveryHearsFromTheNextOneOn) {
    matches.addMatchEventsSubscriber("A", first, [this](const MatchEvents&) {
        matches.removeMatchEventsSubscriber("A", first);
        subscribe("A", second, "late");
    });
    pushEventsOfMatchesABA();
    EXPECT_THAT(batches, IsEmpty());
    pushEventsOfMatchesABA();
    EXPECT_THAT(batches, ElementsAre("late:13"));
}

TEST_F(MatchServiceTest, ATicketWaitsForItsMatch) {
    EXPECT_EQ(failureOf(matches.getMatchInfoByToken("x")), "Unknown match token 'x'");
    const auto early = matches.getMatchInfoByToken("early"), lost = matches.getMatchInfoByToken("lost");

    sideband(R"({"matchUserData": {"activeMatches": {"early": {}}}})");
    EXPECT_EQ(failureOf(lost), "Unknown matchToken");
    EXPECT_THAT(takeCommands(), IsEmpty());

    sideband(R"({"matchUserData": {"activeMatches": {"early": {"matchId": "m1"}}}})");
    EXPECT_THAT(takeCommands(), ElementsAre(R"(GetMatchInfoCommand {"matchId":"m1"})"));
    answerNext(R"({"id": "m1", "hostPlayerId": "u2"})");
    ASSERT_EQ(early.state(), PromiseState::resolved);
    EXPECT_EQ(early.value()->hostPlayerId, "u2");
}

TEST_F(MatchServiceTest, AFriendHasOneInvitationAtMost) {
    pushNow("match", "UserLobbyInvitesReceivedMessage", R"("userLobbies": [
        {"type": "FriendMatchLobby", "id": "l1", "creatorUserId": "ann"}, {"id": "l2", "creatorUserId": "bob"}])");
    pushNow("match", "UserLobbyUpdatedMessage", R"("userLobby": {"id": "l3", "creatorUserId": "ann"})");
    EXPECT_EQ(listenTo<MatchInvitesReceivedEvent>().at(0).matchInvites.size(), 2u);
    EXPECT_EQ(matches.getInviteFromFriend("ann")->id, "l3");
    EXPECT_FALSE(matches.getInviteFromFriend("ann")->isNew);

    matches.rejectMatchInvite("l2").done();
    EXPECT_TRUE(matches.getInviteFromFriend("bob"));
    answerNext();
    EXPECT_FALSE(matches.getInviteFromFriend("bob"));
}

}  // namespace
