/*
 * Fills the challenge modal from one player entry and sells the multiplier refill. The entry given
 * at load and each later active entry from the update event go through the same setData, which
 * hands them on to the bar, the shots, the stages, the timer and the multiplier. The modal keeps a
 * copy of the shown entry: the next setData compares multiplier indexes with it, and buyRefill
 * takes its price from it. The purchase redraws nothing itself, so the display changes only
 * through setData.
 */
#include "game/features/h2hchallenge/screens/H2HChallengeModalController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/h2hchallenge/api/TemplatePaths.h"
#include "game/features/h2hchallenge/widgets/H2HChallengePointMultiplierController.h"
#include "game/features/h2hchallenge/widgets/H2HChallengeProgressController.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/rewards/widgets/StageRewards.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/features/store/widgets/PurchaseErrors.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/text/Timers.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/ProfilePicController.h"

namespace {

using Entry = H2HChallengeUserData::Entry;
using Modal = H2HChallengeModalController;
using Objectives = H2HChallengeObjectiveController;
using Row = H2HChallengeRewardItemController;
using Stages = H2HChallengeRewardController;

// Looks the item up by amount alone; the currency plays no part. The result may be null.
std::shared_ptr<StoreItemDefn> tokenFor(const CurrencyPrice& price) {
    return h2hChallengeService().getH2HChallengeMultiplierResetStoreItem(price.price);
}

// The shared pointer is a temporary that lives until the whole expression is done, so the raw
// pointer stays valid during the call.
std::string getCurrencyPrice(const CurrencyPrice& price) {
    return StoreUIUtil::getCurrencyText(price, tokenFor(price).get());
}

// If the multiplier lifts 10 points to 15, the 10 is struck through in smaller type and the 15
// follows. If it lifts nothing, the plain number stands alone.
std::string worthText(int points, float multiplier) {
    const int multiplied = H2HChallenge::multiplied(points, multiplier);
    const std::string plain = localizedNumber(points);
    return (multiplied > points ? "<s><size=80%>" + plain + "</size></s> " + localizedNumber(multiplied) : plain) +
           " <sprite=18>";
}

}  // namespace

// ---- the objectives ----

void H2HChallengeObjectiveController::describe(TypeDescription<H2HChallengeObjectiveController>& type) {
    type.name("H2HChallengeObjectiveController")
        .base<Component>()
        .field("objectiveTemplate", &Objectives::objectiveTemplate, required);
}

// Needs an entry with its config attached, which the modal ensures by checking the cohort first.
// The rows are rebuilt on each call, since both the worth and the multiplier may have changed; the
// old ones are taken out of the list before they are destroyed. The order of the pairs below is
// the order on screen.
void H2HChallengeObjectiveController::setData(const Entry& entry) {
    for (const Ref<Object>& old : std::exchange(objectives, {})) destroy(old.get());
    const H2HChallenge::H2HChallengePoints& worth = entry.config->h2hChallengePoints;
    for (const auto& [kind, points] : {std::pair{"carom", worth.caromShot},
                                       {"combo", worth.comboShot},
                                       {"bank", worth.bankShot},
                                       {"kick", worth.kickShot},
                                       {"8ball", worth.eightBallSunk},
                                       {"straight", worth.straightShot}}) {
        // A kind of shot that earns nothing gets no row.
        if (points < 1) continue;
        Object& row = *objectives.emplace_back(instantiate(objectiveTemplate, &object()));
        // Texts are found by position, so the template must keep the name before the points; a
        // missing one makes at() throw.
        const auto texts = row.getComponentsInChildren<Text>();
        texts.at(0)->setText(localized(std::string("h2hChallenge.objective-") + kind));
        texts.at(1)->setText(worthText(points, entry.multiplier().value_or(1)));
    }
}

// ---- the stages ----

void H2HChallengeRewardItemController::describe(TypeDescription<H2HChallengeRewardItemController>& type) {
    type.name("H2HChallengeRewardItemController")
        .base<Component>()
        .field("looks", &Row::looks, required)
        .field("pointsText", &Row::pointsText, required)
        .field("profilePic", &Row::profilePic, required)
        .field("rewardImages", &Row::rewardImages, required);
}

// The stage must come from this entry's own config, because the current one is recognised by its
// address and not by its id.
void H2HChallengeRewardItemController::setData(const Entry& entry, const H2HChallengeStage& stage) {
    const bool isCurrent = &stage == entry.stage(), isReached = stage.pointsRequired <= entry.points;
    // Being current is tested first, so a stage in play is never drawn as completed or locked.
    // With 50 points, a stage at 30 is completed, and one at 80 is locked unless it is the one in
    // play.
    looks->setLook(isCurrent ? "current" : isReached ? "completed" : "locked");
    pointsText->setText(localized("h2hChallenge.points", {{"points", localizedNumber(stage.pointsRequired)}}));
    StageRewards::show(rewardImages, StageRewards::of(stage.reward, stage.rewardIds), MAXIMUM_REWARDS_DISPLAYED);
    // A reward counts as claimed once its stage is reached and its id is no longer among those
    // available. A reached stage that still waits for its claim therefore shows no mark.
    for (const auto& image : rewardImages)
        image->getComponent<Looks>()->show("claimed", isReached && !holds(entry.rewardsAvailable, stage.stageId));
    if (isCurrent) profilePic->setUserAndImage(currentUser()->id).done();
}

void H2HChallengeRewardController::describe(TypeDescription<H2HChallengeRewardController>& type) {
    type.name("H2HChallengeRewardController")
        .base<Component>()
        .field("list", &Stages::list, required)
        .field("content", &Stages::content, required)
        .field("rowTemplate", &Stages::rowTemplate, required);
}

// Rows are reused between updates and only ever added. After five stages, an entry with three
// leaves the last two rows inactive, ready for a longer list.
void H2HChallengeRewardController::setData(const Entry& entry) {
    const auto stages = entry.stages();
    // Must be read before the loop below adds rows. Later updates then leave the list where the
    // player has scrolled it.
    const bool isFirstFill = rows.empty();
    while (rows.size() < stages.size()) rows.emplace_back(instantiate(rowTemplate, content.get())->getComponent<Row>());
    for (std::size_t i = 0; i < rows.size(); ++i) {
        rows[i]->object().setActive(i < stages.size());
        // Reads the stages from the back: row 0 shows the last stage and the bottom row the first.
        if (i < stages.size()) rows[i]->setData(entry, *stages.rbegin()[i]);
    }
    // Nothing to scroll to when no stage is in play, and with fewer than two stages the division
    // below would be by zero.
    if (!isFirstFill || !entry.stage() || stages.size() < 2) return;
    // The first stage gives 0, the bottom, and the last gives 1, the top. With five stages, the
    // one at index 2 gives 2 / 4 = 0.5.
    const float height =
        static_cast<float>(*entry.getStageIndex(entry.stage())) / static_cast<float>(stages.size() - 1);
    delayedCall(*this, 0.05f,
                [this, height] { list->setVerticalNormalizedPosition(height); });  // once they are laid out
}

// ---- the modal ----

void H2HChallengeModalController::describe(TypeDescription<H2HChallengeModalController>& type) {
    type.name("H2HChallengeModalController")
        .base<UIScreen>()
        .field("h2HChallengeProgress", &Modal::h2HChallengeProgress, required)
        .field("h2hChallengeObjective", &Modal::h2hChallengeObjective, required)
        .field("h2hMultiplier", &Modal::h2hMultiplier, required)
        .field("h2HChallengeRewards", &Modal::h2HChallengeRewards, required)
        .field("h2hChallengeTimer", &Modal::h2hChallengeTimer, required)
        .field("refillButton", &Modal::refillButton, required)
        .field("refillButtonText", &Modal::refillButtonText, required)
        .operation("onPurchaseRefill", &Modal::onPurchaseRefill)
        .operation("onInfo", &Modal::onInfo)
        .operation("onInfoButtonIfNoProgress", &Modal::onInfoButtonIfNoProgress);
}

void H2HChallengeModalController::afterLoad() {
    UIScreen::afterLoad();
    setData(loadData<Entry>());
    // The event is published for finished challenges too. Without an active entry the modal keeps
    // showing what it had.
    subscribe<UserH2HChallengeDataUpdatedEvent>([this](const auto& event) {
        if (event.H2HChallenge->activeEntry) setData(*event.H2HChallenge->activeEntry);
    });
}

// An entry without a cohort is ignored as a whole, which lets the code below use config without
// checking it.
void H2HChallengeModalController::setData(const Entry& entry) {
    if (!entry.cohort()) return;
    // Swaps in the new entry and keeps the old one, which is empty on the first call.
    const auto before = std::exchange(userH2HChallenge, entry);
    h2HChallengeProgress->init(entry, entry.points);
    h2hChallengeObjective->setData(entry);
    h2HChallengeRewards->setData(entry);
    h2hChallengeTimer->setData(entry.config->endTime,
                               [](Duration left) { return TimeUtilFormatter::timeRemainingFormatHMS(left); });
    const bool canRefill = isRefillOffered(entry);
    refillButton->object().setActive(canRefill);
    if (canRefill)
        refillButtonText->setText(localized("h2hChallenge.multiplier-reset-button") + " " +
                                  getCurrencyPrice(*entry.resetMultiplierCurrencyPrice()));
    // A changed index on an open modal goes to updateUI, and the return keeps setData from
    // resetting the multiplier in the same pass. The first fill and updates with an unchanged
    // index take the path below.
    if (before && before->multiplierIndex != entry.multiplierIndex)
        return h2hMultiplier->updateUI(entry.multiplierIndex);
    h2hMultiplier->setData(entry);
    if (canRefill) h2hMultiplier->startRefillAnimationLoop();
}

// The price is copied at the start, so an update that arrives during the question cannot change
// what is asked for and paid. The button stays disabled throughout to prevent a second purchase.
Task<> H2HChallengeModalController::buyRefill() {
    const auto price = userH2HChallenge ? userH2HChallenge->resetMultiplierCurrencyPrice() : std::nullopt;
    if (!price) co_return;
    refillButton->setInteractable(false);
    const PlayerQuestion question{
        "h2hChallenge.refill-title",
        localized("confirmation.purchase-body",
                  {{"item", localized("h2hChallenge.multiplier-reset")}, {"cost", getCurrencyPrice(*price)}}),
        "common.purchase", "common.cancel"};
    // Real money skips the question; the other currencies ask first.
    const bool isWanted = price->currency == CurrencyType::RealMoney || co_await askPlayer(question);
    // The modal may have closed during the question, and then no payment is started. Once the
    // payment has succeeded the reset is sent without another such check, because the player has
    // already paid.
    if (isWanted && isAlive() && co_await securePayment(*price, tokenFor(*price))) {
        try {
            co_await h2hChallengeService().resetH2HChallengeMultiplierCommand();
        } catch (const Exception&) {
            showPurchaseError(std::current_exception());
        }
    }
    // Checked again because the waits above can outlast the modal and its button.
    if (isAlive()) refillButton->setInteractable(true);
}

void H2HChallengeModalController::onInfo() { openModal(TemplatePaths::H2HChallengeInfoModal); }
void H2HChallengeModalController::onInfoButtonIfNoProgress() {
    if (userH2HChallenge && userH2HChallenge->points < 1) onInfo();
}
