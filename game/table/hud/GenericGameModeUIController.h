// The base of every match's HUD: the two banners about the connection, and the buttons for spin and elevation.
#pragma once
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class AngleButtonController;
class SpinButtonController;
class WaitForServerWidget;

class GenericGameModeUIController : public Component {
public:
    static void describe(TypeDescription<GenericGameModeUIController>& type);

    void setWaitingForServer(bool on);
    void setWaitingForOpponent(bool on);
    bool isSpinOrAngleUIOn() const;

protected:
    void onWake() override;

    Ref<SpinButtonController> spinButtonController;
    Ref<AngleButtonController> angleButtonController;

private:
    Ref<WaitForServerWidget> waitingForServer, waitingForOpponent;  // either may be absent
};
