// Explosions, and what the crowd thinks of a shot. Nothing is heard or seen of them yet.
#pragma once
#include "engine/async/Promise.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class BallCollisionEventRecorder;
class BallListener;
class RuzuDuzuPlayer;

class EffectsController : public Component {
public:
    static void describe(TypeDescription<EffectsController>& type);

    // By how the ball was pocketed.
    void playCrowdReaction(BallListener& /*pocketedBall*/, int /*pocketId*/,
                           const BallCollisionEventRecorder& /*log*/) {}
    void playEndShotSoundEffects(const RuzuDuzuPlayer& /*player*/) {}
    void playGreatCrowdReaction() {}
    void playGoodCrowdReaction() {}
    void playPoliteCrowdReaction() {}
    void playBadCrowdReaction() {}
    // Resolves when it is over.
    Promise<> playDeadBallExplosionEffect(Vec3 /*position*/, bool /*playAudio*/) { return Promise<>::resolved(); }
};
