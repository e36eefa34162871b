/*
 * Shows or hides the balls on a display table and keeps its cue ball the equipped one. The id
 * comes from the inventory on the first frame and from equip events after that. It is remembered,
 * so it can be set again when the balls are shown.
 */
#include "game/flow/menutable/UITableController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/online/Current.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/effects/BallInstanceSupport.h"
#include "game/table/effects/BallSetVisualization.h"

void UITableController::describe(TypeDescription<UITableController>& type) {
    type.name("UITableController")
        .base<Component>()
        .field("ballSet", &UITableController::ballSet)
        .field("visibility", &UITableController::visibility)
        .operation("setBallVisibility", &UITableController::setBallVisibility);
}

void UITableController::onWake() {
    if (ballSet && !visibility) ballSet->object().setActive(false);
}

void UITableController::onFirstFrame() {
    if (const auto user = currentUser()) setTableCueBall(user->inventory->selectedBag().selectedCueBallId);
    if (EventBusRef::instanceInvalid()) return;
    EventBusRef::instance()->eventBus().subscribe<InventoryEquippedCueBallChanged>(
        *this, [this](const auto& event) { setTableCueBall(event.CueBallId); });
}

void UITableController::setBallVisibility(bool isVisible) {
    if (!ballSet) return;
    // Showing switches the object on first, since onWake may have turned it off. Hiding leaves it
    // active and goes through setVisibility alone.
    if (isVisible) ballSet->object().setActive(true);
    if (isVisible && !currentlyEquippedCueBallId.empty()) setTableCueBall(currentlyEquippedCueBallId);
    ballSet->setVisibility(isVisible);
    visibility = isVisible;
}

void UITableController::setTableCueBall(const std::string& cueBallId) {
    currentlyEquippedCueBallId = cueBallId;
    // Inactive children are searched as well. If there is no cue ball among them, the id is still
    // kept for later.
    if (auto* const cueBall = getComponentInChildren<BallInstanceSupport>(true)) cueBall->setCueBallId(cueBallId);
}
