/*
 * Loads the real table's scene for a test, after registering the game's types and creating the
 * table's services.
 */
#include "tests/support/PoolSceneTest.h"

#include "engine/scene/Scenes.h"
#include "game/app/GameTypes.h"
#include "game/app/TableServices.h"
#include "game/online/models/HouseEquipment.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

static const char* const name = "PoolEngineScene";

void PoolSceneTest::SetUpTestSuite() { registerGameTypes(); }

PoolSceneTest::PoolSceneTest() : HeadlessTest({.workers = WorkerMode::immediate}) {
    createTableServices();
    EXPECT_TRUE(headless.runUntil(scenes().load(name)));
}

// Needs the load in the constructor to have worked: EXPECT_TRUE there notes a failure but lets the
// test go on.
Scene& PoolSceneTest::scene() { return *scenes().find(name); }

void PoolSceneTest::equip(RuzuDuzuPlayer& player) {
    player.setupCue(HouseEquipment::get().houseCue);
    player.setupCueBall(HouseEquipment::get().houseCueBall, false, false);
}
