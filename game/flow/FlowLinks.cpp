#include "engine/data/Culture.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "game/core/errors/Rejected.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/accounts/api/AccountManagementSetupData.h"
#include "game/features/cueschool/api/CueSchoolLoadData.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/store/api/PurchaseServiceApi.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/ui/framework/BackKey.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockManager.h"

namespace {

const std::map<std::string_view, const char*> screenOfCommand = {
    {"lucky_shot", TemplatePaths::LuckyShotGameMode},
    {"mainmenu", TemplatePaths::MainMenuScreen},
    {"profile", TemplatePaths::MainMenuScreen},
    {"settings", TemplatePaths::MainMenuScreen},
    {"leaderboard", TemplatePaths::MainMenuScreen},
    {"tables", TemplatePaths::TablesScreen},
    {"royale", TemplatePaths::BattleHomeScreen},
    {"guilds", TemplatePaths::GuildScreen},
    {"checkpointchallenge", TemplatePaths::CheckpointChallenge},
    {"challengemap", TemplatePaths::CampaignHomeScreen},
    {"playpool", TemplatePaths::ModeSelectScreen},
    {"cues", TemplatePaths::InventoryScreen},
    {"cueballs", TemplatePaths::InventoryScreen},
    {"onevone", TemplatePaths::TourSelectionScreen},
    {"friends", TemplatePaths::SocialScreen},
    {"gifts", TemplatePaths::SocialScreen},
    {"messages", TemplatePaths::SocialScreen},
    {"free_rewards", TemplatePaths::FreeRewardsScreen},
    {"store", TemplatePaths::StoreScreen},
    {"season", TemplatePaths::SeasonPassScreen},
    {"missions", TemplatePaths::SeasonPassScreen},
    {"tournaments", TemplatePaths::TournamentHomeScreen},
};

const std::map<std::string_view, CueSchoolUnlock> featureOfCommand = {
    {"lucky_shot", CueSchoolUnlock::LuckyShot},
    {"royale", CueSchoolUnlock::Battles},
    {"guilds", CueSchoolUnlock::Guild},
    {"checkpointchallenge", CueSchoolUnlock::CheckpointChallenge},
    {"tournaments", CueSchoolUnlock::Tournaments},
    {"challengemap", CueSchoolUnlock::Solo},
};

DeepLinkingServiceApi& links() { return service<DeepLinkingServiceApi>(); }

}  // namespace

void FlowManager::listenToBackKey() {
    const Ref<FlowManager> flow = this;
    BackKey::instance()->isAllowed = [flow] {
        return flow && (flow->ready || flow->isTakingSteps) && PoolFTUEManager::isTutorialFinished();
    };
    BackKey::instance()->leaveLastScreen = [flow] {
        return flow && flow->ready ? flow->loadFrontEndScreen(TemplatePaths::MainMenuScreen) : doNothing();
    };
}

void FlowManager::onFrame() {
    if (!ready || !deepLinkNavigationRequested()) return;
    if (InputLockManager::isLocked() || gameInput().backPressed() || BackKey::instance()->isHandling()) return;
    if (deepLinkNavigationAllowed()) {
        const auto feature = featureOfCommand.find(links().getDeepLinkDescription()->command);
        if (feature != featureOfCommand.end() && !isFeatureUnlocked(feature->second)) {
            links().clearDeepLink();
            return openModal(TemplatePaths::CueSchoolFeatureLocked, CueSchoolFeatureLockedLoadData{feature->second});
        }
        deepLinkLevelUpdate();
        navigateTo(templatePathForDeepLink()).done();
    } else if (deepLinkNavigationCancelled()) {
        links().clearDeepLink();
    }
}

bool FlowManager::deepLinkNavigationRequested() const {
    const auto link = links().getDeepLinkDescription();
    return link && link->level == 0 && screenOfCommand.contains(link->command);
}

bool FlowManager::deepLinkNavigationAllowed() const {
    return readyForDeepLinks && !layer(LayerType::Popups).getCurrentView(true) && !deepLinkNavigationCancelled();
}

bool FlowManager::deepLinkNavigationCancelled() const {
    const auto* const purchases = ServiceLocator::safeGetService<PurchaseServiceApi>();
    const bool isPlaying = layer(LayerType::Gameplay).getCurrentView(true) || !gameModeOnItsWay.empty();
    return isPlaying || (purchases && purchases->inPurchaseFlow());
}

void FlowManager::deepLinkLevelUpdate() {
    if (const auto link = links().getDeepLinkDescription(); link && link->level == 0) link->incrementLevel();
}

std::string FlowManager::templatePathForDeepLink() {
    const auto link = links().getDeepLinkDescription();
    if (!link) return TemplatePaths::MainMenuScreen;
    const auto known = screenOfCommand.find(link->command);
    const bool hasMoreToTell = known != screenOfCommand.end() && link->command != "playpool";
    if (!hasMoreToTell) links().clearDeepLink();
    return known == screenOfCommand.end() ? TemplatePaths::MainMenuScreen : known->second;
}

Promise<> FlowManager::navigateTo(const std::string& path) {
    if (processDeepLinkOnCurrentViewIfValid(LayerType::Screen, path) ||
        processDeepLinkOnCurrentViewIfValid(LayerType::Popups, path))
        return doNothing();
    if (toLower(path).find("gamemode") == path.npos) return loadFrontEndScreen(path);
    loadGameMode(path);
    return doNothing();
}

bool FlowManager::processDeepLinkOnCurrentViewIfValid(LayerType layerType, const std::string& path) {
    UIView* const view = layer(layerType).getCurrentView();
    if (!view || view->path != path) return false;
    if (auto* const target = dynamic_cast<IDeepLinkTarget*>(view)) target->processDeepLink();
    return true;
}

Promise<> FlowManager::loadHyperlink(const std::string& link) {
    if (link.empty()) return rejectedWith("Link is null or empty.");
    const std::string scheme = toLower(link.substr(0, link.find('/')));
    if (scheme != "https:" && scheme != "http:") return loadInternalHyperlink(link);
    device().browser.open(link);
    return doNothing();
}

Promise<> FlowManager::loadInternalHyperlink(const std::string& link) {
    const std::string deepLink = "motd://" + link;
    if (!DeepLinkDescription::fromDeepLinkString(deepLink))
        return rejectedWith(deepLink + " is not a valid deep link string.");
    if (link == "secure_account") {
        const AccountManagementSetupData data{.gotoSecureAccount = true};
        return all(layer(LayerType::Popups).addView(TemplatePaths::LoginScreen, data)).fail(*this, [link] {
            throw Exception("Unable to load secure_account screen with the following link '" + link + "'.");
        });
    }
    links().setDeepLinkDescriptionFromString(deepLink);
    return doNothing();
}
