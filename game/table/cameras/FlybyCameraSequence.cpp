#include "game/table/cameras/FlybyCameraSequence.h"

#include "engine/motion/Animator.h"
#include "engine/rig/PathCart.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/FlybyCoordinator.h"
#include "game/table/shot/InputOutput.h"
#include "game/ui/widgets/ProfilePicController.h"

void FlybyCameraSequence::describe(TypeDescription<FlybyCameraSequence>& type) {
    type.name("FlybyCameraSequence")
        .base<PoolCameraSequence>()
        .field("endDelay", &FlybyCameraSequence::endDelay)
        .field("animator", &FlybyCameraSequence::animator);
}

void FlybyCameraSequence::onWake() { animator->setEnabled(false); }

void FlybyCameraSequence::setPath(FlybyCoordinator* coordinator) {
    completedSequencePath = false;
    flybyCoordinator = coordinator;
    if (!coordinator) return;
    if (coordinator->isPathCartBased())
        setPath(*coordinator->flybyPathCart);
    else
        setPath(coordinator->animator());
}

void FlybyCameraSequence::setPath(PathCart& cart) {
    pathCart = &cart;
    VirtualCamera& camera = *vCam();
    camera.follow = camera.lookAt = &cart.transform();
    if (!camera.followOffset) camera.followOffset = FollowOffset{{}, {1, 0, 1}, 1};
    camera.copyTargetRotation = true;
}

void FlybyCameraSequence::setPath(const Animator* source) {
    pathCart = nullptr;
    VirtualCamera& camera = *vCam();
    camera.follow = camera.lookAt = nullptr;
    camera.followOffset.reset();
    camera.copyTargetRotation = false;
    if (source) animator->copySetupFrom(*source);
    animator->setEnabled(false);
}

Promise<> FlybyCameraSequence::onCompletingPath() {
    return Task<>(until([this] { return completedSequencePath || !isLive; }, lifeToken()));
}

void FlybyCameraSequence::onEnter() {
    PoolCameraSequence::onEnter();
    completedSequencePath = false;
    if (flybyCoordinator) startRoutine(flybyCoordinator->isPathCartBased() ? followPath() : playAnimation());
}

Routine FlybyCameraSequence::playAnimation() {
    flybyCoordinator->selectAnimationClip(animator.get());
    animator->setEnabled(true);
    co_yield seconds(flybyCoordinator->flybyDuration(), TimeKind::unscaled);
    completedSequencePath = true;
}

Routine FlybyCameraSequence::followPath() {
    if (!pathCart->path().isLooped()) {
        pathCart->setPosition(0);
        while (pathCart->position() < pathCart->path().length()) co_yield endOfFrame();
        co_yield seconds(endDelay);
    }
    completedSequencePath = true;
}

void FlybyCameraSequence::onExit() {
    PoolCameraSequence::onExit();
    completedSequencePath = true;
    stopAllRoutines();
    animator->setEnabled(false);
}

void FlybyCameraSequence::onFrame() {
    if (!isLive || !InputOutput::isMousePressed()) return;
    onExit();
    if (auto* const banner = findFirst<PlayingOnTableUIWidget>()) banner->hideImmediately();
}
