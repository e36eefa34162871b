/*
 * Brings peers to a table with a stranger, a bot, a former opponent or a friend, and checks who
 * meets whom, when, and at what cost. A test sends a request, lets the server's clock run, and
 * reads the peer's response, where "waiting" stands for no answer yet. What has been read is gone,
 * so some tests read a response just to clear the way for the next. The fixture's helpers put ann
 * into a match, out of it, or into a lobby.
 */
#include <algorithm>
#include <gmock/gmock.h>

#include "engine/data/Instant.h"
#include "engine/types/EnumName.h"
#include "engine/types/Json.h"
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/friends/api/FriendChallengeUserData.h"
#include "game/features/friends/api/FriendCommands.h"
#include "game/features/h2h/api/H2HCommands.h"
#include "game/features/h2h/api/H2HShotResult.h"
#include "game/features/h2h/api/H2HTopicMessages.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/User.h"
#include "server/catalogue/Population.h"
#include "server/core/Transaction.h"
#include "server/features/Friends.h"
#include "tests/support/MatchPeer.h"
#include "tests/support/Peer.h"
#include "tests/support/TestServer.h"

using enum H2HShotResult;

namespace {

class MatchmakingTest : public testing::Test {
protected:
    std::int64_t coins(const Peer& peer) { return server.user(peer.id()).globalProgress->virtualCoins; }

    const MatchPlayerInfo& meetBot(MatchPeer& peer, const std::string& tour = "eightball-1") {
        peer.join(tour);
        // Long enough also when other peers are on the server, where the wait exceeds the four
        // seconds of a player who is alone.
        server.run(15);
        EXPECT_EQ(peer.response(), "match");
        // The comparison gives the opponent's index: true, thus 1, if the peer stands first, else
        // 0. The reference points into peer.info, so it holds until the next match replaces that.
        return peer.info.players.at(peer.info.players.at(0).userId == peer.id());
    }
    static void forfeit(MatchPeer& peer) { EXPECT_TRUE(peer.act(peer.action<UserForfeitMatchAction>())); }
    // Leaves both with a finished match in info, which is what a rematch is asked on.
    void playOnce(MatchPeer& bob) {
        ann.join(), bob.join();
        ASSERT_EQ(ann.response() + bob.response(), "matchmatch");
        forfeit(bob);
    }
    static std::string rematchStatus(Peer& peer) {
        std::string all;
        for (const auto& message : peer.take<H2HOpponentRematchStatusMessage>()) all += enumName(message->status);
        return all;
    }
    std::string challenge(const std::string& friendId) {
        // Naming the key is enough to create the entry. The friendship is written on ann's side
        // only.
        server.transact([&](server::Transaction& tx) { tx.open<server::FriendList>(ann.id()).data.friends[friendId]; });
        const std::string lobby =
            ann.run<InitiateFriendMatchCommand>({"eightball-1", friendId, {0, CurrencyType::Virtual}}).userLobbyId;
        ann.joinLobby(lobby);
        return lobby;
    }
    static void cancel(Peer& peer) {
        CancelH2HMatchRequest request;
        peer.send("h2h", request);
    }

    TestServer server;
    MatchPeer ann{server.peer()};
};

// Else no test could play a match a second time.
TEST_F(MatchmakingTest, AServerWithTheSameSeedMakesTheSameMatch) {
    // This server and its one peer go through the same steps as ann on hers: a join, then fifteen
    // seconds. The whole match info is compared, so the two sides must be kept in step.
    TestServer another;
    MatchPeer twin{another.peer()};
    twin.join();
    another.run(15);
    EXPECT_EQ(twin.response(), "match");
    meetBot(ann);
    EXPECT_EQ(toJson(twin.info), toJson(ann.info));
}

TEST_F(MatchmakingTest, AloneHeMeetsABotAfterFourSecondsAndPlaysItsTurnsToo) {
    ann.join("eightball-1", CurrencyType::TicketsH2H);
    server.run(3.9);
    // Away with what came before, so that the two messages counted below are those of the last
    // tenth of a second, when the four seconds are full.
    ann.received().clear();
    server.run(0.1);
    ASSERT_EQ(ann.received().size(), 2);
    EXPECT_EQ(ann.received()[0]->topic, "user") << "the ticket comes before the response";
    ASSERT_EQ(ann.response(), "match");
    EXPECT_EQ(std::pair(coins(ann), server.user(ann.id()).globalProgress->ticketsH2H),
              std::pair(std::int64_t{500}, std::int64_t{1}));

    ann.sitDown();
    server.run(1);
    ann.act(ann.shot(0, END_TURN));
    ann.events();
    // The client acts for the bot by giving the bot's id. It may get ready and shoot in its name,
    // even after 120 seconds, but may not forfeit for it.
    EXPECT_TRUE(ann.act(ann.action<UserShotReadyAction>(0, "bot:intro:0")));
    server.run(1 + 60 + 59);
    EXPECT_FALSE(ann.act(ann.action<UserForfeitMatchAction>(0, "bot:intro:0")));
    EXPECT_TRUE(ann.act(ann.shot(0, END_TURN, "bot:intro:0")));
    EXPECT_EQ(ann.events(), "timer | shot done input(me 1)");

    ann.cut();
    // A player who stays away keeps the match for 599 seconds and loses it with the 600th.
    server.run(599);
    EXPECT_TRUE(server.user(ann.id()).h2hUserData->activeMatch);
    server.run(1);
    EXPECT_EQ(server.user(ann.id()).h2hUserData->getAllTourLosses(), 1);
}

TEST_F(MatchmakingTest, InCompanyHeWaitsLongerAndNotWhileHeIsCut) {
    MatchPeer bob{server.peer()};
    ann.join();
    server.run(14.9);
    EXPECT_EQ(ann.response(), "waiting");
    ann.cut();
    bob.join();
    // More than fifteen seconds after she asked, ann gets nobody while she is cut, not even bob.
    // She keeps her place, though: resume alone, with no more time run, makes the match.
    server.run(1);
    EXPECT_EQ(bob.response(), "waiting");
    ann.resume();
    EXPECT_EQ(ann.response() + bob.response(), "matchmatch");
    EXPECT_EQ(ann.info.id, bob.info.id);

    ann.sitDown();
    server.run(60 + 120);
    EXPECT_EQ(ann.events(), "started stage | away | stageEnd end(me DISCONNECTED)") << "he never loads the table";
}

TEST_F(MatchmakingTest, AMatchThatIsCalledOffGivesBackWhatEachHasPaid) {
    // Copies four things that an entry may draw on, so the value stays as it was while the user
    // changes. Lives are read from the first active ladder, so the peer must have one.
    const auto purse = [&](const MatchPeer& peer) {
        const User user = server.user(peer.id());
        const auto& ladders = user.checkpointChallenges->activeCheckpointChallenges;
        return std::tuple(user.globalProgress->virtualCoins, user.globalProgress->ticketsH2H,
                          user.globalProgress->checkpointChallengeToken, ladders.begin()->second.lives);
    };
    const auto keep = [](User&) {};
    // With no lives left and one token, the entry has to be paid with something other than a life.
    const auto loseLives = [](User& user) {
        user.checkpointChallenges->activeCheckpointChallenges.begin()->second.lives = 0;
        user.globalProgress->checkpointChallengeToken = 1;
    };
    for (const bool isForLives : {false, true}) {
        MatchPeer one{server.peer(keep, "veteran")}, other{server.peer(isForLives ? loseLives : keep, "veteran")};
        const auto before = std::pair(purse(one), purse(other));
        const std::string ladder =
            server.user(one.id()).checkpointChallenges->activeCheckpointChallenges.begin()->first;
        one.join(isForLives ? "nine-ball" : "eightball-1", CurrencyType::Virtual, isForLives ? ladder : "");
        other.join(isForLives ? "nine-ball" : "eightball-1", CurrencyType::TicketsH2H, isForLives ? ladder : "");
        ASSERT_EQ(one.response() + other.response(), "matchmatch");
        // Both must have paid something first, or the comparison after the match is called off
        // would also pass for entries that cost nothing.
        EXPECT_NE(purse(one), before.first);
        EXPECT_NE(purse(other), before.second);
        one.cut(), other.cut();
        server.run(120);
        EXPECT_EQ(std::pair(purse(one), purse(other)), before);
    }
}

TEST_F(MatchmakingTest, ALifeComesBackAlsoWhenItsLadderEndsBeforeTheMatchIsCalledOff) {
    const auto ladders = [this](const MatchPeer& peer) { return server.user(peer.id()).checkpointChallenges; };
    MatchPeer one{server.peer({}, "veteran")}, other{server.peer({}, "veteran")};
    // A copy, because the ladder will have moved from the active to the completed ones by the end.
    const auto [id, before] = *ladders(one)->activeCheckpointChallenges.begin();
    server.jump(*before.expirationTime - server.now() - Duration::fromMinutes(1));
    for (MatchPeer* const peer : {&one, &other}) {
        peer->restart();
        peer->join("nine-ball", CurrencyType::Virtual, id);
    }
    ASSERT_EQ(one.response() + other.response(), "matchmatch");
    one.cut(), other.cut();
    // The ladder had one minute left, so it ends about 60 seconds into these 130, before the match
    // is called off. The life then has to find its ladder among the completed ones.
    server.run(130);
    EXPECT_EQ(ladders(one)->completedCheckpointChallenges.at(id).lives, before.lives);
}

TEST_F(MatchmakingTest, ABallThatATournamentHasUsedUpIsNotPlayedForNothing) {
    server.transact([&](server::Transaction& tx) {
        Inventory& inventory = *tx.user(ann.id()).inventory;
        inventory.cueBalls.at("cueball_2")->quantity = 0;
        inventory.selectedBag().selectedCueBallId = "cueball_2";
    });
    meetBot(ann);
    EXPECT_EQ(server.user(ann.id()).inventory->selectedBag().selectedCueBallId, "cueball_1");
    for (const MatchPlayerInfo& player : ann.info.players)
        if (player.userId == ann.id()) EXPECT_EQ(player.inventory->selectedBag().selectedCueBallId, "cueball_1");
}

TEST_F(MatchmakingTest, BotsSuitThePlayer) {
    MatchPeer pupil{server.peer({}, "new")};
    pupil.join();
    ASSERT_EQ(pupil.response(), "match");
    EXPECT_TRUE(pupil.info.ftueMatch);
    EXPECT_EQ(pupil.info.players.at(1).userId, "bot:ftue:1:1");

    for (int match = 0; match < 6; ++match) {
        // The first five matches bring an intro bot and the sixth another kind. The bot hosts
        // every third match, thus 2 and 5 counted from 0.
        EXPECT_EQ(meetBot(ann).userId.starts_with("bot:intro:"), match < 5);
        EXPECT_EQ(ann.info.hostPlayerId != ann.id(), match % 3 == 2);
        forfeit(ann);
    }

    MatchPeer master{server.peer({}, "veteran")};
    // Both sides of two limits: -2 still gives tier 3 and -3 gives 2; 3 still gives 3 and 4 gives
    // 4. The streak is set anew in each pass, so the forfeit before it does not matter.
    for (const auto& [streak, tier] : {std::pair(-2, 3), {-3, 2}, {3, 3}, {4, 4}}) {
        server.edit(master.id(),
                    [&](User& user) { user.h2hUserData->getTour(TourType::eightball).currentStreak = streak; });
        EXPECT_EQ(toJson(*meetBot(master, "eightball-6").botConfig), toJson(server.catalogue().bots().botConfig(tier)))
            << streak;
        forfeit(master);
    }
    meetBot(master, "nine-ball");
    EXPECT_EQ(master.info.gameLayouts.at(0).layout.mPoolBalls.size(), 10);
    EXPECT_EQ(master.info.shotTimerDuration.seconds, 25);
}

TEST_F(MatchmakingTest, WinsOpenToursAndFillTheSlotsThoughNothingIsClaimed) {
    server.jump(Duration::fromDays(3));  // Saturday pays double
    std::vector<std::int64_t> purses;
    for (int match = 0; match < 5; ++match) {
        const std::string bot = meetBot(ann).userId;
        ann.sitDown();
        server.run(1);
        const bool botBreaks = ann.info.hostPlayerId == bot;
        auto lost = ann.shot(0, LOSE_GAME, bot);
        // A bot that breaks may not lose with that shot unless the end state tells that the black
        // ball left the table. If ann breaks, she plays her turn first and the balls get four
        // seconds to stop.
        if (botBreaks) {
            EXPECT_FALSE(ann.act(lost)) << "by its break";
            lost.endState.text = R"({"gameState":{"blackBallJumpedOutOfTable":true}})";
        } else {
            ann.act(ann.shot(0, END_TURN));
            server.run(4);
        }
        EXPECT_TRUE(ann.act(lost));
        const auto& outcome = dynamic_cast<H2HMatchRewardGrant&>(*ann.sideband.rewardsAdded->at(0)).h2HRewardsDefn;
        // Put in front, so the grants are claimed newest first, against the order in which they
        // were won.
        purses.insert(purses.begin(), ann.sideband.rewardsAdded->at(0)->grantId);
        EXPECT_EQ(enumName(outcome.mysteryBagAwardType), match < 4 ? "AWARDED" : "NONE_MAXED_OUT");
        EXPECT_EQ(ann.sideband.h2hUserData->getTour(TourType::fastbreak).entries.contains(2), match >= 1);
    }
    ann.run<ClaimGlobalRewardGrantsCommand>({GrantReason::h2hMatch, purses});
    EXPECT_EQ(ann.sideband.mysteryBoxUserData->entries.size(), 4);
    // Each win brings 200 for a fee of 50, so the sum is 500 + 5 * 150 = 1250.
    EXPECT_EQ(coins(ann), 500 + 5 * (200 - 50));
}

TEST_F(MatchmakingTest, AJoinThatCannotBeGetsOneRefusalAndCostsNothing) {
    const std::tuple<std::string, CurrencyType, std::string> joins[] = {
        {"eightball-2", CurrencyType::Virtual, "TOUR_LOCKED"},
        {"eightball-99", CurrencyType::Virtual, "NOT_FOUND"},
        {"eightball-1", CurrencyType::RealMoney, "INVALID_CURRENCY"},
    };
    for (const auto& [tour, currency, code] : joins) {
        ann.join(tour, currency);
        EXPECT_EQ(ann.response(), code);
    }
    cancel(ann);
    EXPECT_EQ(ann.response(), "waiting") << "unasked, a cancel's answer would make him join again";
    // The second request is refused but the first lives on, as the cancel after it shows.
    ann.join(), ann.join();
    EXPECT_EQ(ann.response(), "ALREADY_IN_MATCH");
    cancel(ann);
    EXPECT_EQ(ann.response(), "CANCELLED_MATCH_REQUEST");
    ann.join();
    // A restart drops the request: twenty seconds later there is still no match, and the coins are
    // untouched.
    ann.restart();
    server.run(20);
    EXPECT_EQ(ann.response(), "waiting");
    EXPECT_EQ(coins(ann), 500);

    ann.join();
    // The fee of 50 was there when ann asked but is not when the match is to be made. The balance
    // counts at that moment too, and 49 is one short.
    server.edit(ann.id(), [](User& user) { user.globalProgress->virtualCoins = 49; });
    server.run(20);
    EXPECT_EQ(ann.response(), "NOT_ENOUGH_CURRENCY");
}

TEST_F(MatchmakingTest, ARematchSwapsTheHosts) {
    MatchPeer bob{server.peer()};
    playOnce(bob);
    bob.run<StartChatChannelSubscriptionCommand>({bob.info.chatChannelId});
    ann.askRematch();
    EXPECT_EQ(rematchStatus(bob), "ACCEPTED");
    EXPECT_THAT(bob.take<ChatChannelUpdatedMessage>().back()->messages.at(0)->payload->toString(),
                testing::HasSubstr("private-chat-text-1"));
    bob.askRematch();
    ASSERT_EQ(ann.response() + bob.response(), "matchmatch");
    EXPECT_EQ(ann.info.hostPlayerId, bob.id());
    // Two fees of 50 are gone from 500, and nothing was won, since he forfeited the first match.
    EXPECT_EQ(coins(bob), 400);
}

TEST_F(MatchmakingTest, WhoWaitsForARematchLearnsThatItWillNotCome) {
    // Four ways for bob to drop out: he refuses, his client starts anew, he looks for another
    // match, or he lets a minute pass. The third also reads away the answer to his cancel, which
    // could otherwise be taken for the one to his late request.
    const std::function<void(MatchPeer&)> ways[] = {
        [](MatchPeer& bob) {
            RejectH2HRematchMatchRequest request;
            request.matchId = bob.info.id;
            bob.send("h2h", request);
        },
        [](MatchPeer& bob) { bob.restart(); },
        [](MatchPeer& bob) { bob.join(), cancel(bob), bob.response(); },
        [&](MatchPeer&) { server.run(60); },
    };
    for (const auto& leave : ways) {
        MatchPeer bob{server.peer()};
        playOnce(bob);
        ann.askRematch();
        leave(bob);
        EXPECT_EQ(ann.response(), "REJECTED_MATCH_REQUEST");
        EXPECT_THAT(rematchStatus(ann) + rematchStatus(bob), testing::HasSubstr("REJECTED"));
        bob.askRematch();
        EXPECT_EQ(bob.response(), "REJECTED_MATCH_REQUEST");
    }
}

TEST_F(MatchmakingTest, FriendsPlayForAFifthOfTheFeeAndNoTrophies) {
    // A user without a connection: the invitation is made while he is away and must reach him when
    // he comes.
    const TestUser away = server.makeUser();
    const std::string lobby = challenge(away.id);
    MatchPeer bob{server.peer(away)}, stranger{server.peer()};
    EXPECT_EQ(bob.take<UserLobbyInvitesReceivedMessage>().at(0)->userLobbies.at(0)->id, lobby);
    bob.run<DeferMatchInviteCommand>({lobby, "inMatch"});
    EXPECT_EQ(ann.take<UserLobbyUpdatedMessage>().at(0)->userLobby->gameStates.at(bob.id()), "inMatch");
    EXPECT_TRUE(bob.take<UserLobbyUpdatedMessage>().empty());
    stranger.run<RejectUserLobbyInviteCommand>({lobby});
    stranger.joinLobby(lobby);
    EXPECT_EQ(stranger.response(), "REJECTED_MATCH_REQUEST");

    server.run(100);
    // The header belongs to the opening of the connection, so a restart has to follow before it
    // counts. The refusal leaves the lobby standing, and with a fresh opening bob gets in.
    bob.opening.headers["client-version"] = "1.10.0.1";
    bob.restart();
    bob.joinLobby(lobby);
    EXPECT_EQ(bob.response(), "SIM_INCOMPATIBLE_TOO_NEW");
    bob.opening = server.peer(away).opening;
    bob.restart();
    bob.joinLobby(lobby);
    ASSERT_EQ(ann.response() + bob.response(), "matchmatch");
    forfeit(bob);
    const User winner = server.user(ann.id());
    // A fifth of 50 is 10, so 500 - 10 = 490. The 20 won show in the stats but not yet among the
    // coins.
    EXPECT_EQ(winner.globalProgress->virtualCoins, 490);
    EXPECT_EQ(winner.h2hUserData->getTotalTrophies(), 0);
    EXPECT_EQ(winner.friendChallenge->stats.at(bob.id()).coinsWon, 20);
    EXPECT_EQ(bob.sideband.updatedFriendChallengeStats->second.losses, 1);
}

TEST_F(MatchmakingTest, TwoWhoChallengeEachOtherAreAtOneTable) {
    MatchPeer bob{server.peer()};
    server.transact([&](server::Transaction& tx) {
        tx.open<server::FriendList>(ann.id()).data.friends[bob.id()];
        tx.open<server::FriendList>(bob.id()).data.friends[ann.id()];
    });
    // Unlike the fixture's helper of the same name, which it hides, this one neither makes the
    // friendship nor joins the lobby.
    const auto challenge = [](MatchPeer& from, MatchPeer& to) {
        return from.run<InitiateFriendMatchCommand>({"eightball-1", to.id(), {0, CurrencyType::Virtual}}).userLobbyId;
    };
    const std::string annsLobby = challenge(ann, bob), bobsLobby = challenge(bob, ann);
    EXPECT_EQ(bob.take<UserLobbyUpdatedMessage>().size(), 1) << "her invitation needs no answer any more";
    bob.joinLobby(bobsLobby);
    ann.joinLobby(annsLobby);
    EXPECT_EQ(ann.response() + bob.response(), "matchmatch");
    EXPECT_EQ(ann.info.id, bob.info.id);
}

TEST_F(MatchmakingTest, ALobbyEndsByRejectionCancelTimeOrWithTheFriendship) {
    MatchPeer bob{server.peer()};
    bob.run<RejectUserLobbyInviteCommand>({challenge(bob.id())});
    EXPECT_EQ(ann.response(), "REJECTED_MATCH_REQUEST");

    const std::string lobby = challenge(bob.id());
    cancel(ann);
    EXPECT_EQ(ann.response(), "CANCELLED_MATCH_REQUEST");
    EXPECT_EQ(bob.take<UserLobbyUpdatedMessage>().size(), 1);
    bob.joinLobby(lobby);
    EXPECT_EQ(bob.response(), "REJECTED_MATCH_REQUEST");

    challenge(bob.id());
    server.run(300);
    EXPECT_EQ(ann.response(), "REJECTED_MATCH_REQUEST");

    challenge(bob.id());
    ann.run<RemoveFriendCommand>({bob.id(), false});
    EXPECT_EQ(ann.response(), "REJECTED_MATCH_REQUEST") << "with the friendship";

    // Even for one who is no friend the command gives a lobby id; the refusal comes on joining.
    bob.joinLobby(bob.run<InitiateFriendMatchCommand>({"eightball-1", "bot:7", {}}).userLobbyId);
    EXPECT_EQ(bob.response(), "REJECTED_MATCH_REQUEST") << "no friend of his";
}

TEST_F(MatchmakingTest, AComputerFriendWhoIsOnlineAccepts) {
    const server::Population& population = server.catalogue().population();
    for (const bool isOnline : {false, true}) {
        // The answer is looked for three seconds after the challenge, so the friend is picked by
        // whether it will be online then, not now.
        const Instant then = server.now() + Duration::fromSeconds(3);
        challenge(*std::ranges::find_if(population.idsOfTour(1), [&](const std::string& id) {
            return population.isOnline(*population.find(id), then) == isOnline;
        }));
        server.run(3);
        EXPECT_EQ(ann.response(), isOnline ? "match" : "waiting");
        // Ends the lobby that got no answer and throws the reply away, so the second pass starts
        // afresh.
        cancel(ann), ann.response();
    }
    EXPECT_TRUE(ann.info.isFriendMatch && ann.info.players.at(1).botConfig);
}

}  // namespace
