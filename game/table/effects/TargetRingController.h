// Rings on the cloth around one point: a target for balls. It knows which ring a ball lies in, glows under the balls
// that it watches, and celebrates those that come to rest on it.
#pragma once
#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "game/online/models/GameLayout.h"
#include "game/table/effects/IGameplayRenderEffect.h"

class AudioClip;
class BallListener;
class BlockPropertyController;
class Material;
class ParticleSystem;
class PoolBall;
class Template;

enum class BehaviourOnBallStop { MajorGlow, CelebrationEffectsFromCenterOfRing };
void describe(EnumDescription<BehaviourOnBallStop>& type);

class TargetRingController : public Component, public IGameplayRenderEffect {
public:
    static void describe(TypeDescription<TargetRingController>& type);
    static constexpr int cMAX_RING_COUNT = 6;
    static constexpr float cSCALE_PADDING = 0.25f;

    void animateOn(bool allowSFX) override;
    void animateOff(bool playSFX) override;
    bool isTargetOn() const { return animTargOn; }

    void setNumRings(int count);
    int numRings() const { return ringCount; }
    int getSafeRingCount() const;
    float getRingRadius(int ringIdx) const;        // outer radius
    void setRingRadius(int ringIdx, float width);  // width of that ring alone
    void setRingColor(int ringIdx, Color color);
    void setLevel(int level);
    Vec3 position() const;
    void setPosition(Vec3 position);  // on the cloth, whatever its height
    GameLayout::MTargetRing getLayoutData() const;
    void setLayoutData(const GameLayout::LayOutData& data);
    void setLayoutData(Vec3 position);
    void applyMaterialOverride(std::shared_ptr<Material> material);

    // The innermost ring that holds the point; none outside.
    std::optional<int> getRingIndex(Vec3 testPoint) const;
    std::optional<int> getRingIndex() const;  // of the first watched ball that lies in one

    void setBallsToTrack(const std::vector<PoolBall*>& balls);
    void setBallsToTrack(PoolBall* ball) { setBallsToTrack(std::vector{ball}); }
    void setDefaultBallsToTrack();
    // After a shot: glow or celebration, and one call for each watched ball that lies in a ring.
    void onEnd(const std::function<void(int ringIdx)>& inRingCB);
    void triggerBallsStoppedSFX(bool anyBallsOnTarget);

    void setMinorGlow(int ringIdx, bool on);
    void toggleMinorGlow(int ringIdx);
    void setMajorGlow(int ringIdx, bool on);
    void toggleMajorGlow(int ringIdx);
    void turnOffAllGlowingRings();
    void reset() { turnOffAllGlowingRings(); }

protected:
    void onWake() override;
    void onFirstFrame() override;
    void onFrame() override;
    void onDestroy() override;

private:
    template<class T>
    using PerRing = std::array<T, cMAX_RING_COUNT>;
    struct TrackedPoolBall {
        Ref<PoolBall> ball;
        int minRingIdx = -1;  // the ring in which it was seen last
    };

    void play(const std::shared_ptr<AudioClip>& clip) const;
    // The ring of a watched ball that is still there and above the cloth.
    std::optional<int> ringOf(const TrackedPoolBall& tracked) const;
    void sendMeshProperties();
    void sendColors();
    void followBalls();
    void fade(float seconds);
    bool isAnyGlowWished() const;
    float besideMajorGlow(float share) const;  // what the strongest glow leaves to the others
    void updateGlows(float seconds);
    void placeVerticalGlows();
    void lightVerticalGlows(float seconds);

    float enterAnimationRate = 1, exitAnimationRate = 1;  // a second
    float verticalLightBase = 0.15f, verticalLightOnGlow0 = 0.45f, verticalLightOnGlow1 = 1;
    BehaviourOnBallStop behaviourOnBallStop = BehaviourOnBallStop::MajorGlow;
    std::shared_ptr<Material> materialOverride;
    std::vector<Color> ringBaseColor = std::vector<Color>(cMAX_RING_COUNT, Color{0, 0, 0, 0});
    std::vector<float> ringWidth = std::vector<float>(cMAX_RING_COUNT);
    std::vector<std::shared_ptr<AudioClip>> ringRolloverSFX;
    std::shared_ptr<AudioClip> targetAppearsSFX, targetShrinkSFX, ballStopOnRingSFX, ballStopOffRingSFX;
    bool onlyGlowDuringShot = false;
    int ringCount = 0;
    std::shared_ptr<Template> ballCelebrationEffectsTemplate;
    std::vector<Ref<Transform>> verticalGlows;
    std::vector<Ref<ParticleSystem>> celebrationParticles;
    Ref<BlockPropertyController> block;

    bool animTargOn = false;
    float animInValue = 0, animInDir = 1;
    PerRing<bool> ringMajorGlowTarg{}, ringMinorGlowTarg{};
    PerRing<float> ringMajorGlow{}, ringMinorGlow{}, vertGlowIntensity{};
    float dimNonGlowing = 0;
    Ref<Object> ballCelebrationEffectsObject;
    std::vector<Ref<BlockPropertyController>> vertGlowBlocks;
    std::vector<TrackedPoolBall> poolBallsToTrack;
};
