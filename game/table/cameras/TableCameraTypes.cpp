/*
 * Registers the camera components of the table, one registerType call for each, so that a single
 * call to registerTableCameraTypes makes the whole folder known.
 */
#include "engine/types/TypeDescription.h"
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

// The bases are not in this list: TargetBallCameraSequence stands here but AimCameraSequence does
// not, because the describe of the derived type names it through base. The same holds for
// TutorialFlybyCameraSequence and PoolCameraSequence. A new component of this folder needs its
// header among the includes above as well as a line here.
void registerTableCameraTypes() {
    registerType<PoolCameraManager>();
    registerType<CameraStudioController>();
    registerType<CameraSequence2D>();
    registerType<FadeCameraSequence>();
    registerType<CueBallCameraSequence>();
    registerType<TargetBallCameraSequence>();
    registerType<BreakWatchCameraSequence>();
    // WatchCameraSequence, from which this one derives, has a describe of its own but no line in
    // this list.
    registerType<SpecialEffectCameraSequence>();
    registerType<New3dWatchCameraSequence>();
    registerType<FlybyCoordinator>();
    registerType<FlybyCameraSequence>();
    registerType<TutorialFlybyCameraSequence>();
    registerType<EmptyTableCameraSequence>();
    registerType<BirdBehavior>();
    registerType<DestroyAfterFlyby>();
    registerType<CameraOrbitEventListener>();
    registerType<DepthPostprocessing>();
    registerType<IgnoreLookAtBlendExtension>();
    registerType<CameraTest>();
}
