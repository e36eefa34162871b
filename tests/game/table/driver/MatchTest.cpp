// Whole matches on the real table.
#include "engine/scene/Transform.h"
#include "game/table/physics/BallListener.h"
#include "tests/game/table/driver/TableMatch.h"

TEST_F(TableMatch, PlaysItselfToAWinner) {
    for (const char* const game : {"table/Engine8Ball", "table/Engine9Ball"}) {
        for (const char* const matchId : {"match-1", "match-2", "match-3"}) {
            SCOPED_TRACE(std::string(game) + " " + matchId);
            setUp(game, matchId, {.call8Ball = true});
            while (!driver->isOver && driver->shots < 100 && !HasFailure()) {
                startTurn();
                const auto thought = engine->aiManager->easiestPot(RuzuDuzuPlayer::currentPlayer());
                ASSERT_TRUE(headless.runUntil(thought));
                play(*thought.toPromise().value());
                EXPECT_EQ(driver->judgedLive, driver->judgedFromRecords) << driver->message;
            }
            EXPECT_TRUE(driver->isOver);
            EXPECT_TRUE(RuzuDuzuPlayer::GetWinner());
            tearDown();
        }
    }
}

TEST_F(TableMatch, ASecondMatchFindsNothingOfTheFirst) {
    std::vector<std::string> racks;
    std::vector<std::multiset<std::string>> objectsAfterwards;
    for (int match = 0; match < 2; ++match) {
        setUp("table/Engine8Ball", "match-1");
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
    EXPECT_EQ(racks[0], racks[1]);
    EXPECT_EQ(objectsAfterwards[0], objectsAfterwards[1]);
}

TEST_F(TableMatch, AfterAWeakBreakTheOpponentBreaksANewRack) {
    setUp("table/Engine8Ball", "match-1");
    startTurn();
    const auto rack = [&] { return toJson(engine->physicsManager->getCurrentMechanicalStateOfBalls()); };
    const std::string before = rack();
    playBreak(0.05f);
    EXPECT_NE(rack(), before);
    startTurn();
    EXPECT_EQ(rack(), before);
    EXPECT_EQ(RuzuDuzuPlayer::turnId(), 1);
    playBreak();
    EXPECT_FALSE(engine->gameState()->inBreak());
}

TEST_F(TableMatch, AHardBreakOpensTheRack) {
    const std::pair<const char*, std::size_t> games[] = {{"table/Engine8Ball", 8}, {"table/Engine9Ball", 6}};
    for (const auto& [game, enough] : games) {
        int open = 0;
        for (int match = 0; match < 20; ++match) {
            setUp(game, "break-" + std::to_string(match));
            startTurn();
            std::set<int> atCushions;
            engine->physicsManager->OnBallHitRail.add(*engine, [&](BallListener& ball, int) {
                if (!ball.poolBall->isCueBall()) atCushions.insert(ball.poolBall->id);
            });
            playBreak();
            open += atCushions.size() >= enough;
            tearDown();
        }
        EXPECT_GE(open, 19) << game;
    }
}

TEST_F(TableMatch, WithoutALayoutNothingIsSetUp) {
    const auto config = makeConfig("match-1");
    config->gameLayout = nullptr;
    const auto ready = setUpEngine("table/Engine9Ball", config);
    EXPECT_EQ(ready.status(), TaskStatus::failed);
    ready.forget();
    EXPECT_EQ(headless.takeFailures().size(), 1u);
    EXPECT_FALSE(RuzuDuzuPlayer::initialized());
    EXPECT_TRUE(findAll<PoolBall>().empty());
}
