/*
 * Sends log lines to the registered sinks, and unhandled failures to one function and to the
 * watches. The lists are copied under the global mutex and called after its release, so a receiver
 * may itself log or register without blocking on that mutex. A receiver that ended after the copy
 * was taken is still held by its shared pointer, and its own flag then skips it.
 */
#include "engine/base/Log.h"

#include <algorithm>
#include <cstdio>
#include <mutex>
#include <vector>

#include "engine/base/Exception.h"
#include "engine/base/FailureWatch.h"

namespace {

// The function of a sink or a watch. Other threads may be inside it when that ends, which waits for them: what the
// function uses may be gone right afterwards.
template<class... A>
class Receiver {
public:
    using Function = std::function<void(A...)>;
    static std::shared_ptr<Function> make(Function function) {
        return std::make_shared<Function>(Receiver(std::move(function)));
    }
    // `made` must come from `make`: for any other function `target` gives null, which is
    // dereferenced here.
    static void end(const Function& made) {
        State& state = *made.template target<Receiver>()->state;
        // Waits while another thread is inside the function. On the thread that is inside it
        // already, the recursive mutex lets this pass, so a receiver can end itself from its own
        // call.
        const std::lock_guard lock(state.inUse);
        state.hasEnded = true;
    }

    void operator()(A... arguments) const {
        const std::lock_guard lock(state->inUse);
        if (!state->hasEnded) state->function(arguments...);
    }

private:
    struct State {
        const Function function;
        std::recursive_mutex inUse = {};  // it may log in its turn
        bool hasEnded = false;
    };
    explicit Receiver(Function function) : state(new State{std::move(function)}) {}
    // Shared, because `std::function` copies its target and a mutex can't be copied; the copies
    // thus use one lock and one flag.
    std::shared_ptr<State> state;
};
using LineReceiver = Receiver<LogLevel, const std::string&>;
using FailureReceiver = Receiver<const std::exception_ptr&>;

struct Receivers {
    std::mutex mutex;
    std::vector<std::shared_ptr<LogSink::Function>> sinks;
    std::vector<std::shared_ptr<FailureWatch::Function>> watches;
    UnhandledFailureFunction onFailure;
};

// Never destroyed: threads may still log while the process ends.
Receivers& receivers() {
    static Receivers& all = *new Receivers;
    return all;
}

void log(LogLevel level, std::string_view text) {
    // `%s` needs a closing null, which a view doesn't promise, and the sinks take a string.
    const std::string line(text);
    std::vector<std::shared_ptr<LogSink::Function>> sinks;
    {
        const std::lock_guard lock(receivers().mutex);
        sinks = receivers().sinks;
    }
    if (sinks.empty()) std::fprintf(level == LogLevel::info ? stdout : stderr, "%s\n", line.c_str());
    for (const auto& sink : sinks) (*sink)(level, line);
}

}  // namespace

std::string describeFailure(const std::exception_ptr& failure) {
    if (!failure) return "failed without a reason";
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& exception) {
        return exception.what();
    } catch (...) {
        return "failed with something that is no exception";
    }
}

void logInfo(std::string_view text) { log(LogLevel::info, text); }
void logWarning(std::string_view text) { log(LogLevel::warning, text); }
void logError(std::string_view text) { log(LogLevel::error, text); }
void logAssertion(std::string_view text) { log(LogLevel::assertion, text); }
void logException(const std::exception_ptr& failure) { log(LogLevel::exception, describeFailure(failure)); }

LogSink::LogSink(Function function) : function(LineReceiver::make(std::move(function))) {
    const std::lock_guard lock(receivers().mutex);
    receivers().sinks.push_back(this->function);
}

LogSink::~LogSink() {
    {
        const std::lock_guard lock(receivers().mutex);
        std::erase(receivers().sinks, function);
    }
    // The order matters. Once off the list, the sink gets no new calls, and this waits for those
    // that copied the list before. The global mutex is free again by now: a sink that is still
    // running may need it to log, and both threads would wait for each other.
    LineReceiver::end(*function);
}

FailureWatch::FailureWatch(Function function) : function(FailureReceiver::make(std::move(function))) {
    const std::lock_guard lock(receivers().mutex);
    receivers().watches.push_back(this->function);
}

FailureWatch::~FailureWatch() {
    {
        const std::lock_guard lock(receivers().mutex);
        std::erase(receivers().watches, function);
    }
    FailureReceiver::end(*function);
}

void onUnhandledFailure(UnhandledFailureFunction function) {
    const std::lock_guard lock(receivers().mutex);
    receivers().onFailure = std::move(function);
}

// The `try` spans the whole body, since an exception that leaves a `noexcept` function ends the
// process. A throwing sink or a failed allocation lands in the last `catch`, which needs neither.
void reportFailure(FailureKind kind, const std::exception_ptr& failure, std::string_view where) noexcept try {
    if (failureAs<CancelledException>(failure)) return;
    log(LogLevel::exception, std::string(where) + ": " + describeFailure(failure));
    UnhandledFailureFunction onFailure;
    std::vector<std::shared_ptr<FailureWatch::Function>> watches;
    {
        const std::lock_guard lock(receivers().mutex);
        // A copy, so that another thread can replace the function while this one is being called.
        onFailure = receivers().onFailure;
        watches = receivers().watches;
    }
    try {
        if (onFailure) onFailure(kind, failure, std::string(where));
        for (const auto& watch : watches) (*watch)(failure);
    } catch (...) {  // a handler that fails itself is only logged
        // Only logged, not passed to `reportFailure`, which would call the same failing handler
        // again and again.
        logException(std::current_exception());
    }
} catch (...) {
    std::fputs("a failure could not be reported\n", stderr);
}
