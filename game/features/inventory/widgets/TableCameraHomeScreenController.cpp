/*
 * Picks one of four camera events for the home screen and raises it once the table's scene exists.
 * Enabling the component makes a choice due, and onFrame waits for the scene before it calls
 * chooseCamera. A listener answers through moveCamera, which hands the offset on to that same
 * scene.
 */
#include "game/features/inventory/widgets/TableCameraHomeScreenController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"

void TableCameraHomeScreenController::describe(TypeDescription<TableCameraHomeScreenController>& type) {
    using C = TableCameraHomeScreenController;
    type.name("TableCameraHomeScreenController")
        .base<Component>()
        .field("onStandardCam", &C::onStandardCam)
        .field("onZoomOutCam", &C::onZoomOutCam)
        .field("onCueSchoolStandardCam", &C::onCueSchoolStandardCam)
        .field("onCueSchoolZoomOutCam", &C::onCueSchoolZoomOutCam)
        .operation("moveCamera", &C::moveCamera);
}

void TableCameraHomeScreenController::onFrame() {
    // The scene is asked for first: while it is missing, the flag stays set and the next frame
    // tries again.
    if (CustomTablesSceneManager::instance() && std::exchange(isDue, false)) chooseCamera();
}

void TableCameraHomeScreenController::chooseCamera() {
    auto* const school = ServiceLocator::safeGetService<CueSchoolServiceApi>();
    // Without a user the bag isn't read, and the standard distance is used.
    const bool zoomsOut = currentUser() && equippedBag().selectedTableId == zoomOutTableId;
    if (school && !school->isCueSchoolCompleteAndClaimed())
        return (zoomsOut ? onCueSchoolZoomOutCam : onCueSchoolStandardCam).raise();
    (zoomsOut ? onZoomOutCam : onStandardCam).raise();
}

void TableCameraHomeScreenController::moveCamera(Vec3 offset) {
    if (auto* const scene = CustomTablesSceneManager::instance()) scene->setHomeCameraOffset(offset);
}
