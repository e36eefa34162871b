/*
 * Decides which bars surround the menus and runs the tabs of the navigation bar. When a view loads
 * on the screen or gameplay layer, handleViewLoaded turns its settings into flags; the setters
 * only note a change, and onFrame raises one event for the resulting state. A tab press loads a
 * screen through the FlowManager or, if the feature is locked, explains the lock and selects the
 * old tab again. The guild introduction runs beside this: it is prepared on load, shown on
 * request, and its completion resolves the promise and lets a touch dismiss the tooltips.
 */
#include "game/features/home/widgets/HudController.h"

#include "engine/canvas/Looks.h"
#include "engine/input/Input.h"
#include "engine/types/TypeDescription.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/widgets/FeatureLocks.h"
#include "game/features/guilds/api/GuildViews.h"
#include "game/features/guilds/api/TemplatePaths.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/accounts/OwnFlags.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/User.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/TavToggle.h"
#include "game/ui/widgets/HudWidgets.h"

// ---- the tabs ----

void NavBarController::describe(TypeDescription<NavBarController>& type) {
    using C = NavBarController;
    type.name("NavBarController")
        .base<UIView>()
        .field("inventoryTabToggle", &C::inventoryTabToggle, required)
        .field("tablesTabToggle", &C::tablesTabToggle, required)
        .field("homeTabToggle", &C::homeTabToggle, required)
        .field("storeTabToggle", &C::storeTabToggle, required)
        .field("clubTabToggle", &C::clubTabToggle, required)
        .operation("OnInventoryTabClicked", &C::OnInventoryTabClicked)
        .operation("OnTablesTabClicked", &C::OnTablesTabClicked)
        .operation("OnHomeTabClicked", &C::OnHomeTabClicked)
        .operation("OnStoreTabClicked", &C::OnStoreTabClicked)
        .operation("OnClubTabClicked", &C::OnClubTabClicked);
}

bool NavBarController::areTablesUnlocked() { return isFeatureUnlocked(CueSchoolUnlock::Tables); }
bool NavBarController::areTableBonusesUnlocked() { return isFeatureUnlocked(CueSchoolUnlock::TableBonuses); }
bool NavBarController::areGuildsUnlocked() { return isFeatureUnlocked(CueSchoolUnlock::Guild); }

void NavBarController::afterLoad() {
    UIView::afterLoad();
    // Drawn once here and again on each cue school update, so an unlock shows without reloading
    // the bar.
    showLocks();
    subscribe<CueSchoolUpdatedEvent>([this](const auto&) { showLocks(); });
}

void NavBarController::showLocks() {
    // Locked until both features are open, matching the two checks in OnTablesTabClicked.
    tablesTabToggle->getComponent<Looks>()->show("locked", !areTablesUnlocked() || !areTableBonusesUnlocked());
    clubTabToggle->getComponent<Looks>()->show("locked", !areGuildsUnlocked());
}

void NavBarController::OnInventoryTabClicked() { open(TemplatePaths::InventoryScreen); }
void NavBarController::OnHomeTabClicked() { open(TemplatePaths::MainMenuScreen); }
void NavBarController::OnStoreTabClicked() { open(TemplatePaths::StoreScreen); }

void NavBarController::OnTablesTabClicked() {
    // The order picks the explanation: with both locked, the player hears about the tables first.
    if (!areTablesUnlocked()) return refuse(CueSchoolUnlock::Tables);
    if (!areTableBonusesUnlocked()) return refuse(CueSchoolUnlock::TableBonuses);
    open(TemplatePaths::TablesScreen);
}

void NavBarController::OnClubTabClicked() {
    if (!areGuildsUnlocked()) return refuse(CueSchoolUnlock::Guild);
    const auto* const club = dynamic_cast<IGuildScreen*>(layerOf(LayerType::Screen).getCurrentView());
    // In a guild screen with history the tab works as a back button instead of loading the screen
    // again. For another kind of screen the cast gives null and the guild screen opens.
    if (club && club->hasHistory()) return HudController::current()->onBack();
    open(TemplatePaths::GuildScreen);
}

void NavBarController::open(const char* path) { FlowManager::instance()->loadFrontEndScreen(path).done(); }

// The old tab is selected again only once the explanation has resolved. Refusing stores no index,
// so previousToggleIndex still names the last tab set.
void NavBarController::refuse(CueSchoolUnlock lockedFeature) {
    explainLock(lockedFeature).done(*this, [this] { SetSelectedToggle(previousToggleIndex); });
}

TavToggle* NavBarController::toggleOf(int index) const {
    switch (index) {
        case inventoryTab:
            return inventoryTabToggle.get();
        case tablesTab:
            return tablesTabToggle.get();
        case homeTab:
            return homeTabToggle.get();
        case storeTab:
            return storeTabToggle.get();
        case clubTab:
            return clubTabToggle.get();
        default:
            throw Exception("Out of range: the navigation bar has no tab " + std::to_string(index));
    }
}

void NavBarController::SetSelectedToggle(int index) {
    // An index that is no tab throws here, before it can be stored.
    toggleOf(index)->setIsOn(true);
    previousToggleIndex = index;
}

// ---- the bars ----

void HudController::describe(TypeDescription<HudController>& type) {
    using C = HudController;
    type.name("HudController")
        .base<UIScreen>()
        .field("currencyBarController", &C::currencyBarController, required)
        .field("navBarController", &C::navBarController, required)
        .field("onStatePROFILE_AND_NAV", &C::onStatePROFILE_AND_NAV)
        .field("onStatePROFILE", &C::onStatePROFILE)
        .field("onStateBACK", &C::onStateBACK)
        .field("onStateCURRENCY_ONLY", &C::onStateCURRENCY_ONLY)
        .field("onStateCURRENCY_AND_NAV", &C::onStateCURRENCY_AND_NAV)
        .field("onStateBACK_AND_NAV", &C::onStateBACK_AND_NAV)
        .field("onStateHIDE_HUD", &C::onStateHIDE_HUD)
        .field("onPrepNewGuildAnimation", &C::onPrepNewGuildAnimation)
        .field("onShowNewGuildAnimation", &C::onShowNewGuildAnimation)
        .field("onShowNewGuildAnimationTooltips", &C::onShowNewGuildAnimationTooltips)
        .field("onHideNewGuildAnimations", &C::onHideNewGuildAnimations)
        .operation("onBack", &C::onBack)
        .operation("showGuildNewAnimationComplete", &C::showGuildNewAnimationComplete);
}

HudController* HudController::current() {
    if (UIManager::instanceInvalid()) return nullptr;
    // Also null when the HUD layer is empty or holds another kind of view, so callers have to
    // expect it.
    return dynamic_cast<HudController*>(layerOf(LayerType::HUD).getCurrentView());
}

void HudController::setMainMenuHudNavigationTab(int index) {
    if (HudController* const hud = current()) hud->setNavigationTab(index);
}

void HudController::afterLoad() {
    UIScreen::afterLoad();
    for (const LayerType type : {LayerType::Screen, LayerType::Gameplay})
        layerOf(type).onViewLoaded.add(whileLoaded(), [this](UIView& view) { handleViewLoaded(view); });
    prepareGuildAnimation();
}

// A screen that was there first decides; one that comes later is heard when it has loaded.
void HudController::show(ViewPromise showPromise) {
    // Comes first, so that the settings of the screen already there can still turn the bars off.
    show();
    if (UIView* const screen = layerOf(LayerType::Screen).getCurrentView()) handleViewLoaded(*screen);
    UIView::show(showPromise);
}

void HudController::hide(ViewPromise hidePromise) {
    hide();
    // Resolves at once, without waiting for onFrame to raise the event that hides the bars.
    hidePromise.resolve(this);
}

// A view with `ignore` leaves all flags alone. One without settings turns off the HUD and the
// navigation but keeps the back button and profile flags, which have no effect until the HUD shows
// again.
void HudController::handleViewLoaded(UIView& view) {
    const HudViewSettings* const settings = view.getComponent<HudViewSettings>();
    if (settings && settings->ignore) return;
    showHud(settings && settings->displayHud);
    showNavigation(settings && settings->displayNavigation);
    if (!settings) return;
    showBackButton(settings->hudViewState == HudViewSettings::HUDViewState::BACK_BUTTON);
    showProfile(settings->hudViewState == HudViewSettings::HUDViewState::PROFILE);
}

// The result is or-ed in, so a later call that changes nothing can't erase an earlier change of
// the same frame.
void HudController::change(bool& flag, bool value) { stateChanged |= std::exchange(flag, value) != value; }

// Hidden comes before everything, and the back button before the profile: with HUD, back button
// and profile on but no navigation, the result is onStateBACK. With neither of the two, the
// currencies remain.
Event<>& HudController::stateEvent() {
    if (!showingHud) return onStateHIDE_HUD;
    if (showingBackButton) return showingNavigation ? onStateBACK_AND_NAV : onStateBACK;
    if (showingProfile) return showingNavigation ? onStatePROFILE_AND_NAV : onStatePROFILE;
    return showingNavigation ? onStateCURRENCY_AND_NAV : onStateCURRENCY_ONLY;
}

void HudController::onFrame() {
    // Raising here merges the setter calls of one loaded view into a single event. The flag is
    // cleared first, so a change made by a listener is kept for the next frame.
    if (std::exchange(stateChanged, false)) stateEvent().raise();
    const bool isTouched = !gameInput().touches().empty() || gameInput().mouseHeld(0);
    if (showingHud && allowDismissNewGuildAnimTooltips && isTouched) {
        allowDismissNewGuildAnimTooltips = false;
        onHideNewGuildAnimations.raise();
    }
}

void HudController::onBack() {
    auto* const screen = dynamic_cast<UIScreen*>(layerOf(LayerType::Screen).getCurrentView());
    if (!screen || screen->path == TemplatePaths::MainMenuScreen) return;
    // Each step is tried only if the one before rejects: the screen's own handling, then going
    // back on the layer, then the main menu.
    screen->onBackButton()
        .fail(*this, [](std::exception_ptr) { return all(layerOf(LayerType::Screen).goBack()); })
        .fail(*this,
              [](std::exception_ptr) {
                  return FlowManager::instance()->loadFrontEndScreen(TemplatePaths::MainMenuScreen);
              })
        .done();
}

void HudController::prepareGuildAnimation() {
    if (editableClientSettings().flags.contains(HAS_SEEN_GUILD_NEW_ANIMATION)) return;
    const Instant canSeeNewGuildAnimEndDate = Instant::fromUnixSeconds(1'748'476'800);  // 29 May 2025
    const User& user = *currentUser();
    // Players who joined later, have a guild or lack a join date go straight to the flag and skip
    // the introduction.
    if (user.dateJoined && *user.dateJoined <= canSeeNewGuildAnimEndDate && !user.hasActiveGuild())
        onPrepNewGuildAnimation.raise();
    else
        raiseOwnFlag(HAS_SEEN_GUILD_NEW_ANIMATION);
}

Promise<> HudController::showGuildNewAnimationIfPossible() {
    if (editableClientSettings().flags.contains(HAS_SEEN_GUILD_NEW_ANIMATION) || !showingNavigation)
        return Promise<>::resolved();
    onPrepNewGuildAnimation.raise();
    // Stored before the event is raised, because a listener may finish at once and call
    // showGuildNewAnimationComplete. The local copy remains when that call empties the member.
    const Promise<> done = doneNewGuildAnimPromise.emplace();
    onShowNewGuildAnimation.raise();
    return done;
}

void HudController::showGuildNewAnimationComplete() {
    // The exchange empties the member before resolving, so a second call finds no promise to
    // resolve again.
    if (const auto done = std::exchange(doneNewGuildAnimPromise, {})) done->resolve();
    raiseOwnFlag(HAS_SEEN_GUILD_NEW_ANIMATION);
    allowDismissNewGuildAnimTooltips = true;
    onShowNewGuildAnimationTooltips.raise();
}
