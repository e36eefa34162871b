// One calculation of a shot: it can be cancelled, and its end can be awaited. It is cancelled with its table, too.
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
    bool isFinished;                  // the shot is chosen, or none will be
    bool allowTimerToExpire = false;  // no shot will come: the clock has to end the turn

    void cancel();
    void onCancel(std::function<void()> callback);  // at once when it is cancelled already
    void setResult(bool allowTimerToExpire);
    void dispose();
    CancellationToken getCancellationToken() const { return source.token(); }
    // Ends when `allowTimerToExpire` is final: once it is set, or when the query is disposed of. A chosen shot isn't
    // enough, for playing it may still fail. Fails with a NonFatalException when the query is cancelled before.
    Task<> onComplete() const { return completion.task(); }
    // Waits for that, and tells whether the clock has to end the turn. Whoever cancelled the query has seen to it.
    static Task<bool> letsTimeRunOut(std::shared_ptr<CalcQuery> query);

private:
    std::vector<std::function<void()>> cancelCallbacks;
    CancellationSource source;
    CompletionSource<> completion;
};
