/*
 * Passes the component types of the table effects to registerTypes, in three calls with the types
 * as template arguments. It holds no state and creates no component; the long list of includes is
 * there because the types must be declared where they are named.
 */
#include "game/table/effects/EffectTypes.h"

#include "engine/base/TypeDescription.h"
#include "engine/scene/Transform.h"
#include "game/table/effects/BallInstanceSupport.h"
#include "game/table/effects/BallSetVisualization.h"
#include "game/table/effects/BallTrail.h"
#include "game/table/effects/CallPocketController.h"
#include "game/table/effects/CheapParticleSystemGroup.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/effects/GenericPSEffect.h"
#include "game/table/effects/GenericTextEffect.h"
#include "game/table/effects/MarkerMesh.h"
#include "game/table/effects/PocketEffectPlacements.h"
#include "game/table/effects/PocketFeltHighlightController.h"
#include "game/table/effects/PocketFloatingVisualController.h"
#include "game/table/effects/PocketRingController.h"
#include "game/table/effects/RoomEffects.h"
#include "game/table/effects/SceneAudio.h"
#include "game/table/effects/Screenshaker.h"
#include "game/table/effects/ShaderEffects.h"
#include "game/table/effects/TableBillboards.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/effects/UIBallMeshController.h"

void registerTableEffectTypes() {
    // A new component needs both its header above and its name in one of these lists. Some headers
    // bring in more than one type: InputEventHandlers, for instance, arrives through
    // CallPocketController.h, which includes the header that declares it.
    registerTypes<CallPocketController, InputEventHandlers, PocketTextController, PocketRingController,
                  PocketFloatingVisualController, PocketFeltHighlightController, PocketEffectPlacements,
                  PocketEffectLayout, WorldUICameraFadeTrigger, FacePoolCamera, MarkerMesh>();
    registerTypes<TargetRingController, GenericTextEffect, GenericTextEffectItem, EffectsController, GenericPSEffect,
                  CheapParticleSystemGroup, AnimatedShaderEffectController, StagedAnimationController, Screenshaker>();
    registerTypes<BallMeshController, UIBallMeshController, BallInstanceSupport, BallSetVisualization, BallTrail,
                  WorldParticleBurstController, RandomEnvironmentSFX, SceneAudio, ThemedMusic>();
}
