/*
 * Draws electric arcs around its own position, on top of what the base particle group plays.
 * playAnimation lays the arcs out anew and starts the clock; onFrame moves the clock from 0 to 1
 * and gives each arc its life from the curve until the arcs' share of the time is over. An
 * animationTime that holds a value is what marks the effect as playing.
 */
#include "game/table/effects/LightningShotBreak.h"

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/effects/CheapLineRenderer.h"

void LightningShotBreak::describe(TypeDescription<LightningShotBreak>& type) {
    type.name("LightningShotBreak")
        .base<CheapParticleSystemGroup>()
        .field("totalAnimationTime", &LightningShotBreak::totalAnimationTime)
        .field("arcPercentageTime", &LightningShotBreak::arcPercentageTime)
        .field("lifeOverTime", &LightningShotBreak::lifeOverTime)
        .field("elecArcs", &LightningShotBreak::elecArcs);
}

// If the effect was started before its first frame, its arcs must stay visible.
void LightningShotBreak::onFirstFrame() { setArcVisibility(animationTime.has_value()); }

void LightningShotBreak::playAnimation() {
    CheapParticleSystemGroup::playAnimation();
    // Rebuilt in step with elecArcs, since onFrame reads it by the same index.
    arcLifetimeMult.clear();
    for (std::size_t arc = 0; arc < elecArcs.size(); ++arc) {
        arcLifetimeMult.push_back(random.range(0.7f, 1.3f));
        placeArc(arc);
        const auto any = [this] { return random.range(0.f, 1.f); };
        elecArcs[arc]->Block().setVector(propertyId("_Rng"), {any(), any(), any(), any()});
        showLife(arc, 0);
    }
    setArcVisibility(true);
    animationTime = 0;
}

void LightningShotBreak::placeArc(std::size_t arc) {
    // The step within one ring: six arcs give 120 degrees. The inner three then point to 0, 120
    // and 240, the outer ones half a step on to 60, 180 and 300, each up to 30 degrees off. The
    // max keeps a single arc from dividing by zero.
    const float step = 360.f / static_cast<float>(std::max<std::size_t>(elecArcs.size() / 2, 1));
    const float yaw = step * (static_cast<float>(arc) + random.range(-0.25f, 0.25f) + (isInner(arc) ? 0 : 0.5f));
    const Vec3 way = angleAxis(yaw, Vec3::up()) * Vec3::forward();
    const Vec3 start = transform().position() + way * (isInner(arc) ? 0 : random.range(0.1f, 0.2f));
    const float size = isInner(arc) ? random.range(0.4f, 0.7f) : random.range(0.3f, 0.45f);
    elecArcs[arc]->setWidth(size / 2);
    elecArcs[arc]->setPositions(start, start + way * (isInner(arc) ? size : 2 * size), true);
}

void LightningShotBreak::showLife(std::size_t arc, float life) {
    static const PropertyId lifeId = propertyId("_Life");
    elecArcs[arc]->Block().setFloat(lifeId, life);
    elecArcs[arc]->applyBlock();
}

void LightningShotBreak::stopAnimation() {
    CheapParticleSystemGroup::stopAnimation();
    setArcVisibility(false);
    animationTime.reset();
}

void LightningShotBreak::setArcVisibility(bool isVisible) {
    for (const Ref<CheapLineRenderer>& arc : elecArcs) arc->setVisibility(isVisible);
}

void LightningShotBreak::onFrame() {
    if (!animationTime) return;
    *animationTime += gameClock().deltaTime() / (totalAnimationTime > 0 ? totalAnimationTime : 1);
    // With the defaults of 3 s and 0.5 this reaches 1 after 1.5 s and the arcs go; the clock runs
    // on to 3 s before it is cleared.
    const float time = *animationTime / (arcPercentageTime > 0 ? arcPercentageTime : 1);
    if (*animationTime > 1) animationTime.reset();
    if (time >= 1 || !animationTime) return setArcVisibility(false);
    for (std::size_t arc = 0; arc < elecArcs.size(); ++arc) {
        const float age = time * arcLifetimeMult[arc];
        // Inner arcs use up the curve by an age of 0.85; outer ones wait until 0.4 and end at 1.
        // With a multiplier of 1 and the default times the outer ring starts after 0.6 s.
        const float share = isInner(arc) ? age / 0.85f : (age - 0.4f) / 0.6f;
        // A waiting arc gets 0 whatever value the curve begins with.
        showLife(arc, share <= 0 ? 0 : lifeOverTime.evaluate(clamp01(share)));
    }
}
