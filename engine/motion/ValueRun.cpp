// Tweens of single values: from one to another, and movements that come back.
#include <cmath>

#include "engine/base/PerRun.h"
#include "engine/base/Random.h"
#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Numbers.h"
#include "engine/math/Quat.h"
#include "engine/math/Rect.h"
#include "engine/motion/Mix.h"
#include "engine/motion/Path.h"
#include "engine/motion/TweenRun.h"

namespace {

// Turns time into the share of the way.
class EasedRun : public TweenRun {
public:
    using TweenRun::TweenRun;

protected:
    // The share may leave the range from 0 to 1: Incremental adds the number of finished loops,
    // and a curve may give other values.
    virtual void write(float share) = 0;  // 0: the start, 1: the end

    void play(Ticks to) final { show(to, false); }
    // Time picks a loop and a place in it, Yoyo or Incremental bends that, and the ease turns it
    // into the share. With atStart both branches are skipped, which leaves loop 0 at time 0.
    void show(Ticks to, bool atStart) final {
        Ticks loop = 0;
        float time = atStart ? 0 : 1;
        // The end needs a case of its own, as the remainder would show the start of a loop that
        // doesn't exist. With 3 loops of 10 ticks, 30 would give loop 3 at time 0; here it is loop
        // 2 at time 1.
        if (!atStart && to >= total() - delay) {
            loop = loops - 1;
        } else if (!atStart && length > 0) {
            loop = to / length;
            // With a length of 10, tick 25 is loop 2 at time 0.5. A length of zero never gets
            // here, so nothing is divided by it.
            time = static_cast<float>(static_cast<double>(to % length) / static_cast<double>(length));
        }
        // Odd loops run backwards. The time is mirrored before it is eased, so the way back
        // retraces the way there, and an even number of loops ends where it started.
        if (options.loopType == LoopType::Yoyo && loop % 2 == 1) time = 1 - time;
        // Each loop goes on from the end of the last one: loop 2 at time 0.5 gives a share of 2.5
        // with a linear ease.
        const float start = options.loopType == LoopType::Incremental ? static_cast<float>(loop) : 0;
        write(start + options.ease(time));
    }
};

template<class T>
class ValueRun final : public EasedRun {
public:
    ValueRun(const Owner& owner, float seconds, TweenOptions options) : EasedRun(owner, seconds, std::move(options)) {}
    std::function<T()> get;
    std::function<void(const T&)> set;
    T from{}, to{};

private:
    void begin() override {
        // Without a getter, `from` keeps the value that startTween put there.
        if (get) from = get();
    }
    // Shares of exactly 0 and 1 hand over the stored values themselves, so rounding in mix can't
    // touch the ends.
    void write(float share) override { set(share == 0 ? from : share == 1 ? to : mix(from, to, share)); }
    // The functions are empty from here on, and calling an empty std::function throws: nothing may
    // be written afterwards.
    void drop() override { get = {}, set = {}; }
};

// Moves a value about where it is, through points in its own space.
class OffsetRun final : public EasedRun {
public:
    OffsetRun(const Owner& owner, float seconds, TweenOptions options) : EasedRun(owner, seconds, std::move(options)) {}
    std::function<Vec3()> get;
    std::function<void(const Vec3&)> set;
    std::function<Vec3(float)> offsetAt;

private:
    void begin() override { from = get(); }
    // Added to the value read in begin(), not to the current one, so the offsets of successive
    // frames don't pile up.
    void write(float share) override { set(from + offsetAt(share)); }
    void drop() override { get = {}, set = {}, offsetAt = {}; }
    Vec3 from;
};

// All three functions must be there before start(), since begin() and write() call them without
// asking.
template<class Get, class Set>
Tween startOffset(const Owner& owner, Get get, Set set, float seconds, TweenOptions options,
                  std::function<Vec3(float)> offsetAt) {
    const auto run = std::make_shared<OffsetRun>(owner, seconds, std::move(options));
    run->get = std::move(get);
    run->set = std::move(set);
    run->offsetAt = std::move(offsetAt);
    return run->start();
}

// Swings through the points, each way a little longer than the last; it begins and ends at zero.
std::function<Vec3(float)> swings(std::vector<Vec3> points) {
    return [points = std::move(points)](float share) {
        // The way back to zero counts too: n points make n + 1 ways.
        const float count = static_cast<float>(points.size()) + 1;  // of ways
        // Exactly zero at both ends, so the value returns to where it was without a rounding
        // error. Shares beyond them give zero as well.
        if (share <= 0 || share >= 1) return Vec3();
        // n ways take n * (n + 1) parts of the time
        const float ways = (std::sqrt(1 + 4 * share * count * (count + 1)) - 1) / 2;
        // Two points make 3 ways and 12 parts: the ways cover parts 0 to 2, 2 to 6 and 6 to 12. A
        // share of 0.5 is part 6, and (sqrt(25) - 1) / 2 gives way 2 at its beginning. The limit
        // is for shares just below 1, which rounding could lift past the last way.
        const std::size_t way = std::min(static_cast<std::size_t>(ways), points.size());
        const float begin = static_cast<float>(way * (way + 1)), end = static_cast<float>((way + 1) * (way + 2));
        const float part = (share * count * (count + 1) - begin) / (end - begin);
        const Vec3 from = way == 0 ? Vec3() : points[way - 1], to = way == points.size() ? Vec3() : points[way];
        // The first way sets off at full speed, as after a blow; the others start and stop gently
        // at their points.
        return lerpUnclamped(from, to, easeValue(way == 0 ? Ease::OutQuad : Ease::InOutSine, part));
    };
}

// One point less than there are ways. A vibrato of 10 over half a second makes 5 ways and so 4
// points. The limits leave 1 to 999 points, so callers can divide by the count.
int swingCount(int vibrato, float seconds) { return std::clamp(saturatedInt(vibrato * seconds), 2, 1000) - 1; }

}  // namespace

// An empty curve counts as none, and the call below then falls back to the named ease. Copies
// share one curve.
Easing::Easing(const Curve& given) : curve(given.keys().empty() ? nullptr : std::make_shared<const Curve>(given)) {}

float Easing::operator()(float time) const { return curve ? curve->evaluate(time) : easeValue(ease, time, shape); }

template<class T>
Tween startTween(const Owner& owner, std::function<T()> get, std::function<void(const T&)> set, std::optional<T> from,
                 T to, float seconds, TweenOptions options) {
    // With a given start the getter isn't even kept, and its absence tells begin() to leave `from`
    // alone.
    const auto run = std::make_shared<ValueRun<T>>(owner, seconds, std::move(options));
    if (from)
        run->from = *from;
    else
        run->get = std::move(get);
    run->set = std::move(set);
    run->to = to;
    // Only after the setter and both ends are in place, since showing the end needs them.
    run->showEndAtOnce();
    return run->start();
}

// The template's body is in this source only, so each type that others use must be listed here. A
// type left out compiles elsewhere but fails to link.
#define TWEENED(T)                                                                                                     \
    template Tween startTween<T>(const Owner&, std::function<T()>, std::function<void(const T&)>, std::optional<T>, T, \
                                 float, TweenOptions);
TWEENED(float)
TWEENED(double)
TWEENED(int)
TWEENED(std::int64_t)
TWEENED(Vec2)
TWEENED(Vec3)
TWEENED(Vec4)
TWEENED(Color)
TWEENED(Quat)
TWEENED(Rect)

Tween startPunch(const Owner& owner, std::function<Vec3()> get, std::function<void(const Vec3&)> set, Vec3 strength,
                 float seconds, PunchShape shape, TweenOptions options) {
    const int count = swingCount(shape.vibrato, seconds);
    std::vector<Vec3> points;
    for (int i = 0; i < count; ++i) {
        const float size = 1 - static_cast<float>(i) / static_cast<float>(count);
        // The points change sides and shrink. A strength of 10 with 4 points and an elasticity of
        // 0.5 gives 10, -3.75, 5 and -1.25; an elasticity of 0 never swings past the start.
        points.push_back(strength * (i % 2 == 0 ? size : -size * shape.elasticity));
    }
    // Replaces the caller's ease, because swings() already eases each way by itself.
    options.ease = Ease::Linear;
    return startOffset(owner, std::move(get), std::move(set), seconds, std::move(options), swings(std::move(points)));
}

Tween startShake(const Owner& owner, std::function<Vec3()> get, std::function<void(const Vec3&)> set, Vec3 strength,
                 float seconds, ShakeShape shape, TweenOptions options) {
    static PerRun<Random> looks;
    const int count = swingCount(shape.vibrato, seconds);
    std::vector<Vec3> points;
    // The small shift keeps a point at the very centre from being normalized, as it has no
    // direction.
    Vec3 direction = normalize(looks->pointInUnitSphere() + Vec3(0.01f, 0, 0));
    for (int i = 0; i < count; ++i) {
        // Without fading all points keep the full size, but the last way still leads back to zero.
        const float size = shape.fadeOut ? 1 - static_cast<float>(i) / static_cast<float>(count) : 1;
        points.push_back(scale(direction, strength) * size);
        const Vec3 axis = normalize(cross(direction, looks->pointInUnitSphere()));
        // To the other side, turned by a random angle; a randomness of 0 goes to and fro on one
        // line. The strength went into the point alone, so the direction keeps its length for the
        // next turn.
        direction = angleAxis(looks->range(-shape.randomness, shape.randomness), axis) * -direction;
    }
    options.ease = Ease::Linear;
    return startOffset(owner, std::move(get), std::move(set), seconds, std::move(options), swings(std::move(points)));
}

Tween startPath(const Owner& owner, std::function<Vec3()> get, std::function<void(const Vec3&)> set,
                std::vector<Vec3> points, float seconds, TweenOptions options) {
    // measured when it begins, since it leads away from the value of that time
    struct Way {
        std::function<Vec3()> get;
        std::vector<Vec3> points;
        Path path;
    };
    // Shared by both functions below: the first builds the path, the second reads it.
    const auto way = std::make_shared<Way>(Way{std::move(get), std::move(points), {}});
    const auto begin = [way] {
        std::vector<Vec3> all = {way->get()};
        all.insert(all.end(), way->points.begin(), way->points.end());
        way->path = Path(std::move(all));
        // The path's points are already whole positions, beginning with the current value, so the
        // base they are added to must be zero.
        return Vec3();
    };
    return startOffset(owner, begin, std::move(set), seconds, std::move(options),
                       [way](float share) { return way->path.pointAt(share * way->path.length()); });
}
