/*
 * Loads the cue models of the two players and decides which one is seen. A request goes through
 * setCue, which loads the template and hands it to show; show hangs it below this object and gives
 * it the view, angle and hiding that were set meanwhile. Turn and visibility calls store a flag
 * and then run setCueVisibility, which weighs the flags together with what has loaded. The view
 * comes from PoolCameraManager, on waking and at each switch.
 */
#include "game/table/render/cue/Cue3DController.h"

#include "engine/data/Culture.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/render/cue/Cue3DMesh.h"
#include "game/table/render/loading/AssetSource.h"

// Only the first letter is raised: "oak" gives "Prefabs/PoolAssets/Cues/Oak". A single letter
// stays as it is.
std::string Cue3DHandle::getResourcePathForCue(const std::string& id) {
    std::string name = id;
    if (name.size() > 1 && name[0] >= 'a' && name[0] <= 'z') name[0] = static_cast<char>(name[0] - 'a' + 'A');
    return "Prefabs/PoolAssets/Cues/" + name;
}

void Cue3DController::describe(TypeDescription<Cue3DController>& type) {
    type.name("Cue3DController").base<Component>().field("fallbackCue", &Cue3DController::fallbackCue);
}

Cue3DController* Cue3DController::getCueController() {
    Object* const cue = findObjectWithTag("3DCue_InGame");
    return cue ? cue->getComponent<Cue3DController>() : nullptr;
}

void Cue3DController::onWake() {
    followView();
    PoolCameraManager::onSwitchingView().add(*this, [this] { followView(); });
}

void Cue3DController::followView() {
    // Without a camera manager the last known view stays, which is 3D at the start.
    if (const auto* const cameras = PoolCameraManager::instance()) is3DCamera = cameras->isIn3DView();
    for (const Cue3DHandle* const handle : {&user, &opponent})
        if (handle->cueComponent) handle->cueComponent->setIs3DCamera(is3DCamera);
}

Task<> Cue3DController::setCue(bool ofUser, std::string id) {
    Cue3DHandle& handle = ofUser ? user : opponent;
    if (toLower(handle.cueId) == toLower(id)) co_return;
    // Noted before the wait, so that a second call can see what is on its way and this one can
    // tell afterwards whether it was overtaken.
    handle.cueId = id;
    Object* cue = nullptr;
    try {
        const std::string path = Cue3DHandle::getResourcePathForCue(id);
        cue = co_await instantiateTemplateAsync(assetSource().constructAssetPath(false, path));
    } catch (...) {
        if (handle.cueId == id) handle.cueId.clear();  // the next request tries again
        throw;
    }
    // A cue that comes too late, after a newer request or for a controller that has gone, has no
    // handle to hold it and is destroyed.
    if (isAlive() && handle.cueId == id)
        show(handle, *cue);
    else
        destroy(cue);
}

void Cue3DController::show(Cue3DHandle& handle, Object& cue) {
    if (handle.root) destroy(handle.root.get());
    handle.root = &cue;
    cue.setParent(&object(), false);
    cue.transform().reset();
    handle.cueComponent = cue.getComponent<Cue3DMesh>();
    if (handle.cueComponent) {
        handle.cueComponent->setIs3DCamera(is3DCamera);
        handle.cueComponent->setFixedAngle(isFixedAngle);
        handle.cueComponent->hideFromCamera(hideFromCam);
    }
    setCueVisibility();
}

void Cue3DController::setCueActive(bool active) {
    showCues = active;
    setCueVisibility();
}
void Cue3DController::setTurn(bool isUser) {
    isUserTurn = isUser;
    setCueVisibility();
}
void Cue3DController::init(bool useDefaultCue) {
    if (fallbackCue) fallbackCue->setActive(useDefaultCue);
}

void Cue3DController::setCueVisibility() {
    if (user.root) user.root->setActive(showCues && isUserTurn);
    if (opponent.root) opponent.root->setActive(showCues && !isUserTurn);
    // With showCues on and the user's turn, a missing user cue brings up the fallback even if the
    // opponent's has loaded.
    if (fallbackCue) fallbackCue->setActive(showCues && !(isUserTurn ? user : opponent).isValid());
}

void Cue3DController::hideFromCamera(bool hide) {
    hideFromCam = hide;
    if (user.cueComponent) return user.cueComponent->hideFromCamera(hide);
    const auto layer = layerByName(hide ? "HiddenBall" : "RenderAboveWorld");
    if (!layer) return;
    object().setLayerOfTree(*layer);
    for (Cue3DMesh* const cue : object().getComponentsInChildren<Cue3DMesh>(true)) cue->hideFromCamera(hide);
}

void Cue3DController::setFixedAngle(bool isFixed) {
    isFixedAngle = isFixed;
    if (auto* const cue = getComponentInChildren<Cue3DMesh>()) cue->setFixedAngle(isFixed);
}
