#include "game/features/tutorial/aids/PlaceOverTable.h"

#include "engine/canvas/EventSystem.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/RectTransform.h"
#include "game/table/cameras/PoolCameraManager.h"

void placeOverTable(RectTransform& marker, Vec3 worldPosition) {
    const Camera* const eye = PoolCameraManager::instance()->gameCamera();
    if (!eye) return;
    const auto& space = dynamic_cast<const RectTransform&>(marker.object().parent()->transform());
    const auto place = screenToLocal(space, xy(eye->worldToScreen(worldPosition)), canvasCamera(marker.object()));
    if (place && *place != xy(marker.localPosition())) marker.setLocalPosition(withZ(*place, 0));
}
