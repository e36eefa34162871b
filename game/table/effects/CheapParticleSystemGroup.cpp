/*
 * Starts and stops a list of particle systems as one, skipping empty references. Starting first
 * asks isPlaying, so a repeated call during a run does not restart the systems that have already
 * finished.
 */
#include "game/table/effects/CheapParticleSystemGroup.h"

#include <algorithm>

#include "engine/graphics/ParticleSystem.h"
#include "engine/types/TypeDescription.h"

void CheapParticleSystemGroup::describe(TypeDescription<CheapParticleSystemGroup>& type) {
    type.name("CheapParticleSystemGroup")
        .base<Component>()
        .field("particles", &CheapParticleSystemGroup::particles)
        .operation("playAnimation", &CheapParticleSystemGroup::playAnimation)
        .operation("stopAnimation", &CheapParticleSystemGroup::stopAnimation);
}

bool CheapParticleSystemGroup::isPlaying() const {
    // A group without systems counts as not playing, and starting it then does nothing.
    return std::ranges::any_of(particles, [](const auto& system) { return system && system->isPlaying(); });
}

void CheapParticleSystemGroup::playAnimation() {
    if (isPlaying()) return;
    for (const auto& system : particles)
        if (system) system->play(false);
}

void CheapParticleSystemGroup::stopAnimation() {
    for (const auto& system : particles)
        if (system) system->stop(false);
}
