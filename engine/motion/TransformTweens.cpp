/*
 * Builds the movements of transforms from the general tweens: most functions name a getter and a
 * setter and pass the rest on. The type of the moving value comes from the getter, and the
 * template can't deduce either of them if its name is overloaded in the class. The movements by an
 * amount work differently: they tween the amount itself from zero and add each step to whatever
 * the transform has by then.
 */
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
    // One factor for all three axes: 2 becomes (2, 2, 2), whatever the proportions were before.
    return tweenScale(target, Vec3::one() * to, seconds, std::move(options));
}

// ---- by so much ----

Tween moveBy(Transform& target, Vec3 way, float seconds, TweenOptions options) {
    // Copied into the setter, which keeps it from step to step. When the amount goes from 3 to 7,
    // 4 is added to the present position, so what others have moved meanwhile stays in; a loop
    // that runs back takes its steps off again.
    Vec3 last;
    return tweenFrom(
        target, Vec3(), way, seconds,
        [=](Transform& transform, Vec3 now) mutable {
            transform.setPosition(transform.position() + (now - last));
            last = now;
        },
        std::move(options));
}
// Tweens angles, not a rotation, so 720 degrees are two full turns; a tween to a rotation would go
// the short way, which is no way at all here.
Tween turnBy(Transform& target, Vec3 degrees, float seconds, TweenOptions options) {
    Quat last;
    return tweenFrom(
        target, Vec3(), degrees, seconds,
        [=](Transform& transform, Vec3 now) mutable {
            // Takes the last turn off and puts the new one on, rather than turning by the
            // difference of the angles, because turns about several axes don't add up angle by
            // angle. The turn stands on the left, so its axes don't go along with the object.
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
            // Here the turn stands on the right, so it is about the object's own axes.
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
    // Punches and shakes work on a Vec3, hence the Euler angles instead of the quaternion.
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
