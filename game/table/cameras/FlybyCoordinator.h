// The flight over a table at the start of a match: along a path, or by an animation. It belongs to the table's scene.
#pragma once
#include <memory>
#include <vector>

#include "engine/scene/Component.h"

class AnimationClip;
class Animator;
class PathCart;

class FlybyCoordinator : public Component {
public:
    static void describe(TypeDescription<FlybyCoordinator>& type);
    static constexpr float defaultFlybyDuration = 6;

    Ref<PathCart> flybyPathCart;
    Ref<Animator> flybyAnimator, alternateFlybyAnimator;
    float flybyAnimatorDurationOverride = 0, alternateFlybyAnimatorDuration = 0;  // seconds
    std::vector<std::shared_ptr<AnimationClip>> flybyAnimationClips;              // one of them is played
    bool useAlternateFlyby = false;

    bool isPathCartBased() const { return bool(flybyPathCart); }
    bool isAnimatorBased() const { return !flybyPathCart; }
    Animator* animator() const;
    float flybyDuration() const;
    void selectAnimationClip(Animator* animController);
    FlybyCoordinator& init(bool useAlternate);

private:
    std::shared_ptr<AnimationClip> chosenClip;
};
