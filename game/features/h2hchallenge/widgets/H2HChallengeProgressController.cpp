/*
 * Draws the bar for one stage and counts new points through as many stages as they reach. init
 * sets the entry and the points that everything else reads, and picks between the running and the
 * completed look. startAnimation then fills the bar to the stage's end, claims its reward, and
 * calls init again for the next stage until the entry's points are reached. Only then are the
 * points saved as seen.
 */
#include "game/features/h2hchallenge/widgets/H2HChallengeProgressController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/rewards/widgets/StageRewards.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/ui/framework/lists/TweenSlider.h"

using Bar = H2HChallengeProgressController;

H2HChallengeServiceApi& h2hChallengeService() { return service<H2HChallengeServiceApi>(); }

void H2HChallengeProgressController::describe(TypeDescription<H2HChallengeProgressController>& type) {
    type.name("H2HChallengeProgressController")
        .base<Component>()
        .field("progressBar", &Bar::progressBar, required)
        .field("rewardImages", &Bar::rewardImages)
        .field("onInProgress", &Bar::onInProgress)
        .field("onComplete", &Bar::onComplete);
}

void H2HChallengeProgressController::init(H2HChallengeUserData::Entry entry, int points) {
    currentEntry = std::move(entry);
    currentPoints = points;
    // No stage for these points means that all are passed: the prizes are cleared and the bar is
    // filled 1 of 1.
    if (const H2HChallengeStage* const stage = currentEntry.getStage(points)) {
        onInProgress.raise();
        showRewards(rewardImages, StageRewards::of(stage->reward, stage->rewardIds));
        fill(*stage, points).done();
    } else {
        showRewards(rewardImages, {});
        progressBar->setFillAmount(1, 1, 1, true).done();
        progressBar->setProgressText(localized("h2hChallenge.complete"));
        onComplete.raise();
    }
}

// The bar counts from the end of the stage below. With stages at 100 and 250, going from 120 to
// 200 passes 100 of 150, starting at 20.
Promise<> H2HChallengeProgressController::fill(const H2HChallengeStage& stage, int endingPoints) {
    const H2HChallengeStage* const below = currentEntry.getPreviousStage(&stage);
    const int base = below ? below->pointsRequired : 0;
    return progressBar->setFillAmount(endingPoints - base, stage.pointsRequired - base, currentPoints - base,
                                      endingPoints == currentPoints);
}

Task<> H2HChallengeProgressController::startAnimation() {
    const H2HChallengeUserData::Entry entry = currentEntry;  // it keeps the stages alive
    // Each round ends in init, which moves currentPoints up to the target. From 80 to 300, with
    // stages at 100 and 250, the targets are 100, 250 and 300.
    while (currentPoints < entry.points) {
        const H2HChallengeStage* const stage = entry.getStage(currentPoints);
        const int target = stage ? std::min(entry.points, stage->pointsRequired) : entry.points;
        if (stage) co_await fill(*stage, target);
        // The component may have gone while the bar was filling, hence isAlive before the claim.
        if (stage && isAlive() && holds(entry.rewardsAvailable, stage->stageId)) co_await claim(stage->stageId);
        co_await seconds(0.2f, TimeKind::unscaled, lifeToken());
        init(entry, target);
    }
    // Reached only when the count has run to its end, so an interrupted one isn't noted as seen.
    updateLastSeenH2HPoints();
}

Task<> H2HChallengeProgressController::claim(std::string stageId) {
    const CurrencyBarPause pause;
    // Copied before the wait, since init can replace currentEntry during it.
    const std::string id = currentEntry.h2hChallengeId;
    try {
        const H2HChallengeReward won = co_await h2hChallengeService().claimH2HChallengeItemReward(id, stageId);
        if (isAlive())
            co_await StageRewards::playAward(rewardImages, won.rewardedItem, {won.rewardedBagItems, "grandprix", id});
    } catch (const Exception&) {
        // The next visit claims it.
    }
}

// Another challenge's id replaces the note even if its points are lower. An unchanged note isn't
// saved again.
void H2HChallengeProgressController::updateLastSeenH2HPoints() {
    auto& seen = editableClientSettings().lastSeenH2HChallengePoints;
    if (seen && seen->h2hChallengeId == currentEntry.h2hChallengeId && seen->points == currentPoints) return;
    seen = {currentEntry.h2hChallengeId, currentPoints};
    saveClientSettings();
}
