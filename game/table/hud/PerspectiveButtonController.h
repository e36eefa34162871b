// The button that shows the camera's mode, and keeps it in the player's settings unless a lesson chooses it.
#pragma once
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/table/cameras/CamMode.h"

class PerspectiveButtonController : public Component {
public:
    static void describe(TypeDescription<PerspectiveButtonController>& type);
    Event<> on3dButton, on2dButton, onMixedButton, onEnable, onDisable;

    void setState(CamMode currentCamMode);
    static void savePerspectiveState(CamMode camMode);

protected:
    void onEnabled() override { onEnable.raise(); }
    void onDisabled() override { onDisable.raise(); }

private:
    bool keepsMode = true;
};
