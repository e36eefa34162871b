#include "tests/support/PoolSceneTest.h"

#include "engine/scene/Scenes.h"
#include "game/app/GameTypes.h"
#include "game/app/TableServices.h"
#include "game/online/models/GlobalGameData.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

static const char* const name = "PoolEngineScene";

void PoolSceneTest::SetUpTestSuite() { registerGameTypes(); }

PoolSceneTest::PoolSceneTest() : HeadlessTest({.workers = WorkerMode::immediate}) {
    createTableServices();
    EXPECT_TRUE(headless.runUntil(scenes().load(name)));
}

Scene& PoolSceneTest::scene() { return *scenes().find(name); }

void PoolSceneTest::equip(RuzuDuzuPlayer& player) {
    player.setupCue(GlobalGameData::get().houseCue);
    player.setupCueBall(GlobalGameData::get().houseCueBall, false, false);
}
