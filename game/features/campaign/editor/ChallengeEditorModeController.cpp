/*
 * Switches between editing a layout and trying it as a challenge, and passes clicks on the table
 * to the view of the open layout. challengeGameManager is the switch itself: empty means editing,
 * set means playing, so the moment it changes decides how the calls after it behave. Loading
 * creates the table adapter, which didShow then starts and hands to the panels. At the end of a
 * try, or on the back button, a popup offers the ways on, and the choice leads back into the same
 * mode switches.
 */
#include "game/features/campaign/editor/ChallengeEditorModeController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/campaign/driver/ChallengePoolGameUIController.h"
#include "game/features/campaign/editor/BallsLayoutUIGroupController.h"
#include "game/features/campaign/editor/ChallengeEditorAdapter.h"
#include "game/features/campaign/editor/SelectedChallengeLayoutUIView.h"
#include "game/features/campaign/screens/CampaignWords.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/challenge/ChallengeGameManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

using Driver = ChallengeEditorModeController;

namespace {
constexpr float secondsBeforeVerdict = 3;
}

void ChallengeEditorModeController::describe(TypeDescription<ChallengeEditorModeController>& type) {
    type.name("ChallengeEditorModeController")
        .base<ChallengeTableDriver>()
        .field("editorUI", &Driver::editorUI, required)
        .operation("gotoPlayMode", &Driver::gotoPlayMode)
        .operation("gotoEditMode", &Driver::gotoEditMode)
        .operation("restartPlay", &Driver::restartPlay)
        .operation("quit", &Driver::quit);
}

void ChallengeEditorModeController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    const auto* const given = optionalLoadData<LoadData>();
    layoutFolder = given ? given->layoutFolder : LayoutFiles::usualFolder();
    // The lambda copies the promise and both boxes, because it runs after the loading, when this
    // call may long have returned.
    loadAfter(createAndLoadMode(), loadPromise,
              [=, this] { ChallengeTableDriver::beginLoad(loadPromise, data, restoreState); });
}

Task<> ChallengeEditorModeController::createAndLoadMode() {
    co_await loadScenes();
    poolEngineManager =
        co_await loadAndInitGameEngine<ChallengeEditorAdapter>(std::make_shared<AdapterConfig>(playScene()));
    equipPlayer();
}

// Needed again after each switch of mode: setting up edit mode, for one, creates a new player.
void ChallengeEditorModeController::equipPlayer() {
    loadPlayerInventory(RuzuDuzuPlayer::mainPlayer(), *user->inventory, 0);
}

void ChallengeEditorModeController::setupCueBall(const Player& player, const Inventory& inventory) {
    // The default cue ball is used, whichever one the inventory has selected.
    player->setupCueBall(inventory.cueBalls.at(InventoryCueBall::DEFAULT_CUEBALLID)->config, false, false);
}

void ChallengeEditorModeController::didShow() {
    ChallengeTableDriver::didShow();
    playSceneAudio();
    poolEngineManager->startGame();
    editorUI->init(*poolEngineManager, LayoutFiles(layoutFolder));
}

void ChallengeEditorModeController::quit() { leaveTo(TemplatePaths::MainMenuScreen); }

// ---- editing ----

void ChallengeEditorModeController::onItemClick(PoolBall* ball, Object* ring) {
    // Exactly one of the two is meant to be set; a ball goes before a ring. Clicks during play
    // select nothing.
    if (isInEditingMode()) editorUI->layoutView().selectItem(ball ? &ball->object() : ring);
}

// Letting go of a ball selects it, just as a click would.
void ChallengeEditorModeController::onBallStopDrag(PoolBall& ball) { onItemClick(&ball, nullptr); }

// ---- trying ----

void ChallengeEditorModeController::gotoPlayMode() {
    if (!isInEditingMode()) return;
    const std::string& name = poolEngineManager->getLoadedBallTemplateGroupName();
    const auto challenges = campaignService().getCampaignChallenges();
    // A layout is tried under the first challenge that names it. Without one there are no rules to
    // play by, and the method returns before anything has changed, so editing simply goes on.
    const auto config =
        std::ranges::find_if(challenges, [&](const auto& one) { return one->rules.ballGroupPrefab == name; });
    if (config == challenges.end())
        return tellPlayer(localized("editor.no-challenge", {{"name", name}}), "common.alert").done();

    // From this assignment on isInEditingMode is false. The UI is initialised with the new manager
    // further down, and the challenge starts only once that UI is shown.
    challengeGameManager = &poolEngineManager->setupForPlayMode((*config)->rules, gameUI.get());
    equipPlayer();
    editorUI->layoutView().onChangingMode(true);
    gameUI->init(*challengeGameManager, **config);
    gameUI->showUIForStartOfPlay();
    gameUI->show();
    challengeGameManager->startChallenge().done();
}

void ChallengeEditorModeController::gotoEditMode() {
    if (isInEditingMode()) return;
    // A verdict still waiting would otherwise open its popup in the middle of editing.
    verdictDelay.kill();
    dropShot();
    gameUI->hide();
    // Let go before the adapter replaces the game, so the driver keeps no reference to the old
    // manager and already counts as editing.
    challengeGameManager = {};
    poolEngineManager->setupForEditMode();
    equipPlayer();
    // The table has a new game manager now, so the engine is started again as in didShow.
    poolEngineManager->startGame();
    editorUI->layoutView().onChangingMode(false);
}

void ChallengeEditorModeController::restartPlay() {
    verdictDelay.kill();
    if (!isInEditingMode()) restartChallenge().done();
}

void ChallengeEditorModeController::onRewind() {
    // The shot is taken back at once, without asking. With no shot to take back, holdRewindWindow
    // returns false and nothing happens.
    if (holdRewindWindow()) rewindLastShot();
}

void ChallengeEditorModeController::gameIsOver() {
    // The stars are counted now and the finished text is kept for the popup, so later changes to
    // the table do not alter it.
    const std::string message = localized("editor.stars", {{"stars", std::to_string(calculateStarsEarned())}});
    // Killing the former delay keeps at most one verdict waiting.
    verdictDelay.kill();
    verdictDelay = delayedCall(whileRunning(), secondsBeforeVerdict,
                               [this, message] { offerWaysOn(localized("editor.over"), message, false).forget(); });
}

Promise<> ChallengeEditorModeController::onBackButton() {
    // The clock is paused only during play. The result remembers whether it was running, so a
    // clock that already stood still is not set going later.
    const bool wasRunning = !isInEditingMode() && pauseClock();
    offerWaysOn(localized("editor.title"), localized("campaign.onBackModal.message"), true)
        .toPromise()
        .done(whileRunning(), [this, wasRunning](bool hasChosen) {
            // Only closing the popup resumes the clock; retry, edit and quit take their own
            // course.
            if (wasRunning && !hasChosen) context().resumeElapsedTime();
        });
    // Resolved at once: the caller does not wait for the designer's choice.
    return Promise<>::resolved();
}

Task<bool> ChallengeEditorModeController::offerWaysOn(std::string title, std::string message, bool canClose) {
    GenericModalData popup{std::move(title), std::move(message), canClose, GenericModalData::EntryMood::Neutral, true};
    // While editing there is no game to retry or leave, so quitting is the only button.
    if (!isInEditingMode()) {
        popup.addButton("RETRY", localized("common.retry"));
        popup.addButton("EDIT", localized("editor.edit"));
    }
    popup.addButton("QUIT", localized("common.quit"));
    const std::optional<std::string> way = co_await UIManager::instance()->openGenericPopup(popup);
    // The screen may have been left while the popup was open.
    if (!isAlive()) co_return false;
    if (way == "RETRY") restartPlay();
    if (way == "EDIT") gotoEditMode();
    if (way == "QUIT") editorUI->layoutView().onClickingQuitButton();
    // Closing without a button gives no value, which matches none of the three comparisons and
    // returns false.
    co_return way.has_value();
}
