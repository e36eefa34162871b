/*
 * Leads a turn from its query to a shot. calculateShot builds the context, stores the default aim
 * on the player and, unless that aim is all that's wanted, shows it with the cue and hands the
 * search to calculateComputersShot of the game's own kind. Contexts are made in two virtual steps,
 * getShotContext and getAICalcContext, so a kind can replace either, or just the list of balls.
 */
#include "game/table/ai/RuzuDuzuAIManager.h"

#include "engine/types/TypeDescription.h"
#include "game/table/ai/search/PoolAICalculator.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

void RuzuDuzuAIManager::describe(TypeDescription<RuzuDuzuAIManager>& type) {
    type.name("RuzuDuzuAIManager")
        .base<Component>()
        .field("poolEngineManager", &RuzuDuzuAIManager::poolEngineManager, required)
        .field("aimAssist", &RuzuDuzuAIManager::aimAssist);
}

Promise<CalculatedShot> RuzuDuzuAIManager::calculatePlayerShot(const Query& calcQuery) {
    // For the local player only aimAssist counts, and for the others only whether they are bots. A
    // human opponent therefore gets the simple aim too.
    const bool isCalculated =
        calcQuery->player == RuzuDuzuPlayer::mainPlayer() ? aimAssist : calcQuery->player->isBot();
    return calculateShot(calcQuery, !isCalculated);
}

Task<CalculatedShot> RuzuDuzuAIManager::calculateShot(Query calcQuery, bool useSimpleAimShot) {
    const Context context = makeContext(calcQuery);
    // Must come before the cue is shown, for showDefaultCueStickAim reads the aim back from the
    // player.
    calcQuery->player->setDefaultAimShot(getDefaultAimShot(*context, true));
    if (useSimpleAimShot) co_return CalculatedShot{calcQuery->player->defaultAimShot(), {}};
    co_await showDefaultCueStickAim(context, true);
    const ShotPtr shot = co_await calculateComputersShot(context);
    // The query may have been cancelled during the search; its shot must not be handed on then.
    context->shotContext->throwIfCancelled();
    // A shot without a target ball counts as one that can't target, which also keeps the null from
    // being dereferenced.
    co_return CalculatedShot{shot, !shot->targetBall || cannotTarget(*shot->targetBall, false, false)};
}

Task<> RuzuDuzuAIManager::showDefaultCueStickAim(Context context, bool animate) {
    co_await context->player()->aimForTheShot(context->player()->defaultAimShot(), animate);
    context->shotContext->throwIfCancelled();
}

ShotPtr RuzuDuzuAIManager::getDefaultAimShot(const Player& player) {
    return getDefaultAimShot(*makeContext(std::make_shared<CalcQuery>(player, true)), true);
}

ShotPtr RuzuDuzuAIManager::getDefaultAimShot(const AICalcContext& context, bool doNotAimAtBall) const {
    return aiCalculator().findDefaultShot(context, doNotAimAtBall);
}

// ---- the contexts ----

std::vector<Ref<PoolBall>> RuzuDuzuAIManager::poolBalls(const RuzuDuzuPlayer&) const {
    return poolEngineManager->poolBalls;
}

MatchBotConfig RuzuDuzuAIManager::botConfigOf(const RuzuDuzuPlayer& player) {
    // A player's own config is used as it is; the flag is set only in the substitute.
    if (player.botConfig) return *player.botConfig;
    MatchBotConfig config;
    config.aiRulesConfig.dontConfirmCalculatedShots = true;
    return config;
}

ShotContextPtr RuzuDuzuAIManager::getShotContext(const Query& calcQuery) {
    return std::make_shared<ShotContext>(calcQuery, botConfigOf(*calcQuery->player), poolBalls(*calcQuery->player));
}

RuzuDuzuAIManager::Context RuzuDuzuAIManager::getAICalcContext(ShotContextPtr shotContext) {
    // The context holds a bare pointer to this manager and must not ask about a ball once the
    // manager is gone. The call is virtual and reaches the override of the game's kind.
    return std::make_shared<AICalcContext>(std::move(shotContext),
                                           std::bind_front(&RuzuDuzuAIManager::cannotTarget, this));
}
