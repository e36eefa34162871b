/*
 * Shows a text that rises from a point for 1.5 seconds and is then hidden. One tween drives it,
 * and the returned promise resolves when that tween completes or is killed.
 */
#include "game/table/render/markers/GenericTextEffect.h"

#include "engine/canvas/Text.h"
#include "engine/motion/TransformTweens.h"
#include "game/table/physics/PocketListener.h"

void GenericTextEffect::setPocketData(PocketListener& pocket) { pocketListener = &pocket; }

Promise<> GenericTextEffect::startAnimation(const std::string& words, GenericTextEffectAnim animation) {
    return startAnimation(words, pocketListener ? pocketListener->pocketCenter() : transform().position(), animation);
}

Promise<> GenericTextEffect::startAnimation(const std::string& words, Vec3 position, GenericTextEffectAnim) {
    constexpr float seconds = 1.5f, rise = 0.15f;
    // Ending the earlier tween first resolves its promise before the text moves and changes for
    // the new one.
    killTweensOf(*this);
    transform().setPosition(position);
    text->setLiteralText(words);
    text->object().setActive(true);
    const Promise<> gone(*this);
    const auto hide = [this, gone] {
        text->object().setActive(false);
        gone.resolve();
    };
    tweenPosition(transform(), position + Vec3::up() * rise, seconds,
                  {.onComplete = hide, .onKill = [gone] { gone.resolve(); }, .alsoOwnedBy = this});
    return gone;
}
