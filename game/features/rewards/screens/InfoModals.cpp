/*
 * Fills the modals that describe a reward: a case with its contents and chances, shards of a
 * table, or an amount of a currency. Each screen reads its load data in afterLoad, looks up what
 * it needs in the game's data and sets its texts and image once. The case screen leaves the list
 * of contents to CaseAttributeDistributionUI, which joins the reward item's amounts with the odds
 * from the mystery box service. The case and currency screens also report to analytics that they
 * were viewed.
 */
#include "game/features/rewards/screens/InfoModals.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/features/rewards/api/MysteryBoxServiceApi.h"
#include "game/features/rewards/api/WantedItems.h"
#include "game/features/rewards/screens/RewardAnalytics.h"
#include "game/features/rewards/widgets/RewardItemController.h"
#include "game/online/Current.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/TableItem.h"
#include "game/online/models/User.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/UISpriteManager.h"
#include "game/ui/widgets/WebImage.h"

namespace {

// False when the case holds none of it.
bool showAmount(Text& label, int amount, const std::optional<RewardItem::MetaData::Range>& range) {
    // A fixed amount wins over a range. An amount of 300 becomes 300 to 300 and prints as one
    // number; an amount of 0 with a range of 100 to 500 prints both ends with a dash between them.
    const auto [least, most] =
        amount > 0 ? RewardItem::MetaData::Range{amount, amount} : range.value_or(RewardItem::MetaData::Range());
    std::string text = PoolUtils::formatCurrencyAmount(least);
    if (least != most) text += " - " + PoolUtils::formatCurrencyAmount(most);
    // The upper end decides: a range of 0 to 5 still counts as something, while 0 to 0 shows the
    // text for none.
    label.setText(most < 1 ? localized("base.none") : text);
    return most >= 1;
}

std::string chanceText(int percent) {
    return localized("common.percentage-chance", {{"val", std::to_string(percent)}});
}

}  // namespace

void CaseAttributeDistributionUI::describe(TypeDescription<CaseAttributeDistributionUI>& type) {
    using C = CaseAttributeDistributionUI;
    type.name("CaseAttributeDistributionUI")
        .base<Component>()
        .field("virtualQuantity", &C::virtualQuantity, required)
        .field("premiumQuantity", &C::premiumQuantity, required)
        .field("pointsQuantity", &C::pointsQuantity, required)
        .field("guildPointsQuantity", &C::guildPointsQuantity, required)
        .field("cueBallsQuantity", &C::cueBallsQuantity, required)
        .field("cueQuantity", &C::cueQuantity, required)
        .field("cueCommonCardQuantity", &C::cueCommonCardQuantity, required)
        .field("cueRareCardQuantity", &C::cueRareCardQuantity, required)
        .field("cueEpicCardQuantity", &C::cueEpicCardQuantity, required)
        .field("tableQuantity", &C::tableQuantity, required)
        .field("tableBonusQuantity", &C::tableBonusQuantity, required)
        .field("tableQuantityParent", &C::tableQuantityParent, required)
        .field("tableBonusQuantityParent", &C::tableBonusQuantityParent, required)
        .field("pointsRow", &C::pointsRow, required)
        .field("guildPointsRow", &C::guildPointsRow, required);
}

// Gathers its numbers from two sources: the amounts and the chance of a ball come from the reward
// item, the chances and card counts of cues and tables from the odds. It may be called again, as
// it sets the visibility of the whole list each time.
void CaseAttributeDistributionUI::setData(BagType bagType, int tour, bool isStoreBag) {
    const ServiceLocator& services = *ServiceLocator::instance();
    const auto item = services.getService<RewardServiceApi>()->rewardItemFromBagTypeAndTour(bagType, tour, isStoreBag);
    const auto odds = services.getService<MysteryBoxServiceApi>()->getMysteryBagDistribution(bagType, tour);
    // Hides the list if either source has nothing for this case. The texts then keep their old
    // content, but they are out of sight.
    object().setActive(item && odds);
    if (!item || !odds) return;

    const RewardItem::MetaData& held = item->metadata;
    // The result is ignored for these two, so their rows stay and say that there is none; the two
    // kinds of points below hide their rows instead.
    showAmount(*virtualQuantity, held.virtualAmount, held.virtualRange);
    showAmount(*premiumQuantity, held.premiumAmount, held.premiumRange);
    pointsRow->setActive(showAmount(*pointsQuantity, held.rewardSeasonPointAmount, held.rewardSeasonPointRange));
    // showAmount stands first so that the label is set in any case; the guild is asked about only
    // if there are points to show.
    guildPointsRow->setActive(showAmount(*guildPointsQuantity, held.guildPointsAmount, held.guildPointsRange) &&
                              services.getService<GuildServiceApi>()->isUserInGuild());
    cueBallsQuantity->setText(chanceText(held.ballPercentage));
    cueQuantity->setText(chanceText(odds->cuePercentage));
    cueCommonCardQuantity->setText("×" + std::to_string(odds->cueCommonNum));
    cueRareCardQuantity->setText("×" + std::to_string(odds->cueRareNum));
    cueEpicCardQuantity->setText("×" + std::to_string(odds->cueEpicNum));
    // If wantedShards finds nothing for this tour, the chance of a table is shown as 0, whatever
    // the odds say.
    const bool wantsShards = !wantedShards(*currentGameData(), *currentUser()->inventory, tour).empty();
    tableQuantity->setText(chanceText(wantsShards ? odds->tablePercentage : 0));
    tableBonusQuantity->setText(chanceText(odds->tableBonusPercentage));
    // Both table rows stay hidden until the Tables feature is unlocked, although their texts have
    // been set above.
    for (const auto& row : {tableQuantityParent, tableBonusQuantityParent})
        row->setActive(isFeatureUnlocked(CueSchoolUnlock::Tables));
}

void MysteryBagInfoController::describe(TypeDescription<MysteryBagInfoController>& type) {
    using C = MysteryBagInfoController;
    type.name("MysteryBagInfoController")
        .base<UIScreen>()
        .field("caseImage", &C::caseImage, required)
        .field("caseName", &C::caseName, required)
        .field("tourNumber", &C::tourNumber, required)
        .field("caseAttributeDistributionUI", &C::caseAttributeDistributionUI, required);
}

void MysteryBagInfoController::afterLoad() {
    UIScreen::afterLoad();
    // The references point into the load data, so nothing is copied here.
    const auto& [bagType, tour, isStoreBag] = loadData<MysteryBagInfoLoadData>();
    const std::string name = BagTypeUtil::getBagTypeDisplayName(bagType);
    caseImage->setResourceImageDefaultOnFail(PoolUIUtil::getImagePathForCase(bagType)).done();
    caseName->setText(localized("common.mystery-bag", {{"bagType", name}}));
    tourNumber->setText(localized("common.tour", {{"val", std::to_string(tour)}}));
    caseAttributeDistributionUI->setData(bagType, tour, isStoreBag);
    // Reports the name as it is displayed, not the enumerator of the bag type.
    RewardAnalytics::reportViewed(name, "case");
}

void TableInfoController::describe(TypeDescription<TableInfoController>& type) {
    type.name("TableInfoController")
        .base<UIScreen>()
        .field("itemImage", &TableInfoController::itemImage, required)
        .field("itemName", &TableInfoController::itemName, required)
        .field("itemAmount", &TableInfoController::itemAmount, required);
}

void TableInfoController::afterLoad() {
    UIScreen::afterLoad();
    const auto& [tableId, amount] = loadData<TableInfoLoadData>();
    const auto table = getOrDefault(currentGameData()->tables, tableId);
    // An unknown table leaves the texts and the image as the template has them.
    if (!table) return;
    itemName->setText(table->getName());
    // A table that needs fewer than two shards is won outright, so the label says that it unlocks
    // instead of giving a count of shards.
    itemAmount->setText(table->shardsToUnlock < 2 ? localized("common.table-unlock") : "×" + toBigRounded(amount));
    PoolUIUtil::loadTableImageSetDefaultOnFail(tableId, *itemImage, true).done();
}

void CurrencyInfoController::describe(TypeDescription<CurrencyInfoController>& type) {
    type.name("CurrencyInfoController")
        .base<UIScreen>()
        .field("itemImage", &CurrencyInfoController::itemImage, required)
        .field("itemName", &CurrencyInfoController::itemName, required)
        .field("itemAmount", &CurrencyInfoController::itemAmount, required);
}

void CurrencyInfoController::afterLoad() {
    UIScreen::afterLoad();
    const auto& [currency, amount] = loadData<CurrencyInfoLoadData>();
    const std::string name = RewardItemController::storeNameOf(currency);
    itemName->setText(name);
    itemAmount->setText("×" + toBigRounded(amount));
    itemImage->setSprite(UISpriteManager::instance()->getSpriteByCurrencyType(currency));
    // Analytics gets the exact amount, while the label above shows the rounded one. The kind is
    // the enumerator's name in lower case with "Pack" behind it.
    RewardAnalytics::reportViewed(std::to_string(amount) + ' ' + name, toLower(enumName(currency)) + "Pack");
}
