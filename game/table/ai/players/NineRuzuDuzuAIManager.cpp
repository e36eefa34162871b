/*
 * Adapts the shared two-player search to 9-ball, where the game logic decides which ball may be
 * hit. When the calculator finds no kick or bank, or a pot is to be missed, it asks for a
 * strategic miss on the first ball that may be targeted.
 */
#include "game/table/ai/players/NineRuzuDuzuAIManager.h"

#include "engine/types/TypeDescription.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/nineball/NineBallGameLogic.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"

void NineRuzuDuzuAIManager::describe(TypeDescription<NineRuzuDuzuAIManager>& type) {
    type.name("NineRuzuDuzuAIManager").base<SyncH2HAIManager>();
}

bool NineRuzuDuzuAIManager::cannotTarget(const PoolBall& ball, bool,
                                         bool includeBallsThatCanOnlyBeTargetedInDirectly) const {
    // In this mode every ball but the cue ball passes, without asking the game logic.
    if (includeBallsThatCanOnlyBeTargetedInDirectly) return ball.isCueBall();
    return !NineBallGameLogic::canTarget(ball.id, *NineBallGameLogic::gameState());
}

ShotPtr NineRuzuDuzuAIManager::getDefaultAimShot(const AICalcContext& context, bool) const {
    return SyncH2HAIManager::getDefaultAimShot(context, false);
}

AICalcContext::Pockets NineRuzuDuzuAIManager::getValidPockets(AICalcContext::Pockets all) const {
    const auto& rules = NineBallGameLogic::gameState()->layoutRules;
    // The pockets are narrowed if rules exist, the flag is on and ids are given; if one of these
    // is lacking, all count.
    return rules && rules->usePocketRule && rules->validPocketIds ? onlyPockets(all, *rules->validPocketIds) : all;
}

Task<ShotPtr> NineRuzuDuzuAIManager::testStrategicMissShot(Context context) {
    for (const Ref<PoolBall>& ball : context->targetPoolBalls)
        if (!cannotTarget(*ball, false, false))
            co_return co_await aiCalculator().getStrategicallyMissedKickOrBankShot(context, ball);
    // Null sends the caller on to its next fallback.
    co_return nullptr;
}

Task<ShotPtr> NineRuzuDuzuAIManager::processCalculatedKickOrBankShot(Context context, ShotPtr shot) {
    co_return shot ? shot : co_await testStrategicMissShot(context);
}
