#include "engine/motion/TransformTweens.h"

Tween tweenPosition(Transform& target, Vec3 to, float seconds, TweenOptions options) {
    return tween(target, &Transform::position, &Transform::setPosition, to, seconds, std::move(options));
}
Tween tweenLocalPosition(Transform& target, Vec3 to, float seconds, TweenOptions options) {
    return tween(target, &Transform::localPosition, &Transform::setLocalPosition, to, seconds, std::move(options));
}
Tween tweenRotation(Transform& target, Quat to, float seconds, TweenOptions options) {
    return tween(target, &Transform::rotation, &Transform::setRotation, to, seconds, std::move(options));
}
Tween tweenLocalRotation(Transform& target, Quat to, float seconds, TweenOptions options) {
    return tween(target, &Transform::localRotation, &Transform::setLocalRotation, to, seconds, std::move(options));
}
Tween tweenScale(Transform& target, Vec3 to, float seconds, TweenOptions options) {
    return tween(target, &Transform::localScale, &Transform::setLocalScale, to, seconds, std::move(options));
}
Tween tweenScale(Transform& target, float to, float seconds, TweenOptions options) {
    return tweenScale(target, Vec3::one() * to, seconds, std::move(options));
}

// ---- angles ----

namespace {

using ReadRotation = Quat (Transform::*)() const;
using WriteRotation = void (Transform::*)(Quat);

// Turns by an angle that grows from zero, on top of the rotation that was there.
Tween turnFrom(Transform& target, ReadRotation get, WriteRotation set, Vec3 degrees, float seconds,
               TweenOptions options) {
    std::optional<Quat> start;
    return tween(
        target, [] { return Vec3(); },
        [=](Transform& transform, Vec3 turn) mutable {
            if (!start) start = (transform.*get)();
            (transform.*set)(*start * euler(turn));
        },
        degrees, seconds, std::move(options));
}

Tween addedMove(Transform& target, Vec3 (Transform::*get)() const, void (Transform::*set)(Vec3), Vec3 way,
                float seconds, TweenOptions options) {
    Vec3 last;
    return tweenFrom(
        target, Vec3(), way, seconds,
        [=](Transform& transform, Vec3 now) mutable {
            (transform.*set)((transform.*get)() + (now - last));
            last = now;
        },
        std::move(options));
}

}  // namespace

Tween tweenAngles(Transform& target, Vec3 degrees, float seconds, TurnMode mode, TweenOptions options) {
    if (mode == TurnMode::shortest) return tweenRotation(target, euler(degrees), seconds, std::move(options));
    if (mode == TurnMode::ownAxes)
        return turnFrom(target, &Transform::rotation, &Transform::setRotation, degrees, seconds, std::move(options));
    return tween(target, &Transform::eulerAngles, &Transform::setEulerAngles, degrees, seconds, std::move(options));
}
Tween tweenLocalAngles(Transform& target, Vec3 degrees, float seconds, TurnMode mode, TweenOptions options) {
    if (mode == TurnMode::shortest) return tweenLocalRotation(target, euler(degrees), seconds, std::move(options));
    if (mode == TurnMode::ownAxes)
        return turnFrom(target, &Transform::localRotation, &Transform::setLocalRotation, degrees, seconds,
                        std::move(options));
    return tween(target, &Transform::localEulerAngles, &Transform::setLocalEulerAngles, degrees, seconds,
                 std::move(options));
}

Tween moveBy(Transform& target, Vec3 way, float seconds, TweenOptions options) {
    return addedMove(target, &Transform::position, &Transform::setPosition, way, seconds, std::move(options));
}
Tween moveLocalBy(Transform& target, Vec3 way, float seconds, TweenOptions options) {
    return addedMove(target, &Transform::localPosition, &Transform::setLocalPosition, way, seconds, std::move(options));
}
Tween turnBy(Transform& target, Vec3 degrees, float seconds, TweenOptions options) {
    Quat last;
    return tweenFrom(
        target, Vec3(), degrees, seconds,
        [=](Transform& transform, Vec3 now) mutable {
            transform.setRotation(euler(now) * inverse(last) * transform.rotation());
            last = euler(now);
        },
        std::move(options));
}
Tween turnLocalBy(Transform& target, Vec3 degrees, float seconds, TweenOptions options) {
    Quat last;
    return tweenFrom(
        target, Vec3(), degrees, seconds,
        [=](Transform& transform, Vec3 now) mutable {
            transform.setLocalRotation(transform.localRotation() * inverse(last) * euler(now));
            last = euler(now);
        },
        std::move(options));
}

// ---- punches, shakes and paths ----

Tween punchPosition(Transform& target, Vec3 by, float seconds, PunchShape shape, TweenOptions options) {
    return punch(target, &Transform::localPosition, &Transform::setLocalPosition, by, seconds, shape,
                 std::move(options));
}
Tween punchRotation(Transform& target, Vec3 by, float seconds, PunchShape shape, TweenOptions options) {
    return punch(target, &Transform::localEulerAngles, &Transform::setLocalEulerAngles, by, seconds, shape,
                 std::move(options));
}
Tween punchScale(Transform& target, Vec3 by, float seconds, PunchShape shape, TweenOptions options) {
    return punch(target, &Transform::localScale, &Transform::setLocalScale, by, seconds, shape, std::move(options));
}
Tween shakePosition(Transform& target, Vec3 strength, float seconds, ShakeShape shape, TweenOptions options) {
    return shake(target, &Transform::localPosition, &Transform::setLocalPosition, strength, seconds, shape,
                 std::move(options));
}
Tween shakeRotation(Transform& target, Vec3 strength, float seconds, ShakeShape shape, TweenOptions options) {
    return shake(target, &Transform::localEulerAngles, &Transform::setLocalEulerAngles, strength, seconds, shape,
                 std::move(options));
}
Tween shakeScale(Transform& target, Vec3 strength, float seconds, ShakeShape shape, TweenOptions options) {
    return shake(target, &Transform::localScale, &Transform::setLocalScale, strength, seconds, shape,
                 std::move(options));
}

Tween tweenPath(Transform& target, std::vector<Vec3> points, float seconds, TweenOptions options) {
    return path(target, &Transform::position, &Transform::setPosition, std::move(points), seconds, std::move(options));
}
Tween tweenLocalPath(Transform& target, std::vector<Vec3> points, float seconds, TweenOptions options) {
    return path(target, &Transform::localPosition, &Transform::setLocalPosition, std::move(points), seconds,
                std::move(options));
}

// ---- rectangles ----

Tween tweenAnchoredPosition(RectTransform& target, Vec2 to, float seconds, TweenOptions options) {
    return tween(target, &RectTransform::anchoredPosition, &RectTransform::setAnchoredPosition, to, seconds,
                 std::move(options));
}
Tween tweenSizeDelta(RectTransform& target, Vec2 to, float seconds, TweenOptions options) {
    return tween(target, &RectTransform::sizeDelta, &RectTransform::setSizeDelta, to, seconds, std::move(options));
}
Tween tweenPivot(RectTransform& target, Vec2 to, float seconds, TweenOptions options) {
    return tween(target, &RectTransform::pivot, &RectTransform::setPivot, to, seconds, std::move(options));
}
Tween tweenAnchorMin(RectTransform& target, Vec2 to, float seconds, TweenOptions options) {
    return tween(target, &RectTransform::anchorMin, &RectTransform::setAnchorMin, to, seconds, std::move(options));
}
Tween tweenAnchorMax(RectTransform& target, Vec2 to, float seconds, TweenOptions options) {
    return tween(target, &RectTransform::anchorMax, &RectTransform::setAnchorMax, to, seconds, std::move(options));
}
Tween tweenOffsetMin(RectTransform& target, Vec2 to, float seconds, TweenOptions options) {
    return tween(target, &RectTransform::offsetMin, &RectTransform::setOffsetMin, to, seconds, std::move(options));
}
Tween tweenOffsetMax(RectTransform& target, Vec2 to, float seconds, TweenOptions options) {
    return tween(target, &RectTransform::offsetMax, &RectTransform::setOffsetMax, to, seconds, std::move(options));
}
