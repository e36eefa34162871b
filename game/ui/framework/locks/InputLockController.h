// The lock screen: it takes all touches while it shows, and has a spinner for waits that last.
#pragma once
#include "engine/motion/Tween.h"
#include "game/ui/framework/views/UIScreen.h"

class InputLockController : public UIScreen {
public:
    static void describe(TypeDescription<InputLockController>& type);

    bool isLocked() const { return locked; }
    bool isLockVisible() const { return lockVisible; }

    void activateLockScreen();
    void showLockVisual();
    void hideLockVisual();
    void clean();

    using UIScreen::hide;
    void hide() override;

private:
    Ref<CanvasGroup> lockVisual;
    Tween anim;
    bool locked = false, lockVisible = false;
};
