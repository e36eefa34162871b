// Turns what happens to the balls into trails, explosions, camera shake and the crowd's voice.
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/Event.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class AnimationAudioPlayer;
class AudioClip;
class BallCollisionEventRecorder;
class BallListener;
class CheapParticleSystemGroup;
class GenericPSEffect;
class PocketListener;
class RuzuDuzuGameManager;
class RuzuDuzuPlayer;
class Screenshaker;

class EffectsController : public Component {
public:
    static void describe(TypeDescription<EffectsController>& type);

    // By how the ball was pocketed.
    void playCrowdReaction(BallListener& pocketedBall, int pocketId, const BallCollisionEventRecorder& recorder);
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

    // By the speed of a ball: 0 or 0.3 to 1; no explosion or level 0 to 2.
    static float getShakeFactor(float speed, float min, float max);
    static std::optional<int> getExplosionLevel(float speed);

protected:
    void onFrame() override;

private:
    void listenTo(RuzuDuzuGameManager& match);
    void onStartShot(const RuzuDuzuPlayer& player);
    void onBallStartMove(BallListener& ball, Vec3 velocity);
    void onBallStopMove(const BallListener& ball);
    void onBallHitBall(const BallListener& ball, const BallListener& hitBall);
    void onBallEnterPocket(BallListener& ball, const PocketListener& pocket);
    void shakeAndVibrate(float shakeFactor);
    bool isCloseToAnyPocket(Vec3 position) const;
    static void playReaction(const Ref<AnimationAudioPlayer>& reaction);

    Ref<GenericPSEffect> ballSunkExplosion0, ballSunkExplosion1, ballSunkExplosion2;
    Ref<GenericPSEffect> explosionEffectController;  // of dead balls; copied for each
    Ref<CheapParticleSystemGroup> breakElectricityExplosion;
    Ref<Screenshaker> screenshaker;
    Ref<AnimationAudioPlayer> scratchAudio, explode1Audio, explode2Audio, explode3Audio, explosionEffectAudio;
    Ref<AnimationAudioPlayer> crowd_reaction_polite, crowd_reaction_good, crowd_reaction_bad, crowd_reaction_great;
    std::shared_ptr<AudioClip> fireTrailClip, breakElectricityClip;
    bool disableEnterPocketEffects = false;

    Ref<RuzuDuzuGameManager> match;
    std::shared_ptr<Owner> matchListener;  // holds what was subscribed for this match

    // What the current shot has done so far.
    std::vector<Ref<BallListener>> movedBalls, pocketedBallsDuringShot;  // without the cue ball
    bool allowBreakElectricity = true;
    float lastShotForce = 0;
};
