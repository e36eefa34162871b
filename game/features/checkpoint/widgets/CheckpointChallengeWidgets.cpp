/*
 * Shows the running challenges as tiles, shows the prize of the current checkpoint, and hands out
 * rewards left over. CheckpointChallengeWidgets gathers and sorts the runs, then gives each tile a
 * run or turns it off; this happens on load and whenever the runs or the cue school change, while
 * the periodic ping just moves the timers. A tile compares its live run with the saved copy of
 * what the player last saw, and from the two picks the state event to raise.
 */
#include "game/features/checkpoint/widgets/CheckpointChallengeWidgets.h"

#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/checkpoint/api/CheckpointLoadData.h"
#include "game/features/checkpoint/api/TemplatePaths.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/rewards/widgets/StageRewards.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/WebImage.h"

using Widget = CheckpointChallengeWidget;

CheckpointChallengeServiceApi& checkpointService() { return service<CheckpointChallengeServiceApi>(); }

// Exactly 1 takes the singular text; 0 and all other numbers take the plural.
std::string winsToGoText(int wins) {
    return localized(wins == 1 ? "checkpoint.win-to-go" : "checkpoint.wins-to-go", {{"wins", localizedNumber(wins)}});
}

void CheckpointChallengeWidget::describe(TypeDescription<CheckpointChallengeWidget>& type) {
    type.name("CheckpointChallengeWidget")
        .base<Component>()
        .field("timerField", &Widget::timerField, required)
        .field("progressBar", &Widget::progressBar, required)
        .field("eventIcon", &Widget::eventIcon, required)
        .field("stateOff", &Widget::stateOff)
        .field("stateOn", &Widget::stateOn)
        .field("stateOnWithPip", &Widget::stateOnWithPip)
        .field("stateComplete", &Widget::stateComplete)
        .operation("handleOnOpenCheckpointChallengeScreen", &Widget::handleOnOpenCheckpointChallengeScreen);
}

void CheckpointChallengeWidget::setData(UserCheckpointChallenge checkpointChallenge) {
    data = std::move(checkpointChallenge);
    // The saved copy is read anew with each update. It has to be in place before state() and
    // setTimer(), as both depend on it.
    const auto saved = checkpointService().getCheckpointChallengeSaveData(data->checkpointChallengeId);
    lastSeen = saved ? saved->userCheckpointChallenge : std::nullopt;
    state().raise();
    setTimer();
    progressBar->setValue(static_cast<float>(data->getPercentageComplete()));
    // Refreshes come often, so the image is requested only when the address isn't empty and
    // differs from the one shown. A failed load is ignored.
    if (const std::string url = data->iconImageUrl(); !url.empty() && !eventIcon->isFor(url))
        eventIcon->setImageUrl(url).fail(*this, [] {});
}

// With data gone, later pings leave the timer alone and a tap opens nothing.
void CheckpointChallengeWidget::Off() {
    data.reset();
    stateOff.raise();
}

// Needs data. The order matters: a run never seen gets the pip before lastSeen is read. Completion
// is judged by what the player last saw, so a run that has completed since then doesn't go
// straight to stateComplete but falls through to the checks for news.
Event<>& CheckpointChallengeWidget::state() {
    if (!lastSeen) return stateOnWithPip;
    if (lastSeen->isChallengeComplete(TimeUtil::gameTimeNow())) return stateComplete;
    // A life counts as new if one was being refilled at the last look and there are more now: 1
    // then and 2 now raises the pip.
    const bool hasNewLife = lastSeen->refreshLifeTimeEnd() && lastSeen->lives < data->lives;
    return !data->rewardsAvailable.empty() || data->resetProgressTimeout || hasNewLife ? stateOnWithPip : stateOn;
}

void CheckpointChallengeWidget::setTimer() {
    if (!data) return;
    const Instant now = TimeUtil::gameTimeNow();
    const CheckpointCohort* const cohort = data->checkpointCohort();
    // Even a run last seen as complete keeps its countdown while its cohort has a reset price.
    const bool isOverForGood =
        lastSeen && lastSeen->isChallengeComplete(now) && !(cohort && cohort->resetCurrencyPrice);
    // Without an expiration time this is now minus now, so zero time is shown.
    timerField->setText(isOverForGood
                            ? localized("common.completed")
                            : TimeUtilFormatter::timeRemainingFormatHMS(data->expirationTime.value_or(now) - now));
}

void CheckpointChallengeWidget::handleOnOpenCheckpointChallengeScreen() {
    if (data) openScreen(TemplatePaths::CheckpointChallenge, CheckpointChallengeLoadData{*data});
}

void CheckpointChallengeWidgets::describe(TypeDescription<CheckpointChallengeWidgets>& type) {
    type.name("CheckpointChallengeWidgets").base<UIView>().field("widgets", &CheckpointChallengeWidgets::widgets);
}

void CheckpointChallengeWidgets::afterLoad() {
    UIView::afterLoad();
    refresh();
    subscribe<UserCheckpointChallengeDataUpdatedEvent>([this](const auto&) { refresh(); });
    subscribe<CueSchoolUpdatedEvent>([this](const auto&) { refresh(); });
    // The ping touches the timers alone. A full refresh would read the saved data and raise the
    // state events again each time.
    subscribe<PeriodicPingEvent>([this](const auto&) {
        for (const auto& widget : widgets) widget->setTimer();
    });
}

void CheckpointChallengeWidgets::refresh() {
    std::vector<UserCheckpointChallenge> runs;
    // Until the cue school is complete and claimed the list stays empty, which turns all tiles off
    // below. Runs not yet linked to a config are left out.
    if (service<CueSchoolServiceApi>().isCueSchoolCompleteAndClaimed())
        for (const auto& [id, run] : currentUser()->checkpointChallenges->activeCheckpointChallenges)
            if (run.config) runs.push_back(run);
    // Runs that end at the same time keep the order of the map, so tiles don't swap places between
    // refreshes. A run without an expiration time sorts first.
    std::ranges::stable_sort(runs, {}, &UserCheckpointChallenge::expirationTime);
    // With three tiles and one run, the first tile shows it and the other two go off; with four
    // runs, the last gets no tile.
    for (std::size_t i = 0; i < widgets.size(); ++i) i < runs.size() ? widgets[i]->setData(runs[i]) : widgets[i]->Off();
}

void CheckpointPrize::describe(TypeDescription<CheckpointPrize>& type) {
    type.name("CheckpointPrize")
        .base<Component>()
        .field("checkPoint", &CheckpointPrize::checkPoint, required)
        .field("status", &CheckpointPrize::status, required)
        .field("rewardImages", &CheckpointPrize::rewardImages, required);
}

void CheckpointPrize::show(const UserCheckpointChallenge& run) {
    constexpr std::size_t mostRewards = 4;
    int number = 0;
    for (const auto& [id, stage] : run.orderedStages()) {
        // Counted before the test, so the first stage is number 1.
        ++number;
        // Compares addresses, so two stages with equal contents aren't mixed up. If no stage
        // matches, the texts and images stay as they were.
        if (stage != run.checkpointStage()) continue;
        checkPoint->setText(localized("checkpoint.number", {{"number", localizedNumber(number)}}));
        // With 5 games required and 3 wins, the text says that 2 are left.
        status->setText(winsToGoText(stage->gamesRequired - run.wins));
        StageRewards::show(rewardImages, StageRewards::of(stage->reward, stage->rewardIds), mostRewards);
    }
}

Promise<> CheckpointChallengeRewardsProcessor::processRewards() {
    const auto grants = checkpointService().getCheckpointChallengeGrants();
    StageRewards::handOutLeftovers({grants.begin(), grants.end()}, "common.checkpoint-challenge", "side-event")
        .forget();
    return Promise<>::resolved();
}
