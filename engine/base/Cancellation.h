// Cancellation: a source is told to cancel, its tokens say so to whoever does the work.
#pragma once
#include <functional>
#include <memory>
#include <vector>

class Owner;
struct StopToken;

class CancellationToken {
public:
    CancellationToken() = default;  // of no source: never fires

    // From any thread.
    bool isCancelled() const;
    StopToken stopToken() const;  // see StopToken.h
    // Runs inside `cancel()`, or at once when that has happened; never after the owner's end.
    void onCancel(Owner& owner, std::function<void()> callback) const;

private:
    friend class CancellationSource;
    struct State;
    explicit CancellationToken(std::shared_ptr<State> state) : state(std::move(state)) {}
    std::shared_ptr<State> state;
};

class CancellationSource {
public:
    CancellationSource();

    CancellationToken token() const { return CancellationToken(state); }
    void cancel();   // a second time, or after `dispose`, it does nothing
    void dispose();  // its tokens never fire from now on
    bool isCancelled() const { return token().isCancelled(); }

    // Fires as soon as one of the tokens does.
    static CancellationSource linked(const std::vector<CancellationToken>& tokens);

private:
    std::shared_ptr<CancellationToken::State> state;
};
