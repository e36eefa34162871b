/*
 * Turns season data into a queue of bar fills and plays them one after another.
 * updateSeasonProgress compares the new place with the previous one and queues a fill for each
 * stage between them; runQueue takes them off, moves the bar and shows the stage reached. The
 * automatic start flag can hold the queue back, and isFilling keeps a second run from starting
 * beside the first.
 */
#include "game/features/season/widgets/SeasonProgressBarController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/ui/framework/lists/TweenSlider.h"

using Bar = SeasonProgressBarController;

void SeasonProgressBarController::describe(TypeDescription<SeasonProgressBarController>& type) {
    type.name("SeasonProgressBarController")
        .base<Component>()
        .field("progressBar", &Bar::progressBar, required)
        .field("currentStageLabel", &Bar::currentStageLabel, required)
        .field("stageKey", &Bar::stageKey)
        .field("onRankUp", &Bar::onRankUp)
        .field("onStartAnim", &Bar::onStartAnim)
        .field("onEndAnim", &Bar::onEndAnim)
        .operation("startFillAnim", &Bar::startFillAnim)
        .operation("SetAutoStartFillAnim", &Bar::SetAutoStartFillAnim);
}

void SeasonProgressBarController::updateSeasonProgress(const RewardSeasonUserData& data, bool updateInstantly) {
    if (!data.activeEntry || data.activeEntry->stages.empty()) {
        // Without the previous place, the next season data starts from zero points instead of
        // continuing from here.
        previous.reset();
        progressFillDataQueue.clear();
        showStage(0);
        progressBar->setFillAmount(0, 1, 0, true);
        return progressBar->setProgressText(localized("missions.label.unavailable"));
    }
    const RewardSeasonUserData::Entry& season = *data.activeEntry;
    const auto required = [&](int stage) {
        const auto* const config = season.getStageConfig(stage);
        return config ? config->pointsRequired : 1;
    };
    const bool isComplete = season.isVaultAndRewardSeasonComplete();
    // The current stage is dereferenced only while the season is incomplete; a complete one stands
    // at its last stage, with the bar full whatever the points.
    const int stage = (isComplete ? season.stages.back() : *season.getCurrentStage()).stage;
    const Place now{stage, isComplete ? required(stage) : data.points};
    if (previous == now) return showStage(*currentStageValue);  // in another language, perhaps

    // A new season begins below the last one's stage.
    Place from = previous && previous->stage <= stage ? *previous : Place{stage, 0};
    // On first use or after a fall in stage the label jumps at once, so runQueue doesn't take the
    // difference for a rank up.
    if (!previous || previous->stage > stage) showStage(stage);
    previous = now;
    // From stage 3 with 40 points to stage 5 with 20, at 100 points each, the fills are 40 to 100,
    // 0 to 100 and, after the loop, 0 to 20.
    for (; from.stage < stage; from = {from.stage + 1, 0})
        progressFillDataQueue.push_back(
            {from.points, required(from.stage), required(from.stage), from.stage + 1, updateInstantly});
    progressFillDataQueue.push_back({from.points, now.points, required(stage), stage, updateInstantly, isComplete});
    if (!updateInstantly) onStartAnim.raise();
    runQueue().forget();
}

void SeasonProgressBarController::SetAutoStartFillAnim(bool isOn) {
    automaticallyStartFillAnim = isOn;
    runQueue().forget();
}

Task<> SeasonProgressBarController::runQueue() {
    // A run in progress also picks up fills that are added meanwhile, so a second call can return.
    if (std::exchange(isFilling, true)) co_return;
    bool hasMoved = false;
    while (automaticallyStartFillAnim && !progressFillDataQueue.empty()) {
        const Fill fill = progressFillDataQueue.front();
        progressFillDataQueue.pop_front();
        // A bar that isn't active and enabled is set at once instead of animated.
        const bool isInstant = fill.isInstant || !progressBar->isActiveAndEnabled();
        hasMoved |= !isInstant;
        co_await orCancelled(progressBar
                                 ->setFillAmount(static_cast<float>(fill.to), static_cast<float>(fill.required),
                                                 static_cast<float>(fill.from), isInstant)
                                 .toTask());
        // The component may have gone during the wait, so nothing of it is touched before this
        // check.
        if (!isAlive()) co_return;
        // The last fill within a stage leads to the stage already shown and raises nothing.
        if (currentStageValue < fill.stageAfterwards) onRankUp.raise();
        showStage(fill.stageAfterwards);
        if (fill.completesSeason) progressBar->setProgressText(localized("common.complete-imperative"));
    }
    isFilling = false;
    // Raised only if some fill was animated and none is left; a queue held back by the switch
    // doesn't count as finished.
    if (hasMoved && progressFillDataQueue.empty()) onEndAnim.raise();
}

void SeasonProgressBarController::showStage(int stage) {
    currentStageValue = stage;
    const std::string number = std::to_string(stage);
    currentStageLabel->setText(stageKey.empty() ? number : localized(stageKey, {{"value", number}}));
}
