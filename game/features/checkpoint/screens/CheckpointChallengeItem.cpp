/*
 * Splits a run's wins into stages, draws one stage as it stood, plays it to where it stands now
 * and claims its reward. between() builds the models, setData() stores one and draws its start,
 * and startAnimation() moves the bar, redraws and claims. The model holds both ends of the
 * movement, but what is available or collected is read from the service at each redraw, so that
 * the one after a claim can show its result. The last class flashes a word and ends its task after
 * hiding it.
 */
#include "game/features/checkpoint/screens/CheckpointChallengeItem.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/checkpoint/widgets/CheckpointChallengeWidgets.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/rewards/widgets/StageRewards.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/lists/TweenSlider.h"
#include "game/ui/widgets/ProfilePicController.h"

using Item = CheckpointChallengeItem;
using Model = CheckpointChallengeItemModel;
using Flash = CheckpointChallengeAnimController;
using enum CheckpointChallengeItemState;

// A stage that is reached but not claimed starts with a full bar, so that its animation claims it.
std::vector<Model> CheckpointChallengeItemModel::between(int startingWins, const UserCheckpointChallenge& run) {
    std::vector<Model> models;
    // gamesRequired counts from the bottom of the ladder, so the stage before is taken off to get
    // the wins within this one. With stages at 3 and 5 and wins going from 2 to 4, the first goes
    // from 2 to 3 of 3, and the second, 2 wide, from 0 to 1 and from LOCKED to IN_PROGRESS.
    for (int below = 0; const auto& [id, stage] : run.orderedStages()) {
        const int width = stage->gamesRequired - below, start = startingWins - below, end = run.wins - below;
        const bool wasDone = start >= width && holds(run.rewardsCollected, id);
        // Exactly 0 within a stage already counts as IN_PROGRESS: at 3 wins in that ladder the
        // second stage is open with an empty bar. Only a negative count is LOCKED.
        models.push_back({.checkpointChallengeId = run.checkpointChallengeId,
                          .checkpointCohortId = run.checkpointCohort()->cohortId,
                          .checkpointStageId = id,
                          .checkPoint = static_cast<int>(models.size()) + 1,
                          .startingProgress = std::max(std::min(start, width), 0),
                          .endingProgress = std::max(std::min(end, width), 0),
                          .maxProgress = width,
                          .startingState = wasDone      ? COMPLETED
                                           : start >= 0 ? IN_PROGRESS
                                                        : LOCKED,
                          .endingState = end >= width ? COMPLETED
                                         : end >= 0   ? IN_PROGRESS
                                                      : LOCKED,
                          .reward = stage->reward,
                          .rewardIds = stage->rewardIds,
                          .resetProgressTimeout = run.resetProgressTimeout});
        below = stage->gamesRequired;
    }
    return models;
}

void CheckpointChallengeItem::describe(TypeDescription<CheckpointChallengeItem>& type) {
    type.name("CheckpointChallengeItem")
        .base<Component>()
        .field("looks", &Item::looks, required)
        .field("checkPoint", &Item::checkPoint, required)
        .field("status", &Item::status, required)
        .field("resetProgressTimeLabel", &Item::resetProgressTimeLabel, required)
        .field("progressBar", &Item::progressBar, required)
        .field("profilePicController", &Item::profilePicController)
        .field("rewardImages", &Item::rewardImages, required);
}

void CheckpointChallengeItem::setData(Model model) {
    // Stored before anything is drawn, since setState() and updateBuyBackTime() read itemData.
    itemData = std::move(model);
    checkPoint->setText(localized("checkpoint.number", {{"number", localizedNumber(itemData.checkPoint)}}));
    StageRewards::show(rewardImages, StageRewards::of(itemData.reward, itemData.rewardIds), MAXIMUM_REWARDS_DISPLAYED);
    if (profilePicController) profilePicController->setUserAndImage(currentUser()->id).done();
    setState(itemData.startingState, itemData.startingProgress);
    updateBuyBackTime();
}

void CheckpointChallengeItem::setState(CheckpointChallengeItemState state, int progress) {
    // COMPLETED alone doesn't mean claimed: the stage must also be among the collected ones, or
    // the text stays at "reached".
    const bool isClaimed = state == COMPLETED && lists(&UserCheckpointChallenge::rewardsCollected);
    const int missing = itemData.maxProgress - progress;
    looks->setLook(state == LOCKED ? "locked" : state == COMPLETED ? "completed" : "current");
    looks->show("warning", state == IN_PROGRESS && itemData.resetProgressTimeout);
    for (const auto& image : rewardImages)
        if (Looks* const cell = image->getComponent<Looks>()) cell->show("claimed", isClaimed);
    // The order matters: a locked stage has no text whatever it lacks, and a claimed one also has
    // nothing missing, so it must be tested before "reached".
    status->setText(state == LOCKED ? ""
                    : isClaimed     ? localized("checkpoint.claimed")
                    : missing == 0  ? localized("checkpoint.reached")
                                    : winsToGoText(missing));
    progressBar->setFillAmount(progress, itemData.maxProgress, progress, true).done();
}

// The caller picks the list by a pointer to member, so one lookup serves both collected and
// available rewards. A run that the service no longer has counts as not listed.
bool CheckpointChallengeItem::lists(std::vector<std::string> UserCheckpointChallenge::* stageIds) const {
    const auto run = checkpointService().getUserCheckpointChallenge(itemData.checkpointChallengeId);
    return run && holds((*run).*stageIds, itemData.checkpointStageId);
}

// Without a deadline the label keeps its text. The remaining time is worked out at the call, so it
// has to be called again for the clock to move.
void CheckpointChallengeItem::updateBuyBackTime() {
    if (const auto& deadline = itemData.resetProgressTimeout)
        resetProgressTimeLabel->setText(TimeUtilFormatter::timeRemainingFormatHMS(*deadline - TimeUtil::gameTimeNow()));
}

Task<> CheckpointChallengeItem::startAnimation() {
    // A copy, because setData() can replace itemData while this waits.
    const Model model = itemData;
    // The bar has nothing to play for a stage that was already completed or is still locked. One
    // that opens now is drawn as current first, and rests half a second before it fills.
    if (model.startingState != COMPLETED && model.endingState != LOCKED) {
        setState(IN_PROGRESS, model.startingProgress);
        if (model.startingState == LOCKED) co_await seconds(0.5f, TimeKind::unscaled, lifeToken());
        co_await progressBar->setFillAmount(model.endingProgress, model.maxProgress, model.startingProgress);
        // The component can go while the bar moves, and setState() would then touch its parts.
        if (!isAlive()) co_return;
    }
    setState(model.endingState, model.endingProgress);
    // The service decides whether there is something to claim, so a stage that has been claimed
    // meanwhile stops here.
    if (model.endingState != COMPLETED || !lists(&UserCheckpointChallenge::rewardsAvailable)) co_return;
    co_await seconds(1, TimeKind::unscaled, lifeToken());
    co_await claim();
    // Drawn a second time for the claimed marks. After a failed claim the stage isn't among the
    // collected ones, and still says "reached".
    if (isAlive()) setState(COMPLETED, model.endingProgress);
}

Task<> CheckpointChallengeItem::claim() {
    // Lives as long as the coroutine's frame, so it ends after the award has played and also when
    // the claim throws.
    const CurrencyBarPause pause;
    const std::string id = itemData.checkpointChallengeId;
    try {
        const CheckpointChallengeReward won = co_await checkpointService().claimCheckpointChallengeItemReward(
            id, itemData.checkpointCohortId, itemData.checkpointStageId);
        // The claim is made even if the component goes meanwhile; only the award needs its images.
        if (isAlive())
            co_await StageRewards::playAward(rewardImages, won.rewardedItem, {won.rewardedBagItems, "side_event", id});
    } catch (const Exception&) {
        // The next visit claims it.
    }
}

void CheckpointChallengeAnimController::describe(TypeDescription<CheckpointChallengeAnimController>& type) {
    type.name("CheckpointChallengeAnimController")
        .base<Component>()
        .field("animText", &Flash::animText, required)
        .field("onSuccessEvent", &Flash::onSuccessEvent)
        .field("onHeartIncreaseEvent", &Flash::onHeartIncreaseEvent)
        .field("onHeartDecreaseEvent", &Flash::onHeartDecreaseEvent)
        .field("onShow", &Flash::onShow)
        .field("onHide", &Flash::onHide);
}

Task<> CheckpointChallengeAnimController::play(CheckpointChallengeAnimationState state) {
    // Both arrays are indexed by the enum's value, so their order must follow its own:
    // HEART_INCREASE is 1, and takes "checkpoint.lives-acquired" and onHeartIncreaseEvent.
    static constexpr const char* keys[] = {"checkpoint.success", "checkpoint.lives-acquired", "checkpoint.failed"};
    Event<>* const events[] = {&onSuccessEvent, &onHeartIncreaseEvent, &onHeartDecreaseEvent};
    animText->setText(localized(keys[static_cast<int>(state)]));
    events[static_cast<int>(state)]->raise();
    onShow.raise();
    co_await seconds(2, TimeKind::unscaled, lifeToken());
    onHide.raise();
    // Time for the word to go after onHide, so a caller that awaits this carries on about 2.3
    // seconds after the start.
    co_await seconds(0.3f, TimeKind::unscaled, lifeToken());
}
