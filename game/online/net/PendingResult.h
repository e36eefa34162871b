// The result of a command or a request without its type, so that the link is written once for all of them.
#pragma once
#include "engine/async/Promise.h"
#include "engine/types/Json.h"
#include "game/online/net/ClientCommand.h"

class PendingResult {
public:
    virtual ~PendingResult() = default;
    virtual void read(std::string_view json) = 0;  // from any thread; throws what the reader throws
    virtual void resolve() = 0;                    // with what was read
    virtual void reject(std::exception_ptr failure) = 0;
};

template<class V>
class PendingResultOf final : public PendingResult {
public:
    // The connection has ended before the answer came: whoever waits is freed.
    ~PendingResultOf() override { promise.core()->drop(); }

    void read([[maybe_unused]] std::string_view json) override {
        if constexpr (!std::is_same_v<V, Empty>)
            readJson(valueType<V>(), &value, json, JsonSettings::standard, "result");
    }
    void resolve() override { promise.resolve(std::move(value)); }
    void reject(std::exception_ptr failure) override { promise.reject(std::move(failure)); }

    const Promise<V> promise;

private:
    V value{};
};
