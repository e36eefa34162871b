// Turns what happens to the balls into trails, explosions, camera shake and the crowd's voice.
#pragma once
#include <array>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class AnimationAudioPlayer;
class AudioClip;
class AudioSource;
class BallCollisionEventRecorder;
class BallListener;
class Camera;
class CheapParticleSystemGroup;
class GenericPSEffect;
class PocketListener;
class RuzuDuzuPlayer;
class ShotController;

class EffectsController : public Component {
public:
    static void describe(TypeDescription<EffectsController>& type);

    // By how the ball was pocketed. The recorder may be null.
    void playCrowdReaction(BallListener& pocketedBall, int pocketId, const BallCollisionEventRecorder* recorder);
    void playBadCrowdReaction() { playReaction(crowd_reaction_bad); }
    void playGreatCrowdReaction() { playReaction(crowd_reaction_great); }
    void playGoodCrowdReaction() { playReaction(crowd_reaction_good); }
    void playPoliteCrowdReaction() { playReaction(crowd_reaction_polite); }
    void stopAnyCrowdReaction(float fadeTime);
    // The crowd regrets a ball that stopped at the edge of a pocket.
    void playEndShotSoundEffects(const RuzuDuzuPlayer& player);

    // Both resolve when the explosion is over.
    Promise<> playDeadBallExplosionEffect(Vec3 position, bool playAudio, std::optional<int> layer = {});
    Promise<> playPocketExplosion(int explosionLevel, Vec3 pocketPosition);
    void clearAnyEffects();

private:
    void playReaction(const std::shared_ptr<AudioClip>& clip);

    std::shared_ptr<AudioClip> crowd_reaction_polite, crowd_reaction_good, crowd_reaction_bad, crowd_reaction_great;
};
