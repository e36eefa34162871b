/*
 * Describes the fields of the player's battle actions to the type system. The descriptions follow
 * the inheritance: a class names its base first, then adds its own fields, so score is listed once
 * in BattleUserInputAction and reaches the three concrete actions through it. Those three also
 * name themselves as variants of UserMatchAction.
 */
#include "game/features/battles/api/BattleActions.h"

#include "engine/types/TypeDescription.h"

void BattleShotData::describe(TypeDescription<BattleShotData>& type) {
    type.field("ballsMechStateBeforeShot", &BattleShotData::ballsMechStateBeforeShot)
        .field("ballsMechStateAfterShot", &BattleShotData::ballsMechStateAfterShot)
        .field("fImpulse", &BattleShotData::fImpulse)
        .field("turnNumber", &BattleShotData::turnNumber);
}

// It has no variantOf name, because it serves just as a base for the concrete actions.
void BattleUserInputAction::describe(TypeDescription<BattleUserInputAction>& type) {
    type.base<UserShotTakenAction>().field("score", &BattleUserInputAction::score);
}

void PoolBattleUserShotAction::describe(TypeDescription<PoolBattleUserShotAction>& type) {
    type.base<BattleUserInputAction>()
        .variantOf<UserMatchAction>("PoolBattleUserShotAction")
        .field("cueBallId", &PoolBattleUserShotAction::cueBallId)
        .field("pocketedBallsCount", &PoolBattleUserShotAction::pocketedBallsCount)
        .field("fouled", &PoolBattleUserShotAction::fouled)
        .field("shotData", &PoolBattleUserShotAction::shotData)
        .field("krellShot", &PoolBattleUserShotAction::krellShot)
        .field("userClientState", &PoolBattleUserShotAction::userClientState);
}

// The variant is entered under UserMatchAction, the root of the family, and not under the direct
// base, which is a concrete action with a name of its own.
void TargetChallengeUserShotAction::describe(TypeDescription<TargetChallengeUserShotAction>& type) {
    type.base<PoolBattleUserShotAction>()
        .variantOf<UserMatchAction>("TargetChallengeUserShotAction")
        .field("targetsHitCount", &TargetChallengeUserShotAction::targetsHitCount)
        .field("bullsEyeCount", &TargetChallengeUserShotAction::bullsEyeCount);
}

void PoolBattleAimOrCueBallUpdatedAction::describe(TypeDescription<PoolBattleAimOrCueBallUpdatedAction>& type) {
    type.base<BattleUserInputAction>()
        .variantOf<UserMatchAction>("PoolBattleAimOrCueBallUpdatedAction")
        .field("cueBallId", &PoolBattleAimOrCueBallUpdatedAction::cueBallId);
}
