/*
 * Registers the types of the table effects with the type system, all in one function. Each line
 * names a type that one of the headers above declares, so a new type needs its header there and a
 * line here. The types give their names, bases and fields in their own static describe functions.
 */
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/effects/BallEffects.h"
#include "game/table/effects/BallInstanceSupport.h"
#include "game/table/effects/BallSetVisualization.h"
#include "game/table/effects/BallTrail.h"
#include "game/table/effects/CallPocketController.h"
#include "game/table/effects/CheapLineRenderer.h"
#include "game/table/effects/CheapParticleSystemGroup.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/effects/GenericPSEffect.h"
#include "game/table/effects/GenericTextEffect.h"
#include "game/table/effects/LightningShotBreak.h"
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
    registerType<CallPocketController>();
    registerType<InputEventHandlers>();
    // Stands before PocketRingController, whose describe names it as its base.
    registerType<PocketTextController>();
    registerType<PocketRingController>();
    // PocketTextController, further up, has a field that refers to this type, so the list doesn't
    // put the types that fields refer to first.
    registerType<PocketFloatingVisualController>();
    registerType<PocketFeltHighlightController>();
    registerType<PocketEffectPlacements>();
    registerType<PocketEffectLayout>();
    registerType<WorldUICameraFadeTrigger>();
    registerType<FacePoolCamera>();
    registerType<MarkerMesh>();
    registerType<TargetRingController>();
    registerType<GenericTextEffect>();
    registerType<GenericTextEffectItem>();
    registerType<EffectsController>();
    registerType<GenericPSEffect>();
    registerType<CheapParticleSystemGroup>();
    registerType<AnimatedShaderEffectController>();
    // Its stages are StagedAnimation values, which have a describe without a name and no line in
    // this list.
    registerType<StagedAnimationController>();
    registerType<Screenshaker>();
    registerType<BallMeshController>();
    registerType<UIBallMeshController>();
    registerType<BallInstanceSupport>();
    registerType<BallSetVisualization>();
    registerType<BallTrail>();
    // This type and the next share a header, as do SceneAudio and ThemedMusic; the lines go by
    // type and not by header.
    registerType<WorldParticleBurstController>();
    registerType<RandomEnvironmentSFX>();
    registerType<SceneAudio>();
    registerType<ThemedMusic>();
    registerType<BallEffects>();
    registerType<BallShadows>();
    registerType<BallOptimizer>();
    registerType<CheapLineRenderer>();
    registerType<LightningShotBreak>();
}
