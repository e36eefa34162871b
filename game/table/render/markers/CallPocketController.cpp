/*
 * Puts a marker on a pocket and passes taps on it to a callback. init must come first, since id
 * and the clicks use the pocket and the engine that it stores.
 */
#include "game/table/render/markers/CallPocketController.h"

#include "engine/queries/SphereCollider.h"
#include "engine/scene/Transform.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PocketListener.h"

CallPocketController& CallPocketController::init(PocketListener& pocket, PoolEngineManager& engine) {
    pocketListener = &pocket;
    poolEngineManager = &engine;
    object().setParent(&pocket.object());
    transform().setPosition(flatten(pocket.transform().position()));
    activate(false);
    return *this;
}

int CallPocketController::id() const { return pocketListener->id; }

void CallPocketController::activate(bool active, OnSelected callback) {
    onSelected = std::move(callback);
    getComponent<SphereCollider>()->setEnabled(onSelected != nullptr);
    object().setActive(active);
}

void CallPocketController::onPointerClick(PointerEvent&) {
    if (poolEngineManager->ignorePointerEventCallbacks()) return;
    // A copy is called, since the callback may itself call activate, which replaces onSelected
    // while the call still runs.
    if (const OnSelected selected = onSelected) selected(id());
}
