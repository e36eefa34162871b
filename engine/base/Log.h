// Log lines and the last stop of failures that nobody handled. All of it may be called from any thread.
#pragma once
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

enum class LogLevel { info, warning, error, assertion, exception };

void logInfo(std::string_view text);
void logWarning(std::string_view text);
void logError(std::string_view text);
// An assertion is a log line and nothing else: the game goes on.
void logAssertion(std::string_view text);
void logException(const std::exception_ptr& failure);

// Receives every line, word for word, until it is destroyed.
class LogSink {
public:
    using Function = std::function<void(LogLevel, const std::string&)>;
    explicit LogSink(Function function);
    ~LogSink();
    LogSink(const LogSink&) = delete;
    LogSink& operator=(const LogSink&) = delete;

private:
    std::shared_ptr<Function> function;
};

enum class FailureKind { callback, rejection, task };

// Called for each failure that nobody handled, after it was logged; a later function replaces the earlier one.
// `where` names the callback, promise or task.
using UnhandledFailureFunction = std::function<void(FailureKind, const std::exception_ptr&, const std::string& where)>;
void onUnhandledFailure(UnhandledFailureFunction function);

// Logs the failure and hands it on. Never throws; a cancellation is dropped silently.
void reportFailure(FailureKind kind, const std::exception_ptr& failure, std::string_view where) noexcept;
