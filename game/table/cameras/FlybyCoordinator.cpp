#include "game/table/cameras/FlybyCoordinator.h"

#include "engine/base/Random.h"
#include "engine/motion/Animator.h"
#include "engine/rig/PathCart.h"
#include "engine/types/TypeDescription.h"

void FlybyCoordinator::describe(TypeDescription<FlybyCoordinator>& type) {
    type.name("FlybyCoordinator")
        .base<Component>()
        .field("flybyPathCart", &FlybyCoordinator::flybyPathCart)
        .field("flybyAnimator", &FlybyCoordinator::flybyAnimator)
        .field("alternateFlybyAnimator", &FlybyCoordinator::alternateFlybyAnimator)
        .field("flybyAnimatorDurationOverride", &FlybyCoordinator::flybyAnimatorDurationOverride)
        .field("alternateFlybyAnimatorDuration", &FlybyCoordinator::alternateFlybyAnimatorDuration)
        .field("flybyAnimationClips", &FlybyCoordinator::flybyAnimationClips)
        .field("useAlternateFlyby", &FlybyCoordinator::useAlternateFlyby);
}

Animator* FlybyCoordinator::animator() const {
    return useAlternateFlyby && alternateFlybyAnimator ? alternateFlybyAnimator.get() : flybyAnimator.get();
}

float FlybyCoordinator::flybyDuration() const {
    if (useAlternateFlyby && alternateFlybyAnimator) return alternateFlybyAnimatorDuration;
    if (flybyAnimatorDurationOverride > 0) return flybyAnimatorDurationOverride;
    return chosenClip ? chosenClip->seconds() : defaultFlybyDuration;
}

void FlybyCoordinator::selectAnimationClip(Animator* animController) {
    if (flybyAnimationClips.empty() || !animController || !animController->controller()) return;
    const auto clips = animController->controller()->clips();
    const auto index = Random().range(0, static_cast<int>(flybyAnimationClips.size()));
    const auto& chosen = flybyAnimationClips[static_cast<std::size_t>(index)];
    if (clips.empty() || !chosen) return;
    chosenClip = chosen;
    animController->overrideClip(*clips.front(), chosen);
}

FlybyCoordinator& FlybyCoordinator::init(bool useAlternate) {
    useAlternateFlyby = useAlternate;
    chosenClip = nullptr;
    return *this;
}
