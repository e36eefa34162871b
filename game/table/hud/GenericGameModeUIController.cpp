#include "game/table/hud/GenericGameModeUIController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/table/shot/AngleButtonController.h"
#include "game/table/shot/SpinButtonController.h"
#include "game/ui/framework/widgets/Hints.h"

namespace {

void showBanner(const Ref<WaitForServerWidget>& banner, const char* key, bool on) {
    if (!banner) return;
    banner->setData(localized(key));
    on ? banner->show() : banner->hide();
}

}  // namespace

void GenericGameModeUIController::describe(TypeDescription<GenericGameModeUIController>& type) {
    type.name("GenericGameModeUIController")
        .base<Component>()
        .field("waitingForServer", &GenericGameModeUIController::waitingForServer)
        .field("waitingForOpponent", &GenericGameModeUIController::waitingForOpponent);
}

void GenericGameModeUIController::onWake() {
    spinButtonController = getComponentInChildren<SpinButtonController>(true);
    angleButtonController = getComponentInChildren<AngleButtonController>(true);
}

void GenericGameModeUIController::setWaitingForServer(bool on) {
    showBanner(waitingForServer, "gameplay.waiting-for-server", on);
}

void GenericGameModeUIController::setWaitingForOpponent(bool on) {
    showBanner(waitingForOpponent, "gameplay.waiting-for-opponent-reconnection", on);
}

bool GenericGameModeUIController::isSpinOrAngleUIOn() const {
    return (spinButtonController && spinButtonController->IsShowing()) ||
           (angleButtonController && angleButtonController->IsShowing());
}
