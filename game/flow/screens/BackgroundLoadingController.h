// Behind the sign-in, and behind popups that come before the first screen: the game's own picture, or the one that the
// server's boot configuration names.
#pragma once
#include "game/ui/framework/views/UIScreen.h"

class WebImage;

class BackgroundLoadingController : public UIScreen {
public:
    static void describe(TypeDescription<BackgroundLoadingController>& type);
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;

private:
    Task<> showCustomPicture();

    Ref<WebImage> backgroundWebImage;
};
