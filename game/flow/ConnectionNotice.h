// Says that the server is out of reach and the game tries again, since a button may wait for it. At the table the HUD
// does, unless a popup lies over it.
#pragma once
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class WaitForServerWidget;

class ConnectionNotice : public Component {
public:
    static constexpr float secondsBeforeNotice = 3;  // most breaks are shorter: the link tries again after 2

    static void describe(TypeDescription<ConnectionNotice>& type);

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    void follow(bool connected);

    Ref<WaitForServerWidget> banner;
    bool wasConnected = false, isDue = false, isShown = false;
    Tween delay;
};
