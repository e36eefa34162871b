/*
 * Plays shots through the cue of the main player on the table that the running game provides. A
 * turn goes waitForTurn, a shot, waitForRest. The shot methods return only once physics reports a
 * shot in progress; without that, waitForRest would take the stillness before the stroke for the
 * end of the shot.
 */
#include "tests/support/SoloTableTest.h"

#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/ai/ShotInfo.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"

namespace {

void play(const ShotInfo& shot) {
    NewCueStickController& cue = *RuzuDuzuPlayer::mainPlayer()->cueStickController;
    cue.playShot(cue.getImpulse(shot));
}

}  // namespace

PoolEngineManager& SoloTableTest::table() { return *RuzuDuzuGameManager::instance()->poolEngineManager; }

void SoloTableTest::waitForTurn() {
    // Asked repeatedly, perhaps before there is a game, so the instance is tested before table()
    // dereferences it.
    waitUntil("he may shoot", [] { return RuzuDuzuGameManager::instance() && table().shotController->enabled(); });
    settle();
}

void SoloTableTest::playBestShot() {
    const ShotPtr shot = await(table().aiManager->easiestPot(RuzuDuzuPlayer::mainPlayer()).toPromise());
    if (!shot) throw Exception("The computer has found no shot");
    play(*shot);
    waitUntil("the shot begins", [] { return table().physicsManager->anyShotInProgress(); });
}

void SoloTableTest::shoot(Vec3 direction, float power) {
    const Vec3 from = table().cueBall()->position();
    // The target is relative to the cue ball: from (1, 0, 2) with direction (0, 0, 1) it is (1, 0,
    // 3).
    play(
        ShotInfo(RuzuDuzuPlayer::mainPlayer(), from, from + direction, ShotType::Straight).setShotImpulse(power, true));
    waitUntil("the shot begins", [] { return table().physicsManager->anyShotInProgress(); });
}

void SoloTableTest::waitForRest() {
    waitUntil("the balls lie still", [] { return !table().physicsManager->anyShotInProgress(); }, 6000);
}
