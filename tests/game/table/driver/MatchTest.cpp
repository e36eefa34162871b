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
            std::printf("%s %s %d\n", game, matchId, driver->shots);
            tearDown();
        }
    }
}

TEST_F(TableMatch, ASecondMatchFindsNothingOfTheFirst) {
    const auto objects = [] {
        std::vector<std::string> names;
        for (const Object* const root : allRoots())
            for (const Transform* const one : root->getComponentsInChildren<Transform>(true))
                names.push_back(one->object().name);
        return names;
    };
    const std::vector<std::string> before = objects();
    std::string rack;
    for (int round = 0; round < 2; ++round) {
        setUp("table/Engine8Ball", "match-1");
        startTurn();
        const std::string balls = toJson(engine->physicsManager->getCurrentMechanicalStateOfBalls());
        if (round == 0) rack = balls;
        EXPECT_EQ(balls, rack);
        EXPECT_TRUE(engine->gameState()->inBreak());
        EXPECT_EQ(RuzuDuzuPlayer::currentPlayer()->shotNumber, 1);
        play(*engine->aiManager->getDefaultAimShot(RuzuDuzuPlayer::currentPlayer()));
        EXPECT_EQ(driver->shots, 1);
        tearDown();
        EXPECT_FALSE(RuzuDuzuPlayer::initialized());
        EXPECT_FALSE(RuzuDuzuGameManager::instance());
        EXPECT_FALSE(engine);
        EXPECT_EQ(objects(), before);
    }
}

TEST_F(TableMatch, AHardBreakOpensTheRack) {
    for (const char* const game : {"table/Engine8Ball", "table/Engine9Ball"}) {
        int open = 0;
        for (int match = 0; match < 20; ++match) {
            setUp(game, "break-" + std::to_string(match));
            startTurn();
            std::set<int> atCushions;
            engine->physicsManager->OnBallHitRail.add(*engine, [&](BallListener& ball, int) {
                if (!ball.poolBall->isCueBall()) atCushions.insert(ball.poolBall->id);
            });
            play(*engine->aiManager->getDefaultAimShot(RuzuDuzuPlayer::currentPlayer()));
            open += atCushions.size() >= (engine->poolBalls.size() > 10 ? 8 : 5);
            std::printf("%s %d: %zu\n", game, match, atCushions.size());
            tearDown();
        }
        EXPECT_GE(open, 18) << game;
    }
}
