/*
 * Splits a reward into single parts and answers what a card needs to know of each: name, rarity,
 * colour, picture, count and progress. A part is a variant, and the methods try its alternatives
 * in turn with as, mostly passing the work to the reward classes for cues, balls and currencies.
 * Tables have helpers of their own, because a TablePack can mean a bonus, a whole table or a part
 * of one. Progress is read from the current user's inventory at the time of the call, so its
 * answer changes as the inventory does.
 */
#include "game/features/rewards/screens/RewardPart.h"

#include "engine/graphics/Sprite.h"
#include "engine/types/EnumName.h"
#include "game/core/collections/Collections.h"
#include "game/core/text/LocManager.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/online/Current.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/GameColors.h"
#include "game/ui/widgets/ItemLoaders.h"

namespace {

constexpr Color plainColor = colorOfBytes(0x6E93B8FF), prizeColor = colorOfBytes(0x35D0C8FF);

PromisedSprite spriteAt(const std::string& path) { return AssetManager::instance()->loadAssetAsync<Sprite>(path); }

// More room for tickets looks like tickets.
CurrencyReward shownAs(RewardPart::Currency currency) {
    return {"", currency.count, currency.type == CurrencyType::TicketMax ? CurrencyType::Tickets : currency.type};
}

// The bonus is tested first, then the lack of a part type, which means the whole table. What
// remains is a part, named after its table and its level. The other two helpers for tables tell
// the three apart in the same way.
std::string nameOf(const TablePack& pack) {
    if (pack.tableBonusType)
        return localized("inventory.MB.tableBonusItem.icon-title",
                         {{"bonusName", TableBonusProgressionItem::getTableBonusName(*pack.tableBonusType)}});
    const std::string table = TableItemReward("", pack).tableName();
    if (!pack.tablePartType) return localized("inventory.MB.tableItem-desc", {{"tableName", table}});
    return table + ' ' + TablePartsItem::getName(pack.table, *pack.tablePartType, pack.tablePartLevel);
}

PromisedSprite pictureOf(const TablePack& pack) {
    if (pack.tableBonusType) return spriteAt(PoolUIUtil::getResourcePathForTableBonus(pack.tableBonusType));
    const TableItemReward reward("", pack);
    // The path of a part's picture is built from the asset of its table. If the table isn't found,
    // the picture of the reward as a whole stands in.
    if (!pack.tablePartType || !reward.tableItem()) return reward.promisedSprite();
    return spriteAt(
        PoolUIUtil::getResourcePathForTablePart(reward.tableItem()->asset, *pack.tablePartType, pack.tablePartLevel));
}

// Gives none as soon as a link is missing: the entry in the inventory, its configuration, or a
// next level to collect for.
std::optional<RewardPart::Progress> progressOf(const TablePack& pack, const Inventory& inventory) {
    if (pack.tableBonusType) {
        const auto bonus = getOrDefault(inventory.tableBonuses, *pack.tableBonusType);
        const auto next = bonus && bonus->config ? bonus->config->nextLevelTableBonusProgressionItem : nullptr;
        if (!next) return {};
        return RewardPart::Progress{bonus->upgradePoints, next->instances};
    }
    const auto table = getOrDefault(inventory.tables, pack.table);
    if (!table || !table->config) return {};
    // A whole table counts its shards towards unlocking, a part the shards of the level that the
    // pack names.
    if (!pack.tablePartType) return RewardPart::Progress{table->tableShards, table->config->shardsToUnlock};
    const InventoryTablePart* const part = table->tableParts.find(*pack.tablePartType);
    const auto* const level = part ? part->getLevelInfo(pack.tablePartLevel) : nullptr;
    if (!level || !level->config) return {};
    return RewardPart::Progress{level->tablePartShards, level->config->instances};
}

}  // namespace

std::vector<RewardPart> RewardPart::allOf(const RewardedItem& item) {
    std::vector<RewardPart> parts;
    // The table pairs each currency with a pointer to the member that holds its amount, so a
    // currency is found here only if it is listed there. Amounts of zero make no part, while packs
    // are taken over whatever their count.
    for (const auto& [currency, amount] : RewardUtil::currencyFields)
        if (item.*amount > 0) parts.push_back({Currency{currency, item.*amount}});
    for (const CueCardPack& pack : item.cueCardPacks) parts.push_back({pack});
    for (const CueBallCardPack& pack : item.cueBallCardPacks) parts.push_back({pack});
    for (const TablePack& pack : item.tablePacks) parts.push_back({pack});
    if (!isBlank(item.mysteryRewardId)) parts.push_back({Prize{item.mysteryRewardId}});
    return parts;
}

std::int64_t RewardPart::count() const {
    // The one lambda has to fit every alternative, so each needs a count, even the prize, which
    // has 0 when it comes from allOf.
    return std::visit([](const auto& part) -> std::int64_t { return part.count; }, content);
}

std::string RewardPart::name() const {
    // Room for tickets borrows the picture of tickets through shownAs, but has to be told apart by
    // its name.
    if (const auto* const currency = as<Currency>())
        return currency->type == CurrencyType::TicketMax ? localized("opencase.ticket-capacity")
                                                         : shownAs(*currency).currencyName();
    if (const auto* const cue = as<CueCardPack>()) return CueItemReward("", *cue).cueName();
    if (const auto* const ball = as<CueBallCardPack>()) return CueBallItemReward("", *ball).cueBallName();
    if (const auto* const table = as<TablePack>()) return nameOf(*table);
    // Only the prize is left here. A new alternative of the variant would take this name too
    // unless it is handled above, and the same goes for the picture.
    return localized("opencase.watch-and-earn");
}

// None also for a cue or a ball whose progression item isn't found; color then falls through to
// the plain colour.
std::optional<CardType> RewardPart::rarity() const {
    if (const auto* const cue = as<CueCardPack>())
        if (const auto item = CueItemReward("", *cue).cueProgressionItem()) return item->cardType;
    if (const auto* const ball = as<CueBallCardPack>())
        if (const auto item = CueBallItemReward("", *ball).cueBallProgressionItem()) return item->cardType;
    return {};
}

Color RewardPart::color() const {
    const auto themed = [](const std::string& name) { return GameColors::getThemeByName(name).backgroundColor; };
    // Rarity goes first, so cues and balls take the theme of their card type. Of the currencies
    // just two have a theme.
    if (const auto type = rarity()) return themed(enumName(*type));
    const auto* const currency = as<Currency>();
    if (currency && currency->type == CurrencyType::Virtual) return themed("virtual");
    if (currency && currency->type == CurrencyType::Premium) return themed("premium");
    return as<Prize>() ? prizeColor : plainColor;
}

PromisedSprite RewardPart::picture() const {
    // This image is at hand without loading, and is wrapped in a resolved promise so that callers
    // can treat all pictures alike.
    if (const auto* const currency = as<Currency>())
        return PromisedSprite::resolved(shownAs(*currency).currencyImage());
    if (const auto* const cue = as<CueCardPack>()) return CueItemReward("", *cue).promisedSprite();
    if (const auto* const ball = as<CueBallCardPack>()) return CueBallItemReward("", *ball).promisedSprite();
    if (const auto* const table = as<TablePack>()) return pictureOf(*table);
    return spriteAt(PoolUIUtil::MYSTERY_PRIZE_PATH);
}

std::optional<RewardPart::Progress> RewardPart::progress() const {
    const Inventory& inventory = *currentUser()->inventory;
    if (const auto* const table = as<TablePack>()) return progressOf(*table, inventory);
    // Cue balls, currencies and prizes end up with no cue here and so have no progress. A cue
    // without a next level has none either.
    const auto cue = as<CueCardPack>() ? getOrDefault(inventory.cues, as<CueCardPack>()->cue) : nullptr;
    if (!cue || !cue->config || !cue->config->nextLevelCueProgressionItem) return {};
    return Progress{cue->upgradePoints, cue->config->nextLevelCueProgressionItem->instances};
}

// The owned number must already include this reward, so its count is taken off to see how things
// stood before. With 10 needed and 3 given, 11 owned means 8 before and is true; 14 means 11
// before and is false, as it was complete already; 9 is false, as some are still missing.
bool RewardPart::completes() const {
    const std::optional<Progress> now = progress();
    return now && now->owned >= now->needed && now->owned - count() < now->needed;
}
