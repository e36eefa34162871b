/*
 * Opens a challenge as it was last seen, plays the difference, then follows its updates until the
 * screen is unloaded. afterLoad() picks the run, compares it with the saved one and sets up the
 * ladder at the old wins. didShow() starts playWhatHappened(), which plays the win or the loss
 * around the ladder's animation and hands over to followUpdates(). That loop takes the latest run
 * into `current`, animates what differs, and saves what has been seen for the next visit. The back
 * button is hidden while things move.
 */
#include "game/features/checkpoint/screens/CheckpointChallengeScreenController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/checkpoint/api/CheckpointLoadData.h"
#include "game/features/checkpoint/api/TemplatePaths.h"
#include "game/features/checkpoint/widgets/CheckpointChallengeWidgets.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/home/widgets/HudController.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/widgets/WatchVideoButtonController.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/CurrencySpawnerController.h"
#include "game/ui/widgets/WebImage.h"

using Screen = CheckpointChallengeScreenController;
using Flash = CheckpointChallengeAnimController::CheckpointChallengeAnimationState;

void CheckpointChallengeScreenController::describe(TypeDescription<CheckpointChallengeScreenController>& type) {
    type.name("CheckpointChallengeScreenController")
        .base<UIScreen>()
        .field("titleLabel", &Screen::titleLabel, required)
        .field("endTimeLabel", &Screen::endTimeLabel, required)
        .field("lifeRenTimeLabel", &Screen::lifeRenTimeLabel, required)
        .field("bonusLifeLabel", &Screen::bonusLifeLabel, required)
        .field("resetButtonLabel", &Screen::resetButtonLabel, required)
        .field("headerBackgroundImage", &Screen::headerBackgroundImage, required)
        .field("ladder", &Screen::ladder, required)
        .field("rows", &Screen::rows, required)
        .field("rowTemplate", &Screen::rowTemplate, required)
        .field("extraLivesObject", &Screen::extraLivesObject, required)
        .field("watchToEarnBar", &Screen::watchToEarnBar, required)
        .field("grandPrizeItem", &Screen::grandPrizeItem, required)
        .field("cpcAnimController", &Screen::cpcAnimController, required)
        .field("playBtn", &Screen::playBtn, required)
        .field("currencySpawnerController", &Screen::currencySpawnerController, required)
        .field("watchVideoButtonController", &Screen::watchVideoButtonController, required)
        .field("hearts", &Screen::hearts, required)
        .field("onLockInput", &Screen::onLockInput)
        .field("onUnlockInput", &Screen::onUnlockInput)
        .field("onStateBuyNow", &Screen::onStateBuyNow)
        .field("onStateReset", &Screen::onStateReset)
        .field("onStatePlay", &Screen::onStatePlay)
        .field("onEventOver", &Screen::onEventOver)
        .operation("onPlay", &Screen::onPlay)
        .operation("onInfo", &Screen::onInfo)
        .operation("onRestart", &Screen::onRestart)
        .operation("purchaseLives", &Screen::purchaseLives);
}

// ---- opening ----

// It is drawn as he last saw it.
void CheckpointChallengeScreenController::afterLoad() {
    const auto* const given = optionalLoadData<CheckpointChallengeLoadData>();
    // The link is only taken when no run was given, because taking it also clears it.
    const auto run = given ? std::optional(given->userCheckpointChallenge) : takeLinkedRun();
    // The cohort is required because the stage models read its id without a check.
    if (!run || !run->checkpointCohort())
        throw NonFatalException("No valid CheckpointChallengeData to setup screen, bailing");
    current = *run;
    // Needs the line above: latest() looks the run up by the id in `current`, and falls back to
    // `current` itself.
    current = latest();
    if (auto* const table = CustomTablesSceneManager::instance()) table->onlyBackground();
    UIScreen::afterLoad();
    // Not awaited, since it can retry for seconds and the screen needn't wait for it.
    if (given && given->matchId) findAndClaimRewardGrant(*given->matchId).forget();
    titleLabel->setText(localized("checkpoint.title-" + enumName(current.config->tourType)));
    if (const std::string url = current.backgroundImageUrl(); !url.empty())
        headerBackgroundImage->setImageUrl(url).fail(*this, [] {});
    setupStatus();

    using enum CheckpointChallengeState;
    const auto saved = checkpointService().getCheckpointChallengeSaveData(current.checkpointChallengeId);
    const Run* const seen = saved && saved->userCheckpointChallenge ? &*saved->userCheckpointChallenge : nullptr;
    const bool hasLostLife = seen && (current.lives < seen->lives || bonusLives() < saved->checkpointChallengeTokens);
    // A win goes before a loss: with 3 wins and 2 lives seen, and 4 wins and 1 life now, it is
    // WIN. Nothing saved means nothing to compare, so NONE.
    state = seen && seen->wins < current.wins ? WIN : hasLostLife ? LOSS : NONE;
    // Puts the old lives back on show, so that the loss can be played before updateStatus() runs.
    if (state == LOSS) setLivesUI(seen->lives, saved->checkpointChallengeTokens);
    // Even with no new wins a stage that is reached but not claimed differs between its start and
    // end, so it is still animated and claimed.
    setupItems(state == WIN ? seen->wins : current.wins);
    if (!seen) onInfo();
}

// For a link that comes while this screen exists. One that leads to the challenge already shown
// changes nothing.
void CheckpointChallengeScreenController::processDeepLink() {
    const auto run = takeLinkedRun();
    if (run && run->checkpointChallengeId != current.checkpointChallengeId)
        openScreen(TemplatePaths::CheckpointChallenge, CheckpointChallengeLoadData{*run});
}

// A plain link leads to the first that isn't complete. When all are, one of them can still be started again.
auto CheckpointChallengeScreenController::takeLinkedRun() -> std::optional<Run> {
    const auto link = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch("checkpointchallenge");
    // Cleared before any check, so that a link that can't be followed isn't tried again later.
    DeepLinkingServiceApi::clearDeepLinkDescription();
    const auto& runs = currentUser()->checkpointChallenges->activeCheckpointChallenges;
    if (!link || runs.empty() || !isFeatureUnlocked(CueSchoolUnlock::CheckpointChallenge)) return std::nullopt;
    if (!link->parameters.empty()) {
        const Run* const named = runs.find(link->parameters.front());
        // An id that isn't active leads to the first challenge. There is one, as empty runs have
        // returned above.
        return named ? *named : runs.begin()->second;
    }
    for (const auto& [id, run] : runs)
        if (!run.isChallengeComplete(TimeUtil::gameTimeNow())) return run;
    return runs.begin()->second;
}

// A challenge's match has no screen of results that would claim it. What isn't claimed here, the main menu claims, and
// says what has happened: it is left to it when he was away too long.
Task<> CheckpointChallengeScreenController::findAndClaimRewardGrant(std::string matchId) {
    RewardServiceApi& rewards = service<RewardServiceApi>();
    // The grant may arrive after the screen, so it is looked for five times, a second apart.
    for (int attempt = 0; attempt < 5; ++attempt) {
        for (const auto& grant : rewards.getGrants<H2HMatchRewardGrant>(GrantReason::h2hMatch)) {
            if (grant->h2HRewardsDefn.matchId != matchId) continue;
            if (grant->h2HRewardsDefn.wasAwayTooLong) co_return;
            all(rewards.claimGlobalRewardGrants({grant->grantId}, GrantReason::h2hMatch)).fail(*this, [] {});
            co_return;
        }
        co_await pause(1);
    }
}

void CheckpointChallengeScreenController::didShow() {
    UIScreen::didShow();
    postAnalytics(AnalyticsName::ENTER_MENU, {{AnalyticsKey::LOCATION, AnalyticsWord::CHECKPOINT_CHALLENGE},
                                              {AnalyticsKey::WHAT, enumName(current.config->tourType)}});
    playWhatHappened().forget();
}

// Bound to the screen being loaded, so a sequence waiting here doesn't go on after it is left.
Wait CheckpointChallengeScreenController::pause(float duration) {
    return seconds(duration, TimeKind::unscaled, whileLoaded().lifeToken());
}

// ---- what has happened ----

Task<> CheckpointChallengeScreenController::playWhatHappened() {
    showHudBackButton(false);
    if (state != CheckpointChallengeState::NONE) co_await pause(1);
    // Only a win that leaves a reward to claim gets the word; one that just moves the bar doesn't.
    if (state == CheckpointChallengeState::WIN && !current.rewardsAvailable.empty())
        co_await cpcAnimController->play(Flash::SUCCESS);
    co_await animateItems();
    if (state == CheckpointChallengeState::LOSS) co_await cpcAnimController->play(Flash::HEART_DECREASE);
    // Runs until the screen is unloaded, so nothing may be put after it. Its first turn also picks
    // up what changed during the animations.
    co_await followUpdates();
}

// A change that comes while the ladder moves waits for its turn.
Task<> CheckpointChallengeScreenController::followUpdates() {
    const CancellationToken loaded = whileLoaded().lifeToken();
    subscribe<UserCheckpointChallengeDataUpdatedEvent>([this](const auto&) { hasUpdate = true; });
    while (!loaded.isCancelled()) {
        // The new run is fetched before the old one is swapped out, so `before` and `current` can
        // be compared below.
        const Run before = std::exchange(current, latest());
        updateStatus();
        if (before.wins != current.wins || before.resetProgressTimeout != current.resetProgressTimeout) {
            showHudBackButton(false);
            // Wins can fall when a run is reset, and the ladder doesn't play backwards: from 5 to
            // 0 it starts at 0, from 2 to 3 it starts at 2.
            setupItems(std::min(before.wins, current.wins));
            co_await animateItems();
            // Looks again before it saves or waits, as more may have changed during the animation.
            // With nothing new the next turn goes past this block.
            continue;
        }
        showHudBackButton(true);
        if (isComplete()) dismissIfOpen(purchaseModal);
        CheckpointChallengeRewardsProcessor::processRewards().done();  // of a ladder that has just ended
        // Saving marks this state as seen. On the way into a match it is skipped, so the next
        // visit still finds the lost life as a difference.
        if (!isEnteringMatch) checkpointService().saveCheckpointChallengeData(current, bonusLives()).fail(*this, [] {});
        // The flag is cleared in the same step that sees it, so an update that comes later in the
        // turn starts another one.
        co_await until([this] { return isAlive() && std::exchange(hasUpdate, false); }, loaded);
    }
}

// When the service no longer has the run, or it has no cohort, the screen keeps showing the one it
// has.
auto CheckpointChallengeScreenController::latest() const -> Run {
    const auto run = checkpointService().getUserCheckpointChallenge(current.checkpointChallengeId);
    return run && run->checkpointCohort() ? *run : current;
}

void CheckpointChallengeScreenController::setupItems(int startingWins) {
    const auto models = CheckpointChallengeItemModel::between(startingWins, current);
    // The rows are made once and filled again later. Four stages give three rows and the grand
    // prize; each new row goes to the front, so the one made last is the lowest stage.
    if (items.empty()) {
        for (std::size_t i = 1; i < models.size(); ++i)
            items.emplace(items.begin(), instantiate(rowTemplate, rows.get())->getComponent<CheckpointChallengeItem>());
        items.push_back(grandPrizeItem);
    }
    // The grand prize is the place to stand when no stage is in progress. With several, such as an
    // unclaimed stage and the one after it, the highest wins.
    std::size_t standing = items.size() - 1;
    for (std::size_t i = 0; i < std::min(models.size(), items.size()); ++i) {
        items[i]->setData(models[i]);
        if (models[i].startingState == CheckpointChallengeItemState::IN_PROGRESS) standing = i;
    }
    delayedCall(whileLoaded(), 0, [this, standing] { scrollToItem(standing, true); });  // once they are laid out
}

Task<> CheckpointChallengeScreenController::animateItems() {
    for (std::size_t i = 0; i < items.size(); ++i) {
        if (!items[i]->getItemData().hasChanged()) continue;
        scrollToItem(i, false);
        co_await pause(0.5f);
        co_await orCancelled(items[i]->startAnimation());
        // startAnimation() can end normally after its item has gone. Throwing here also stops the
        // callers, which would otherwise go on to use the screen.
        if (!isAlive() || loadState() != LoadState::DONE_LOADING) throw CancelledException();
    }
}

void CheckpointChallengeScreenController::scrollToItem(std::size_t index, bool instant) {
    // The last item is the grand prize, so the rows end at size - 2. With 6 items, index 2 gives 2
    // / 4 = 0.5 and index 4 gives 1, while the prize's 1.25 is cut to 1. The inner maximum avoids
    // dividing by zero or less with one or two items.
    const float height = std::min(1.f, static_cast<float>(index) / std::max(1.f, static_cast<float>(items.size()) - 2));
    const auto scroll = [this](float position) { ladder->setVerticalNormalizedPosition(position); };
    if (instant) return scroll(height);
    tweenFrom(*this, ladder->verticalNormalizedPosition(), height, 0.4f, scroll);
}

// Keeps three things in step: the flag that onBackButton() reads, the lock events, and the HUD's
// button if there is a HUD.
void CheckpointChallengeScreenController::showHudBackButton(bool show) {
    isBackButtonShowing = show;
    (show ? onUnlockInput : onLockInput).raise();
    if (HudController* const hud = HudController::current()) hud->showBackButton(show);
}

// A back press can come without the visible button, so while it is hidden the press is answered as
// done and the screen stays.
Promise<> CheckpointChallengeScreenController::onBackButton() {
    return isBackButtonShowing ? UIScreen::onBackButton() : Promise<>::resolved();
}
