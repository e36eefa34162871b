// The usual movements of objects, in short. They belong to the transform and end with it.
#pragma once
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"

// Those with an end value write the whole property at each step. Of two on the same property, the
// one that was started later is moved later in the frame and wins.
Tween tweenPosition(Transform& target, Vec3 to, float seconds, TweenOptions options = {});
Tween tweenLocalPosition(Transform& target, Vec3 to, float seconds, TweenOptions options = {});
// Goes the short way: an end that is 270 degrees ahead is reached by 90 the other way. Use
// `turnBy` for the long way or full circles.
Tween tweenRotation(Transform& target, Quat to, float seconds, TweenOptions options = {});
Tween tweenLocalRotation(Transform& target, Quat to, float seconds, TweenOptions options = {});
Tween tweenScale(Transform& target, Vec3 to, float seconds, TweenOptions options = {});
Tween tweenScale(Transform& target, float to, float seconds, TweenOptions options = {});

// Relative ones: several on one object add up.
Tween moveBy(Transform& target, Vec3 way, float seconds, TweenOptions options = {});
// About axes that stay fixed while the object turns; `turnLocalBy` uses the object's own.
Tween turnBy(Transform& target, Vec3 degrees, float seconds, TweenOptions options = {});
Tween turnLocalBy(Transform& target, Vec3 degrees, float seconds, TweenOptions options = {});

// They shake the local values; rotations in degrees.
Tween punchPosition(Transform& target, Vec3 by, float seconds, PunchShape shape = {}, TweenOptions options = {});
// Unlike `turnBy`, it writes the whole angles, so it doesn't add up with other movements of the
// same rotation.
Tween punchRotation(Transform& target, Vec3 by, float seconds, PunchShape shape = {}, TweenOptions options = {});
Tween punchScale(Transform& target, Vec3 by, float seconds, PunchShape shape = {}, TweenOptions options = {});
Tween shakePosition(Transform& target, Vec3 strength, float seconds, ShakeShape shape = {}, TweenOptions options = {});
Tween shakeRotation(Transform& target, Vec3 strength, float seconds, ShakeShape shape = {}, TweenOptions options = {});
Tween shakeScale(Transform& target, Vec3 strength, float seconds, ShakeShape shape = {}, TweenOptions options = {});

// The line begins where the object is when the delay has passed, so `points` leaves out the start.
Tween tweenLocalPath(Transform& target, std::vector<Vec3> points, float seconds, TweenOptions options = {});

Tween tweenAnchoredPosition(RectTransform& target, Vec2 to, float seconds, TweenOptions options = {});
Tween tweenSizeDelta(RectTransform& target, Vec2 to, float seconds, TweenOptions options = {});
