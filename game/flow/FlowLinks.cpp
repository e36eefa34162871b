/*
 * Follows links to screens and game modes and tells the back key when it may act. A link is first
 * stored, then looked at once a frame until it can be followed, has to be explained as locked, or
 * is dropped because the player is in a match or buying. The link's level keeps this from
 * repeating: it is raised before navigation starts, and only a link at level 0 counts as
 * requested. Most stored links outlive the navigation, so that the view they lead to can read the
 * rest.
 */
#include "engine/app/Application.h"
#include "engine/data/Culture.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/errors/Rejected.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/accounts/api/AccountManagementSetupData.h"
#include "game/features/accounts/api/TemplatePaths.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/campaign/api/TemplatePaths.h"
#include "game/features/checkpoint/api/TemplatePaths.h"
#include "game/features/cueschool/api/CueSchoolLoadData.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/features/friends/api/TemplatePaths.h"
#include "game/features/guilds/api/TemplatePaths.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/luckyshot/api/TemplatePaths.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/season/api/TemplatePaths.h"
#include "game/features/store/api/PurchaseServiceApi.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/flow/screens/SplashController.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/ui/framework/BackKey.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockManager.h"

namespace {

// What a link opens. Screens that are only partly locked see to that themselves.
struct Destination {
    const char* path;
    // The order counts: `lockOfDeepLink` returns the first one still locked. With both locks of
    // "tables" closed, the player is told of `Tables`.
    std::vector<CueSchoolUnlock> locks = {};  // as in the menus
    // Shown by `followDeepLink` when the navigation fails for any reason but a cancellation.
    const char* closedText = "common.something-went-wrong";
};

// The keys are views of string literals, so a key built at run time would have to outlive the map.
// Commands may share a path, as "cues" and "cueballs" do; the view can tell them apart only by the
// stored link.
const std::map<std::string_view, Destination> destinations = {
    {"lucky_shot", {TemplatePaths::LuckyShotGameMode, {CueSchoolUnlock::LuckyShot}}},
    {"mainmenu", {TemplatePaths::MainMenuScreen}},
    {"profile", {TemplatePaths::MainMenuScreen}},
    {"settings", {TemplatePaths::MainMenuScreen}},
    {"leaderboard", {TemplatePaths::MainMenuScreen}},
    {"tables", {TemplatePaths::TablesScreen, {CueSchoolUnlock::Tables, CueSchoolUnlock::TableBonuses}}},
    {"royale", {TemplatePaths::BattleHomeScreen, {CueSchoolUnlock::Battles}, "modeselect.battleroyal-notScheduled"}},
    {"guilds", {TemplatePaths::GuildScreen, {CueSchoolUnlock::Guild}}},
    {"checkpointchallenge",
     {TemplatePaths::CheckpointChallenge, {CueSchoolUnlock::CheckpointChallenge}, "checkpoint.none-running"}},
    {"challengemap", {TemplatePaths::CampaignHomeScreen, {CueSchoolUnlock::Solo}}},
    {"playpool", {TemplatePaths::ModeSelectScreen}},
    {"cues", {TemplatePaths::InventoryScreen}},
    {"cueballs", {TemplatePaths::InventoryScreen}},
    {"onevone", {TemplatePaths::TourSelectionScreen}},
    {"friends", {TemplatePaths::SocialScreen}},
    {"gifts", {TemplatePaths::SocialScreen}},
    {"messages", {TemplatePaths::SocialScreen}},
    {"free_rewards", {TemplatePaths::FreeRewardsScreen, {CueSchoolUnlock::FreeRewards}}},
    {"store", {TemplatePaths::StoreScreen}},
    {"season", {TemplatePaths::SeasonPassScreen, {CueSchoolUnlock::KrellPass}}},
    {"missions", {TemplatePaths::SeasonPassScreen, {CueSchoolUnlock::KrellPass}}},
    {"tournaments", {TemplatePaths::TournamentHomeScreen, {CueSchoolUnlock::Tournaments}}},
};

// A league opens solo play where no cue school does.
bool isLocked(CueSchoolUnlock feature) {
    return feature == CueSchoolUnlock::Solo ? !service<CampaignServiceApi>().isSoloModeUnlocked()
                                            : !isFeatureUnlocked(feature);
}

DeepLinkingServiceApi& links() { return service<DeepLinkingServiceApi>(); }

}  // namespace

void FlowManager::listenToBackKey() {
    // Both functions are kept by `BackKey`, so they hold a `Ref` and test it in case this manager
    // has ended.
    const Ref<FlowManager> flow = this;
    BackKey::instance()->isAllowed = [flow] {
        return flow && (flow->ready || flow->isTakingSteps) && PoolFTUEManager::isTutorialFinished();
    };
    BackKey::instance()->leaveLastScreen = [flow] {
        // While the steps after the login run, the key is allowed but `ready` is still false.
        // Leaving the last screen then does nothing, as the boot has yet to choose the first one.
        return flow && flow->ready ? flow->loadFrontEndScreen(TemplatePaths::MainMenuScreen) : doNothing();
    };
}

// A view takes several frames to come. They follow each other quickly, so that its first picture doesn't wait for the
// display in each of them.
static bool isViewAwaited(const UILayer& layer) {
    using enum UIView::LoadState;
    const UIView* const view = layer.getCurrentView(true);
    if (!view || view->isShowing || !layer.isBusy()) return false;
    // A view on its way out also isn't showing while its layer is busy, but nobody waits for its
    // picture.
    return view->loadState() != PENDING_UNLOAD && view->loadState() != UNLOADING;
}

void FlowManager::onFrame() {
    if (!ready) return;
    // While the splash screen is up, `haste` keeps the value it has.
    if (!SplashController::current())
        application().haste =
            isViewAwaited(layerOf(LayerType::Screen)) || isViewAwaited(layerOf(LayerType::Popups)) ? 4 : 1;
    if (!deepLinkNavigationRequested()) return;
    // The link isn't cleared here, so it is tried again in the next frame.
    if (InputLockManager::isLocked() || gameInput().backPressed() || BackKey::instance()->isHandling()) return;
    // There is a third case: with a popup open, or before `readyForDeepLinks`, the link is neither
    // allowed nor cancelled. It stays stored and is followed once the way is free.
    if (deepLinkNavigationAllowed()) {
        if (const auto lock = lockOfDeepLink()) {
            // Otherwise the link would still be at level 0, and the modal would come back after
            // the player closes it.
            links().clearDeepLink();
            return openModal(TemplatePaths::CueSchoolFeatureLocked, CueSchoolFeatureLockedLoadData{*lock});
        }
        // `doNothing` as the way out leaves the player where he is if the link fails.
        followDeepLink(doNothing).done();
    } else if (deepLinkNavigationCancelled()) {
        links().clearDeepLink();
    }
}

bool FlowManager::deepLinkNavigationRequested() const {
    const auto link = links().getDeepLinkDescription();
    return link && link->level == 0 && destinations.contains(link->command);
}

std::optional<CueSchoolUnlock> FlowManager::lockOfDeepLink() {
    // Needs a stored link with a known command, which `deepLinkNavigationRequested` establishes.
    const auto& locks = destinations.at(links().getDeepLinkDescription()->command).locks;
    const auto lock = std::ranges::find_if(locks, isLocked);
    return lock == locks.end() ? std::nullopt : std::optional(*lock);
}

// The player is told, after `instead`, of a link that can't be followed.
Promise<> FlowManager::followDeepLink(const std::function<Promise<>()>& instead) {
    // Read before `templatePathForDeepLink`, which may clear the link. The pointer stays good, as
    // it points to a literal in the table.
    const char* const closedText = destinations.at(links().getDeepLinkDescription()->command).closedText;
    deepLinkLevelUpdate();
    return navigateTo(templatePathForDeepLink()).fail(*this, [=, this](const std::exception_ptr& failure) {
        links().clearDeepLink();
        if (failureAs<CancelledException>(failure)) return instead();  // he has gone elsewhere
        CrashManager::sendHandledCrashReport(failure);
        // The dialog waits for `instead`, so it appears over the screen that the player ends up
        // on. The returned promise doesn't wait for the dialog.
        return instead().then(*this, [=] { tellPlayer(closedText, "common.alert").done(); });
    });
}

bool FlowManager::deepLinkNavigationAllowed() const {
    return readyForDeepLinks && !layerOf(LayerType::Popups).getCurrentView(true) && !deepLinkNavigationCancelled();
}

// Whoever waits for an opponent has paid for his match.
bool FlowManager::deepLinkNavigationCancelled() const {
    const auto* const purchases = ServiceLocator::safeGetService<PurchaseServiceApi>();
    const UIView* const screen = layerOf(LayerType::Screen).getCurrentView();
    // `gameModeOnItsWay` covers the time in which a mode is loading and has no view in the
    // gameplay layer yet.
    const bool isPlaying = layerOf(LayerType::Gameplay).getCurrentView(true) || !gameModeOnItsWay.empty() ||
                           (screen && screen->path == TemplatePaths::LoadingVsMatch);
    return isPlaying || (purchases && purchases->inPurchaseFlow());
}

void FlowManager::deepLinkLevelUpdate() {
    // Acts only at level 0, so calling it again for the same link changes nothing.
    if (const auto link = links().getDeepLinkDescription(); link && link->level == 0) link->incrementLevel();
}

std::string FlowManager::templatePathForDeepLink() {
    const auto link = links().getDeepLinkDescription();
    if (!link) return TemplatePaths::MainMenuScreen;
    const auto known = destinations.find(link->command);
    const bool hasMoreToTell = known != destinations.end() && link->command != "playpool";
    // "playpool" is done once its screen is known, and an unknown command has no view to read it.
    // Other links are left for the view that opens.
    if (!hasMoreToTell) links().clearDeepLink();
    return known == destinations.end() ? TemplatePaths::MainMenuScreen : known->second.path;
}

Promise<> FlowManager::navigateTo(const std::string& path) {
    // If the view is already the current one, the link is handed to it and nothing is loaded anew.
    // The popups are looked at only when the screen doesn't match.
    if (processDeepLinkOnCurrentViewIfValid(LayerType::Screen, path) ||
        processDeepLinkOnCurrentViewIfValid(LayerType::Popups, path))
        return doNothing();
    // The path alone tells a game mode from a screen, in upper or lower case: "x/SomeGameMode"
    // goes to `loadGameMode`, "x/SomeScreen" doesn't. A new mode's path has to contain the word.
    if (toLower(path).find("gamemode") == path.npos) return loadFrontEndScreen(path);
    // Returns no promise, so the caller sees success before the mode is up, and a mode that fails
    // later doesn't bring the link's `closedText`.
    loadGameMode(path);
    return doNothing();
}

bool FlowManager::processDeepLinkOnCurrentViewIfValid(LayerType layerType, const std::string& path) {
    UIView* const view = layerOf(layerType).getCurrentView();
    if (!view || view->path != path) return false;
    // A view that is no `IDeepLinkTarget` still counts as a match, since the player is already
    // where the link leads.
    if (auto* const target = dynamic_cast<IDeepLinkTarget*>(view)) target->processDeepLink();
    return true;
}

Promise<> FlowManager::loadHyperlink(const std::string& link) {
    if (link.empty()) return rejectedWith("Link is null or empty.");
    // Cut at the first slash, so the colon stays in the scheme. "store/coins" gives "store" and is
    // treated as internal; a link without a slash is taken whole.
    const std::string scheme = toLower(link.substr(0, link.find('/')));
    if (scheme != "https:" && scheme != "http:") return loadInternalHyperlink(link);
    device().browser.open(link);
    return doNothing();
}

Promise<> FlowManager::loadInternalHyperlink(const std::string& link) {
    const std::string deepLink = "motd://" + link;
    if (!DeepLinkDescription::fromDeepLinkString(deepLink))
        return rejectedWith(deepLink + " is not a valid deep link string.");
    // Has no entry in `destinations`, so it opens its popup directly and never becomes a stored
    // link.
    if (link == "secure_account") {
        const AccountManagementSetupData data{.gotoSecureAccount = true};
        return all(layerOf(LayerType::Popups).addView(TemplatePaths::LoginScreen, data)).fail(*this, [link] {
            throw Exception("Unable to load secure_account screen with the following link '" + link + "'.");
        });
    }
    // Only stores the link. The promise resolves at once, and `onFrame` does the navigating later,
    // if the command is known.
    links().setDeepLinkDescriptionFromString(deepLink);
    return doNothing();
}
