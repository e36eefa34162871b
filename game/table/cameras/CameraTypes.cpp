/*
 * Ties the camera components of the table to the names by which they are described. Each describe
 * function gives a type's name, its base and its own fields as pairs of a string and a member
 * pointer, and registerTableCameraTypes hands the concrete components over in one call. A new
 * component needs both: a description and a place in that list. Fields of a base stand only in the
 * description of that base. The strings are independent of the C++ names, so renaming a member
 * leaves its described name as it was.
 */
#include "game/table/cameras/CameraTypes.h"

#include "engine/base/TypeDescription.h"
#include "engine/graphics/Camera.h"
#include "engine/motion/Animator.h"
#include "engine/rig/CameraRig.h"
#include "engine/rig/PathCart.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Transform.h"
#include "game/table/cameras/BirdBehavior.h"
#include "game/table/cameras/BreakWatchCameraSequence.h"
#include "game/table/cameras/CameraOrbitEventListener.h"
#include "game/table/cameras/CameraSequence2D.h"
#include "game/table/cameras/CameraStudioController.h"
#include "game/table/cameras/CameraTest.h"
#include "game/table/cameras/CueBallCameraSequence.h"
#include "game/table/cameras/DepthPostprocessing.h"
#include "game/table/cameras/DestroyAfterFlyby.h"
#include "game/table/cameras/EmptyTableCameraSequence.h"
#include "game/table/cameras/FadeCameraSequence.h"
#include "game/table/cameras/FlybyCameraSequence.h"
#include "game/table/cameras/FlybyCoordinator.h"
#include "game/table/cameras/IgnoreLookAtBlendExtension.h"
#include "game/table/cameras/New3dWatchCameraSequence.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/SpecialEffectCameraSequence.h"
#include "game/table/cameras/TargetBallCameraSequence.h"
#include "game/table/cameras/TutorialFlybyCameraSequence.h"

// An enum lists its values by name, so a new CamMode value needs its own entry here; the compiler
// does not ask for it.
void describe(EnumDescription<CamMode>& type) {
    type.value("TwoD", CamMode::TwoD).value("ThreeD", CamMode::ThreeD).value("Hybrid", CamMode::Hybrid);
}

// No fields are listed, so whatever state the manager holds is not part of its description.
void PoolCameraManager::describe(TypeDescription<PoolCameraManager>& type) {
    type.name("PoolCameraManager").base<Component>();
}

// Holds one field for each kind of view, beside the cameras themselves. The field
// flyByCameraSequence is spelled with a capital B, unlike the type FlybyCameraSequence, so a
// case-sensitive search for one misses the other.
void CameraStudioController::describe(TypeDescription<CameraStudioController>& type) {
    using Studio = CameraStudioController;
    type.name("CameraStudioController")
        .base<Component>()
        .field("screenshotMainCameraInWatchMode", &Studio::screenshotMainCameraInWatchMode)
        .field("main", &Studio::main)
        .field("mainCamera", &Studio::mainCamera)
        .field("opponentCamera", &Studio::opponentCamera)
        .field("cameraRenderAboveWorld", &Studio::cameraRenderAboveWorld)
        .field("debugRenderTextureCamera", &Studio::debugRenderTextureCamera)
        .field("camera2DSequence", &Studio::camera2DSequence)
        .field("emptyTableCameraSequence", &Studio::emptyTableCameraSequence)
        .field("cueBallCameraSequence", &Studio::cueBallCameraSequence)
        .field("targetBallCameraSequence", &Studio::targetBallCameraSequence)
        .field("fadeCameraSequence", &Studio::fadeCameraSequence)
        .field("flyByCameraSequence", &Studio::flyByCameraSequence)
        .field("tutorialFlybyCameraSequence", &Studio::tutorialFlybyCameraSequence)
        .field("breakCameraSequence", &Studio::breakCameraSequence)
        .field("new3dWatchCameraSequence", &Studio::new3dWatchCameraSequence)
        .field("specialEffectCameraSequence", &Studio::specialEffectCameraSequence);
}

// Root of the views: each sequence below names it as its base, directly or through
// AimCameraSequence or WatchCameraSequence.
void PoolCameraSequence::describe(TypeDescription<PoolCameraSequence>& type) {
    type.name("PoolCameraSequence").base<Component>();
}
// A step between the root and the three aiming views (2D, cue ball and target ball). It adds no
// fields, but keeps the described chain of bases complete.
void AimCameraSequence::describe(TypeDescription<AimCameraSequence>& type) {
    type.name("AimCameraSequence").base<PoolCameraSequence>();
}
// Lists only what this view adds; nothing comes from its two described bases, as neither lists a
// field.
void CameraSequence2D::describe(TypeDescription<CameraSequence2D>& type) {
    type.name("CameraSequence2D")
        .base<AimCameraSequence>()
        .field("left", &CameraSequence2D::left)
        .field("right", &CameraSequence2D::right)
        .field("top", &CameraSequence2D::top)
        .field("bottom", &CameraSequence2D::bottom)
        .field("fill", &CameraSequence2D::fill);
}
void FadeCameraSequence::describe(TypeDescription<FadeCameraSequence>& type) {
    type.name("FadeCameraSequence").base<PoolCameraSequence>();
}

// The two targets are moved by show(), and the four numbers are read when a view is worked out.
// Running state such as lag, the shown view and the tweens stays out of the list, because it is
// rebuilt while aiming.
void CueBallCameraSequence::describe(TypeDescription<CueBallCameraSequence>& type) {
    type.name("CueBallCameraSequence")
        .base<AimCameraSequence>()
        .field("cueCamFollowTarget", &CueBallCameraSequence::cueCamFollowTarget)
        .field("cueCamLookAtTarget", &CueBallCameraSequence::cueCamLookAtTarget)
        .field("cueCamAngle", &CueBallCameraSequence::cueCamAngle)
        .field("cueCamDistance", &CueBallCameraSequence::cueCamDistance)
        .field("lookAtOffsetFromCueBall", &CueBallCameraSequence::lookAtOffsetFromCueBall)
        .field("offsetDist", &CueBallCameraSequence::offsetDist);
}
// Its angle and distance have their own names and members, so changing those of the cue ball view
// does not touch them.
void TargetBallCameraSequence::describe(TypeDescription<TargetBallCameraSequence>& type) {
    type.name("TargetBallCameraSequence")
        .base<AimCameraSequence>()
        .field("targetCamAngle", &TargetBallCameraSequence::targetCamAngle)
        .field("targetCamDistance", &TargetBallCameraSequence::targetCamDistance);
}

// Base of the break view and the special effect view, but not of New3dWatchCameraSequence, in
// spite of that name.
void WatchCameraSequence::describe(TypeDescription<WatchCameraSequence>& type) {
    type.name("WatchCameraSequence").base<PoolCameraSequence>();
}
// Its dummyCamera is a member of its own. New3dWatchCameraSequence and CameraTest use the same
// string for theirs, and no common base shares it, so each has to be set separately.
void BreakWatchCameraSequence::describe(TypeDescription<BreakWatchCameraSequence>& type) {
    type.name("BreakWatchCameraSequence")
        .base<WatchCameraSequence>()
        .field("breakCamPosition", &BreakWatchCameraSequence::breakCamPosition)
        .field("dummyCamera", &BreakWatchCameraSequence::dummyCamera);
}
// Adds no fields, yet needs its own description to have a name and to be registered apart from its
// base.
void SpecialEffectCameraSequence::describe(TypeDescription<SpecialEffectCameraSequence>& type) {
    type.name("SpecialEffectCameraSequence").base<WatchCameraSequence>();
}
// Derives straight from PoolCameraSequence, so anything added to the description of
// WatchCameraSequence does not reach it.
void New3dWatchCameraSequence::describe(TypeDescription<New3dWatchCameraSequence>& type) {
    type.name("New3dWatchCameraSequence")
        .base<PoolCameraSequence>()
        .field("subCamerasClose", &New3dWatchCameraSequence::subCamerasClose)
        .field("subCamerasFar", &New3dWatchCameraSequence::subCamerasFar)
        .field("closeCamera", &New3dWatchCameraSequence::closeCamera)
        .field("scratchCamera", &New3dWatchCameraSequence::scratchCamera)
        .field("winCamera", &New3dWatchCameraSequence::winCamera)
        .field("dummyCamera", &New3dWatchCameraSequence::dummyCamera);
}

// The two durations do not have matching names: the string for the usual animator ends in
// Override, the one for the alternate does not. Copying one entry to make the other would give a
// wrong name.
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
// DestroyAfterFlyby recognises the flight by this very type, so a view that should count as one
// has to derive from it.
void FlybyCameraSequence::describe(TypeDescription<FlybyCameraSequence>& type) {
    type.name("FlybyCameraSequence")
        .base<PoolCameraSequence>()
        .field("endDelay", &FlybyCameraSequence::endDelay)
        .field("animator", &FlybyCameraSequence::animator);
}
// A sibling of FlybyCameraSequence and not a child of it. The cast in DestroyAfterFlyby does not
// match it, so there it counts as an ordinary view, even though both have an animator field.
void TutorialFlybyCameraSequence::describe(TypeDescription<TutorialFlybyCameraSequence>& type) {
    type.name("TutorialFlybyCameraSequence")
        .base<PoolCameraSequence>()
        .field("animator", &TutorialFlybyCameraSequence::animator);
}
// The angle and distance are read when the view is entered. A later change shows only while debug
// is on, which works the pose out again each frame.
void EmptyTableCameraSequence::describe(TypeDescription<EmptyTableCameraSequence>& type) {
    type.name("EmptyTableCameraSequence")
        .base<PoolCameraSequence>()
        .field("camAngle", &EmptyTableCameraSequence::camAngle)
        .field("camDistance", &EmptyTableCameraSequence::camDistance)
        .field("debug", &EmptyTableCameraSequence::debug);
}

// Derives from Component and not from a camera sequence: it is registered with the cameras, but is
// no view that the manager could switch to.
void BirdBehavior::describe(TypeDescription<BirdBehavior>& type) {
    type.name("BirdBehavior")
        .base<Component>()
        .field("circleRadius", &BirdBehavior::circleRadius)
        .field("yVariation", &BirdBehavior::yVariation)
        .field("speed", &BirdBehavior::speed);
}
// Has nothing to set, since it decides from the previous and current sequence of PoolCameraManager
// alone.
void DestroyAfterFlyby::describe(TypeDescription<DestroyAfterFlyby>& type) {
    type.name("DestroyAfterFlyby").base<Component>();
}
void CameraOrbitEventListener::describe(TypeDescription<CameraOrbitEventListener>& type) {
    type.name("CameraOrbitEventListener")
        .base<Component>()
        .field("loopTweenOnEnable", &CameraOrbitEventListener::loopTweenOnEnable);
}
void DepthPostprocessing::describe(TypeDescription<DepthPostprocessing>& type) {
    type.name("DepthPostprocessing").base<Component>();
}

void IgnoreLookAtBlendExtension::describe(TypeDescription<IgnoreLookAtBlendExtension>& type) {
    type.name("IgnoreLookAtBlendExtension").base<Component>();
}
void CameraTest::describe(TypeDescription<CameraTest>& type) {
    type.name("CameraTest")
        .base<Component>()
        .field("dummyCamera", &CameraTest::dummyCamera)
        .field("planeGO", &CameraTest::planeGO);
}

// PoolCameraSequence, AimCameraSequence and WatchCameraSequence are described above but not
// listed, as they serve here as bases of listed types. Each listed type must be complete at this
// point, which is why this file includes all their headers.
void registerTableCameraTypes() {
    registerTypes<PoolCameraManager, CameraStudioController, CameraSequence2D, FadeCameraSequence,
                  CueBallCameraSequence, TargetBallCameraSequence, BreakWatchCameraSequence,
                  SpecialEffectCameraSequence, New3dWatchCameraSequence, FlybyCoordinator, FlybyCameraSequence,
                  TutorialFlybyCameraSequence, EmptyTableCameraSequence, BirdBehavior, DestroyAfterFlyby,
                  CameraOrbitEventListener, DepthPostprocessing, IgnoreLookAtBlendExtension, CameraTest>();
}
