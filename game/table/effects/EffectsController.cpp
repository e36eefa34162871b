/*
 * Listens to the running match and answers its ball events with trails, sounds, explosions and
 * shakes. Each frame checks whether another match has begun and moves the subscriptions to it. A
 * shot's start clears the record of moved and pocketed balls, the ball events fill it, and the
 * crowd's reactions are chosen from it, so the record must outlive the shot's end. Explosions
 * report their end through promises, which the stop callbacks of GenericPSEffect resolve.
 */
#include "game/table/effects/EffectsController.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioClip.h"
#include "engine/device/Device.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/SoundManager.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/effects/CheapParticleSystemGroup.h"
#include "game/table/effects/GenericPSEffect.h"
#include "game/table/effects/Screenshaker.h"
#include "game/table/physics/AimState.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/BallCollisionEventRecorder.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/rules/battle/BattleGameLogic.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

namespace {

// Metres a second.
struct SpeedRange {
    float min, max;
};
// pocketShake sets both the strength of the shake and the explosion level of a pocketed ball, so
// changing it shifts both.
constexpr SpeedRange pocketShake{0.4f, 5.5f}, breakShake{3, 6.7f};
constexpr float minSpeedForFireTrail = 5, minSpeedForBreakElectricity = 3.8f;

constexpr float minCuePowerForBreakElectricity = 0.95f;
constexpr float minShakeToVibrate = 0.75f;
constexpr float closeToPocket = 0.1f;
constexpr float reactionFadeTime = 0.2f;

// Compares squares to spare the root, which holds as long as speed is not negative. A ball at
// exactly the limit counts as faster.
bool isFasterThan(Vec3 velocity, float speed) { return squaredLength(velocity) >= speed * speed; }
Vec3 velocityOf(const BallListener& ball) { return ball.ballPhysics->velocity(); }

void playSfx(const std::shared_ptr<AudioClip>& clip) {
    if (SoundManager* const sounds = SoundManager::instance()) sounds->playSfx(clip);
}

void show(const Ref<Object>& trail, bool shown) {
    if (trail) trail->setActive(shown);
}

}  // namespace

void EffectsController::describe(TypeDescription<EffectsController>& type) {
    type.name("EffectsController")
        .base<Component>()
        .field("ballSunkExplosion0", &EffectsController::ballSunkExplosion0)
        .field("ballSunkExplosion1", &EffectsController::ballSunkExplosion1)
        .field("ballSunkExplosion2", &EffectsController::ballSunkExplosion2)
        .field("explosionEffectController", &EffectsController::explosionEffectController)
        .field("breakElectricityExplosion", &EffectsController::breakElectricityExplosion)
        .field("screenshaker", &EffectsController::screenshaker)
        .field("scratchAudio", &EffectsController::scratchAudio)
        .field("explode1Audio", &EffectsController::explode1Audio)
        .field("explode2Audio", &EffectsController::explode2Audio)
        .field("explode3Audio", &EffectsController::explode3Audio)
        .field("explosionEffectAudio", &EffectsController::explosionEffectAudio)
        .field("fireTrailClip", &EffectsController::fireTrailClip)
        .field("breakElectricityClip", &EffectsController::breakElectricityClip)
        .field("crowd_reaction_polite", &EffectsController::crowd_reaction_polite)
        .field("crowd_reaction_good", &EffectsController::crowd_reaction_good)
        .field("crowd_reaction_bad", &EffectsController::crowd_reaction_bad)
        .field("crowd_reaction_great", &EffectsController::crowd_reaction_great)
        .field("disableEnterPocketEffects", &EffectsController::disableEnterPocketEffects);
}

// ---- measures ----

float EffectsController::getShakeFactor(float speed, float min, float max) {
    // The step to 0.3 makes even the weakest shake noticeable. For a break range of 3 to 6.7, a
    // speed of 4.85 lies halfway and gives 0.3 + 0.7 * 0.5 = 0.65.
    return speed < min ? 0 : 0.3f + 0.7f * clamp01((speed - min) / (max - min));
}

std::optional<int> EffectsController::getExplosionLevel(float speed) {
    constexpr int levels = 3;
    if (speed < pocketShake.min) return {};
    const float share = (speed - pocketShake.min) / (pocketShake.max - pocketShake.min);
    // Three equal bands: level 1 starts at about 2.1 and level 2 at about 3.8. A speed of 2.95
    // gives a share of 0.5, times 3 is 1.5, cut to 1. From 5.5 upwards the product is 3 or more,
    // hence the cap.
    return std::min(levels - 1, static_cast<int>(share * levels));
}

void EffectsController::shakeAndVibrate(float shakeFactor) {
    // From above a shake is felt less than it is seen.
    const bool is3D = !PoolCameraManager::instance() || PoolCameraManager::instance()->isIn3DView();
    if (screenshaker) screenshaker->createShake(is3D ? shakeFactor : shakeFactor / 2);
    // Judged by the full factor, not the halved one: a factor of 0.8 seen from above shakes the
    // screen by 0.4 and still vibrates.
    if (shakeFactor > minShakeToVibrate) device().vibration.vibrate();
}

bool EffectsController::isCloseToAnyPocket(Vec3 position) const {
    // Needs a match with a physicsManager. Squares are compared here too, and a distance of
    // exactly closeToPocket is not close.
    return std::ranges::any_of(match->physicsManager->pocketListeners, [&](const auto& pocket) {
        return squaredLength(pocket->target() - position) < closeToPocket * closeToPocket;
    });
}

// ---- the match ----

void EffectsController::onFrame() {
    RuzuDuzuGameManager* const running = RuzuDuzuGameManager::instance();
    // While no match is running the last one is kept, so the same match coming back is not
    // subscribed to twice.
    if (running && !(match == running)) listenTo(*running);
}

void EffectsController::listenTo(RuzuDuzuGameManager& running) {
    class Listener : public Owner {};
    match = &running;
    // Replacing the owner lets go of what was subscribed for the former match; without a new one
    // its events would still arrive here.
    matchListener = makeOwner<Listener>();
    const Owner& listener = *matchListener;
    running.OnSetActivePlayer.add(listener, [this](const auto&, bool) { clearAnyEffects(); });
    if (!running.physicsManager) return;

    PhysicsManager& physics = *running.physicsManager;
    if (!disableEnterPocketEffects)
        physics.OnBallHitPocket.add(
            listener, [this](BallListener& ball, PocketListener& pocket) { onBallEnterPocket(ball, pocket); });
    physics.OnBallHitBall.add(listener,
                              [this](BallListener& ball, BallListener& other, Vec3) { onBallHitBall(ball, other); });
    physics.OnBallStartMove.add(
        listener, [this](BallListener& ball, Vec3, Vec3 velocity, Vec3) { onBallStartMove(ball, velocity); });
    physics.OnBallStopMove.add(listener, [this](BallListener& ball) { onBallStopMove(ball); });
    physics.OnStartShot.add(listener, [this](const auto& player) { onStartShot(*player); });
    physics.OnEndShot.add(listener, [this](const auto& player) {
        const bool isBattle = dynamic_cast<const BattlePoolPlayer*>(player.get());  // whose rules call it themselves
        if (player->canPlayCrowdReactions() && !isBattle) playEndShotSoundEffects(*player);
    });
}

void EffectsController::onStartShot(const RuzuDuzuPlayer& player) {
    // In a fast break both shoot at once: the other one's shot begins nothing here.
    const auto current = RuzuDuzuPlayer::currentPlayer();
    if (dynamic_cast<const SimultaneousH2HPoolPlayer*>(&player) && current && player.playerId != current->playerId)
        return;
    // Cleared at the start of a shot rather than at its end, because the crowd's reactions still
    // read both lists after the balls have moved.
    movedBalls.clear();
    pocketedBallsDuringShot.clear();
    allowBreakElectricity = true;
    const auto aim = player.cueStickController ? player.cueStickController->aimStateBeforeShot : nullptr;
    // Without a known aim the force counts as 0, which rules out the electricity for this shot.
    lastShotForce = aim ? aim->forceApplied : 0;
}

void EffectsController::onBallStartMove(BallListener& ball, Vec3 velocity) {
    const PoolBall& poolBall = *ball.poolBall;
    if (poolBall.isHidden()) return;
    // A ball that stops and is set moving again is entered twice. That does no harm, since the
    // list is only searched for balls that match a condition.
    if (!poolBall.isCueBall()) movedBalls.emplace_back(&ball);
    // Decided once, by the speed at the start of the movement, so a ball that slows down keeps its
    // fire trail until it stops or starts anew.
    const bool isBurning = isFasterThan(velocity, minSpeedForFireTrail);
    show(poolBall.fireTrailEffect, isBurning);
    show(poolBall.basicTrailEffect, !isBurning);
    if (isBurning) playSfx(fireTrailClip);
}

void EffectsController::onBallStopMove(const BallListener& ball) {
    show(ball.poolBall->fireTrailEffect, false);
    show(ball.poolBall->basicTrailEffect, false);
}

void EffectsController::onBallHitBall(const BallListener& ball, const BallListener& hitBall) {
    if (ball.poolBall->isHidden()) return;
    // The first hit by a visible ball uses up the shot's one chance, even if it proves too weak; a
    // later, faster hit in the same shot brings no electricity.
    const bool isFirst = std::exchange(allowBreakElectricity, false);
    if (isFirst && lastShotForce >= minCuePowerForBreakElectricity &&
        isFasterThan(velocityOf(ball), minSpeedForBreakElectricity)) {
        if (breakElectricityExplosion) {
            breakElectricityExplosion->transform().setPosition(hitBall.transform().position() + Vec3{0, 0.2f, 0});
            breakElectricityExplosion->playAnimation();
        }
        playSfx(breakElectricityClip);
    }

    const auto state = match->currentGameState();
    // The cue ball may be either party of the hit. Its own speed sets the shake, and hits between
    // two other balls during the break shake nothing.
    const BallListener* const cueBall = ball.poolBall->isCueBall()      ? &ball
                                        : hitBall.poolBall->isCueBall() ? &hitBall
                                                                        : nullptr;
    if (state && state->inBreak() && cueBall)
        shakeAndVibrate(getShakeFactor(length(velocityOf(*cueBall)), breakShake.min, breakShake.max));
}

void EffectsController::onBallEnterPocket(BallListener& ball, const PocketListener& pocket) {
    if (ball.poolBall->isHidden()) return;
    // Leaves before the list is filled, so pocketedBallsDuringShot holds object balls only.
    if (ball.poolBall->isCueBall()) {
        if (scratchAudio) scratchAudio->playClip();
        return;
    }
    // Entered before the ball is judged, so wrong balls are in the list too; playCrowdReaction has
    // to filter them.
    pocketedBallsDuringShot.emplace_back(&ball);
    const auto player = RuzuDuzuPlayer::currentPlayer();
    if (!player || !player->wasHittingCorrectBall(ball)) return;
    const float speed = length(velocityOf(ball));
    shakeAndVibrate(getShakeFactor(speed, pocketShake.min, pocketShake.max));
    const std::optional<int> level = getExplosionLevel(speed);
    const auto main = RuzuDuzuPlayer::mainPlayer();
    // The shake above comes for whoever is playing, but the explosion needs the main player's turn
    // and a speed that yields a level.
    if (level && main && main->myTurn) playPocketExplosion(*level, pocket.transform().position()).done();
}

// ---- explosions ----

Promise<> EffectsController::playPocketExplosion(int explosionLevel, Vec3 pocketPosition) {
    const std::pair<Ref<GenericPSEffect>, Ref<AnimationAudioPlayer>> levels[] = {
        {ballSunkExplosion0, explode1Audio}, {ballSunkExplosion1, explode2Audio}, {ballSunkExplosion2, explode3Audio}};
    // Any level other than 0 or 1, even a negative one, takes the strongest effect, so the index
    // stays within the array.
    const auto& [effect, sound] = levels[explosionLevel == 0 || explosionLevel == 1 ? explosionLevel : 2];
    if (sound) sound->playClip();
    // A promise that is already resolved keeps callers from waiting for an effect that is not
    // there.
    if (!effect) return Promise<>::resolved();
    const Promise<> isOver(*this);
    // If the same effect is started again while it runs, activate first calls the callback it
    // replaces, so the earlier promise resolves then and is not left pending.
    effect->activate(true, pocketPosition + Vec3{0, 0.02f, 0}, {}, [isOver] { isOver.resolve(); });
    return isOver;
}

Promise<> EffectsController::playDeadBallExplosionEffect(Vec3 position, bool playAudio, std::optional<int> layer) {
    if (playAudio && explosionEffectAudio) explosionEffectAudio->playClip();
    if (!explosionEffectController) return Promise<>::resolved();
    // Each explosion gets a copy under the same parent, so several dead balls can explode at once
    // without cutting each other short.
    GenericPSEffect* const copy = instantiate(*explosionEffectController, explosionEffectController->object().parent());
    if (layer) copy->object().setLayerOfTree(*layer);
    const Promise<> isOver(*this);
    // The copy destroys itself through its stop callback. This relies on GenericPSEffect calling
    // that callback as its last step, after it has cleared the stored one, so destruction does not
    // call it again.
    copy->activate(true, position, {}, [copy, isOver] {
        destroy(&copy->object());
        isOver.resolve();
    });
    return isOver;
}

// Reaches the shared effects only. Copies made for dead balls run on until their own end.
void EffectsController::clearAnyEffects() {
    for (const auto& effect : {ballSunkExplosion0, ballSunkExplosion1, ballSunkExplosion2, explosionEffectController})
        if (effect) effect->activate(false);
}

// ---- the crowd ----

void EffectsController::playReaction(const Ref<AnimationAudioPlayer>& reaction) {
    if (reaction) reaction->playClip();
}

void EffectsController::stopAnyCrowdReaction(float fadeTime) {
    for (const auto& reaction :
         {crowd_reaction_polite, crowd_reaction_good, crowd_reaction_great, crowd_reaction_bad}) {
        if (!reaction) continue;
        // The new time stays on the player and also applies to later fades that do not set their
        // own.
        reaction->fadeOutTime = fadeTime;
        reaction->fadeOut();
    }
}

void EffectsController::playCrowdReaction(BallListener& pocketedBall, int pocketId,
                                          const BallCollisionEventRecorder& recorder) {
    const auto player = RuzuDuzuPlayer::mainPlayer();
    if (!player || !player->canPlayCrowdReactions()) return;
    const auto isCorrect = [&](const Ref<BallListener>& ball) { return ball && player->wasHittingCorrectBall(*ball); };
    // The cue ball following a correct ball into a pocket spoils the shot: praise that may already
    // be sounding fades out and the bad reaction takes its place.
    if (pocketedBall.poolBall->isCueBall() && std::ranges::any_of(pocketedBallsDuringShot, isCorrect)) {
        stopAnyCrowdReaction(reactionFadeTime);
        return playBadCrowdReaction();
    }
    const RuzuDuzuGameManager* const running = RuzuDuzuGameManager::instance();
    const auto state = running ? running->currentGameState() : nullptr;
    // With the cue ball already down there is no praise for balls that fall after it.
    if ((state && state->cueBallInPocket()) || !isCorrect(&pocketedBall)) return;

    using Judge = RuzuDuzuGameLogicProcessor;
    const auto events = recorder.getFilteredEvents();
    const int ballId = pocketedBall.poolBall->id;
    // The rarer kinds are asked first, so a bank shot that is also a combination earns the great
    // reaction, not the good one.
    if (Judge::isBankShot(events, ballId, pocketId) || Judge::isKickShot(events, ballId, pocketId))
        playGreatCrowdReaction();
    else if (Judge::isComboShot(events, ballId) || Judge::isCaromShot(events, ballId))
        playGoodCrowdReaction();
    else
        playPoliteCrowdReaction();
}

void EffectsController::playEndShotSoundEffects(const RuzuDuzuPlayer& player) {
    const PoolBall* const cueBall = player.cueball();
    if (cueBall && cueBall->inPocket()) return;
    bool isCloseMiss = false;
    for (const Ref<BallListener>& ball : movedBalls) {
        if (!ball || !player.wasHittingCorrectBall(*ball)) continue;
        if (ball->ballInPocket()) return;
        // Only noted, not played at once, because a ball later in the list may be in a pocket. If
        // one ball stops 0.05 from a pocket and another correct one went in, the crowd stays
        // silent.
        isCloseMiss = isCloseMiss || isCloseToAnyPocket(ball->transform().position());
    }
    if (isCloseMiss) playBadCrowdReaction();
}
