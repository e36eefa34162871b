// Hears of every failure that nobody handled, for as long as it exists; on the thread where that happened.
#pragma once
#include <exception>
#include <functional>
#include <memory>

class FailureWatch {
public:
    using Function = std::function<void(const std::exception_ptr&)>;
    explicit FailureWatch(Function function);
    ~FailureWatch();
    FailureWatch(const FailureWatch&) = delete;
    FailureWatch& operator=(const FailureWatch&) = delete;

private:
    const std::shared_ptr<Function> function;
};
