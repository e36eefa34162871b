/*
 * Keeps a list of the enabled animated components and lets each of them move when updateAnimators
 * runs, by the scaled or the unscaled time step. onEnabled enters a component and onDisabled takes
 * it out, so a subclass that overrides one of them must call it as well.
 */
#include "engine/motion/AnimatedComponent.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/scene/RectTransform.h"

static std::vector<AnimatedComponent*>& running() {
    static PerRun<std::vector<AnimatedComponent*>> all;  // in order of creation
    return *all;
}

void AnimatedComponent::onEnabled() {
    usualTime = dynamic_cast<RectTransform*>(&transform()) ? TimeKind::unscaled : TimeKind::scaled;
    const auto isOlder = [](const AnimatedComponent* a, const AnimatedComponent* b) { return a->id() < b->id(); };
    // Sorted by id, so a component that is switched off and on returns to its old place.
    running().insert(std::ranges::upper_bound(running(), this, isOlder), this);
}

void AnimatedComponent::onDisabled() { std::erase(running(), this); }

void updateAnimators() {
    const Clock& clock = gameClock();
    for (AnimatedComponent* const component : std::vector(running())) {  // what is destroyed meanwhile stays in memory
        // The copied list still holds components that an earlier one has just switched off.
        if (!component->isActiveAndEnabled()) continue;
        try {
            component->animate(clock.deltaTime(component->time.value_or(component->usualTime)));
        } catch (...) {
            // A component that throws is reported, and the others still move.
            reportFailure(FailureKind::callback, std::current_exception(), component->object().name + ": animation");
        }
    }
}
