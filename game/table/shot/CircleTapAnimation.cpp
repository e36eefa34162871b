/*
 * Restarts a tween on each activation that grows the circle, fades its sprite and finally
 * deactivates the object, which makes it ready for the next tap.
 */
#include "game/table/shot/CircleTapAnimation.h"

#include "engine/graphics/SpriteRenderer.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"

void CircleTapAnimation::describe(TypeDescription<CircleTapAnimation>& type) {
    type.name("CircleTapAnimation")
        .base<Component>()
        .field("duration", &CircleTapAnimation::duration)
        .field("spriteRenderer", &CircleTapAnimation::spriteRenderer);
}

void CircleTapAnimation::onWake() { originalScale = transform().localScale().x; }

void CircleTapAnimation::onEnabled() {
    constexpr float growth = 2.5f;
    // An earlier run would otherwise go on writing the scale and could turn the object off too
    // soon.
    running.kill();
    transform().setLocalScale(Vec3::one() * originalScale);
    running = tweenFrom(*this, 0.f, 1.f, duration,
                        [this](float progress) {
                            // Halfway the scale is 1 + 1.5 * 0.5 = 1.75 times the original and the
                            // alpha 0.5.
                            transform().setLocalScale(Vec3::one() * (originalScale * (1 + (growth - 1) * progress)));
                            spriteRenderer->color.a = 1 - progress;
                        },
                        {.onComplete = [this] { object().setActive(false); }});
}
