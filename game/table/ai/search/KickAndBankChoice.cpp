// The part of PoolAICalculator that says which balls and pockets are tried off a cushion, in which order, and how long.
#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/PoolAICalculator.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/physics/PocketListener.h"

using namespace TableGeometry;

namespace {

// A null shot alone is ambiguous: with `timedOut` false the search tried everything and found
// nothing, with it true the search was cut short. `getAnyNonFoulOrFoulShotAsync` decides by that
// difference.
struct TimedResult {
    ShotPtr shot;
    bool timedOut = false;
};

// Nobody awaits this. The wait hangs on the token of the same source that it cancels, so a search
// that ends early can end the wait too, by cancelling that source.
Task<> cancelWhenTimeIsUp(CancellationSource search) {
    co_await seconds(AICalcContext::MAX_TIME_TO_SPEND_FOR_A_SPECIFIC_TYPE_OF_SHOT, TimeKind::unscaled, search.token());
    search.cancel();
}

// It ends only after the search has, so that no trial of it is left running.
Task<TimedResult> withinTimeLimit(AICalcContextPtr context, std::function<Task<ShotPtr>(CancellationToken)> search) {
    // Linked to the calculation's own token, so that stopping the calculation also stops the
    // trials of this search.
    CancellationSource limit = CancellationSource::linked({context->shotContext->cancellationToken()});
    cancelWhenTimeIsUp(limit).forget();
    const OrCancelled<ShotPtr> found = co_await orCancelled(search(limit.token()));
    limit.cancel();
    // `orCancelled` reports both kinds of cancelling alike. Throwing here for the calculation's
    // leaves only the time limit as a cause for the lines below, so it has to come before them.
    context->shotContext->throwIfCancelled();
    context->shotContext->hasRunOutOfTime |= found.isCancelled();
    co_return TimedResult{found.value.value_or(nullptr), found.isCancelled()};
}

using PocketSearch = Task<ShotPtr> (*)(AICalcContextPtr, Ref<PoolBall>, Ref<PocketListener>, CancellationToken);
using IsWorthTrying = std::function<bool(PoolBall&, const PocketListener&)>;

// Runs one search at a time, all pockets for a ball before the next ball, and stops at the first
// shot. The order of the context's two lists is therefore the order of preference. Two balls and
// six pockets mean up to twelve searches under one token. An empty filter lets every pair through.
Task<ShotPtr> firstFound(PocketSearch search, AICalcContextPtr context, CancellationToken token,
                         IsWorthTrying isWorthTrying = {}) {
    for (const Ref<PoolBall>& ball : context->targetPoolBalls)
        for (const Ref<PocketListener>& pocket : context->targets)
            if (!isWorthTrying || isWorthTrying(*ball, *pocket))
                if (const ShotPtr shot = co_await search(context, ball, pocket, token)) co_return shot;
    co_return nullptr;
}

}  // namespace

Task<ShotPtr> PoolAICalculator::getKickOrBankShot(AICalcContextPtr context) const {
    const auto search = [&](CancellationToken token) { return findKickOrBankShot(context, token); };
    co_return (co_await withinTimeLimit(context, search)).shot;
}

Task<ShotPtr> PoolAICalculator::findKickOrBankShot(AICalcContextPtr context, CancellationToken token) const {
    // In a bank the cue ball goes straight to the ball, so that way must be free. The pocket plays
    // no part in the test.
    const auto canBeBanked = [&](PoolBall& ball, const PocketListener&) {
        return canHitDirectly(ball, *context) && !isBallBlocked(ball, *context);
    };
    // In a kick the cue ball comes off a cushion, so what lies between it and the ball doesn't
    // matter here, but the ball's own way on to the pocket does.
    const auto canBeKickedIn = [&](PoolBall& ball, const PocketListener& pocket) {
        const Vec3 toPocket = pocket.getTarget(ball.position()) - ball.position();
        return canHitDirectly(ball, *context) &&
               !ballCast(ball.position(), toPocket, longestCast, ballsLayerMask(*context->player()));
    };
    // Every bank is tried before the first kick, and both share one time limit: slow banks leave
    // less time for kicks.
    if (const ShotPtr bank = co_await firstFound(PhysicsSimUtils::findBankShot, context, token, canBeBanked))
        co_return bank;
    co_return co_await firstFound(PhysicsSimUtils::findKickShot, context, token, canBeKickedIn);
}

Task<ShotPtr> PoolAICalculator::getAnyNonFoulOrFoulShotAsync(AICalcContextPtr context, ShotPtr defaultShot) const {
    if (const ShotPtr shot = co_await PhysicsSimUtils::alterShotToNotFoul(context->shotContext, defaultShot))
        co_return shot;
    const auto legalSearch = [&](CancellationToken token) { return findAnyNonFoulKickOrBankShot(context, token); };
    const auto foulSearch = [&](CancellationToken token) {
        return firstFound(PhysicsSimUtils::findAnyFoulKickShot, context, token);
    };
    const TimedResult legal = co_await withinTimeLimit(context, legalSearch);
    // A legal search that came to its end has the last word, even with null. Only one that ran out
    // of time leads on to the foul search, which then gets a full limit of its own.
    if (!legal.timedOut) co_return legal.shot;
    co_return (co_await withinTimeLimit(context, foulSearch)).shot;
}

Task<ShotPtr> PoolAICalculator::findAnyNonFoulKickOrBankShot(AICalcContextPtr context, CancellationToken token) const {
    const auto canBeSeen = [&](PoolBall& ball, const PocketListener&) { return !isBallBlocked(ball, *context); };
    // Kicks come first here, and unfiltered, as they may go round whatever hides a ball. Only the
    // banks need a ball that can be seen.
    if (const ShotPtr kick = co_await firstFound(PhysicsSimUtils::findAnyNonFoulKickShot, context, token))
        co_return kick;
    co_return co_await firstFound(PhysicsSimUtils::findAnyNonFoulBankShot, context, token, canBeSeen);
}

Task<ShotPtr> PoolAICalculator::getStrategicallyMissedKickOrBankShot(AICalcContextPtr context,
                                                                     Ref<PoolBall> targetBall) const {
    const auto search = [&](CancellationToken token) {
        return PhysicsSimUtils::missShotByNotGivingAClearShotOfTargetBallToOpponent(context, targetBall, token);
    };
    co_return (co_await withinTimeLimit(context, search)).shot;
}
