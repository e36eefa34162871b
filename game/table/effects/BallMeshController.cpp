/*
 * Loads cue ball models, fits them onto a parent object and looks up the colours of the ball they
 * show. The three colour getters share colorOf, which takes the wanted field as a member pointer.
 */
#include "game/table/effects/BallMeshController.h"

#include <algorithm>

#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/loading/AssetSource.h"
#include "game/table/render/parts/BallSetData.h"
#include "game/ui/widgets/ItemLoaders.h"

void BallMeshController::describe(TypeDescription<BallMeshController>& type) {
    type.name("BallMeshController")
        .base<Component>()
        .field("meshId", &BallMeshController::meshId)
        .field("ballSetData", &BallMeshController::ballSetData)
        .field("instanceId", &BallMeshController::ballId);
}

std::string BallMeshController::pathOf(const std::string& cueBallId, const std::string& model) {
    return PoolUIUtil::getResourcePathForCueBall(cueBallId, model, PoolUIUtil::CUE_BALL_TEMPLATE_EXTENSION);
}

Task<std::shared_ptr<Template>> BallMeshController::load(std::string path) { return assetSource().load(path); }

void BallMeshController::activate(Object& parent) {
    activate(true);
    attachTo(parent);
}

void BallMeshController::attachTo(Object& parent) {
    // The parent is set first because the local position and scale below are relative to it.
    // Rotation isn't reset, and the whole tree takes the parent's layer, so cameras that select by
    // layer treat both alike.
    object().setParent(&parent);
    transform().setLocalPosition({});
    transform().setLocalScale(Vec3::one());
    object().setLayerOfTree(parent.layer);
}

Color BallMeshController::colorOf(Color BallInstanceData::* color) const {
    // A missing set and an unknown ball id end the same way, in white.
    const BallInstanceData* const look = ballSetData ? ballSetData->tryGetBallInstanceData(ballId) : nullptr;
    return look ? look->*color : Color::white();
}
Color BallMeshController::getInstanceColor() const { return colorOf(&BallInstanceData::instanceColor); }
Color BallMeshController::getVFXColor() const { return colorOf(&BallInstanceData::vfxColor); }
Color BallMeshController::getPreviewLineColor() const { return colorOf(&BallInstanceData::previewLineColor); }
