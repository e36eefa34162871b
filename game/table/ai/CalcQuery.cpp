/*
 * Carries one calculation from its start to its result, its cancellation or its disposal, each of
 * which marks it finished and may settle the completion that waiting code hangs on.
 */
#include "game/table/ai/CalcQuery.h"

#include "game/core/errors/NonFatalException.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"

CalcQuery::CalcQuery(std::shared_ptr<RuzuDuzuPlayer> shooter, bool isTransitory)
    : player(std::move(shooter)), isFinished(isTransitory) {
    // Without a cue or an engine there is nothing to link to, and the source made by default
    // stays.
    if (const auto& cue = player->cueStickController; cue && cue->poolEngineManager)
        source = CancellationSource::linked({cue->poolEngineManager->lifeToken()});
    if (isTransitory) completion.trySet();
}

void CalcQuery::cancel() {
    cancelled = isFinished = true;
    source.cancel();
    completion.tryFail(std::make_exception_ptr(NonFatalException("Engine destroyed before completing the CalcQuery")));
    // Runs over a copy, because a callback may call onCancel() or dispose(), which change the
    // list.
    for (const auto& callback : std::vector(cancelCallbacks)) callback();
}

void CalcQuery::onCancel(std::function<void()> callback) {
    cancelCallbacks.push_back(callback);
    if (cancelled) callback();
}

void CalcQuery::setResult(bool letTimerExpire) {
    allowTimerToExpire = letTimerExpire;
    isFinished = true;
    if (letTimerExpire) completion.trySet();
}

// Takes the pointer by value, so that the query outlives the wait.
Task<bool> CalcQuery::letsTimeRunOut(std::shared_ptr<CalcQuery> query) {
    try {
        co_await query->onComplete();
    } catch (const NonFatalException&) {
        co_return false;
    }
    co_return query->allowTimerToExpire;
}

void CalcQuery::dispose() {
    isFinished = true;
    cancelCallbacks.clear();
    completion.trySet();
}
