// What a shot brought. The progress describes the rack with which the player goes on.
#pragma once
#include "game/features/match/api/UserShotTakenAction.h"
#include "game/online/models/PoolBattleClientProgress.h"

struct BattleShotReport {
    int score = 0, pocketedBalls = 0;
    bool fouled = false, krellShot = false;
    int targetHitCount = 0, bullsEyeCount = 0;
    PoolBattleClientProgress clientProgress;
    UserShotTakenAction::ShotStats shotStats;
};
