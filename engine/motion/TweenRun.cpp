/*
 * Moves tweens from frame to frame and keeps their state sound across callbacks. `start` puts a
 * run into a shared list; `updateTweens` gives each its time through `frame`, and `advance` begins
 * it, plays what is due, runs the callbacks and finishes it. `place` and `jump` set a time without
 * those callbacks. A callback may kill, restart or complete the very run that calls it, so these
 * changes raise `era`, and code that sees it changed stops. Runs that are over leave the list
 * after the frame's round and are released.
 */
#include "engine/motion/TweenRun.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/motion/TweenHooks.h"

namespace {

// The list is emptied before the release, because functions destroyed there may reach for it
// again.
struct TweenList {
    std::vector<std::shared_ptr<TweenRun>> runs;
    ~TweenList() {
        for (const auto& run : std::exchange(runs, {})) run->release();
    }
};

TweenList& running() {
    static PerRun<TweenList> list;
    return *list;
}

}  // namespace

Ticks toTicks(double seconds) {
    const double ticks = seconds * 1e9;
    // The negated test catches NaN as well as negatives. 9e18 is a little below the largest Ticks,
    // so the rounding can't overflow; longer times become `forever`.
    return !(ticks > 0) ? 0 : ticks < 9e18 ? std::llround(ticks) : forever;
}

void updateTweens() {
    const Clock& clock = gameClock();
    auto& runs = running().runs;
    const std::size_t count = runs.size();  // those that start meanwhile wait for the next frame
    for (std::size_t i = 0; i < count; ++i) {
        // Held by a copy: a callback may start a tween, which can move the vector's contents.
        const std::shared_ptr<TweenRun> run = runs[i];
        run->frame(clock.deltaTime(), clock.unscaledDeltaTime(), clock.frameCount());
    }
    std::vector<std::shared_ptr<TweenRun>> gone;
    std::erase_if(runs, [&](const std::shared_ptr<TweenRun>& run) {
        const bool isOver = run->isNested || run->isOver();
        if (isOver) gone.push_back(run);  // the last ones to know it: its functions end when the list is whole
        return isOver;
    });
    // Nested ones now belong to a sequence, which still needs their functions.
    for (const auto& run : gone)
        if (!run->isNested) run->release();
}

// Negative `loops` become 0, which means endless from here on, and 0 becomes 1.
TweenRun::TweenRun(const Owner& owner, float seconds, TweenOptions given)
    : delay(toTicks(given.delay)),
      length(toTicks(seconds)),
      loops(given.loops < 0 ? 0 : std::max(given.loops, 1)),
      options(std::move(given)),
      life(owner.life()),
      otherLife(options.alsoOwnedBy ? options.alsoOwnedBy->life() : nullptr),
      firstFrame(gameClock().frameCount()) {}

Tween TweenRun::start() {
    running().runs.push_back(shared_from_this());
    return Tween(shared_from_this());
}

void TweenRun::showEndAtOnce() {
    if (delay != 0 || length != 0) return;
    guarded([&] {
        hasBegun = true;
        begin();
        show(0, false);
    });
    // Tick 0 counts as played, so the next frame only runs the callbacks; `nest` also sees by it
    // that a value was written.
    next = 1;
}

Ticks TweenRun::total() const {
    if (loops == 0 || length == forever) return forever;
    // The delay counts once: 1 s and 3 loops of 2 s make 7 s. Dividing first keeps the product
    // from overflowing.
    return length > (forever - delay) / loops ? forever : delay + length * loops;
}

Ticks TweenRun::nextStop(Ticks from) const { return from <= delay ? delay : from <= total() ? total() : forever; }

template<class Call>
void TweenRun::guarded(const Call& call) {
    try {
        call();
    } catch (...) {
        reportFailure(FailureKind::callback, std::current_exception(), "tween");
        // Ends this run alone: a nested one fails inside its own `advance`, and the sequence goes
        // on.
        isKilled = true;
        ++era;
    }
}

void TweenRun::frame(float scaled, float unscaled, int number) {
    if (isPaused || isNested || isOver() || number == firstFrame) return;
    elapsed = sum(elapsed, toTicks(options.time == TimeKind::scaled ? scaled : unscaled));
    advance(elapsed);
}

void TweenRun::advance(Ticks to) {
    if (isOver()) return;
    to = std::min(to, total());
    if (to < delay) return;
    const auto self = shared_from_this();  // a callback may drop the last handle
    guarded([&] {
        const unsigned now = era;
        if (!std::exchange(hasBegun, true)) begin();
        if (!std::exchange(hasTold, true) && options.onStart) options.onStart();
        if (era != now) return;
        if (next <= to) {
            // Set before playing, so that a callback which calls `complete` doesn't play the same
            // time again.
            next = to + 1;
            play(to - delay);
            if (era == now && options.onUpdate) options.onUpdate();
            if (era != now) return;
        }
        if (to < total() || total() == forever) return;
        // Set before `onComplete` runs. If that restarts the tween, `place` clears the flag again
        // and the promise stays open.
        isFinished = true;
        ++era;
        isCompleting = true;
        if (options.onComplete) options.onComplete();
        isCompleting = false;
        if (isFinished && end) end->resolve();
    });
    isCompleting = false;
}

void TweenRun::place(Ticks to) {
    if (!hasBegun && to > delay) {
        hasBegun = true;
        begin();
    }
    const Ticks shown = std::clamp<Ticks>(to - delay, 0, total() - delay);
    if (hasBegun) show(shown, to <= delay);
    next = to;
    // Exactly at the end it isn't finished yet: with a total of 10, `place(10)` leaves tick 10 to
    // the next `advance`, which then completes it.
    isFinished = to > total();
    if (to <= delay) hasTold = false;
}

void TweenRun::jump(Ticks to) {
    ++era;
    elapsed = to;
    guarded([&] { place(to); });
}

void TweenRun::kill() {
    if (isOver()) return;
    isKilled = true;
    ++era;
    if (end) end->reject(std::make_exception_ptr(CancelledException()));
    const auto self = shared_from_this();
    if (options.onKill) guarded(options.onKill);
}

void TweenRun::killOf(const Owner& owner) {
    if (life == owner.life() || otherLife == owner.life()) kill();
}

void TweenRun::complete() {
    if (total() != forever) advance(elapsed = total());
}

void TweenRun::rewind(bool withDelay) {
    jump(withDelay ? 0 : delay);
    isPaused = true;
}

void TweenRun::restart(bool withDelay) {
    rewind(withDelay);
    isPaused = false;
    // Like a new tween, it moves from the next frame on.
    firstFrame = gameClock().frameCount();
}

void TweenRun::endAfterThisLoop() {
    const Ticks played = std::max<Ticks>(next - 1 - delay, 0);
    // With loops of 10 and 23 played, two are done and the third becomes the last.
    loops = length == 0 || length == forever ? 1 : static_cast<int>(std::min<Ticks>(played / length + 1, INT32_MAX));
}

Promise<void> TweenRun::finished() {
    if (!end) {
        end.emplace();
        if (isFinished)
            end->resolve();
        else if (isOver())
            end->reject(std::make_exception_ptr(CancelledException()));
    }
    return *end;
}

void TweenRun::nest() {
    if (next > 0) jump(0);  // it has already written its end
    isNested = true;
    isPaused = false;
}

void TweenRun::release() {
    if (end && end->isPending()) end->reject(std::make_exception_ptr(CancelledException()));
    // Taking the functions out breaks a ring: a callback that holds its own Tween would keep the
    // run alive.
    const TweenOptions functions = std::exchange(options, {});
    drop();
}

// ---- handles ----

void Tween::kill() const {
    if (run) run->kill();
}
void Tween::complete() const {
    if (run && run->isUsable()) run->complete();
}
void Tween::pause() const {
    if (run && run->isUsable()) run->isPaused = true;
}
void Tween::play() const {
    if (run && run->isUsable()) run->isPaused = false;
}
void Tween::restart(bool withDelay) const {
    if (run && run->isUsable()) run->restart(withDelay);
}
void Tween::rewind(bool withDelay) const {
    if (run && run->isUsable()) run->rewind(withDelay);
}
void Tween::endAfterThisLoop() const {
    if (run && run->isUsable()) run->endAfterThisLoop();
}
bool Tween::isActive() const { return run && !run->isOver(); }
bool Tween::isPlaying() const { return isActive() && !run->isPaused; }
bool Tween::isComplete() const { return run && run->isFinished && !run->isKilled; }
Promise<void> Tween::finished() const {
    return run ? run->finished() : Promise<void>::rejected(std::make_exception_ptr(CancelledException()));
}

// The wait is the delay of a tween without length, and the call is its `onComplete`. Even 0
// seconds wait for the next frame.
Tween delayedCall(const Owner& owner, float seconds, std::function<void()> call, TimeKind time) {
    return std::make_shared<TweenRun>(owner, 0.f,
                                      TweenOptions{.delay = seconds, .time = time, .onComplete = std::move(call)})
        ->start();
}

void killTweensOf(const Owner& owner) {
    // A copy, as an `onKill` may start tweens; those are not killed.
    const auto now = running().runs;
    for (const auto& run : now) run->killOf(owner);
}

void killAllTweens() {
    const auto now = running().runs;
    for (const auto& run : now) run->kill();
}
