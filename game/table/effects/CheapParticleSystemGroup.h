// Particle systems that play together.
#pragma once
#include <vector>

#include "engine/scene/Component.h"

class ParticleSystem;

class CheapParticleSystemGroup : public Component {
public:
    static void describe(TypeDescription<CheapParticleSystemGroup>& type);

    virtual void playAnimation();  // not while one of them still plays
    virtual void stopAnimation();  // what lives runs out
    bool isPlaying() const;

private:
    std::vector<Ref<ParticleSystem>> particles;
};
