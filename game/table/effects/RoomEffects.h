// What makes a room live: a burst of particles here and there, a sound now and then.
#pragma once
#include <memory>
#include <vector>

#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

class AudioClip;
class ParticleSystem;

class WorldParticleBurstController : public Component {
public:
    static void describe(TypeDescription<WorldParticleBurstController>& type);
    void startBurst(int idx);

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    struct Place {
        Vec3 position;
        Quat rotation;
    };
    int choosePlace() const;  // in sight, rather far away; -1 when there is none
    void wait();

    float minTimeBetween = 10, maxTimeBetween = 20;  // seconds
    std::vector<std::shared_ptr<AudioClip>> sfxClips;
    std::vector<Ref<Transform>> burstPositions;  // marks that are taken away
    Ref<ParticleSystem> particles;
    std::vector<Place> places;
    float tilNextBurst = 10;
};

class RandomEnvironmentSFX : public Component {
public:
    static void describe(TypeDescription<RandomEnvironmentSFX>& type);

protected:
    void onFirstFrame() override { wait(); }
    void onFrame() override;

private:
    void wait();
    std::vector<std::shared_ptr<AudioClip>> clips;
    float minTime = 8, maxTime = 12, tilPlaySFX = 1;  // seconds
};
