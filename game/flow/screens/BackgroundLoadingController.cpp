/*
 * Holds the loading of this screen back until the picture named in the boot configuration has been
 * put in, the attempt has failed, or ten seconds are over. A failure is turned into a normal end,
 * so it can't keep the screen from loading.
 */
#include "game/flow/screens/BackgroundLoadingController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/config/BootServiceApi.h"
#include "game/ui/widgets/WebImage.h"

constexpr float longestWaitSeconds = 10;

void BackgroundLoadingController::describe(TypeDescription<BackgroundLoadingController>& type) {
    type.name("BackgroundLoadingController")
        .base<UIScreen>()
        .field("backgroundWebImage", &BackgroundLoadingController::backgroundWebImage, required);
}

void BackgroundLoadingController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    const Promise<> settled = showCustomPicture().toPromise().fail(*this, [] {});  // the game's own picture will do
    // The limit ends the wait, not the work: showCustomPicture checks only that the screen is
    // alive, so a late picture can still be put in.
    addLoadDependency(whenAny(settled, seconds(longestWaitSeconds, TimeKind::unscaled, lifeToken())));
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

Task<> BackgroundLoadingController::showCustomPicture() {
    const BootConfig config = co_await service<BootServiceApi>().getBootConfig();
    if (!isAlive() || config.customBootBackgroundScreen.empty()) co_return;
    const auto texture = co_await AssetManager::instance()->loadTexture(config.customBootBackgroundScreen);
    // The screen may have gone during either co_await, so isAlive comes before the widget is
    // touched.
    if (!isAlive() || !texture) co_return;
    backgroundWebImage->object().setActive(true);
    backgroundWebImage->setTexture(texture);
}
