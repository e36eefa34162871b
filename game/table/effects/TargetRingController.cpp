/*
 * Shows a target of concentric rings, eases their glow and their columns of light toward wished
 * states, and reports which ring a watched ball lies in. Callers set goals, such as on or off and
 * which rings should glow; the pass in onFrame moves the shown values toward them and hands these
 * to the shader blocks. Its order matters, since later steps read what earlier ones left: scale,
 * ball tracking, fade, glows, column placement, column light. onWake must run first, because it
 * brings the per-ring lists to full length and collects the column blocks. After a shot, onEnd
 * replaces the old glow goals with the celebration.
 */
#include "game/table/effects/TargetRingController.h"

#include <algorithm>
#include <numeric>

#include "engine/async/Clock.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Random.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/core/sound/SoundManager.h"
#include "game/table/layouts/ChallengeBall.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/render/shaders/BlockPropertyController.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

using namespace ShaderPropertyConstants;

namespace {

const PropertyId ringCountId = propertyId("_RingCount"), levelId = propertyId("_Level"),
                 majorGlowId = propertyId("_MajorGlow"), minorGlowId = propertyId("_MinorGlow"),
                 dimId = propertyId("_DimNonGlowing"), randomId = propertyId("_Random"),
                 ringColorId = propertyId("_RingColor");

template<class T, std::size_t N>
std::vector<T> listOf(const std::array<T, N>& values) {
    return {values.begin(), values.end()};
}

}  // namespace

void describe(EnumDescription<BehaviourOnBallStop>& type) {
    type.value("MajorGlow", BehaviourOnBallStop::MajorGlow)
        .value("CelebrationEffectsFromCenterOfRing", BehaviourOnBallStop::CelebrationEffectsFromCenterOfRing);
}

void TargetRingController::describe(TypeDescription<TargetRingController>& type) {
    type.name("TargetRingController")
        .base<Component>()
        .field("enterAnimationRate", &TargetRingController::enterAnimationRate)
        .field("exitAnimationRate", &TargetRingController::exitAnimationRate)
        .field("verticalLightBase", &TargetRingController::verticalLightBase)
        .field("verticalLightOnGlow0", &TargetRingController::verticalLightOnGlow0)
        .field("verticalLightOnGlow1", &TargetRingController::verticalLightOnGlow1)
        .field("behaviourOnBallStop", &TargetRingController::behaviourOnBallStop)
        .field("materialOverride", &TargetRingController::materialOverride)
        .field("ringBaseColor", &TargetRingController::ringBaseColor)
        .field("ringWidth", &TargetRingController::ringWidth)
        .field("ringRolloverSFX", &TargetRingController::ringRolloverSFX)
        .field("targetAppearsSFX", &TargetRingController::targetAppearsSFX)
        .field("targetShrinkSFX", &TargetRingController::targetShrinkSFX)
        .field("ballStopOnRingSFX", &TargetRingController::ballStopOnRingSFX)
        .field("ballStopOffRingSFX", &TargetRingController::ballStopOffRingSFX)
        .field("onlyGlowDuringShot", &TargetRingController::onlyGlowDuringShot)
        .field("ringCount", &TargetRingController::ringCount)
        .field("ballCelebrationEffectsTemplate", &TargetRingController::ballCelebrationEffectsTemplate)
        .field("verticalGlows", &TargetRingController::verticalGlows)
        .field("celebrationParticles", &TargetRingController::celebrationParticles)
        .field("block", &TargetRingController::block);
}

// ---- life ----

void TargetRingController::onWake() {
    // The described fields can bring lists of another length. With six entries in both, the index
    // checks in setRingRadius and setRingColor are enough to keep their writes inside the lists.
    ringWidth.resize(cMAX_RING_COUNT);
    ringBaseColor.resize(cMAX_RING_COUNT);
    Random random;
    for (const Ref<Transform>& glow : verticalGlows) {
        // A column without a block still gets an entry, so that index i stands for the same ring
        // here, in verticalGlows and in ringBaseColor.
        vertGlowBlocks.emplace_back(glow->getComponent<BlockPropertyController>());
        if (vertGlowBlocks.back()) vertGlowBlocks.back()->setFloat(randomId, random.range(0.f, 1.f));
    }
    sendMeshProperties();
    placeVerticalGlows();
    lightVerticalGlows(0);
    // The argument is a copy of the pointer, so applyMaterialOverride can move it back into this
    // same field.
    if (materialOverride) applyMaterialOverride(materialOverride);
    setDefaultBallsToTrack();
}

void TargetRingController::onFirstFrame() {
    // The effect becomes a sibling of the target, so the scaling in onFrame doesn't reach it. For
    // the same reason it doesn't go away together with this object, and onDestroy has to remove
    // it.
    if (ballCelebrationEffectsTemplate)
        ballCelebrationEffectsObject = instantiate(ballCelebrationEffectsTemplate, object().parent());
}

void TargetRingController::onDestroy() {
    if (ballCelebrationEffectsObject) destroy(ballCelebrationEffectsObject.get());
}

void TargetRingController::onFrame() {
    const float seconds = gameClock().deltaTime();
    const float reach = std::accumulate(ringWidth.begin(), ringWidth.end(), 0.f);
    // The sum takes in the widths past ringCount too. Widths that add up to 0.6 give a scale of 2
    // * 0.6 + 0.25 = 1.45. It is set first because placeVerticalGlows divides by it.
    transform().setLocalScale(Vec3::one() * (2 * reach + cSCALE_PADDING));
    if (animInValue > 0) followBalls();
    fade(seconds);
    updateGlows(seconds);
    placeVerticalGlows();
    lightVerticalGlows(seconds);
}

// ---- on and off ----

void TargetRingController::animateOn(bool allowSFX) {
    // This changes the goal alone; fade moves the shown value in the following frames, so a switch
    // halfway goes on from where the fade stands.
    animTargOn = true;
    if (allowSFX) play(targetAppearsSFX);
}

void TargetRingController::animateOff(bool playSFX) {
    animTargOn = false;
    if (playSFX) play(targetShrinkSFX);
}

void TargetRingController::play(const std::shared_ptr<AudioClip>& clip) const {
    SoundManager* const sounds = SoundManager::instance();
    if (sounds && SimultaneousH2HPoolPlayer::canHear(object())) sounds->playSfx(clip);
}

void TargetRingController::fade(float seconds) {
    const float step = animTargOn ? enterAnimationRate : -exitAnimationRate;
    // The rates are shares of the whole fade: a rate of 2 over 0.1 s adds 0.2. The clamp lands
    // exactly on 0 or 1, and the comparisons of animInValue with 0 rely on that.
    const float in = clamp01(animInValue + step * seconds), direction = animTargOn ? 1.f : -1.f;
    // The exchange stores the new value and yields the old one, so the block is told of changes
    // alone. The starting values reach it through sendMeshProperties.
    if (std::exchange(animInValue, in) != in) block->setFloat(kFADE_IN_PROP, in);
    if (std::exchange(animInDir, direction) != direction) block->setFloat(kFADE_IN_DIR_PROP, direction);
}

// ---- rings ----

int TargetRingController::getSafeRingCount() const { return std::min(ringCount, cMAX_RING_COUNT); }

void TargetRingController::setNumRings(int count) {
    ringCount = std::min(count, cMAX_RING_COUNT);
    sendMeshProperties();
}

float TargetRingController::getRingRadius(int ringIdx) const {
    // Adds the widths from the centre up to and including this ring: 0.1, 0.2 and 0.3 give 0.3 for
    // index 1. An index below 0 gives 0, one past the end gives the full reach.
    const auto rings = std::clamp<std::ptrdiff_t>(ringIdx + 1, 0, std::ssize(ringWidth));
    return std::accumulate(ringWidth.begin(), ringWidth.begin() + rings, 0.f);
}

void TargetRingController::setRingRadius(int ringIdx, float width) {
    if (ringIdx >= 0 && ringIdx < cMAX_RING_COUNT) ringWidth[static_cast<std::size_t>(ringIdx)] = width;
    sendMeshProperties();
}

void TargetRingController::setRingColor(int ringIdx, Color color) {
    if (ringIdx < 0 || ringIdx >= cMAX_RING_COUNT) return;
    ringBaseColor[static_cast<std::size_t>(ringIdx)] = color;
    sendColors();
}

void TargetRingController::setLevel(int level) { block->setInt(levelId, level); }

Vec3 TargetRingController::position() const { return transform().position(); }
void TargetRingController::setPosition(Vec3 position) { transform().setPosition(flatten(position)); }

GameLayout::MTargetRing TargetRingController::getLayoutData() const {
    GameLayout::MTargetRing data;
    data.position = transform().position();
    data.rotation = transform().rotation();
    return data;
}
void TargetRingController::setLayoutData(const GameLayout::LayOutData& data) {
    // The height is kept as given, unlike in setPosition, which flattens it.
    transform().setPosition(data.position);
    transform().setRotation(data.rotation);
}
void TargetRingController::setLayoutData(Vec3 position) { transform().setPosition(position); }

void TargetRingController::applyMaterialOverride(std::shared_ptr<Material> material) {
    // Without a renderer nothing is stored either, so an earlier override stays in the field.
    if (!block->getRenderer()) return;
    materialOverride = std::move(material);
    block->getRenderer()->setSharedMaterial(materialOverride);
}

void TargetRingController::sendMeshProperties() {
    block->setInt(ringCountId, getSafeRingCount());
    block->setFloatArray(kRADIUS_PROP, ringWidth);
    block->setFloat(kIntensity, 1);
    block->setFloat(kFADE_IN_PROP, animInValue);
    block->setFloat(kFADE_IN_DIR_PROP, animInDir);
    sendColors();
}

void TargetRingController::sendColors() {
    std::vector<Vec4> colors;
    for (const Color& color : ringBaseColor) colors.push_back({color.r, color.g, color.b, color.a});
    block->setVectorArray(kBASE_COLOR_PROP, std::move(colors));
    // Column i takes the colour of ring i; columns beyond the list of colours are left as they
    // are.
    for (std::size_t i = 0; i < vertGlowBlocks.size() && i < ringBaseColor.size(); ++i)
        if (vertGlowBlocks[i]) vertGlowBlocks[i]->setColor(ringColorId, ringBaseColor[i]);
}

// ---- balls ----

std::optional<int> TargetRingController::getRingIndex(Vec3 testPoint) const {
    const float distance = length(flatten(testPoint - position()));
    // Radii grow outward, so the first one that holds the distance belongs to the innermost ring,
    // and a point right on a border counts for the inner one. With two rings of widths 0.1 and
    // 0.2, a distance of 0.25 gives ring 1 and 0.35 gives none.
    for (int i = 0; i < getSafeRingCount(); ++i)
        if (distance <= getRingRadius(i)) return i;
    return {};
}

std::optional<int> TargetRingController::ringOf(const TrackedPoolBall& tracked) const {
    if (!tracked.ball) return {};
    const Vec3 place = tracked.ball->transform().position();
    // getRingIndex ignores height, so a ball at height 0 or below has to be ruled out here, even
    // if it is right under a ring.
    return place.y > 0 ? getRingIndex(place) : std::nullopt;
}

std::optional<int> TargetRingController::getRingIndex() const {
    // The order of the list decides, not how near a ball is to the centre.
    for (const TrackedPoolBall& tracked : poolBallsToTrack)
        if (const std::optional<int> ring = ringOf(tracked)) return ring;
    return {};
}

void TargetRingController::setBallsToTrack(const std::vector<PoolBall*>& balls) {
    poolBallsToTrack.clear();
    // New entries start with ring -1, so a ball that already lies in a ring counts as having just
    // entered it at the next followBalls.
    for (PoolBall* const ball : balls) poolBallsToTrack.push_back({ball});
}

void TargetRingController::setDefaultBallsToTrack() {
    // Without a parent the present list stays as it is.
    if (!object().parent()) return;
    std::vector<PoolBall*> balls;
    for (ChallengeBall* const ball : object().parent()->getComponentsInChildren<ChallengeBall>())
        balls.push_back(ball->getComponent<PoolBall>());
    setBallsToTrack(balls);
}

void TargetRingController::followBalls() {
    if (onlyGlowDuringShot) {
        const Ref<PoolBall> first = poolBallsToTrack.empty() ? nullptr : poolBallsToTrack.front().ball;
        // The first ball speaks for the whole list. Leaving here keeps the minor wishes as they
        // stand, so the glow of a shot lasts after the move until onEnd or another caller clears
        // it.
        if (!first || !first->listener || !first->listener->inMove()) return;
    }
    // The wishes are rebuilt from the balls, so a ring that was left loses its glow. A wish set
    // from outside through setMinorGlow lasts until the next such pass.
    ringMinorGlowTarg = {};
    for (TrackedPoolBall& tracked : poolBallsToTrack) {
        const std::optional<int> ring = ringOf(tracked);
        if (!ring) continue;
        // The exchange comes first, so the ring is remembered even if it has no clip. A ball that
        // leaves ring 1 and returns to it stays silent; one that moves on from ring 1 to ring 0
        // plays the clip of ring 0.
        if (std::exchange(tracked.minRingIdx, *ring) != *ring && *ring < std::ssize(ringRolloverSFX))
            play(ringRolloverSFX[static_cast<std::size_t>(*ring)]);
        setMinorGlow(*ring, true);
    }
}

void TargetRingController::onEnd(const std::function<void(int)>& inRingCB) {
    // A target that is fully faded out or inactive makes no calls to inRingCB, wherever the balls
    // lie.
    if (animInValue == 0 || !object().isActive()) return;
    // This has to come before the loop, which sets the new major wishes.
    turnOffAllGlowingRings();
    bool isAnyInRing = false;
    // The loop runs over a copy, because inRingCB may call setBallsToTrack and so change the list
    // meanwhile.
    for (const TrackedPoolBall& tracked : std::vector(poolBallsToTrack)) {
        const std::optional<int> ring = ringOf(tracked);
        if (!ring) continue;
        isAnyInRing = true;
        if (behaviourOnBallStop == BehaviourOnBallStop::MajorGlow) {
            setMajorGlow(*ring, true);
        } else if (ballCelebrationEffectsObject) {
            if (auto* const effect =
                    ballCelebrationEffectsObject->getComponent<IGameplayRenderAnimatedShaderEffect>()) {
                // The effect starts from the centre of the target, not from the ball.
                effect->setPosition(position());
                effect->runAnimation();
            }
        }
        if (inRingCB) inRingCB(*ring);
    }
    // From here on things happen once a shot, however many balls lie in rings.
    if (!isAnyInRing) return;
    for (const Ref<ParticleSystem>& particles : celebrationParticles) {
        if (!particles) continue;
        particles->object().setActive(true);
        particles->play();  // it may be active since the last time
    }
}

void TargetRingController::triggerBallsStoppedSFX(bool anyBallsOnTarget) {
    play(anyBallsOnTarget ? ballStopOnRingSFX : ballStopOffRingSFX);
}

// ---- glow ----

void TargetRingController::setMinorGlow(int ringIdx, bool on) {
    // Sets a wish; the light follows in updateGlows, which holds it back while the same ring also
    // has a major wish.
    if (ringIdx >= 0 && ringIdx < cMAX_RING_COUNT) ringMinorGlowTarg[static_cast<std::size_t>(ringIdx)] = on;
}
void TargetRingController::toggleMinorGlow(int ringIdx) {
    if (ringIdx >= 0 && ringIdx < cMAX_RING_COUNT)
        setMinorGlow(ringIdx, !ringMinorGlowTarg[static_cast<std::size_t>(ringIdx)]);
}
void TargetRingController::setMajorGlow(int ringIdx, bool on) {
    if (ringIdx >= 0 && ringIdx < cMAX_RING_COUNT) ringMajorGlowTarg[static_cast<std::size_t>(ringIdx)] = on;
}
void TargetRingController::toggleMajorGlow(int ringIdx) {
    if (ringIdx >= 0 && ringIdx < cMAX_RING_COUNT)
        setMajorGlow(ringIdx, !ringMajorGlowTarg[static_cast<std::size_t>(ringIdx)]);
}
void TargetRingController::turnOffAllGlowingRings() {
    // The shown glows keep their values and fade out in updateGlows instead of going dark at once.
    ringMajorGlowTarg = {};
    ringMinorGlowTarg = {};
}

bool TargetRingController::isAnyGlowWished() const {
    for (int i = 0; i < getSafeRingCount(); ++i)
        if (ringMajorGlowTarg[static_cast<std::size_t>(i)] || ringMinorGlowTarg[static_cast<std::size_t>(i)])
            return true;
    return false;
}

float TargetRingController::besideMajorGlow(float share) const {
    float left = 1;
    // The strongest major glow decides. With a share of 0.9, a glow of 0.5 leaves 0.55 and a full
    // one leaves 0.1; without any glow the result is 1.
    for (int i = 0; i < getSafeRingCount(); ++i)
        left = std::min(left, 1 - share * ringMajorGlow[static_cast<std::size_t>(i)]);
    return left;
}

void TargetRingController::updateGlows(float seconds) {
    // Read before the loop changes ringMajorGlow, so that the rings are measured against the same
    // state.
    const float minorGlow = besideMajorGlow(0.9f);
    for (std::size_t i = 0; i < static_cast<std::size_t>(getSafeRingCount()); ++i) {
        const float minor = ringMinorGlowTarg[i] && !ringMajorGlowTarg[i] ? minorGlow : 0;
        // Each frame covers a share of the remaining gap, and a rise is quicker than a fall: in
        // 0.02 s it is 0.082 of the gap upward and 0.05 downward.
        ringMinorGlow[i] = lerp(ringMinorGlow[i], minor, seconds * (minor > ringMinorGlow[i] ? 4.1f : 2.5f));
        ringMajorGlow[i] = lerp(ringMajorGlow[i], ringMajorGlowTarg[i] ? 1.f : 0.f, seconds * 2.5f);
    }
    // This follows the wishes, not the shown glows, so the dimming begins along with the first
    // wish.
    dimNonGlowing = lerp(dimNonGlowing, isAnyGlowWished() ? 0.1f : 0, seconds * 1.65f);
    block->setFloatArray(minorGlowId, listOf(ringMinorGlow));
    block->setFloatArray(majorGlowId, listOf(ringMajorGlow));
    block->setFloat(dimId, dimNonGlowing);
}

// A column stands just inside the outer edge of its ring, 0.6 high whatever the size of the target.
void TargetRingController::placeVerticalGlows() {
    constexpr float height = 0.6f, inset = 0.005f, least = 0.0001f;
    const Vec3 scale = transform().localScale();
    for (std::size_t i = 0; i < verticalGlows.size() && i < vertGlowIntensity.size(); ++i) {
        const bool isShown = static_cast<int>(i) < ringCount && animInValue > 0;
        verticalGlows[i]->object().setActive(isShown);
        if (!isShown) {
            // A hidden column forgets its light, so it starts dark when it is shown again.
            vertGlowIntensity[i] = 0;
            continue;
        }
        // Dividing by the target's scale cancels it out: an outer radius of 0.3 at scale 1.45
        // gives 0.295 / 1.45, about 0.203. The lower bounds prevent a division by zero and a scale
        // that is zero or negative.
        const float radius = (getRingRadius(static_cast<int>(i)) - inset) / std::max(scale.x, least);
        verticalGlows[i]->setLocalScale(
            {std::max(radius, least), std::max(radius, least), height / std::max(scale.y, least)});
    }
}

void TargetRingController::lightVerticalGlows(float seconds) {
    if (animInValue == 0) return;
    const float minorGlow = besideMajorGlow(0.4f);
    const bool isAnyWished = isAnyGlowWished();
    for (std::size_t i = 0; i < vertGlowBlocks.size() && static_cast<int>(i) < getSafeRingCount(); ++i) {
        // The columns light up from the inside out: with 4 rings, column 1 may start at a fade of
        // 0.25 and column 3 at 0.75. On the way out the outer ones go first.
        const bool hasItsTurn = animInValue * static_cast<float>(ringCount) >= static_cast<float>(i);
        const bool isOutshone = isAnyWished && !ringMajorGlowTarg[i] && !ringMinorGlowTarg[i];
        // With the default lights, a dimming of 0.1 and a full minor glow beside no major one,
        // this is 0.15 * 0.9 + 0.45 = 0.585. A full major glow goes past 1 and is clamped.
        const float target = !hasItsTurn || isOutshone ? 0
                                                       : clamp01(verticalLightBase * (1 - dimNonGlowing) +
                                                                 ringMajorGlow[i] * verticalLightOnGlow1 +
                                                                 minorGlow * ringMinorGlow[i] * verticalLightOnGlow0);
        float& intensity = vertGlowIntensity[i];
        // Falling is ten times as fast as rising, so outshone columns clear quickly while new
        // light swells slowly.
        intensity = lerp(intensity, target, seconds * (target < intensity ? 5 : 0.5f));
        if (!vertGlowBlocks[i]) continue;
        vertGlowBlocks[i]->setFloat(kIntensity, intensity);
        vertGlowBlocks[i]->setVector(kObjectPositionWS, position());
    }
}
