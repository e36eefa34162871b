// Lets through only the answers to what a view or a row has asked since it was last given something to show.
#pragma once
#include <functional>

#include "engine/async/Promise.h"

class NewestRequest {
public:
    int begin() { return ++number; }
    bool is(int request) const { return request == number; }
    // For tasks, after each wait: cancels one that has been overtaken, or whose owner is gone.
    void require(const Owner& owner, int request) const {
        if (!owner.isAlive() || !is(request)) throw CancelledException();
    }

    // `owner` is the one whose member this is. Without `onFailure` what is on display just stays.
    template<class T, class Show>
    void follow(const Owner& owner, const Promise<T>& answer, Show show, std::function<void()> onFailure = {}) {
        answer.done(
            owner,
            [this, request = number, show](const T& value) {
                if (is(request)) show(value);
            },
            [this, request = number, onFailure] {
                if (is(request) && onFailure) onFailure();
            });
    }

private:
    int number = 0;
};
