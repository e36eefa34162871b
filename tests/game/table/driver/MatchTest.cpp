// Whole matches on the real table.
#include "tests/game/table/driver/TableMatch.h"

TEST_F(TableMatch, PlaysItselfToAWinner) {
    for (const char* const game : {"table/Engine8Ball", "table/Engine9Ball"}) {
        SCOPED_TRACE(game);
        setUp(game, "match-1", {.call8Ball = true});
        driver->isOver = false;
        for (int shots = 0; !driver->isOver && shots < 200 && !HasFailure(); ++shots) {
            startTurn();
            const auto thought = engine->aiManager->easiestPot(RuzuDuzuPlayer::currentPlayer());
            ASSERT_TRUE(headless.runUntil(thought, 6000));
            const auto shot = thought.toPromise().value();
            play(*shot);
            EXPECT_EQ(driver->judgedLive, driver->judgedFromRecords);
            std::printf("%d: player %d, type %d: %s\n", shots, shot->player->playerId, int(shot->shotType),
                        driver->message.c_str());
        }
        EXPECT_TRUE(driver->isOver);
        EXPECT_TRUE(RuzuDuzuPlayer::GetWinner());
        destroyNow(&engine->object());
    }
}
