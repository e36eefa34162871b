/*
 * Runs the screen that holds both the battle home page and the staging room, and switches between
 * them by adding or removing the "staging" look. Loading stops the radio and waits for the
 * background and the schedule, then decides whether the welcome page is shown; a deep link is
 * handled once the screen is visible. gotoStagingScreen hides the HUD bars and goToHome brings
 * them back after a delay, so the two share one timer that each of them kills first.
 */
#include "game/features/battles/screens/RoyaleSelectScreenController.h"

#include "engine/canvas/Looks.h"
#include "engine/types/TypeDescription.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/battles/screens/BattleHomeScreenController.h"
#include "game/features/battles/screens/BattleStagingScreenController.h"
#include "game/features/news/widgets/MessagingProcessor.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/radio/RadioManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

using Lobby = RoyaleSelectScreenController;

namespace {

constexpr float secondsBeforeBars = 0.5f;

void showBars(bool areShown) {
    // Does nothing when the HUD layer has no current view.
    if (UIView* const hud = layerOf(LayerType::HUD).getCurrentView()) areShown ? hud->show() : hud->hide();
}

}  // namespace

void RoyaleSelectScreenController::describe(TypeDescription<RoyaleSelectScreenController>& type) {
    type.name("RoyaleSelectScreenController")
        .base<UIScreen>()
        .field("looks", &Lobby::looks, required)
        .field("battleHomeScreen", &Lobby::battleHomeScreen, required)
        .field("battleStagingScreen", &Lobby::battleStagingScreen, required)
        .operation("acknowledgeWelcomeScreen", &Lobby::acknowledgeWelcomeScreen)
        .operation("goBack", &Lobby::goBack)
        .operation("onRulesRewards", &Lobby::onRulesRewards)
        .operation("onLeaders", &Lobby::onLeaders);
}

void RoyaleSelectScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    RadioManager::instance()->stopRadio();
    // Both dependencies are added before the base class starts the load, so they are in place when
    // it runs.
    addLoadDependency(FlowManager::instance()->loadFrontEndBackground());
    addLoadDependency(battleHomeScreen->followSchedule(*this));
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

void RoyaleSelectScreenController::afterLoad() {
    UIScreen::afterLoad();
    if (auto* const table = CustomTablesSceneManager::instance()) table->onlyBackground();
    // The welcome page returns on each load until acknowledgeWelcomeScreen has saved the setting.
    looks->show("welcome", !currentClientSettings().hasVisitedRoyale);
    battleHomeScreen->updateUI();
}

void RoyaleSelectScreenController::didShow() {
    UIScreen::didShow();
    processDeepLink();
    // The empty failure handler means that failing messages only cost the second look at challenge
    // invites.
    MessagingProcessor::processAllMessages(MessageItem::channel_battle)
        .then(whileLoaded(), UINotificationManager::processChallengeInvitesAgain)
        .fail(*this, [](std::exception_ptr) {});
}

void RoyaleSelectScreenController::beginUnload(ViewPromise unloadPromise) {
    battleStagingScreen->stop();
    // Asked after stop: the radio plays on if the staging room is still live.
    if (!battleStagingScreen->isLive()) RadioManager::instance()->stopRadio();
    UIScreen::beginUnload(std::move(unloadPromise));
}

void RoyaleSelectScreenController::processDeepLink() {
    const auto link = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch("royale");
    if (!link) return;
    // Cleared before the word is looked up, so a link is used once even if its word is unknown.
    DeepLinkingServiceApi::clearDeepLinkDescription();
    // The order must match DivisionType, because the index is cast to it: "veteran" is found at 2
    // and becomes the division with value 2. A link without parameters searches for "", finds
    // nothing and leaves the selection alone.
    constexpr std::string_view words[] = {"amateur", "rookie", "veteran", "pro", "allstar"};
    const auto word = std::ranges::find(words, link->parameters.empty() ? "" : link->parameters.front());
    if (word != std::end(words)) battleHomeScreen->selectDivision(static_cast<DivisionType>(word - words));
}

void RoyaleSelectScreenController::acknowledgeWelcomeScreen() {
    looks->remove("welcome");
    editableClientSettings().hasVisitedRoyale = true;
    saveClientSettings();
}

void RoyaleSelectScreenController::goToHome() {
    battleStagingScreen->stop();
    RadioManager::instance()->stopRadio();
    looks->remove("staging");
    battleHomeScreen->updateUI();
    hudDisplayDelayedCall.kill();
    hudDisplayDelayedCall = delayedCall(whileLoaded(), secondsBeforeBars, [] { showBars(true); });
}

void RoyaleSelectScreenController::gotoStagingScreen(const BattleDivision& event) {
    // A timer started by goToHome less than half a second ago would otherwise bring the bars back
    // over the staging room.
    hudDisplayDelayedCall.kill();
    showBars(false);
    looks->add("staging");
    battleStagingScreen->initStagingScreen(*this, event);
}

// Closes the topmost thing first: the welcome page, then the staging room, then the screen itself.
// The returned promise is already resolved and does not wait for the staging room's answer or the
// next screen.
Promise<> RoyaleSelectScreenController::onBackButton() {
    if (looks->shows("welcome"))
        acknowledgeWelcomeScreen();
    else if (looks->shows("staging"))
        battleStagingScreen->onBack().forget();
    else
        FlowManager::instance()->loadFrontEndScreen(TemplatePaths::ModeSelectScreen).done();
    return Promise<>::resolved();
}

void RoyaleSelectScreenController::onRulesRewards() {
    openModal(TemplatePaths::BattleRulesRewardsModal, battleHomeScreen->division());
}
void RoyaleSelectScreenController::onLeaders() { openModal(TemplatePaths::BattleLeadersModal); }
