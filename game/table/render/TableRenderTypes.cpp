/*
 * Registers the types that make up the drawn table with the engine's type system: its model and
 * parts, loaders, lights and shadows, room, cues, mirrors and screen effects. The whole work is
 * one function, which takes the types one after another and then names the game's layers. What a
 * type is called and which of its fields data can fill stands in its own describe, so a new field
 * needs no change here, while a new type that data names needs a line of its own.
 */
#include "engine/types/TypeDescription.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/render/TableBalls.h"
#include "game/table/render/TableModel.h"
#include "game/table/render/cue/Cue3DController.h"
#include "game/table/render/cue/Cue3DMesh.h"
#include "game/table/render/lighting/PlanarLightController.h"
#include "game/table/render/lighting/PoolLightRig.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/render/loading/TableReflectionHandler.h"
#include "game/table/render/loading/TableVerifier.h"
#include "game/table/render/parts/BallSetData.h"
#include "game/table/render/parts/EntireTable.h"
#include "game/table/render/parts/TableAnimationHandler.h"
#include "game/table/render/parts/TableComponent.h"
#include "game/table/render/parts/TableComponentGroup.h"
#include "game/table/render/parts/TableEffects.h"
#include "game/table/render/parts/TableGuidelineGlows.h"
#include "game/table/render/parts/TableLightShows.h"
#include "game/table/render/postfx/GlobalRenderEffectsManager.h"
#include "game/table/render/postfx/PoolCameraRenderEffects.h"
#include "game/table/render/postfx/ScreenDimmer.h"
#include "game/table/render/quality/PoolRenderManager.h"
#include "game/table/render/quality/RenderQualityManager.h"
#include "game/table/render/reflections/MirrorScript.h"
#include "game/table/render/room/DefaultEnvironmentController.h"
#include "game/table/render/room/LivelyRooms.h"
#include "game/table/render/room/PoolEnvironment.h"
#include "game/table/render/room/RoomProps.h"
#include "game/table/render/shaders/BlockPropertyController.h"
#include "game/table/render/utils/ArtHelpers.h"
#include "game/table/render/utils/ProjectorController.h"

// Helper structs that sit by value inside a registered type, such as Cue3DOffsetSettings in
// Cue3DMesh, have a describe but no line here. BasePlanarShadow has none either:
// PlanarShadowDecal, which is registered, names it as its base.
void registerTableRenderTypes() {
    registerType<TableModel>();
    registerType<TableGuidelineGlows>();
    registerType<PlasmaGlobe>();
    registerType<TableLaserGroup>();
    // Not a component like TableModel above, but a plain struct that TableModel holds through a
    // shared pointer.
    registerType<TableLook>();
    registerType<MadeMesh>();
    registerType<TableBalls>();
    registerType<TableLoader>();
    registerType<TableReflectionHandler>();
    registerType<TableSizeSettings>();
    registerType<TableComponent>();
    registerType<TableComponentGroup>();
    registerType<EntireTable>();
    registerType<TableSubComponentAnimator>();
    registerType<TableAnimatedParticleSystem>();
    registerType<TableAnimatedParticleSystemGroup>();
    registerType<TableAnimatedPlanarLight>();
    registerType<TableAnimationComponent>();
    registerType<AnimatedFelt>();
    registerType<CameraInvisibilityTrigger>();
    registerType<FollowFBXParent>();
    registerType<TableGroupAnimation>();
    registerType<TableVerifier>();
    registerType<TableSubComponentFader>();
    registerType<BallSetData>();
    registerType<PlanarLightController>();
    registerType<PlanarShadowDecal>();
    registerType<PlanarStaticTexturedLight>();
    registerType<PlanarDynamicLight>();
    registerType<PoolDynamicLight>();
    // Registered like the others although it destroys its object on waking: it serves the authors'
    // data, not the running game.
    registerType<PlanarShadowCutout>();
    registerType<PoolLightRig>();
    registerType<PoolLightRigV2>();
    registerType<TableSpotlightSettings>();
    registerType<TableSpotlightSettingsV2>();
    registerType<PoolEnvironmentLightingSetup>();
    registerType<PoolRoomSetup>();
    registerType<PoolEnvironment>();
    registerType<DefaultEnvironmentController>();
    registerType<PoolRenderManager>();
    registerType<RenderQualityManager>();
    registerType<BlockPropertyController>();
    registerType<BlockPropertyArrayController>();
    registerType<ShaderPreloader>();
    registerType<Cue3DController>();
    registerType<Cue3DMesh>();
    registerType<MirrorScript>();
    registerType<MirrorData>();
    registerType<PlanarLightRenderer>();
    registerType<GlobalRenderEffectsManager>();
    registerType<ScreenDimmer>();
    registerType<PoolCameraRenderEffects>();
    registerType<ProjectorController>();
    registerType<BatchSetObjectProperties>();
    registerType<CopyCameraSettings>();
    registerType<MaterialSetRenderQueue>();
    registerType<TransparentSorter>();
    registerType<TableAnimationHandler>();
    registerType<ArenaEnvironmentController>();
    registerType<SciFiEnvironmentController>();
    registerType<CameraAvoidingObject>();
    registerType<DynamicEnvironmentLayerController>();

    // Cue3DController and Cue3DMesh look layers up by name, for example "HiddenBall", and leave a
    // cue's layers as they are when the name is unknown. The names must therefore stand before the
    // first cue is shown or hidden.
    GameLayers::nameLayers();
}
