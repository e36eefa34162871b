#include "game/table/shot/PlaneListener.h"

#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"

void PlaneListener::describe(TypeDescription<PlaneListener>& type) { type.name("PlaneListener").base<Component>(); }

void PlaneListener::onPointerDown(PointerEvent&) { tap.press(); }

void PlaneListener::onPointerClick(PointerEvent& event) {
    if (tap.isTap(event) && PoolCameraManager::instanceValid())
        PoolCameraManager::instance()->toggleAimView(Pivot::TargetBall);
}
