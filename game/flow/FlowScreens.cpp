/*
 * Moves the game between menus and game modes by loading and unloading views in the interface
 * layers, under a loading screen when a game is entered or left. A menu request passes through
 * loadFrontEndScreen, changeToFrontEnd and startLoadFrontEnd; a game mode request goes through
 * changeToGameMode and falls back to the main menu on failure. Both directions share
 * gameModeOnItsWay, which lets a menu load notice that a game mode was requested while it waited,
 * and viewsCached, which tells whether the menu views need caching again.
 */
#include "engine/base/Exception.h"
#include "game/core/errors/CrashManager.h"
#include "game/features/friends/api/TemplatePaths.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/flow/api/FlowViews.h"
#include "game/flow/login/LoginManager.h"
#include "game/flow/screens/BattleStageLoadingUI.h"
#include "game/flow/screens/SplashController.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockManager.h"

namespace {

constexpr const char* LOAD_MAIN_MENU_LOCK = "LOAD_FRONT_END_LOCK";

constexpr const char* destroyedForGameMode[] = {TemplatePaths::MainMenuScreen, TemplatePaths::InventoryScreen,
                                                TemplatePaths::SocialScreen,   TemplatePaths::StoreScreen,
                                                TemplatePaths::TablesScreen,   TemplatePaths::TourSelectionScreen};

ViewPromise loadView(const std::string& path, LayerType layer, Box data = {}) {
    return UIManager::instance()->loadViewIntoLayer(path, layer, std::move(data));
}

bool isShownBy(const UILayer& layer, const std::string& path) {
    const UIView* const current = layer.getCurrentView();
    return current && current->path == path;
}

// Leaves alone a view that is null, hasn't finished loading or handles its own showing through
// autoShowHide.
void showUnlessItDoesSoItself(UIView* view) {
    if (view && view->loadState() == UIView::LoadState::DONE_LOADING && !view->autoShowHide)
        view->layer->showView(view).done();
}

}  // namespace

// ---- menus ----

Promise<> FlowManager::loadFrontEndScreen(const std::string& screenPath, Box loadData,
                                          const std::string& loadingScreenPath, bool loadBackground) {
    // Entering a game mode destroys the cached views and clears this flag, so the next menu
    // request fills the cache again.
    if (!viewsCached) cacheFrontEndViews();
    // The login lock comes off whether the change succeeds or fails; a failed menu load would
    // otherwise leave it in place.
    return changeToFrontEnd(screenPath, std::move(loadData), loadingScreenPath, loadBackground)
        .toPromise()
        .finally(*this, [] { InputLockManager::removeLock(LoginManager::loginLockKey); });
}

// Takes its strings by value because a coroutine can outlive the call that started it, and
// references to the caller's strings could dangle after the first wait.
Task<> FlowManager::changeToFrontEnd(std::string screenPath, Box loadData, std::string loadingScreenPath,
                                     bool loadBackground) {
    // A local of the coroutine, so it lives across the waits below and goes on each way out, early
    // return and exception included.
    const InputLock lock(*this, LOAD_MAIN_MENU_LOCK + (" - " + screenPath), LockVisual::none);
    // Read once, before anything is unloaded: the later steps must still know that a game was left
    // after its views have gone.
    const bool leavesGame = layerOf(LayerType::Gameplay).getCurrentView();
    if (loadBackground && !leavesGame) loadFrontEndBackground().done();
    if (isShownBy(layerOf(LayerType::Screen), screenPath)) co_return;
    layerOf(LayerType::Screen).resetLayerHistory();
    if (leavesGame) {
        // The cover has to be up first, so that the player doesn't see the popups and the screen
        // being taken away.
        co_await coverWith(loadingScreenPath);
        if (loadBackground) loadFrontEndBackground().done();  // no sooner: its camera takes over from the game's
        if (receivedDLCManifestUpdatedEvent) ensureCorrectDLCManifest();
        co_await whileAlive(layerOf(LayerType::Popups).unloadAndHideAllViews());
        layerOf(LayerType::Screen).unloadAndHideAllViews().done();
    }
    co_await startLoadFrontEnd(screenPath, loadData);
}

Task<> FlowManager::startLoadFrontEnd(std::string screenPath, Box loadData) {
    // Only a different game mode requested during the wait makes this load stand back. With ""
    // here and "Modes/A" afterwards it stops; with "Modes/A" at both moments, or with the name
    // cleared meanwhile, it goes on.
    const std::string gameModeLeft = gameModeOnItsWay;
    std::vector<ViewPromise> loads{loadView(screenPath, LayerType::Screen, loadData)};
    // Loaded only when missing: changeToGameMode doesn't empty the HUD layer, so a HUD can still
    // be there from before the match.
    if (!layerOf(LayerType::HUD).getCurrentView()) loads.push_back(loadView(TemplatePaths::HUD, LayerType::HUD));
    const std::vector<Ref<UIView>> views = co_await whileAlive(all(loads));
    if (!gameModeOnItsWay.empty() && gameModeOnItsWay != gameModeLeft) co_return;  // it was asked for since

    UIView* const screen = layerOf(LayerType::Screen).getCurrentView();
    for (const Ref<UIView>& view : views) {
        // The HUD is recognised by its interface and told which screen it now belongs to. The
        // other views are shown here unless they see to that themselves.
        auto* const hud = dynamic_cast<IFrontEndHud*>(view.get());
        if (hud && screen) hud->handleViewLoaded(*screen);
        if (!hud) showUnlessItDoesSoItself(view.get());
    }
    // The game and the FTUE layer are emptied only after the new screen has been told to show.
    co_await whileAlive(
        all(layerOf(LayerType::Gameplay).unloadAndHideAllViews(), layerOf(LayerType::FTUE).unloadAndHideAllViews()));
    // The loading screen from coverWith lies in this layer and is removed here. While a
    // SplashController exists the layer is left to it.
    if (!SplashController::current()) layerOf(LayerType::Splash).unloadAndHideAllViews().done();
}

Promise<> FlowManager::loadFrontEndBackground() {
    // A request made during a pending load gets the same promise, so the background isn't loaded
    // twice. A settled load doesn't count; then the layer itself is asked.
    if (backgroundLoad && backgroundLoad->isPending()) return *backgroundLoad;
    if (isShownBy(layerOf(LayerType::Background), TemplatePaths::BackgroundTables)) return doNothing();
    backgroundLoad = all(loadView(TemplatePaths::BackgroundTables, LayerType::Background));
    return *backgroundLoad;
}

void FlowManager::cacheFrontEndViews() {
    layerOf(LayerType::Screen).cacheView(TemplatePaths::MainMenuScreen);
    viewsCached = true;
}

void FlowManager::destroyCachedFrontEndViews() {
    layerOf(LayerType::Screen).unloadAllViews().done();
    for (const char* const path : destroyedForGameMode) layerOf(LayerType::Screen).destroyCachedView(path);
    viewsCached = false;
}

// ---- game modes ----

void FlowManager::loadGameMode(const std::string& gameModePath, Box data, const std::string& loadingScreenPath,
                               UIView* loadingViewToUse) {
    // A repeated request for the mode already on its way is dropped. A different path takes its
    // place and starts a change of its own.
    if (std::exchange(gameModeOnItsWay, gameModePath) == gameModePath) return;
    const Promise<> loaded = changeToGameMode(gameModePath, std::move(data), loadingScreenPath, loadingViewToUse);
    // The finally step stands before fail, so the name is already cleared when the main menu loads
    // as the fallback, and the same mode can be requested again.
    giveUpIfItFails(
        loaded.finally(*this, [this] { gameModeOnItsWay.clear(); }).fail(*this, [this](std::exception_ptr failure) {
            // A cancelled change is an expected end: it is not reported and doesn't bring up the
            // main menu.
            if (failureAs<CancelledException>(failure)) return doNothing();
            CrashManager::sendHandledCrashReport(failure);
            return loadFrontEndScreen(TemplatePaths::MainMenuScreen);
        }));
}

Task<> FlowManager::changeToGameMode(std::string gameModePath, Box data, std::string loadingScreenPath,
                                     Ref<UIView> cover) {
    // The caller may pass a view that already covers the screen. Only without one is the loading
    // screen loaded and waited for.
    if (!cover) cover = co_await coverWith(loadingScreenPath);
    std::vector<Promise<>> emptied;
    for (const LayerType type :
         {LayerType::Screen, LayerType::Popups, LayerType::FTUE, LayerType::Background, LayerType::Gameplay})
        emptied.push_back(layerOf(type).unloadAndDestroyAllViews());
    // The old views must be gone before the cached menu views are destroyed and the game mode is
    // loaded.
    co_await whileAlive(all(emptied));
    destroyCachedFrontEndViews();

    const Ref<UIView> gameMode = co_await whileAlive(loadView(gameModePath, LayerType::Gameplay, data));
    // Keeps what follows the last slash: "Modes/Practice" gives "Practice". A path without a slash
    // stays whole, because npos + 1 wraps round to 0.
    const auto uncover = [cover, name = gameModePath.substr(gameModePath.rfind('/') + 1)] {
        if (cover) cover->layer->unloadAndHideView(cover.get()).done();
        CrashManager::leaveBreadcrumb("Entering screen " + name);
    };
    auto* const driver = dynamic_cast<GameModeBaseDriver*>(gameMode.get());
    // The cover goes when this promise resolves. A driver decides that moment through its
    // callback, while a view without a driver counts as ready at once.
    const Promise<> readyToShow;
    readyToShow.done(*this, uncover);
    if (driver)
        driver->registerReadyToShowCB(*this, [readyToShow] { readyToShow.resolve(); });
    else
        readyToShow.resolve();
    showUnlessItDoesSoItself(gameMode.get());
    downloadAllAssets().done();
}

// Ends when the loading screen hides all else, or has had to go before that.
Task<Ref<UIView>> FlowManager::coverWith(std::string loadingScreenPath) {
    const BattleStageLoadingUI::LoadData data;
    const Ref<UIView> cover = co_await whileAlive(loadView(loadingScreenPath, LayerType::Splash, data));
    // Waiting for showPromise alone might never end if the view were closed first, so its closing
    // counts as well. Without a view the empty reference is returned, and changeToGameMode checks
    // for that before uncovering.
    if (cover) co_await whileAlive(race<void>({data.showPromise, all(cover->closed())}));
    co_return cover;
}

// ---- the splash screen ----

Promise<> FlowManager::displayBranding(Promise<> readyPromise) {
    const Ref<SplashController> splash = SplashController::current();
    if (!splash) return doNothing();
    const Promise<> shown = splash->displayBranding();
    // Waits until both have settled, and failing counts as settling, so a rejected readyPromise
    // doesn't hold the splash screen up. The caller gets only shown and isn't kept waiting for
    // readyPromise.
    allSettled<void>({shown, readyPromise}).done(*splash, [splash] { splash->allowDismiss(); });
    return shown;
}
