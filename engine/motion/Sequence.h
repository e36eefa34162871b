// Tweens and calls along one time line. Steps run in order of time, then in the order in which they were added; a long
// frame runs all that it passes.
//
//     Sequence(*this).append(tweenScale(transform(), 1.2f, 0.1f)).append(tweenScale(transform(), 1, 0.2f))
//         .appendCallback([this] { onOpened.raise(); });
#pragma once
#include "engine/motion/Tween.h"

class Sequence : public Tween {
public:
    Sequence() = default;  // none, until one is assigned
    // It starts in the next frame. The options' ease doesn't apply.
    explicit Sequence(const Owner& owner, TweenOptions options = {});

    // From now on the tween runs only in here. An endless one makes the sequence endless.
    Sequence& append(const Tween& tween);
    Sequence& insert(float at, const Tween& tween);
    Sequence& join(const Tween& tween);  // together with the one that was added last
    Sequence& appendCallback(std::function<void()> call);
    Sequence& insertCallback(float at, std::function<void()> call);
    Sequence& appendInterval(float seconds);
    Sequence& prependInterval(float seconds);

    float duration() const;  // of one loop
    // Shows this time and goes on from there, without running any call on the way.
    Sequence& seek(float time);

private:
    class SequenceRun* steps() const;  // none when there is nothing left to change
};
