/*
 * Raises the event that belongs to the camera's mode, so that the button can show it, and stores
 * the mode in the user's settings if keepsMode is set.
 */
#include "game/table/hud/PerspectiveButtonController.h"

#include "engine/types/TypeDescription.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/User.h"

void PerspectiveButtonController::describe(TypeDescription<PerspectiveButtonController>& type) {
    type.name("PerspectiveButtonController")
        .base<Component>()
        .field("keepsMode", &PerspectiveButtonController::keepsMode)
        .field("on3dButton", &PerspectiveButtonController::on3dButton)
        .field("on2dButton", &PerspectiveButtonController::on2dButton)
        .field("onMixedButton", &PerspectiveButtonController::onMixedButton)
        .field("onEnable", &PerspectiveButtonController::onEnable)
        .field("onDisable", &PerspectiveButtonController::onDisable);
}

// A mode that is neither Hybrid nor ThreeD counts as 2D.
void PerspectiveButtonController::setState(CamMode mode) {
    (mode == CamMode::Hybrid ? onMixedButton : mode == CamMode::ThreeD ? on3dButton : on2dButton).raise();
    if (keepsMode) savePerspectiveState(mode);
}

void PerspectiveButtonController::savePerspectiveState(CamMode camMode) {
    const auto user = currentUser();
    // The exchange stores the new mode and yields the old one, so settings are saved only on a
    // real change. Without a user nothing is stored.
    if (!user || std::exchange(user->clientSettings->perspectiveState, camMode) == camMode) return;
    saveClientSettings();
}
