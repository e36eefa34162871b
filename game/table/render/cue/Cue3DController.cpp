#include "game/table/render/cue/Cue3DController.h"

#include "engine/base/TypeDescription.h"
#include "engine/data/Culture.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/table/render/cue/Cue3DMesh.h"
#include "game/table/render/loading/AssetSource.h"

std::string Cue3DHandle::getResourcePathForCue(const std::string& id) {
    std::string name = id;
    if (name.size() > 1 && name[0] >= 'a' && name[0] <= 'z') name[0] = static_cast<char>(name[0] - 'a' + 'A');
    return "Prefabs/PoolAssets/Cues/" + name;
}

Task<> Cue3DHandle::setCue(std::string id, const Cue3DController& owner) {
    const Ref<const Cue3DController> controller = &owner;  // this handle is a part of it
    if (toLower(cueId) == toLower(id)) co_return;
    cueId = id;
    Object* instance = nullptr;
    try {
        const std::string path = assetSource().constructAssetPath(false, getResourcePathForCue(id));
        instance = co_await assetSource().instantiateTemplateAsync(path);
    } catch (...) {
        if (controller && cueId == id) cueId.clear();  // the next request tries again
        throw;
    }
    if (!controller || cueId != id || !parent) {
        destroy(instance);
        co_return;
    }
    if (root) destroy(root.get());
    root = instance;
    instance->setParent(parent.get(), false);
    instance->transform().reset();
    cueComponent = instance->getComponent<Cue3DMesh>();
    if (!cueComponent) co_return;
    const View view = controller->view();
    cueComponent->setIs3DCamera(view.is3DCamera);
    cueComponent->setFixedAngle(view.isFixedAngle);
    cueComponent->hideFromCamera(view.hideFromCamera);
}

void Cue3DController::describe(TypeDescription<Cue3DController>& type) {
    type.name("Cue3DController").base<Component>().field("fallbackCue", &Cue3DController::fallbackCue);
}

Cue3DController* Cue3DController::getCueController() {
    Object* const cue = findObjectWithTag("3DCue_InGame");
    return cue ? cue->getComponent<Cue3DController>() : nullptr;
}

Cue3DHandle& Cue3DController::user() {
    if (!userCueHandle) userCueHandle.emplace(object());
    return *userCueHandle;
}
Cue3DHandle& Cue3DController::opponent() {
    if (!opponentCueHandle) opponentCueHandle.emplace(object());
    return *opponentCueHandle;
}

Task<> Cue3DController::setCue(Cue3DHandle& handle, std::string id) {
    co_await handle.setCue(std::move(id), *this);
    if (isAlive()) setCueVisibility();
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
    if (user().root) user().root->setActive(showCues && isUserTurn);
    if (opponent().root) opponent().root->setActive(showCues && !isUserTurn);
    if (fallbackCue) fallbackCue->setActive(showCues && !(isUserTurn ? user() : opponent()).isValid());
}

void Cue3DController::hideFromCamera(bool hide) {
    hideFromCam = hide;
    if (user().cueComponent) return user().cueComponent->hideFromCamera(hide);
    const auto layer = layerByName(hide ? "HiddenBall" : "RenderAboveWorld");
    if (!layer) return;
    for (Transform* const part : object().getComponentsInChildren<Transform>()) part->object().layer = *layer;
}

void Cue3DController::setFixedAngle(bool isFixed) {
    isFixedAngle = isFixed;
    if (auto* const cue = getComponentInChildren<Cue3DMesh>()) cue->setFixedAngle(isFixed);
}

void Cue3DController::setIs3DCamera(bool is3D) {
    is3DCamera = is3D;
    for (const Cue3DHandle* const handle : {&user(), &opponent()})
        if (handle->cueComponent) handle->cueComponent->setIs3DCamera(is3D);
}
