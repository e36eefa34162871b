// Whole matches on the real table.
#include "engine/scene/Transform.h"
#include "game/table/physics/BallListener.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"
#include "tests/game/table/driver/TableMatch.h"

TEST_F(TableMatch, PlaysItselfToAWinner) {
    for (const char* const game : {"table/Engine8Ball", "table/Engine9Ball"}) {
        for (const char* const matchId : {"match-1", "match-2", "match-3"}) {
            SCOPED_TRACE(std::string(game) + " " + matchId);
            setUp(game, matchId, {.call8Ball = true});
            // A limit of 100 shots and a look at failures end a match that would otherwise go on
            // without a winner.
            while (!driver->isOver && driver->shots < 100 && !HasFailure()) {
                startTurn();
                const auto thought = engine->aiManager->easiestPot(RuzuDuzuPlayer::currentPlayer());
                ASSERT_TRUE(headless.runUntil(thought));
                play(*thought.toPromise().value());
                // The shot is judged twice, once while it is played and once from its records, and
                // both must come to the same verdict.
                EXPECT_EQ(driver->judgedLive, driver->judgedFromRecords) << driver->message;
            }
            EXPECT_TRUE(driver->isOver);
            EXPECT_TRUE(RuzuDuzuPlayer::GetWinner());
            tearDown();
        }
    }
}

TEST_F(TableMatch, TwoMachinesPlayTheSameMatch) {
    // What one machine knows after a turn: the impulse that was played and everything that came of
    // it. It serves both as the expected result and as the message a late machine joins from.
    struct Turn {
        FImpulse impulse;
        std::string shooter, state;
        std::vector<std::string> players;  // by user
        std::vector<BallMechanicalData> balls;
    };
    const auto playTurn = [&](const FImpulse& impulse) {
        // Taken before the shot, because the turn may pass to the other player during it.
        const auto shooter = std::dynamic_pointer_cast<SyncH2HPoolPlayer>(RuzuDuzuPlayer::currentPlayer());
        play(impulse);
        Turn turn{impulse, shooter->userId, toJson(*engine->gameState()), {}, {}};
        // In a fixed order of users, so that two machines can be compared whoever is at the table.
        for (const char* const user : {"1", "2"}) turn.players.push_back(toJson(*SyncH2HPoolPlayer::getPlayer(user)));
        for (const Ref<PoolBall>& ball : engine->poolBalls) turn.balls.push_back(ball->getBallMechanicalData());
        return turn;
    };
    // Puts a freshly set up match into the state after the given turn: rules first, then players
    // and balls. The turn goes last and to the one who shot, so that the next startTurn sets out
    // from where the first machine stood.
    const auto join = [&](const Turn& last) {
        engine->gameManager()->updateGameState(
            dynamic_cast<SyncH2HRuzuDuzuGameState&>(*fromJson<std::shared_ptr<GameState>>(last.state)));
        for (const std::string& text : last.players) {
            const auto sent =
                std::dynamic_pointer_cast<SyncH2HPoolPlayer>(fromJson<std::shared_ptr<RuzuDuzuPlayer>>(text));
            engine->gameManager()->updatePlayersState({sent});
            SyncH2HPoolPlayer::getPlayer(sent->userId)->shotNumber = sent->shotNumber;  // the next timer tells it
        }
        engine->syncBallMechStatesFromNetwork(last.balls, nullptr);
        RuzuDuzuPlayer::SetTurn(SyncH2HPoolPlayer::getPlayer(last.shooter)->playerId);
    };

    for (const char* const game : {"table/Engine8Ball", "table/Engine9Ball"}) {
        SCOPED_TRACE(game);
        std::vector<Turn> turns;
        setUp(game, "match-1");
        // Twelve turns are enough for the comparison; a match that ends sooner gives fewer.
        while (turns.size() < 12 && !driver->isOver) {
            startTurn();
            const auto player = RuzuDuzuPlayer::currentPlayer();
            const auto thought = engine->aiManager->easiestPot(player);
            ASSERT_TRUE(headless.runUntil(thought));
            turns.push_back(playTurn(player->cueStickController->getImpulse(*thought.toPromise().value())));
        }
        tearDown();
        // The second machine plays once from the rack and once from the middle. With 12 turns it
        // joins at 6: the state comes from turns[5], and turns 6 to 11 are replayed.
        for (const std::size_t joinsAt : {std::size_t{0}, turns.size() / 2}) {
            setUp(game, "match-1", {}, true);
            if (joinsAt) join(turns[joinsAt - 1]);
            for (std::size_t i = joinsAt; i < turns.size(); ++i) {
                SCOPED_TRACE("joined at turn " + std::to_string(joinsAt) + ", now in turn " + std::to_string(i));
                startTurn();
                // The recorded impulse is played instead of letting this machine think for itself,
                // so any difference comes from the simulation or the rules.
                const Turn there = turns[i], here = playTurn(there.impulse);
                EXPECT_EQ(here.shooter, there.shooter);
                EXPECT_EQ(here.state, there.state);
                EXPECT_EQ(here.players, there.players);
                for (std::size_t ball = 0; ball < there.balls.size(); ++ball) {
                    EXPECT_EQ(here.balls[ball].pocketId, there.balls[ball].pocketId);
                    // Places are compared exactly, without tolerance, since the smallest deviation
                    // would grow from shot to shot. For a pocketed ball the pocket is enough.
                    if (!there.balls[ball].isInPocket())
                        EXPECT_EQ(here.balls[ball].position, there.balls[ball].position);
                }
            }
            tearDown();
        }
    }
}

TEST_F(TableMatch, ANineThatDoesntCountReturnsToItsSpotOnce) {
    setUp("table/Engine9Ball", "match-1");
    const auto& state = dynamic_cast<NineRuzuDuzuGameState&>(*engine->gameState());
    PoolBall& nine = *engine->getBallById(9);
    // Read before anything moves: the nine's place in the rack is the spot it must return to.
    const Vec3 spot = nine.position();
    startTurn();
    // Puts the nine into pocket 2 without a shot, at a place below the cloth.
    nine.setMechanicalData({9, 2, FVector3::from(Vec3{1.2f, -0.1f, 0.6f}), {}});
    NineRuzuDuzuGameState sent;  // by the other machine, which may name balls that don't exist
    sent.setInBreak(false);
    sent.remainingBalls = {1, 2};
    // Ball 42 doesn't exist and has to be passed over without harm, while the nine goes back on
    // the table and into remainingBalls, making {1, 2, 9}.
    sent.spottedBallIds = {9, 42};
    engine->gameManager()->updateGameState(sent);
    // The second round shows that the nine isn't spotted again: it still lies on its spot, and the
    // set is unchanged. No shot is played in between; the timer ends the turn.
    for (int turn = 0; turn < 2; ++turn) {
        startTurn();
        EXPECT_FALSE(nine.inPocket());
        EXPECT_LT(distance(nine.position(), spot), 0.001f);
        EXPECT_EQ(state.remainingBalls, (std::set{1, 2, 9}));
        engine->gameManager()->callOnEndTimer(true);
    }
}

TEST_F(TableMatch, ASecondMatchFindsNothingOfTheFirst) {
    std::vector<std::string> racks;
    // A multiset, because many objects share a name and one more of them has to be noticed.
    std::vector<std::multiset<std::string>> objectsAfterwards;
    for (int match = 0; match < 2; ++match) {
        setUp("table/Engine8Ball", "match-1", {.cushionShotAll = true});
        startTurn();
        racks.push_back(toJson(engine->physicsManager->getCurrentMechanicalStateOfBalls()));
        EXPECT_TRUE(engine->gameState()->inBreak());
        EXPECT_EQ(RuzuDuzuPlayer::currentPlayer()->shotNumber, 1);
        playBreak();
        EXPECT_EQ(driver->shots, 1);
        tearDown();
        EXPECT_FALSE(RuzuDuzuPlayer::initialized());
        EXPECT_FALSE(RuzuDuzuGameManager::instance());
        std::multiset<std::string>& objects = objectsAfterwards.emplace_back();
        for (const Object* const root : allRoots())
            for (const Transform* const one : root->getComponentsInChildren<Transform>(true))
                objects.insert(one->object().name);
    }
    // The same match id must give the same rack, whatever was played before.
    EXPECT_EQ(racks[0], racks[1]);
    // What remains after the first match is compared with what remains after the second, so things
    // created once and kept do no harm, but anything that piles up shows.
    EXPECT_EQ(objectsAfterwards[0], objectsAfterwards[1]);
}

TEST_F(TableMatch, AfterAWeakBreakTheOpponentBreaksANewRack) {
    setUp("table/Engine8Ball", "match-1");
    startTurn();
    const auto rack = [&] { return toJson(engine->physicsManager->getCurrentMechanicalStateOfBalls()); };
    const std::string before = rack();
    // Strong enough to move the balls, too weak to count as a break. The next startTurn then
    // restores the same rack, ball for ball, and the turn has passed to player 1.
    playBreak(0.05f);
    EXPECT_NE(rack(), before);
    startTurn();
    EXPECT_EQ(rack(), before);
    EXPECT_EQ(RuzuDuzuPlayer::turnId(), 1);
    // With the usual force the break counts, and the game leaves that phase.
    playBreak();
    EXPECT_FALSE(engine->gameState()->inBreak());
}

// Two balls closer than 0.075 are taken for neighbours and must then lie 0.07 apart, give or take
// 0.00000025. After the break it is counted how many balls reach a cushion.
TEST_F(TableMatch, AHardBreakOpensTheRack) {
    // The second number is how many different balls must reach a cushion for the rack to count as
    // open.
    const std::pair<const char*, std::size_t> games[] = {{"table/Engine8Ball", 8}, {"table/Engine9Ball", 6}};
    for (const auto& [game, enough] : games) {
        int open = 0;
        for (int match = 0; match < 20; ++match) {
            setUp(game, "break-" + std::to_string(match));
            startTurn();
            // A gap keeps the rack together, and overlapping balls may be thrown off the table.
            for (const auto& one : engine->poolBalls)
                for (const auto& other : engine->poolBalls)
                    if (const float apart = distance(one->position(), other->position()); one != other && apart < 0.075f)
                        EXPECT_NEAR(apart, 0.07f, 2.5e-7f) << one->id << " and " << other->id;
            // A set of ids, so a ball that touches several cushions counts once. The handler
            // refers to this local set, so the engine has to be torn down before the round ends.
            std::set<int> atCushions;
            engine->physicsManager->OnBallHitRail.add(*engine, [&](BallListener& ball, int) {
                if (!ball.poolBall->isCueBall()) atCushions.insert(ball.poolBall->id);
            });
            playBreak();
            open += atCushions.size() >= enough;
            tearDown();
        }
        // One of the 20 racks may stay closed.
        EXPECT_GE(open, 19) << game;
    }
}

TEST_F(TableMatch, WithoutALayoutNothingIsSetUp) {
    const auto config = makeConfig("match-1");
    config->gameLayout = nullptr;
    const auto ready = setUpEngine("table/Engine9Ball", config);
    // The task has failed by the time it is returned; no frame has to run first.
    EXPECT_EQ(ready.status(), TaskStatus::failed);
    ready.forget();
    // The forgotten task reports its failure to headless, where exactly one must be waiting.
    EXPECT_EQ(headless.takeFailures().size(), 1u);
    // A failed start must leave nothing half built: no players and no balls.
    EXPECT_FALSE(RuzuDuzuPlayer::initialized());
    EXPECT_TRUE(findAll<PoolBall>().empty());
}
