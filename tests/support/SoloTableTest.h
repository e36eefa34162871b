// For tests that play a game for one on the real screens.
#pragma once
#include "tests/support/GameTest.h"

class PoolEngineManager;

class SoloTableTest : public GameTest {
protected:
    static PoolEngineManager& table();
    void waitForTurn();
    // Both return when the shot has begun.
    void playBestShot();  // the computer's
    void shoot(Vec3 direction, float power);
    void waitForRest();
};
