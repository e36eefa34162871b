/*
 * Turns a player's season entry into list rows and draws each row's rewards. updateSeasonRewards
 * builds the row models through rowsOf and hands them to the adapter; the row classes then receive
 * a model in setData and pass it on to their reward cells. A cell works out its reward from the
 * season's configuration and its look from the player's stage. Claims go up to the parent screen,
 * while questions about the premium side are answered here by a popup. Models hold a copy of the
 * stage, so a change in the entry shows only after updateSeasonRewards runs again.
 */
#include "game/features/season/screens/SeasonRewardsViewController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/season/screens/SeasonPassScreenController.h"
#include "game/features/season/widgets/SeasonPassOffer.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

namespace {

using Entry = RewardSeasonUserData::Entry;

// One row for each stage up to vaultIndex, then at most one more. With vaultIndex 30 and stages 1
// to 50, stages 1 to 30 give a row each. If the premium rewards of 31 and 32 are collected, both
// are skipped, 33 becomes the vault's row and the loop ends. If all of 31 to 50 are collected,
// there is no vault row. A negative vaultIndex means no vault, and every stage gets an ordinary
// row.
std::vector<std::shared_ptr<SimpleBaseModel>> rowsOf(const Entry& entry) {
    std::vector<std::shared_ptr<SimpleBaseModel>> rows;
    for (const Entry::Stage& stage : entry.stages) {
        const bool isInVault = entry.config->vaultIndex >= 0 && stage.stage > entry.config->vaultIndex;
        if (isInVault && stage.collectedPremiumReward) continue;
        const auto row = std::make_shared<SeasonRewardsRowModel>(isInVault ? "ui_pool_season_pass_rewardRow_final"
                                                                           : "ui_pool_season_pass_rewardRow");
        row->season = entry.config;
        row->stageItem = stage;
        // Compares addresses, not values, so the loop must go over the entry's own stages by
        // reference; with a copy no row would ever be current.
        row->isCurrentStage = &stage == entry.getCurrentStage();
        row->canCollectPremiumRewards = entry.boughtSeasonPass;
        rows.push_back(row);
        if (isInVault) break;
    }
    return rows;
}

// Its case, if it has one; else the first thing in it.
std::shared_ptr<IReward> mainRewardOf(const std::string& rewardId) {
    // An id without a reward item ends as an empty list and so as a null reward, which callers
    // must expect.
    const auto item = service<RewardServiceApi>().rewardItemFromRewardId(rewardId);
    const DisplayRewards all = item ? RewardUtil::GetRewards(*item) : DisplayRewards();
    for (const auto& reward : all)
        if (dynamic_cast<const CaseReward*>(reward.get())) return reward;
    return all.empty() ? nullptr : all.front();
}

// Null is allowed: each dynamic_cast of a null pointer yields null, so the name is empty, as it is
// for kinds of reward not listed here.
std::string nameOf(const IReward* reward) {
    if (const auto* const currency = dynamic_cast<const CurrencyReward*>(reward)) return currency->currencyName();
    if (const auto* const bag = dynamic_cast<const CaseReward*>(reward)) return bag->bagName();
    if (const auto* const ball = dynamic_cast<const CueBallItemReward*>(reward)) return ball->cueBallName();
    if (const auto* const table = dynamic_cast<const TableItemReward*>(reward)) return table->tableName();
    return "";
}

}  // namespace

void SeasonRewardsViewController::describe(TypeDescription<SeasonRewardsViewController>& type) {
    using C = SeasonRewardsViewController;
    type.name("SeasonRewardsViewController")
        .base<Component>()
        .field("adapter", &C::adapter, required)
        .field("looks", &C::looks, required);
}

// Clearing the season id when there is no entry makes the next entry count as a new season, so the
// list scrolls again even if the stage index is the same.
void SeasonRewardsViewController::updateSeasonRewards(const Entry* entry) {
    looks->show("empty", !entry);
    if (!entry) return lastSeasonId.clear();
    const auto rows = rowsOf(*entry);
    adapter->data.ResetItems(rows);

    // The index counts the entry's stages, not the rows, and may lie beyond the last row because
    // the vault folds many stages into one.
    const int index = entry->getCurrentStageIndex();
    const bool isNewSeason = std::exchange(lastSeasonId, entry->seasonId) != entry->seasonId;
    // The exchange has to stand left of the &&, so that lastStageIndex is updated for a new season
    // too.
    if (std::exchange(lastStageIndex, index) == index && !isNewSeason) return;
    const int lastRow = static_cast<int>(rows.size()) - 1;
    // Aims one row above the current stage, kept within the list. Index 5 gives row 4, index 0
    // gives row 0, and index 40 with 31 rows gives row 30. With no rows lastRow is -1 and the
    // outer max still yields 0.
    adapter->ScrollTo(std::max(0, std::min(index - 1, lastRow)), false, isNewSeason).done();
}

// ---- one reward ----

void SeasonPassRewardImage::describe(TypeDescription<SeasonPassRewardImage>& type) {
    using C = SeasonPassRewardImage;
    // The same class serves both sides of a row: isPremium is set from outside through this
    // description. rewardDescription is not marked required, hence the test for it in setData.
    type.name("SeasonPassRewardImage")
        .base<Component>()
        .field("isPremium", &C::isPremium)
        .field("looks", &C::looks, required)
        .field("rewardImage", &C::rewardImage, required)
        .field("rewardDescription", &C::rewardDescription)
        .operation("onClaim", &C::onClaim)
        .operation("onInfo", &C::onInfo);
}

// Rows are reused, so every call sets the id, stage, image and looks anew. The id and stage are
// kept for onClaim and explainPremium, which run later without the model.
void SeasonPassRewardImage::setData(const SeasonRewardsRowModel& model) {
    const Entry::Stage& own = model.stageItem;
    seasonId = model.season->id;
    stage = own.stage;
    const auto* const config = model.season->getStage(stage);
    // A stage unknown to the configuration has no reward, which leads to an empty name and the
    // "ahead" look below.
    const auto reward = config ? mainRewardOf(isPremium ? config->premiumRewardId : config->standardRewardId) : nullptr;
    rewardImage->setData(reward);
    if (rewardDescription) rewardDescription->setText(nameOf(reward.get()));

    const bool isLocked = isPremium && !model.canCollectPremiumRewards;
    const bool isCollected = isPremium ? own.collectedPremiumReward : own.collectedStandardReward;
    // The first match wins. A premium reward without the pass is "locked" even if its stage is
    // unlocked or the reward is missing; after that "ahead" goes before "claimed", and "ready" is
    // left for an unlocked, uncollected reward that exists.
    looks->setLook(isLocked ? "locked" : !own.unlocked || !reward ? "ahead" : isCollected ? "claimed" : "ready");
    looks->show("case", dynamic_cast<const CaseReward*>(reward.get()));
}

void SeasonPassRewardImage::onClaim() {
    // The id and stage are copied into the argument, so the claim keeps its target if this cell is
    // given another row meanwhile. The last value is true for the free reward.
    getComponentInParent<SeasonPassScreenController>()->claimStage({seasonId, stage, !isPremium}, rewardImage).forget();
}

Task<> SeasonPassRewardImage::explainPremium() {
    GenericModalData popup{localized("rewardSeason.title.message-unlock-premium"),
                           localized("rewardSeason.message.get-corvane-pass"), true,
                           GenericModalData::EntryMood::Neutral};
    const auto& running = currentUser()->rewardSeason->activeEntry;
    // The purchase button appears only if this cell belongs to the running season and the pass is
    // for sale; for another season the popup merely explains.
    if (running && running->seasonId == seasonId && isSeasonPassForSale())
        popup.addButton("purchase", localized("missions.label.incentive"));
    // No field of this cell is read after the wait, since the cell may show another stage by then.
    if (co_await UIManager::instance()->openGenericPopup(popup) == "purchase") offerSeasonPass();
}

// ---- the rows ----

void SeasonRewardsRow::describe(TypeDescription<SeasonRewardsRow>& type) {
    using C = SeasonRewardsRow;
    type.name("SeasonRewardsRow")
        .base<Component>()
        .field("looks", &C::looks, required)
        .field("stageIndex", &C::stageIndex, required)
        .field("standardReward", &C::standardReward, required)
        .field("premiumReward", &C::premiumReward, required);
}

void SeasonRewardsRow::setData(LazyGeneralItemModel& model) {
    // The cast to a reference throws std::bad_cast for any other model, so lists that use this row
    // must be filled with SeasonRewardsRowModel.
    const auto& row = dynamic_cast<SeasonRewardsRowModel&>(model);
    stageIndex->setText(std::to_string(row.stageItem.stage));
    // "current" goes before "unlocked", so the player's stage stands out whether or not it is
    // unlocked.
    looks->setLook(row.isCurrentStage ? "current" : row.stageItem.unlocked ? "unlocked" : "locked");
    standardReward->setData(row);
    premiumReward->setData(row);
}

void SeasonRewardsVaultRow::describe(TypeDescription<SeasonRewardsVaultRow>& type) {
    using C = SeasonRewardsVaultRow;
    type.name("SeasonRewardsVaultRow")
        .base<Component>()
        .field("caption", &C::caption, required)
        .field("premiumReward", &C::premiumReward, required)
        .operation("onVaultInstructions", &C::onVaultInstructions);
}

void SeasonRewardsVaultRow::setData(LazyGeneralItemModel& model) {
    const auto& row = dynamic_cast<SeasonRewardsRowModel&>(model);
    // With the pass, the vault counts as open already when its stage is the current one, before
    // that stage is unlocked.
    const bool isOpen = row.canCollectPremiumRewards && (row.stageItem.unlocked || row.isCurrentStage);
    // Open, the caption names the row's own stage; closed, the last stage before the vault. With
    // vaultIndex 30, a row for 33 and a last stage of 50, rank is 33 or 30, and val is 50 both
    // times. The season's configuration must have at least one stage for back().
    caption->setText(localized(isOpen ? "vault.open" : "vault.closed",
                               {{"rank", std::to_string(isOpen ? row.stageItem.stage : row.season->vaultIndex)},
                                {"val", std::to_string(row.season->stages.back().stage)}}));
    premiumReward->setData(row);
}

void SeasonRewardsVaultRow::onVaultInstructions() {
    GenericModalData popup{localized("vault.instructions-vault-title"), localized("vault.instructions-vault-body"),
                           true, GenericModalData::EntryMood::Neutral};
    popup.headline = localized("vault.instructions-vault-headline");
    popup.imageResourcePath = "art/piles/coins-5";
    UIManager::instance()->openGenericPopup(popup);
}
