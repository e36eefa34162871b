// Values that move over time, and calls that come later.
//
//     fade = tween(*group, &CanvasGroup::alpha, &CanvasGroup::setAlpha, 0, 0.2f, {.onComplete = [this] { close(); }});
//     tween(*this, [this] { return shown; }, [this](int coins) { show(coins); }, 500, 1);
//     delayedCall(*this, 2, [this] { hint(); });
//
// Time is real time unless asked otherwise. A tween started in one frame first moves in the next, and no callback runs
// inside the call that starts it. It ends silently with its owner; a disabled owner kills its own. An exception of a
// callback is reported and ends that tween.
#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <vector>

#include "engine/async/Clock.h"
#include "engine/math/Ease.h"
#include "engine/math/Vec.h"

class Curve;
class Owner;
class TweenRun;
template<class T>
class Promise;

enum class LoopType {
    Restart,
    Yoyo,        // there, back, there...
    Incremental  // each loop goes on from the end of the last one
};
void describe(EnumDescription<LoopType>& type);

// A named ease, one with a shape of its own, or a curve from (0, 0) to (1, 1).
class Easing {
public:
    Easing(Ease ease, EaseShape shape = {}) : ease(ease), shape(shape) {}
    Easing(const Curve& curve);  // without keys it is linear
    float operator()(float time) const;

private:
    Ease ease = Ease::Linear;
    EaseShape shape;
    std::shared_ptr<const Curve> curve;
};

struct TweenOptions {
    float delay = 0;  // the value from which it starts is read when this has passed
    Easing ease = Ease::OutQuad;
    int loops = 1;  // 0 is one too, -1 is endless
    LoopType loopType = LoopType::Restart;
    TimeKind time = TimeKind::unscaled;
    std::function<void()> onStart = nullptr, onUpdate = nullptr;
    std::function<void()> onComplete = nullptr;  // once, after all loops
    std::function<void()> onKill = nullptr;      // after `kill`, not when it completes or its owner is gone
    const Owner* alsoOwnedBy = nullptr;          // ends it too, and counts for `killTweensOf`
};

// What was started. Copies mean the same tween. Acting on one that has finished or was killed does nothing.
class Tween {
public:
    Tween() = default;
    explicit Tween(std::shared_ptr<TweenRun> run) : run(std::move(run)) {}

    void kill() const;      // leaves the value as it is
    void complete() const;  // writes the end value and runs all that is left, inside the call; not if it is endless
    void pause() const;
    void play() const;
    void restart(bool withDelay = true) const;
    void rewind(bool withDelay = true) const;  // and stays there, paused
    void endAfterThisLoop() const;

    bool isActive() const;   // neither finished nor killed; paused ones are active
    bool isPlaying() const;  // active and not paused
    bool isComplete() const;

    // Resolves when the tween completes; cancelled if it ends in any other way.
    Promise<void> finished() const;

    bool operator==(const Tween&) const = default;

protected:
    friend class Sequence;
    std::shared_ptr<TweenRun> run;
};

Tween delayedCall(const Owner& owner, float seconds, std::function<void()> call, TimeKind time = TimeKind::unscaled);

// By owner, also inside sequences of others.
void killTweensOf(const Owner& owner);
void killAllTweens();

// ---- tweens of values: float, double, int, int64, vectors, colours, rotations (the short way) and rectangles ----

// `get` may be empty when `from` is given.
template<class T>
Tween startTween(const Owner& owner, std::function<T()> get, std::function<void(const T&)> set, std::optional<T> from,
                 T to, float seconds, TweenOptions options);

// Getters and setters are members of the owner or functions without it.
template<class O, class G>
decltype(auto) getFrom(O& owner, G& get) {
    if constexpr (std::is_invocable_v<G&, O&>) {
        return std::invoke(get, owner);
    } else {
        return get();
    }
}
template<class O, class S, class T>
void setTo(O& owner, S& set, const T& value) {
    if constexpr (std::is_invocable_v<S&, O&, const T&>) {
        std::invoke(set, owner, value);
    } else {
        set(value);
    }
}
template<class O, class G>
using TweenedValue = std::remove_cvref_t<decltype(getFrom(std::declval<O&>(), std::declval<G&>()))>;

template<class T, class O, class G>
std::function<T()> tweenGetter(O& owner, G get) {
    return [&owner, get = std::move(get)]() mutable -> T { return getFrom(owner, get); };
}
template<class T, class O, class S>
std::function<void(const T&)> tweenSetter(O& owner, S set) {
    return [&owner, set = std::move(set)](const T& value) mutable { setTo(owner, set, value); };
}

// From the value that is there when the delay has passed. With 0 seconds and no delay the end value is written at once.
template<class O, class G, class S>
Tween tween(O& owner, G get, S set, std::type_identity_t<TweenedValue<O, G>> to, float seconds,
            TweenOptions options = {}) {
    using T = TweenedValue<O, G>;
    return startTween<T>(owner, tweenGetter<T>(owner, std::move(get)), tweenSetter<T>(owner, std::move(set)), {}, to,
                         seconds, std::move(options));
}
template<class O, class C, class T>
    requires std::is_object_v<T>
Tween tween(O& owner, T C::* field, std::type_identity_t<T> to, float seconds, TweenOptions options = {}) {
    return startTween<T>(
        owner, [&owner, field] { return owner.*field; }, [&owner, field](const T& value) { owner.*field = value; }, {},
        to, seconds, std::move(options));
}
template<class O, class T, class S>
Tween tweenFrom(O& owner, T from, T to, float seconds, S set, TweenOptions options = {}) {
    return startTween<T>(owner, {}, tweenSetter<T>(owner, std::move(set)), from, to, seconds, std::move(options));
}

// ---- movements that end where they began; the ease in the options doesn't apply ----

struct PunchShape {
    int vibrato = 10;      // swings a second
    float elasticity = 1;  // 0: only out and back; 1: as far beyond the start
};
struct ShakeShape {
    int vibrato = 10;
    float randomness = 90;  // degrees by which each swing may miss the way back; 0 shakes along one line
    bool fadeOut = true;
};

Tween startPunch(const Owner& owner, std::function<Vec3()> get, std::function<void(const Vec3&)> set, Vec3 strength,
                 float seconds, PunchShape shape, TweenOptions options);
Tween startShake(const Owner& owner, std::function<Vec3()> get, std::function<void(const Vec3&)> set, Vec3 strength,
                 float seconds, ShakeShape shape, TweenOptions options);
// Evenly along a smooth line from the present value through all points.
Tween startPath(const Owner& owner, std::function<Vec3()> get, std::function<void(const Vec3&)> set,
                std::vector<Vec3> points, float seconds, TweenOptions options);

template<class O, class G, class S>
Tween punch(O& owner, G get, S set, Vec3 strength, float seconds, PunchShape shape = {}, TweenOptions options = {}) {
    return startPunch(owner, tweenGetter<Vec3>(owner, std::move(get)), tweenSetter<Vec3>(owner, std::move(set)),
                      strength, seconds, shape, std::move(options));
}
template<class O, class G, class S>
Tween shake(O& owner, G get, S set, Vec3 strength, float seconds, ShakeShape shape = {}, TweenOptions options = {}) {
    return startShake(owner, tweenGetter<Vec3>(owner, std::move(get)), tweenSetter<Vec3>(owner, std::move(set)),
                      strength, seconds, shape, std::move(options));
}
template<class O, class G, class S>
Tween path(O& owner, G get, S set, std::vector<Vec3> points, float seconds, TweenOptions options = {}) {
    return startPath(owner, tweenGetter<Vec3>(owner, std::move(get)), tweenSetter<Vec3>(owner, std::move(set)),
                     std::move(points), seconds, std::move(options));
}
