/*
 * Gathers the component and data types of table rendering in one function, which registers them
 * with the engine and then names the layers. The types describe themselves, as TableModel and
 * TableBalls do with their static `describe`, so nothing but the type itself is listed here. A new
 * type needs its header above and a place in one of the lists.
 */
#include "game/table/render/RenderTypes.h"

#include "engine/base/TypeDescription.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/render/MatchBalls.h"
#include "game/table/render/TableBalls.h"
#include "game/table/render/TableModel.h"
#include "game/table/render/cue/Cue3DController.h"
#include "game/table/render/cue/Cue3DMesh.h"
#include "game/table/render/lighting/PlanarLightController.h"
#include "game/table/render/lighting/PoolLightRig.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/render/loading/TableReflectionHandler.h"
#include "game/table/render/parts/BallSetData.h"
#include "game/table/render/parts/EntireTable.h"
#include "game/table/render/parts/TableComponent.h"
#include "game/table/render/parts/TableComponentGroup.h"
#include "game/table/render/postfx/GlobalRenderEffectsManager.h"
#include "game/table/render/postfx/PoolCameraRenderEffects.h"
#include "game/table/render/postfx/ScreenDimmer.h"
#include "game/table/render/quality/PoolRenderManager.h"
#include "game/table/render/quality/RenderQualityManager.h"
#include "game/table/render/reflections/MirrorScript.h"
#include "game/table/render/room/DefaultEnvironmentController.h"
#include "game/table/render/room/PoolEnvironment.h"
#include "game/table/render/shaders/BlockPropertyController.h"
#include "game/table/render/utils/ArtHelpers.h"
#include "game/table/render/utils/ProjectorController.h"

void registerTableRenderTypes() {
    // This TableLook is the one with materials, whose `describe` stands in TableModel.cpp, not the
    // struct of names in BuildTable.h. TableBalls precedes MatchBalls, which names it as its base.
    registerTypes<TableModel, TableLook, RoomModel, MadeMesh, TableBalls, MatchBalls, TableLoader,
                  TableReflectionHandler, TableSizeSettings, TableComponent, TableComponentGroup, EntireTable,
                  TableSubComponentAnimator, TableSubComponentFader, BallSetData>();
    registerTypes<PlanarLightController, PlanarShadowDecal, PlanarStaticTexturedLight, PlanarDynamicLight,
                  PoolDynamicLight, PlanarShadowCutout, PoolLightRig, PoolLightRigV2, TableSpotlightSettings,
                  TableSpotlightSettingsV2, PoolEnvironmentLightingSetup, PoolRoomSetup>();
    registerTypes<PoolEnvironment, DefaultEnvironmentController, PoolRenderManager, RenderQualityManager,
                  BlockPropertyController, BlockPropertyArrayController, ShaderPreloader, Cue3DController, Cue3DMesh>();
    registerTypes<MirrorScript, MirrorData, PlanarLightRenderer, GlobalRenderEffectsManager, ScreenDimmer,
                  PoolCameraRenderEffects, ProjectorController, BatchSetObjectProperties, CopyCameraSettings,
                  MaterialSetRenderQueue, TransparentSorter>();

    // Layers aren't types, so they have a call of their own. Table pieces take their parent's
    // layer, and cameras choose by it which cloth the shaders hear of.
    GameLayers::nameLayers();
}
