// For a record of the user that can't be used before its configuration is there. Sideband data and pushes come in
// either order: the service offers the record when it comes, and says `retry` when a configuration has come.
//
//     AwaitingConfig<std::shared_ptr<AchievementUserData>> progress{[this](const auto& data) { return
//     linkAndStore(data); }};
#pragma once
#include <functional>
#include <optional>
#include <utility>

template<class T>
class AwaitingConfig {
public:
    // `apply` gives false, and changes nothing of the user, while something that the record names is missing.
    explicit AwaitingConfig(std::function<bool(const T&)> apply) : apply(std::move(apply)) {}

    // Both return whether a record was applied. A newer record replaces one that still waits.
    bool offer(T record) {
        waiting.reset();
        if (apply(record)) return true;
        waiting = std::move(record);
        return false;
    }
    bool retry() { return waiting && offer(*std::exchange(waiting, {})); }

    bool isWaiting() const { return waiting.has_value(); }

private:
    const std::function<bool(const T&)> apply;
    std::optional<T> waiting;
};
