/*
 * Eases each top glow towards a target brightness, which a show moves about. Starting an animation
 * resets targets and clock; each frame then advances the clock, lets the chase rewrite targets,
 * sets the side glows directly and last moves the top glows towards their targets. When the clock
 * passes 1 the show stops itself, and the top glows fade back by the same easing.
 */
#include "game/table/render/parts/TableGuidelineGlows.h"

#include <numbers>

#include "engine/async/Clock.h"
#include "engine/graphics/Renderer.h"
#include "engine/types/TypeDescription.h"

void TableGuidelineGlows::describe(TypeDescription<TableGuidelineGlows>& type) {
    using C = TableGuidelineGlows;
    type.name("TableGuidelineGlows")
        .base<Component>()
        .field("baseGlowValue", &C::baseGlowValue)
        .field("baseGlowColor", &C::baseGlowColor)
        .field("animationTime", &C::animationTime)
        .field("glowFadeInRate", &C::glowFadeInRate)
        .field("glowFadeOutRate", &C::glowFadeOutRate)
        .field("topGlows", &C::topGlows)
        .field("sideGlows", &C::sideGlows)
        .field("lightByPocket", &C::lightByPocket);
}

void TableGuidelineGlows::onFirstFrame() {
    // Intensities start at 0 below their targets, so the top glows fade up when the table appears.
    glowIntensity.assign(topGlows.size(), 0);
    glowTarg.assign(topGlows.size(), baseGlowValue);
    setSideGlow(0);
}

void TableGuidelineGlows::startAnimation(int pocketIdx) {
    std::ranges::fill(glowTarg, baseGlowValue);
    inAnimation = true;
    animPocketIdx = pocketIdx;
    animTime = 0;
}

void TableGuidelineGlows::stopAnimation() {
    std::ranges::fill(glowTarg, baseGlowValue);
    inAnimation = false;
    setSideGlow(0);
}

void TableGuidelineGlows::onFrame() {
    const float seconds = gameClock().deltaTime();
    if (inAnimation) {
        animTime += seconds / animationTime;
        advanceChase();
        setSideGlow(std::sin(animTime * std::numbers::pi_v<float>));
        if (animTime > 1) stopAnimation();
    }
    for (std::size_t i = 0; i < topGlows.size(); ++i) {
        float& now = glowIntensity[i];
        if (now == glowTarg[i]) continue;
        // Clamping the target to what this frame can reach lands the glow exactly on it, so the
        // comparison above can end the work. By default 0.5 to 1 takes 0.125 seconds, the way back
        // 0.5.
        now = std::clamp(glowTarg[i], now - glowFadeOutRate * seconds, now + glowFadeInRate * seconds);
        tint(*topGlows[i], now);
    }
}

void TableGuidelineGlows::advanceChase() {
    if (topGlows.empty() || animPocketIdx < 0 || animPocketIdx >= std::ssize(lightByPocket)) return;
    const int count = static_cast<int>(topGlows.size()), start = lightByPocket[animPocketIdx];
    // With 18 glows and start 4, step 0 lights 5 and 4; step 2 lights 7 and 2 and lets 5 and 4
    // fade. Adding count keeps the second index from going negative.
    const auto setFronts = [&](int step, float value) {
        glowTarg[(start + step + 1) % count] = glowTarg[(start - step + count) % count] = value;
    };
    const int step = static_cast<int>(std::min(animTime, 1.0f) * static_cast<float>(count) / 2);
    setFronts(step, 1);
    if (step >= 2) setFronts(step - 2, baseGlowValue);
}

void TableGuidelineGlows::setSideGlow(float value) {
    for (const Ref<Renderer>& glow : sideGlows) {
        glow->setEnabled(value > 0.01f);
        tint(*glow, value);
    }
}

void TableGuidelineGlows::tint(Renderer& glow, float intensity) const {
    static const PropertyId tintColor = propertyId("_TintColor");
    PropertySet block = glow.block();
    block.setColor(tintColor,
                   {baseGlowColor.r * intensity, baseGlowColor.g * intensity, baseGlowColor.b * intensity, 1});
    glow.setBlock(block);
}
