/*
 * Starts the tap timer on press and lets the click toggle the view if it counts as a tap.
 */
#include "game/table/shot/PlaneListener.h"

#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"

void PlaneListener::describe(TypeDescription<PlaneListener>& type) {
    type.name("PlaneListener").base<Component>().field("leadsIn", &PlaneListener::leadsIn);
}

void PlaneListener::onPointerDown(PointerEvent&) { tap.press(); }

void PlaneListener::onPointerClick(PointerEvent& event) {
    auto* const cameras = PoolCameraManager::instance();
    // Without leadsIn, the close view must already be on.
    if (tap.isTap(event) && cameras && (leadsIn || cameras->isInTargetCam())) cameras->toggleAimView(Pivot::TargetBall);
}
