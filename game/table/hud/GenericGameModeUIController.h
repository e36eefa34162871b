// The base of every match's HUD: the line that tells what is waited for, and the buttons for spin and elevation.
#pragma once
#include <string>

#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class AngleButtonController;
class AnimatorParameterSetter;
class PerspectiveButtonController;
class PoolEngineManager;
class SpinButtonController;
class WaitForServerWidget;

class GenericGameModeUIController : public Component {
public:
    static void describe(TypeDescription<GenericGameModeUIController>& type);

    void showNotice(const std::string& text);  // of what is waited for; empty: nothing
    void setWaitingForServer(bool on);
    bool isSpinOrAngleUIOn() const;

protected:
    void onWake() override;
    // As long as the listener lives, the button shows the camera, and the flags follow the view (zoom), the hand
    // (ballInHandActive) and the side of the shot meter (right).
    static void followTable(const Owner& listener, const PoolEngineManager& table,
                            const Ref<AnimatorParameterSetter>& flags,
                            const Ref<PerspectiveButtonController>& cameraButton);

    Ref<SpinButtonController> spinButtonController;
    Ref<AngleButtonController> angleButtonController;

private:
    Ref<WaitForServerWidget> waitingForServer;  // may be absent
};
