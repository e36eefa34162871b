// What a player owns, and the rows of the catalogue that say what each thing can do.
#include "game/online/models/Inventory.h"

#include "engine/base/Exception.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/online/models/CardPacks.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/MaxPreviewLineLengthSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/TableBonusProgressionItem.h"
#include "game/online/models/TableItem.h"

// A bag holds ids and not pointers, so copying a bag needs no relinking to the items.
void InventoryBag::describe(TypeDescription<InventoryBag>& type) {
    type.field("selectedCueId", &InventoryBag::selectedCueId)
        .field("selectedCueBallId", &InventoryBag::selectedCueBallId)
        .field("selectedTableId", &InventoryBag::selectedTableId);
}

// The config link is left out on purpose: it belongs to the catalogue, and a cue fresh from JSON
// has none until it is linked.
void InventoryCue::describe(TypeDescription<InventoryCue>& type) {
    type.field("cueId", &InventoryCue::cueId)
        .field("level", &InventoryCue::level)
        .field("upgradePoints", &InventoryCue::upgradePoints);
}

// lastUsedIndex is optional, so a missing index stays distinct from index 0.
void InventoryCueBall::describe(TypeDescription<InventoryCueBall>& type) {
    type.field("cueBallId", &InventoryCueBall::cueBallId)
        .field("quantity", &InventoryCueBall::quantity)
        .field("lastUsedIndex", &InventoryCueBall::lastUsedIndex);
}

// The order of levels matters as much as their content: getLevelInfo finds a level by its place in
// the list, not by the level number stored in it.
void InventoryTablePart::describe(TypeDescription<InventoryTablePart>& type) {
    type.field("levels", &InventoryTablePart::levels).field("selectedLevel", &InventoryTablePart::selectedLevel);
}

// Neither config nor tableConfig is listed. Until both are linked, canBePurchased answers false.
void InventoryTablePart::LevelInfo::describe(TypeDescription<LevelInfo>& type) {
    type.field("level", &LevelInfo::level)
        .field("tablePartShards", &LevelInfo::tablePartShards)
        .field("purchased", &LevelInfo::purchased);
}

// The parts are held by value inside the table, so a copy of the table has its own parts and
// levels.
void InventoryTable::describe(TypeDescription<InventoryTable>& type) {
    type.field("tableId", &InventoryTable::tableId)
        .field("tableShards", &InventoryTable::tableShards)
        .field("purchased", &InventoryTable::purchased)
        .field("tableParts", &InventoryTable::tableParts);
}

void InventoryTableBonus::describe(TypeDescription<InventoryTableBonus>& type) {
    using Record = InventoryTableBonus;
    type.field("tableBonusType", &Record::tableBonusType)
        .field("level", &Record::level)
        .field("upgradePoints", &Record::upgradePoints)
        .field("disabled", &Record::disabled);
}

// The maps are filled first and then cleaned by afterRead. The bag index is not checked against
// the bags here; selectedBag does that on use.
void Inventory::describe(TypeDescription<Inventory>& type) {
    type.field("cues", &Inventory::cues)
        .field("cueBalls", &Inventory::cueBalls)
        .field("tables", &Inventory::tables)
        .field("tableBonuses", &Inventory::tableBonuses)
        .field("bags", &Inventory::bags)
        .field("selectedBagIndex", &Inventory::selectedBagIndex)
        .afterRead(&Inventory::afterRead);
}

// An upgrade needs a next row in the catalogue and enough points for it. If the next row has 20
// instances, 19 points give false and 20 give true. An unlinked cue has no upgrade.
bool InventoryCue::isUpgradeAvailable() const {
    if (!config || !config->nextLevelCueProgressionItem) return false;
    // The level is also compared with the top of the chain, because config may lag behind it: with
    // config on row 4 of 5 and the cue already at level 5, there is nothing left to upgrade to.
    return level != config->highestLevelCueProgressionItem()->level &&
           upgradePoints >= config->nextLevelCueProgressionItem->instances;
}

bool InventoryCue::hasSeenCue(const ClientSettings& settings) const { return holds(settings.viewedNewCues, cueId); }

// An upgrade counts as seen only for the exact level on record. Seen at level 2, the cue counts as
// unseen again once it reaches level 3.
bool InventoryCue::hasSeenCueUpgrade(const ClientSettings& settings) const {
    // A null pointer means that no level was recorded for this cue, which is the same as not seen.
    const int* const seen = settings.viewedUpgradableCueLevels.find(cueId);
    return seen && *seen == level;
}

// A locked cue and cue_1 are never new. For the others, either an unseen cue or an available
// upgrade not yet seen at this level is enough.
bool InventoryCue::isNew(const ClientSettings& settings) const {
    if (isLocked() || cueId == "cue_1") return false;
    return !hasSeenCue(settings) || (isUpgradeAvailable() && !hasSeenCueUpgrade(settings));
}

bool InventoryCueBall::isFavoriteCueBall(const ClientSettings& settings) const {
    return holds(settings.favoriteCueBalls, cueBallId);
}

// A level without a purchase cost can't be bought; canBeEquipped lets it be used without buying.
// The shards are a threshold: with 10 instances, 10 shards are enough and 9 are not.
bool InventoryTablePart::LevelInfo::canBePurchased() const {
    return isValid() && config && config->purchaseCost && !purchased && tablePartShards >= config->instances;
}

// Levels count from 1 and the vector from 0, so level 1 is levels[0]. With three levels, 0 and 4
// both give null. The pointer goes into the vector and lasts only until the vector is resized or
// replaced.
const InventoryTablePart::LevelInfo* InventoryTablePart::getLevelInfo(int level) const {
    return level >= 1 && level <= std::ssize(levels) ? &levels[level - 1] : nullptr;
}

// An unlinked table can't be bought, nor can one without a purchase cost. canAutoUnlock relies on
// this check when it reads the price without testing config or purchaseCost again.
bool InventoryTable::canBePurchased() const {
    return !purchased && config && config->purchaseCost && tableShards >= config->shardsToUnlock;
}

// The points needed stand in the row of the next level, not in the present one. Both an unlinked
// bonus and one at the top of its chain have no next row, so the answer is false.
bool InventoryTableBonus::canBeUpgraded() const {
    const auto next = config ? config->nextLevelTableBonusProgressionItem : nullptr;
    return next && upgradePoints >= next->instances;
}

// The index comes from JSON and is checked at each use. With two bags, 0 and 1 are good, while -1
// and 2 throw. The const overload goes through here as well, so this must change nothing.
InventoryBag& Inventory::selectedBag() {
    if (selectedBagIndex < 0 || selectedBagIndex >= std::ssize(bags))
        throw Exception("the inventory has no bag " + std::to_string(selectedBagIndex));
    return bags[selectedBagIndex];
}

std::shared_ptr<Inventory> Inventory::clone() const {
    // This copies the bags by value but only the pointers in the four maps, so up to here both
    // inventories still share their items.
    const auto copy = std::make_shared<Inventory>(*this);
    // Replaces each pointer with one to a copy of its item. The copied item keeps its config
    // pointer, so the catalogue rows stay shared. An item must not be null, since it is
    // dereferenced.
    const auto unshare = []<class K, class T>(OrderedMap<K, std::shared_ptr<T>>& items) {
        for (auto& [id, item] : items) item = std::make_shared<T>(*item);
    };
    // A new map of shared items needs its own call here, or a change in the clone would show in
    // the source too.
    unshare(copy->cues);
    unshare(copy->cueBalls);
    unshare(copy->tables);
    unshare(copy->tableBonuses);
    return copy;
}

// Runs after reading, so that the code that walks these maps, such as clone, can dereference the
// items without a test.
void Inventory::afterRead() { dropNulls(cues, cueBalls, tables, tableBonuses); }

// The link to the next level is not a field here, so a row that was only read is the top of its
// own chain until it is linked.
void CueProgressionItem::describe(TypeDescription<CueProgressionItem>& type) {
    using Record = CueProgressionItem;
    type.field("cueId", &Record::cueId)
        .field("cardType", &Record::cardType)
        .field("level", &Record::level)
        .field("hidden", &Record::hidden)
        .field("instances", &Record::instances)
        .field("cost", &Record::cost)
        .field("power", &Record::power)
        .field("spin", &Record::spin)
        .field("stickAngle", &Record::stickAngle)
        .field("time", &Record::time)
        .field("meterSize", &Record::meterSize)
        .field("metadata", &Record::metadata);
}

void CueProgressionItem::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("orderId", &MetaData::orderId)
        .field("name", &MetaData::name)
        .field("foundInTour", &MetaData::foundInTour);
}

// Follows the links upward and returns this row itself when nothing comes after it, so the result
// is never null. The chain must not form a ring, or the loop would not end.
const CueProgressionItem* CueProgressionItem::highestLevelCueProgressionItem() const {
    const CueProgressionItem* item = this;
    while (item->nextLevelCueProgressionItem) item = item->nextLevelCueProgressionItem.get();
    // The pointer owns nothing: it is good only while the chain that leads to the row is held.
    return item;
}

// A cue without a name in its metadata shows its id, so the result isn't blank for want of a name.
std::string CueProgressionItem::getName() const {
    return metadata.name.empty() ? cueId : LocManager::getStringFromJson(metadata.name);
}

// These lengths belong to one cue ball. The upper limits are a separate record,
// MaxPreviewLineLengthSettings.
void CueBallProgressionItem::describe(TypeDescription<CueBallProgressionItem>& type) {
    using Record = CueBallProgressionItem;
    type.field("cueBallId", &Record::cueBallId)
        .field("cardType", &Record::cardType)
        .field("refillType", &Record::refillType)
        .field("targetLineLength", &Record::targetLineLength)
        .field("cueBallLineLength", &Record::cueBallLineLength)
        .field("displayCurveLine", &Record::displayCurveLine)
        .field("kickLineLength", &Record::kickLineLength)
        .field("bankLineLength", &Record::bankLineLength)
        .field("comboLineLength", &Record::comboLineLength)
        .field("caromLineLength", &Record::caromLineLength)
        .field("metadata", &Record::metadata)
        .field("meterSpeedReductionV2", &Record::meterSpeedReductionV2)
        .field("meterSweetSpotSize", &Record::meterSweetSpotSize)
        .field("meterHitSize", &Record::meterHitSize)
        .field("pullBackSpeedV2", &Record::pullBackSpeedV2)
        .field("acquiredByCategory", &Record::acquiredByCategory);
}

void CueBallProgressionItem::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("orderId", &MetaData::orderId).field("name", &MetaData::name).field("color", &MetaData::color);
}

// Unlike a cue, a cue ball has no fallback to its id.
std::string CueBallProgressionItem::getName() const { return LocManager::getStringFromJson(metadata.name); }
Color CueBallProgressionItem::GetColor() const { return htmlColor(metadata.color); }

void MaxPreviewLineLengthSettings::describe(TypeDescription<MaxPreviewLineLengthSettings>& type) {
    using Record = MaxPreviewLineLengthSettings;
    type.field("maxTargetLineLength", &Record::maxTargetLineLength)
        .field("maxCueBallLineLength", &Record::maxCueBallLineLength)
        .field("maxKickLineLength", &Record::maxKickLineLength)
        .field("maxComboLineLength", &Record::maxComboLineLength)
        .field("maxBankLineLength", &Record::maxBankLineLength)
        .field("maxCaromLineLength", &Record::maxCaromLineLength);
}

// instances is what canBeUpgraded compares with the points of a bonus one level below this row.
void TableBonusProgressionItem::describe(TypeDescription<TableBonusProgressionItem>& type) {
    using Record = TableBonusProgressionItem;
    type.field("tableBonusType", &Record::tableBonusType)
        .field("level", &Record::level)
        .field("instances", &Record::instances)
        .field("purchaseCost", &Record::purchaseCost)
        .field("frequency", &Record::frequency)
        .field("rewardWeights", &Record::rewardWeights);
}

void TableBonusProgressionItem::RewardWeightInfo::describe(TypeDescription<RewardWeightInfo>& type) {
    using Record = RewardWeightInfo;
    type.field("currencyType", &Record::currencyType)
        .field("min", &Record::min)
        .field("max", &Record::max)
        .field("weight", &Record::weight);
}

// Works as for cues: the row itself when it is the last, and a pointer that lasts no longer than
// the chain.
const TableBonusProgressionItem* TableBonusProgressionItem::highestLevelTableBonusProgressionItem() const {
    const TableBonusProgressionItem* item = this;
    while (item->nextLevelTableBonusProgressionItem) item = item->nextLevelTableBonusProgressionItem.get();
    return item;
}

// The key ends in whatever enumName gives for the type, so the text entries must be spelt the same
// way.
std::string TableBonusProgressionItem::getTableBonusName(TableBonusType type) {
    return localized("inventory.tableBonusType." + enumName(type));
}

// purchaseCost and shardsToUnlock work together: canBePurchased wants a cost to be present and the
// shards to reach the number. Whether parts can be used at all hangs on configurable.
void TableItem::describe(TypeDescription<TableItem>& type) {
    type.field("id", &TableItem::id)
        .field("asset", &TableItem::asset)
        .field("purchaseCost", &TableItem::purchaseCost)
        .field("shardsToUnlock", &TableItem::shardsToUnlock)
        .field("configurable", &TableItem::configurable)
        .field("metadata", &TableItem::metadata);
}

void TableItem::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("orderId", &MetaData::orderId)
        .field("foundInTour", &MetaData::foundInTour)
        .field("hidden", &MetaData::hidden);
}

// A part's row is found by table, part type and level together, the same three values that make up
// its name key.
void TablePartsItem::describe(TypeDescription<TablePartsItem>& type) {
    type.field("tableId", &TablePartsItem::tableId)
        .field("tablePartType", &TablePartsItem::tablePartType)
        .field("level", &TablePartsItem::level)
        .field("instances", &TablePartsItem::instances)
        .field("purchaseCost", &TablePartsItem::purchaseCost)
        .field("unlockedByPrevious", &TablePartsItem::unlockedByPrevious);
}

// With the id table_2 the key is inventory.table.table_2-name.
std::string TableItem::getName() const { return localized("inventory.table." + id + "-name"); }

// Takes the three values instead of a row, so a name can be had without one. For table_2 and level
// 3 the key starts with inventory.tablePart.table_2., then has the part type, and ends in .3-name.
std::string TablePartsItem::getName(const std::string& tableId, TablePartType tablePartType, int level) {
    return localized("inventory.tablePart." + tableId + '.' + enumName(tablePartType) + '.' + std::to_string(level) +
                     "-name");
}

void CueCardPack::describe(TypeDescription<CueCardPack>& type) {
    type.field("cue", &CueCardPack::cue).field("count", &CueCardPack::count);
}

void CueBallCardPack::describe(TypeDescription<CueBallCardPack>& type) {
    type.field("cueBall", &CueBallCardPack::cueBall).field("count", &CueBallCardPack::count);
}

// One record has room for both a part type and a bonus type, so a reader has to see which of them
// is filled in.
void TablePack::describe(TypeDescription<TablePack>& type) {
    type.field("table", &TablePack::table)
        .field("tablePartType", &TablePack::tablePartType)
        .field("tableBonusType", &TablePack::tableBonusType)
        .field("tablePartLevel", &TablePack::tablePartLevel)
        .field("count", &TablePack::count);
}
