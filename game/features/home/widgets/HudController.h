// The bars around the menus. Each screen that loads says in its `HudViewSettings` which of them it wants.
#pragma once
#include <optional>

#include "game/features/cueschool/api/CueSchoolUnlock.h"
#include "game/flow/api/FlowViews.h"
#include "game/ui/framework/views/UIScreen.h"

class CurrencyBarController;
class TavToggle;

class NavBarController : public UIView {
public:
    static void describe(TypeDescription<NavBarController>& type);
    // Index 2 is no tab, so toggleOf throws for it.
    static constexpr int inventoryTab = 0, tablesTab = 1, homeTab = 3, storeTab = 4, clubTab = 5;

    void afterLoad() override;

    void OnInventoryTabClicked();
    void OnTablesTabClicked();
    void OnHomeTabClicked();
    void OnStoreTabClicked();
    void OnClubTabClicked();
    void SetSelectedToggle(int index);  // throws for what is no tab

    TavToggle* getInventoryToggle() const { return toggleOf(inventoryTab); }
    TavToggle* getMainMenuToggle() const { return toggleOf(homeTab); }
    static bool areTablesUnlocked();
    static bool areTableBonusesUnlocked();
    static bool areGuildsUnlocked();

private:
    TavToggle* toggleOf(int index) const;
    void showLocks();
    void open(const char* path);
    void refuse(CueSchoolUnlock lockedFeature);

    Ref<TavToggle> inventoryTabToggle, tablesTabToggle, homeTabToggle, storeTabToggle, clubTabToggle;
    // The tab that refuse goes back to. Only SetSelectedToggle changes it; until then it is home.
    int previousToggleIndex = homeTab;
};

// Four flags hold what is wanted, and stateEvent reduces them to one of seven events. The
// listeners of those events do the actual showing and hiding, so a new combination needs an event
// of its own.
class HudController : public UIScreen, public IFrontEndHud {
public:
    static void describe(TypeDescription<HudController>& type);
    static constexpr const char* HAS_SEEN_GUILD_NEW_ANIMATION = "HAS_SEEN_GUILD_NEW_ANIMATION";
    static HudController* current();  // none before the first menu
    static void setMainMenuHudNavigationTab(int index = NavBarController::homeTab);

    Ref<CurrencyBarController> currencyBarController;
    Ref<NavBarController> navBarController;
    Event<> onStatePROFILE_AND_NAV, onStatePROFILE, onStateBACK, onStateCURRENCY_ONLY, onStateCURRENCY_AND_NAV,
        onStateBACK_AND_NAV, onStateHIDE_HUD;
    Event<> onPrepNewGuildAnimation, onShowNewGuildAnimation, onShowNewGuildAnimationTooltips, onHideNewGuildAnimations;

    void afterLoad() override;
    void show() override { showHud(true); }
    void show(ViewPromise showPromise) override;
    void hide() override { showHud(false); }
    void hide(ViewPromise hidePromise) override;

    // Also called by show for the screen already there, so it may run twice for one view and has
    // to give the same result.
    void handleViewLoaded(UIView& view) override;
    // These overrule the screen's settings until the next one loads.
    void showHud(bool doShow) { change(showingHud, doShow); }
    void showNavigation(bool doShow) { change(showingNavigation, doShow); }
    // Takes precedence over the profile, and has no visible effect while the HUD is hidden.
    void showBackButton(bool doShow) { change(showingBackButton, doShow); }
    void showProfile(bool doShow) { change(showingProfile, doShow); }
    // Tells the wanted state at once, even before onFrame has raised the event for it.
    bool isShowingHud() const { return showingHud; }

    TavToggle* getInventoryToggle() const { return navBarController->getInventoryToggle(); }
    TavToggle* getMainMenuToggle() const { return navBarController->getMainMenuToggle(); }
    void setNavigationTab(int index) { navBarController->SetSelectedToggle(index); }
    void deselectHomeButton() { setNavigationTab(NavBarController::homeTab); }  // which selects it
    void onBack();

    // Introduces the club tab, once, to those who played before there was one.
    Promise<> showGuildNewAnimationIfPossible();
    // Has to be called when the animation ends, as the promise given to the caller waits for it.
    void showGuildNewAnimationComplete();

protected:
    void onFrame() override;

private:
    // Flags have to be set through this; writing one directly would leave stateChanged as it was
    // and might raise no event.
    void change(bool& flag, bool value);
    Event<>& stateEvent();
    void prepareGuildAnimation();

    bool showingHud = false, showingNavigation = false, showingBackButton = false, showingProfile = false;
    // Starts true so that the first frame raises an event even if nothing has changed; with all
    // flags false that is onStateHIDE_HUD.
    bool stateChanged = true;
    bool allowDismissNewGuildAnimTooltips = false;
    // Filled only from the start of the animation until its completion.
    std::optional<Promise<>> doneNewGuildAnimPromise;
};
