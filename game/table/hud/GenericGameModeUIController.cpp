/*
 * Keeps the parts of a match HUD that do not depend on the game mode: one notice line, animator
 * flags that mirror the table's state, and a query for the spin and elevation controls.
 * followTable first sets the camera button and the view and side flags from the present state,
 * then subscribes, since the events report just later changes. The notice functions all end in the
 * same widget.
 */
#include "game/table/hud/GenericGameModeUIController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/text/LocManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/hud/PerspectiveButtonController.h"
#include "game/table/hud/SettingWidgets.h"
#include "game/table/shot/AngleButtonController.h"
#include "game/table/shot/ShotController.h"
#include "game/table/shot/SpinButtonController.h"
#include "game/ui/framework/widgets/Hints.h"
#include "game/ui/toolkit/AnimatorParameterSetter.h"

void GenericGameModeUIController::describe(TypeDescription<GenericGameModeUIController>& type) {
    type.name("GenericGameModeUIController")
        .base<Component>()
        .field("waitingForServer", &GenericGameModeUIController::waitingForServer);
}

void GenericGameModeUIController::onWake() {
    spinButtonController = getComponentInChildren<SpinButtonController>(true);
    angleButtonController = getComponentInChildren<AngleButtonController>(true);
}

// The camera button must exist at the time of the call, while the flags may be null. The handlers
// check both again, as they run later. The handlers hold their own copies of the two references.
void GenericGameModeUIController::followTable(const Owner& listener, const PoolEngineManager& table,
                                              const Ref<AnimatorParameterSetter>& flags,
                                              const Ref<PerspectiveButtonController>& cameraButton) {
    const auto flag = [flags](const char* name, bool value) {
        if (flags) flags->SetBool(name, value);
    };
    PoolCameraManager& cameras = *PoolCameraManager::instance();
    cameraButton->setState(cameras.currentCamMode());
    cameras.OnSwitchingCameraMode.add(listener, [cameraButton](CamMode mode) {
        if (cameraButton) cameraButton->setState(mode);
    });
    // Both flags are read afresh from the camera manager at each call. It is held by reference, so
    // it has to outlive the subscription.
    const auto showView = [flag, &cameras] {
        flag("zoom", cameras.isInTargetCam());
        flag("fromAbove", cameras.isIn2DView());
    };
    showView();
    PoolCameraManager::onSwitchingView().add(listener, showView);
    // A table without a shot controller leaves ballInHandActive untouched.
    if (ShotController* const hand = table.shotController.get()) {
        hand->OnSelectBall.add(listener, [flag] { flag("ballInHandActive", true); });
        hand->OnUnselectBall.add(listener, [flag] { flag("ballInHandActive", false); });
    }
    // The saved setting gives the side at the start; after that the event carries the new value
    // itself.
    flag("right", currentClientSettings().useOpponentStickLocation);
    if (auto* const bus = EventBusRef::instance())
        bus->eventBus().subscribe<ShotMeterSideChangeEvent>(
            listener, [flag](const ShotMeterSideChangeEvent& event) { flag("right", event.UseOpponentStickLocation); });
}

// The text is set before the widget is shown, so that it does not appear with the previous one.
void GenericGameModeUIController::showNotice(const std::string& text) {
    if (!waitingForServer) return;
    if (text.empty()) return waitingForServer->hide();
    waitingForServer->setData(text);
    waitingForServer->show();
}

// Shares its widget with showNotice, so the waiting line replaces a notice that is still up.
void GenericGameModeUIController::setWaitingForServer(bool on) {
    showNotice(on ? localized("gameplay.waiting-for-server") : "");
}

// Either control may be missing from a HUD, and then counts as not showing.
bool GenericGameModeUIController::isSpinOrAngleUIOn() const {
    return (spinButtonController && spinButtonController->IsShowing()) ||
           (angleButtonController && angleButtonController->IsShowing());
}
