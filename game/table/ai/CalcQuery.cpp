#include "game/table/ai/CalcQuery.h"

#include "game/core/errors/NonFatalException.h"

CalcQuery::CalcQuery(std::shared_ptr<RuzuDuzuPlayer> player, bool isTransitory)
    : player(std::move(player)), isFinished(isTransitory) {
    if (isTransitory) finished.trySet();
}

void CalcQuery::cancel() {
    cancelled = isFinished = true;
    source.cancel();
    finished.tryFail(std::make_exception_ptr(NonFatalException("Engine destroyed before completing the CalcQuery")));
    for (const auto& callback : std::vector(cancelCallbacks)) callback();
}

void CalcQuery::onCancel(std::function<void()> callback) {
    cancelCallbacks.push_back(callback);
    if (cancelled) callback();
}

void CalcQuery::dispose() {
    isFinished = true;
    finished.trySet();
    cancelCallbacks.clear();
}
