// What tests on the real pool table start from: its scene and the services that it needs. Work for other threads is
// done at once.
#pragma once
#include "tests/support/HeadlessTest.h"

class RuzuDuzuPlayer;

class PoolSceneTest : public HeadlessTest {
protected:
    static void SetUpTestSuite();
    PoolSceneTest();

    static Scene& scene();
    // The cue and the cue ball that every new player has.
    static void equip(RuzuDuzuPlayer& player);
};
