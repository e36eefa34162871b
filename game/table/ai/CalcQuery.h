// One search for a shot: it can be cancelled, and its end can be awaited.
#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/async/Task.h"

class RuzuDuzuPlayer;

class CalcQuery {
public:
    // A transitory one is finished from the start.
    explicit CalcQuery(std::shared_ptr<RuzuDuzuPlayer> player, bool isTransitory = false);

    const std::shared_ptr<RuzuDuzuPlayer> player;
    bool cancelled = false;
    bool isFinished;
    bool allowTimerToExpire = false;  // the computer player lets its time run out

    void cancel();
    void onCancel(std::function<void()> callback);  // at once when it is cancelled already
    void dispose();
    CancellationToken getCancellationToken() const { return source.token(); }
    // Fails with a NonFatalException when it is cancelled before.
    Task<> onComplete() const { return finished.task(); }

private:
    std::vector<std::function<void()>> cancelCallbacks;
    CancellationSource source;
    CompletionSource<> finished;
};
