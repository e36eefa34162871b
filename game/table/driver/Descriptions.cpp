// The described fields of this folder.
#include "engine/base/TypeDescription.h"
#include "engine/canvas/Canvas.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Transform.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/driver/BallIndicator.h"
#include "game/table/driver/BallsUIManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/driver/RailHighlighter.h"
#include "game/table/driver/TableDriverTypes.h"
#include "game/table/effects/GenericTextEffect.h"
#include "game/table/shot/ShotController.h"
#include "game/ui/toolkit/SceneObjectStateManager.h"

// The strings are keys of their own, apart from the member names: renaming a member in C++ leaves
// its key as it was.
void BallsUIManager::describe(TypeDescription<BallsUIManager>& type) {
    type.name("BallsUIManager")
        .base<Component>()
        .field("defaultBall", &BallsUIManager::defaultBall)
        .field("solidsBall", &BallsUIManager::solidsBall)
        .field("stripesBall", &BallsUIManager::stripesBall)
        .field("defaultColor", &BallsUIManager::defaultColor)
        .field("balls", &BallsUIManager::balls)
        .field("ballsColors", &BallsUIManager::ballsColors);
}

// Besides the canvas and the two images this describes onRailHighlighted and onRailHit, so both
// can be reached by name as well.
void RailHighlighter::describe(TypeDescription<RailHighlighter>& type) {
    type.name("RailHighlighter")
        .base<Component>()
        .field("canvas", &RailHighlighter::canvas)
        .field("frontImage", &RailHighlighter::frontImage)
        .field("topImage", &RailHighlighter::topImage)
        .field("onRailHighlighted", &RailHighlighter::onRailHighlighted)
        .field("onRailHit", &RailHighlighter::onRailHit);
}

// Being a static member, describe may take pointers to the private fields. goStateMgr may stay
// empty, in which case highlight still moves the marker but switches no state.
void BallIndicator::describe(TypeDescription<BallIndicator>& type) {
    type.name("BallIndicator")
        .base<Component>()
        .field("ps", &BallIndicator::ps)
        .field("goStateMgr", &BallIndicator::goStateMgr);
}

// The marker lists, such as pocketTexts and pocketRings, are left out because they are filled
// during play. genericTextEffect may be unset: playGenericTextEffect then returns a promise that
// is already resolved.
void PoolEngineManager::describe(TypeDescription<PoolEngineManager>& type) {
    type.name("PoolEngineManager")
        .base<Component>()
        .field("aiManager", &PoolEngineManager::aiManager)
        .field("poolEngineResources", &PoolEngineManager::poolEngineResources)
        .field("shotController", &PoolEngineManager::shotController)
        .field("genericTextEffect", &PoolEngineManager::genericTextEffect)
        .field("onChangingShotPosition", &PoolEngineManager::onChangingShotPosition);
}

// PoolEngineManager is described above but is not among the types registered here. A further
// component of this folder needs its name in this list besides its describe.
void registerTableDriverTypes() { registerTypes<BallsUIManager, RailHighlighter, BallIndicator>(); }
