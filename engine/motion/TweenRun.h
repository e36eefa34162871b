// The running side of tweens and sequences. Inside this folder only.
#pragma once
#include <exception>

#include "engine/async/Promise.h"
#include "engine/base/Owner.h"
#include "engine/motion/Ticks.h"
#include "engine/motion/Tween.h"

class TweenRun : public std::enable_shared_from_this<TweenRun> {
public:
    TweenRun(const Owner& owner, float seconds, TweenOptions options);
    virtual ~TweenRun() = default;

    // Puts it among those that the frame moves.
    Tween start();
    // For what lasts no time: its end shows now, the callbacks come in the next frame.
    void showEndAtOnce();

    void kill();
    void complete();
    void restart(bool withDelay);
    void rewind(bool withDelay);
    void endAfterThisLoop();
    void seek(Ticks time) { jump(sum(delay, time)); }
    Promise<void> finished();
    virtual void killOf(const Owner& owner);

    // Plays on by the whole frame's time.
    void frame(float scaled, float unscaled, int number);
    // Plays all that lies up to this time since its start, the delay included.
    void advance(Ticks to);
    // Shows that time without any callback; what happens at just that time is still ahead.
    void place(Ticks to);
    // The next time, `from` or later, at which something begins or ends.
    virtual Ticks nextStop(Ticks from) const;
    Ticks total() const;

    bool ownersLive() const { return life->isAlive() && (!otherLife || otherLife->isAlive()); }
    bool isUsable() const { return !isKilled && (!isFinished || isCompleting) && !isNested && ownersLive(); }
    bool isOver() const { return isKilled || isFinished || !ownersLive(); }
    // A sequence moves it from now on.
    void nest();
    void release();  // drops all functions, and with them what they hold

    bool isKilled = false, isFinished = false, isNested = false, isPaused = false;

protected:
    virtual void begin() {}                               // reads what it starts from
    virtual void play(Ticks /*to*/) {}                    // up to this time after the delay
    virtual void show(Ticks /*to*/, bool /*atStart*/) {}  // the same without callbacks
    virtual void drop() {}

    // Changes whenever somebody else has taken over: a step that finds it changed stops.
    unsigned era = 0;
    Ticks delay = 0, length = 0;  // of one loop
    int loops = 1;                // 0: endless
    TweenOptions options;

private:
    void jump(Ticks to);
    template<class Call>
    void guarded(const Call& call);

    const std::shared_ptr<const Life> life, otherLife;
    std::optional<Promise<void>> end;
    Ticks elapsed = 0;
    Ticks next = 0;  // the first tick that is not played yet
    int firstFrame;
    bool hasBegun = false, hasTold = false, isCompleting = false;
};
