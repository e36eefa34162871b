// Work on another thread for callers who can do without its result: a failure is reported and gives a default value.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Exception.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/startup/ComponentSingleton.h"

class AsyncTaskManager : public ComponentSingleton<AsyncTaskManager> {
public:
    // Cancelling ends the wait; work that has begun runs to its end. Without a manager nothing runs.
    template<class F, class T = std::invoke_result_t<F&>>
    static Task<T> SubmitTask(F work, CancellationToken token = {}) {
        if (instanceInvalid()) co_return T();
        try {
            co_return co_await runOnPool(std::move(work), std::move(token));
        } catch (const CancelledException&) {
            throw;
        } catch (...) {
            CrashManager::sendHandledCrashReport(std::current_exception());
        }
        co_return T();
    }
};
