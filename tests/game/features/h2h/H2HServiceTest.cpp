/*
 * Drives the head-to-head service over a scripted link, without a server: what the client sends is
 * taken from the link and checked, and the answers, match events and grants are pushed in by hand.
 * A match begins with a join request, whose answer must carry the same id, or with a resume
 * ticket; from then on events change one shared session, which listeners receive and the tests
 * question. Taking messages or commands empties their list, so each check sees what came since the
 * last one.
 */
#include "engine/data/DateText.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/features/h2h/service/H2HService.h"
#include "game/features/inventory/service/InventoryService.h"
#include "game/features/match/service/MatchService.h"
#include "game/online/config/VantelServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The local player comes second, hence the index 1 expected later. The bot's cue comes without its
// config, which is filled in from the progression in the login data.
const std::string matchJson = R"({"id": "m1", "hostPlayerId": "bot", "players": [
    {"userId": "bot", "botConfig": {}, "inventory": {"cues": {"cue_1": {"cueId": "cue_1", "level": 1}}}},
    {"userId": "me", "trophies": {"1": 8}}]})";

class H2HServiceTest : public ScriptedServiceTest {
protected:
    H2HServiceTest() {
        // The services are members with initialisers, so they are on the link before this body
        // logs in. The match m1 is filed under "token", the key a resume ticket refers to.
        logInWith(R"({"id": "me", "match": {"activeMatches": {"token": {"matchId": "m1"}}}})",
                  R"({"lockModeConfig": {"eightballTrophyCount": 20},
                  "cueProgressionConfig": {"cue_1": [{"cueId": "cue_1", "level": 1, "power": 40}]}, "h2hConfigs": {
                  "eightball": {"1": {"tour": 1, "matchConfigId": "eight-1"}},
                  "fastbreak": {"1": {"tour": 1, "tourType": "fastbreak", "matchConfigId": "fast-1", "maxTrophies": 10},
                                "2": {"tour": 2, "tourType": "fastbreak"}}}})");
    }

    static H2HServiceApi::Tour tour() { return currentGameData()->h2hConfigs.at(TourType::fastbreak).at(1); }
    H2HServiceApi::MatchPromise join() { return h2h.joinMatch(tour(), CurrencyType::Virtual); }
    void answerJoin(const std::string& requestId, const std::string& outcome = "\"matchInfo\": " + matchJson) {
        pushNow("h2h", "JoinH2HMatchResponse", R"("requestId": ")" + requestId + "\", " + outcome);
    }
    void enterMatch() {
        join().done();
        // The answer has to name the id of the request just sent. The commands of entering are
        // then dropped, so that a test's first check does not count them.
        answerJoin(text(takeMessages().at(0)["id"]));
        takeCommands();
    }
    // Each is given as its type and its further members.
    void pushEvents(std::initializer_list<std::pair<std::string, std::string>> events) {
        std::string list;
        // A comma is written before the members, so an event given with empty members would break
        // the JSON. All events of one call travel in one message.
        for (const auto& [type, members] : events)
            list +=
                (list.empty() ? R"({"type": ")" : R"(, {"type": ")") + type + R"(", "matchId": "m1", )" + members + '}';
        pushNow("match", "MatchEventsMessage", R"("events": [)" + list + ']');
    }

    InventoryServiceApi& inventory = link->add<InventoryServiceApi, InventoryService>();
    MatchServiceApi& matches = link->add<MatchServiceApi, MatchService>();
    H2HServiceApi& h2h = link->add<H2HServiceApi, H2HService>();
};

TEST_F(H2HServiceTest, OneJoinWaitsAtATimeUntilItsOwnAnswerComes) {
    const auto first = join();
    const auto request = takeMessages().at(0);
    EXPECT_THAT(toJson(request), HasSubstr(R"("matchConfigId":"fast-1","allowBot":true,"currencyType":"Virtual"})"));
    // Cancelling sends a message but does not settle the join: it goes on blocking others until
    // the server answers.
    h2h.cancelMatch();
    EXPECT_EQ(takeMessages().size(), 1u);
    EXPECT_EQ(failureOf(join()), "Match join already in progress");
    // An answer to another request must neither settle nor reject the waiting join.
    answerJoin("an older one");
    EXPECT_TRUE(first.isPending());

    answerJoin(text(request["id"]), R"("exception": {"errorCode": "CANCELLED_MATCH_REQUEST"})");
    EXPECT_THAT(failureOf(first), HasSubstr("code=CANCELLED_MATCH_REQUEST"));
    h2h.cancelMatch();
    EXPECT_THAT(takeMessages(), IsEmpty());

    const auto second = join();
    EXPECT_TRUE(second.isPending());
    // Ending the services rejects a join that is still open, so its caller does not wait for good.
    // This comes last because h2h is gone afterwards.
    ServiceLocator::instance()->destroyServices();
    EXPECT_EQ(failureOf(second), "The connection ended before a match was made");
}

TEST_F(H2HServiceTest, AMatchFromItsMakingToItsEnd) {
    enterMatch();
    const auto& updates = listenTo<H2HMatchSessionUpdatedEvent>();
    // The first update tells of the session itself; no event caused it, so listeners find a null
    // in the list.
    EXPECT_THAT(updates.at(0).matchEvents, ElementsAre(nullptr));
    const auto atStart = updates[0].matchSession;
    EXPECT_EQ(atStart->localPlayerIndex, 1);
    EXPECT_TRUE(atStart->isOpponentABot);
    EXPECT_EQ(atStart->hostPlayersInventory->cues.at("cue_1")->config->power, 40);
    EXPECT_EQ(failureOf(join()), "There is already a session in progress!");

    pushEvents({{"H2HStageStartedEvent", R"("activeUserId": "me")"},
                {"H2HInputStartedEvent", R"("userId": "me", "shotIndex": 2)"},
                {"UserConnectionStatusEvent", R"("userId": "bot")"}});
    EXPECT_EQ(updates.at(1).matchEvents.size(), 1u);
    EXPECT_EQ(atStart->getPlayerEvents(1).getShotIndex(), 2);
    EXPECT_EQ(listenTo<H2HEvent>().size(), 2u);

    AightRuzuDuzuPlayer player;
    player.matchPlayerIndex = 1;
    const auto shot = h2h.sendShotTakenAction(std::make_shared<H2HUserShotTakenAction>("me", "m1", 0, 2), player);
    // The shot counts as taken before the server has answered, and an answer of "processed": false
    // then yields false instead of a rejection.
    EXPECT_TRUE(atStart->hasLocalPlayerTakenShot());
    answerNext();  // the subscription
    answerNext(R"({"processed": false})");
    EXPECT_FALSE(shot.value());
    takeCommands();

    h2h.clearMatchData(atStart);  // too early
    pushEvents({{"H2HInputStartedEvent", R"("userId": "bot")"},
                {"H2HMatchCompleteEvent",
                 R"("results": [{"userId": "me"}, {"userId": "bot", "matchStatus": "DISCONNECTED"}])"}});
    EXPECT_TRUE(atStart->hasReceivedInputStartedEventAfter("me", 0, 2));
    // The bot's event names no shotIndex and is logged as shot 0 of stage 0.
    EXPECT_EQ(h2h.getShotEventLog(), "Ise:uid:L:I:0-2;Ise:uid:O:I:0-0;");
    EXPECT_THAT(takeCommands(), ElementsAre(R"(StopMatchSubscriptionCommand {"matchId":"m1"})"));

    const std::string grant = R"({"rewardsAdded": [{"type": "H2HMatchRewardGrant", "grantId": 1,
        "h2HRewardsDefn": {"placementType": "WON", "purse": 200, "possibleTrophiesEarned": 5}}]})";
    sideband(grant);
    // The same grantId comes twice but is counted once: the coins stay at 200 and do not become
    // 400.
    sideband(grant);
    EXPECT_EQ(h2h.getLeaderboardTrackingInfo().coins, 200);
    // He came with 8 trophies in tour 1, whose maxTrophies is 10, so of the 5 possible ones 10 - 8
    // = 2 are counted.
    EXPECT_EQ(h2h.getLeaderboardTrackingInfo().trophies, 2);  // the tour has no more

    h2h.clearMatchData(atStart);
    EXPECT_EQ(failureOf(h2h.sendForfeitMatchAction()), "No match is in progress");
    // Once cleared, the match takes no more actions, but its session can still be asked for the
    // result. The bot's DISCONNECTED status decides it: without a status, two such rows make a
    // tie, as in the resumed match below.
    EXPECT_TRUE(h2h.getCurrentMatchSession()->didLocalUserWinMatch());
    EXPECT_EQ(h2h.getCurrentMatchSession()->forfeitUserId, "bot");
}

TEST_F(H2HServiceTest, TheOtherClientCanNeitherForceATableNorEndThisOne) {
    enterMatch();
    const auto& events = listenTo<H2HEvent>();
    const auto& controls = listenTo<MatchPlayerStateUpdate>();
    // One message carries all four. The debug action is dropped, and so is the update whose
    // shotIndex is a list; neither keeps the events after it from arriving.
    pushEvents({{"UserMatchActionEvent", R"("action": {"type": "H2HDebugSetStateAction"})"},
                {"MatchPlayerStateUpdatedEvent", R"("update": {"updatedState": {"shotIndex": []}})"},
                {"MatchPlayerStateUpdatedEvent", R"("update": {"updatedState": {"shotIndex": 4}})"},
                {"UserMatchActionEvent", R"("action": {"type": "H2HCallShotAction"})"}});
    ASSERT_EQ(events.size(), 1u);
    EXPECT_TRUE(std::dynamic_pointer_cast<H2HCallShotAction>(events[0].userMatchActionEvent->action));
    ASSERT_EQ(controls.size(), 1u);
    EXPECT_EQ(controls[0].getUpdatedState<H2HPlayerStateUpdate>()->shotIndex, 4);

    h2h.forceGameOver(true);
    EXPECT_THAT(takeCommands(), IsEmpty());
}

TEST_F(H2HServiceTest, AMatchIsResumedByItsTicket) {
    EXPECT_EQ(failureOf(h2h.resumeMatch()), "There is no active match to resume");
    // The active match from the login is not enough to resume. The ticket's matchToken leads to
    // m1, and its matchConfigId leads to the tour, which the match itself does not name.
    sideband(R"({"h2hUserData": {"activeMatch": {"matchConfigId": "fast-1", "matchToken": "token"}}})");
    h2h.resumeMatch().done();
    answerNext(matchJson);
    EXPECT_THAT(takeCommands(), ElementsAre(HasSubstr("GetMatchInfo"), HasSubstr("StartMatchSubscription")));
    EXPECT_EQ(h2h.getCurrentMatchSession()->h2hConfig, tour());

    pushEvents({{"H2HMatchCompleteEvent", R"("results": [{"userId": "me"}, {"userId": "bot"}])"}});
    EXPECT_TRUE(h2h.getCurrentMatchSession()->didMatchEndInTie());
    EXPECT_EQ(failureOf(join()), "not rejected");
}

TEST_F(H2HServiceTest, ToursOpenByTheirEntriesAndEightBallByItsOwnLock) {
    EXPECT_EQ(h2h.getHighestUserTourUnlock(TourType::eightball), 0);
    EXPECT_EQ(h2h.getHighestUserTourUnlock(), 1);
    const auto& updates = listenTo<TourEntriesUpdatedEvent>();
    sideband(R"({"updatedTourEntries": {"fastbreak": [{"tour": 2, "unlocked": true}]}})");
    EXPECT_EQ(updates.at(0).tourType, TourType::fastbreak);
    EXPECT_EQ(h2h.getHighestUserTourUnlock(), 2);
    // Eight-ball was at 0 although it has a tour 1; this flag alone opens it.
    user().h2hUserData->eightballModeUnlocked = true;
    EXPECT_EQ(h2h.getHighestUserTourUnlock(TourType::eightball), 1);
}

TEST_F(H2HServiceTest, ReadersAreToldWhenLossesBecomeFreeAndWhenThatEnds) {
    const auto after = [](int seconds) { return toText(TimeUtil::now() + Duration::fromSeconds(seconds)); };
    // The schedule is itself JSON inside a string, so toJson below quotes and escapes it. It runs
    // from second 2 to second 4, and the checks fall at about 0, 3 and 5.
    const std::string schedule = R"({"start": ")" + after(2) + R"(", "end": ")" + after(4) + R"("})";
    pushNow("vantel", "VantelConfigUpdatedMessage",
            R"("vantelConfigs": {"zeroTrophiesLostSchedule": {"stringVal": )" + toJson(schedule) + "}}");
    const auto& configs = listenTo<VantelUpdatedEvent>();
    EXPECT_FALSE(h2h.isZeroTrophiesLostInEffect());
    headless.run(3);
    EXPECT_TRUE(h2h.isZeroTrophiesLostInEffect());
    const std::size_t toldAtStart = configs.size();
    // The pushed config can account for one event, so a second one shows that the start was
    // announced without a new message.
    EXPECT_GT(toldAtStart, 1u);
    headless.run(2);
    EXPECT_FALSE(h2h.isZeroTrophiesLostInEffect());
    EXPECT_GT(configs.size(), toldAtStart);
}

TEST_F(H2HServiceTest, AMatchPaysItsPurseAtLeastOnce) {
    EXPECT_EQ(h2h.coinRewardMultiplier(), 1);
    // The first pair is spelled out because the type of the list is deduced from it. Zero and
    // negative values are raised to 1.
    for (const auto& [configured, multiplier] : {std::pair("3", 3), {"0", 1}, {"-2", 1}}) {
        pushNow("vantel", "VantelConfigUpdatedMessage",
                R"("vantelConfigs": {"h2hCoinRewardMultiplier": {"intVal": )" + std::string(configured) + "}}");
        EXPECT_EQ(h2h.coinRewardMultiplier(), multiplier) << configured;
    }
}

}  // namespace
