/*
 * Turns a reward of any supported kind into events for picture, text and spinner. `setData` picks
 * the branch by the reward's type: currencies and cases bring their picture along and go to
 * `show`, while balls, cues and tables go through `showItem`, which loads one. Both share
 * `shownItemId`, by which a picture that arrives late is recognised and dropped. The reward is
 * kept, so that a press can open its details.
 */
#include "game/features/rewards/widgets/GlobalRewardImage.h"

#include "engine/base/Log.h"
#include "engine/graphics/Sprite.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/rewards/api/IReward.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/widgets/RewardItemController.h"
#include "game/online/models/TableItem.h"
#include "game/ui/widgets/ItemLoaders.h"

namespace {

// A table that one shard unlocks is given whole.
std::string textOf(const TableItemReward& reward) {
    const auto table = reward.tableItem();
    // A table that needs two or more shards shows the number of shards in the pack, and so does
    // one whose data is not found.
    return table && table->shardsToUnlock < 2 ? table->getName() : "x" + toBigRounded(reward.tablePack.count);
}

}  // namespace

void GlobalRewardImage::describe(TypeDescription<GlobalRewardImage>& type) {
    type.name("GlobalRewardImage")
        .base<Component>()
        .field("namesCases", &GlobalRewardImage::namesCases)
        .field("onLoading", &GlobalRewardImage::onLoading)
        .field("onSetSprite", &GlobalRewardImage::onSetSprite)
        .field("onSetText", &GlobalRewardImage::onSetText)
        .operation("handleOnItemPressed", &GlobalRewardImage::handleOnItemPressed);
}

void GlobalRewardImage::setData(std::shared_ptr<IReward> value) {
    object().setActive(value != nullptr);
    // The last reward stays stored when null comes in; only the object is switched off.
    if (!value) return;
    currentSelectedReward = value;
    if (const auto* const currency = dynamic_cast<CurrencyReward*>(value.get()))
        show(currency->currencyImage(), localizedNumber(currency->amount));
    else if (const auto* const bag = dynamic_cast<CaseReward*>(value.get()))
        show(bag->bagImage(), namesCases ? bag->bagName() : "");
    else if (const auto* const ball = dynamic_cast<CueBallItemReward*>(value.get()))
        showItem(ball->cueBallPack.cueBall, PoolUIUtil::loadCueBallSprite, localizedNumber(ball->cueBallPack.count));
    else if (const auto* const cue = dynamic_cast<CueItemReward*>(value.get()))
        showItem(cue->cuePack.cue, PoolUIUtil::loadCueSprite, localizedNumber(cue->cuePack.count));
    else if (const auto* const table = dynamic_cast<TableItemReward*>(value.get()))
        showItem(table->tablePack.table, PoolUIUtil::loadTableSprite, textOf(*table));
    else
        logError("Reward type not supported = " + value->id);
}

void GlobalRewardImage::handleOnItemPressed() {
    // Cues have no branch here, so pressing one opens nothing. The same holds before the first
    // reward is set, as a cast of null gives null.
    const IReward* const reward = currentSelectedReward.get();
    if (const auto* const currency = dynamic_cast<const CurrencyReward*>(reward)) {
        RewardItemController::onCurrencyClicked(currency->currencyType, currency->amount);
    } else if (const auto* const ball = dynamic_cast<const CueBallItemReward*>(reward)) {
        RewardItemController::onCueBallClicked(ball->cueBallPack.cueBall);
    } else if (const auto* const table = dynamic_cast<const TableItemReward*>(reward)) {
        RewardItemController::onTableClicked(table->tablePack.table, table->tablePack.count);
    } else if (const auto* const bag = dynamic_cast<const CaseReward*>(reward)) {
        const int tour = service<RewardServiceApi>().getTourFromRewardId(bag->id);
        // A case opens its details only if its id yields a tour above zero.
        if (tour > 0) RewardItemController::onBagClicked(bag->bagType, tour);
    }
}

void GlobalRewardImage::show(std::shared_ptr<Sprite> sprite, std::string text) {
    // Makes a load still under way miss its comparison in `arrive`, so a cue's picture cannot
    // replace that of a currency set after it.
    shownItemId.clear();
    onLoading.raise(false);
    onSetSprite.raise(sprite);
    onSetText.raise(text);
}

void GlobalRewardImage::showItem(const std::string& itemId, SpriteLoader load, std::string text) {
    // The picture is there or on its way, so a new count needs no second load and no flicker.
    if (itemId == shownItemId) return onSetText.raise(text);
    show(nullptr, text);  // not the last reward's picture over this one's amount
    // Must follow `show`, which clears the id.
    shownItemId = itemId;
    onLoading.raise(true);
    const auto arrive = [this, itemId](const std::shared_ptr<Sprite>& sprite) {
        // If A is still loading when B is set, A's picture finds B's id here and is dropped; the
        // spinner keeps running for B.
        if (itemId != shownItemId) return;
        // Forgetting the id after a failure lets the next `setData` with the same item try again
        // instead of stopping at the shortcut above.
        if (!sprite) shownItemId.clear();
        onLoading.raise(false);
        onSetSprite.raise(sprite);
    };
    load(itemId).done(*this, arrive, [arrive] { arrive(nullptr); });
}

void showRewards(const std::vector<Ref<GlobalRewardImage>>& images, const DisplayRewards& rewards) {
    // With three images and two rewards the third switches off; with five rewards the last two are
    // not shown.
    for (std::size_t i = 0; i < images.size(); ++i) images[i]->setData(i < rewards.size() ? rewards[i] : nullptr);
}
