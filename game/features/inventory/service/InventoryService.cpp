/*
 * Holds the user's inventory in step with the server and the catalogue of game data. Changes come
 * in two ways: as sideband data, which `apply` sorts into the inventory, and as answers to
 * commands, which `changeBag`, `changeBonus` and `upgradeCue` write back. Items pass through
 * `store`, which links them to their catalogue rows, files them and publishes them. The links are
 * made again for the whole inventory at login and whenever new game data comes, since either may
 * arrive first. Getters read the catalogue and the user's record and change neither.
 */
#include "game/features/inventory/service/InventoryService.h"

#include <algorithm>
#include <limits>
#include <set>

#include "engine/base/Exception.h"
#include "game/core/collections/Collections.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/inventory/api/InventoryCommands.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"

namespace {

// Copies the pointers, not the items, so whoever receives the event shares the items with the
// inventory.
template<class K, class T>
std::vector<T> valuesOf(const OrderedMap<K, T>& items) {
    std::vector<T> values;
    for (const auto& [key, item] : items) values.push_back(item);
    return values;
}

// Looks for the row whose `level` field matches rather than using the level as an index, so the
// rows need not be sorted or start at a given level. An unknown key gives null.
template<class K, class Row>
std::shared_ptr<Row> rowOfLevel(const OrderedMap<K, std::vector<std::shared_ptr<Row>>>& ladders, const K& key,
                                int level) {
    const auto* const rows = ladders.find(key);
    return rows ? firstWhere(*rows, &Row::level, level) : nullptr;
}

// Takes both optionals and pointers, as it needs only a test for emptiness. The callers run it
// before they touch the inventory, so an incomplete answer changes nothing.
template<class T>
const T& answered(const T& item) {
    if (!item) throw Exception("InventoryService: the server's answer lacks what it has changed");
    return item;
}

// Bag indices also come from the server, so one outside the list gives null instead of a stray
// reference, and callers must test for it.
InventoryBag* bagAt(Inventory& inventory, int index) {
    return index >= 0 && index < std::ssize(inventory.bags) ? &inventory.bags[index] : nullptr;
}

// The pointer to member lets cues, cue balls and tables share this lookup. Without a bag at the
// selected index the id is empty.
std::string selectedId(const User& user, std::string InventoryBag::* id) {
    const InventoryBag* const bag = bagAt(*user.inventory, user.inventory->selectedBagIndex);
    return bag ? bag->*id : "";
}

// Collects a range and passes over missing values: 3, nothing and 5 give 3 and 5. If no value is
// taken at all, `lowest` stays infinite and `highest` stays 0; `highest` starts at 0 and so never
// goes below it.
struct Extremes {
    void take(std::optional<float> value) {
        if (!value) return;
        lowest = std::min(lowest, *value);
        highest = std::max(highest, *value);
    }
    float lowest = std::numeric_limits<float>::infinity(), highest = 0;
};

std::optional<float> valueOf(const CueProgressionItem& cue, CueAttributes attribute) {
    switch (attribute) {
        case CueAttributes::Power:
            return cue.power;
        case CueAttributes::Spin:
            return cue.spin;
        case CueAttributes::StickAngle:
            return cue.stickAngle;
        case CueAttributes::Time:
            return cue.time;
        case CueAttributes::MeterLength:
            return cue.meterSize;
    }
    // Reached only by a value that the switch doesn't name; `Extremes` then leaves it out.
    return std::nullopt;
}

std::optional<float> valueOf(const CueBallProgressionItem& ball, CueBallAttributes attribute) {
    using enum CueBallAttributes;
    switch (attribute) {
        case TargetLineLength:
            return ball.targetLineLength;
        case CueBallLineLength:
            return ball.cueBallLineLength;
        case BankShotLength:
            return ball.bankLineLength;
        case MeterSpeedReduction:
            return ball.meterSpeedReductionV2;
        case PullBackSpeed:
            return ball.pullBackSpeedV2;
        case MeterForgiveness:
            return ball.meterSweetSpotSize;
        case ComboLineLength:
            return ball.comboLineLength;
        case CaromLineLength:
            return ball.caromLineLength;
        case KickLineLength:
            return ball.kickLineLength;
        case CurveLineLength:
            // This attribute has no length of its own here. `getCueBallAttributeLevel` puts
            // `displayCurveLine` in its place, and `extremesOf` skips it.
            break;
    }
    return std::nullopt;
}

// Runs over all levels of all cues, not only those that the user owns, so the range stays the same
// as he upgrades.
Extremes extremesOf(const GlobalGameData& data, CueAttributes attribute) {
    Extremes extremes;
    for (const auto& [id, levels] : data.cueProgressionConfig)
        for (const auto& level : levels) extremes.take(valueOf(*level, attribute));
    return extremes;
}

Extremes extremesOf(const GlobalGameData& data, CueBallAttributes attribute) {
    Extremes extremes;
    // `cueball_0` is kept out so that its values don't stretch the range of the other balls.
    // `getCueBallAttributeLevel` does count it.
    for (const auto& [id, ball] : data.cueBallProgressionConfig)
        if (ball->cueBallId != "cueball_0") extremes.take(valueOf(*ball, attribute));
    return extremes;
}

}  // namespace

InventoryService::InventoryService() {
    // These builders make an event from the user's whole inventory, whereas `store` publishes only
    // the items that have just changed.
    publishesOfUser<InventoryCuesUpdatedEvent>(
        [](User& user) { return InventoryCuesUpdatedEvent{{}, valuesOf(user.inventory->cues)}; });
    publishesOfUser<InventoryCueBallUpdatedEvent>(
        [](User& user) { return InventoryCueBallUpdatedEvent{{}, valuesOf(user.inventory->cueBalls)}; });
    publishesOfUser<InventoryCueBallSelectedEvent>(
        [this](User& user) { return InventoryCueBallSelectedEvent{{}, getSelectedCueBall(user)}; });
    publishesOfUser<InventoryTablesUpdatedEvent>(
        [](User& user) { return InventoryTablesUpdatedEvent{{}, valuesOf(user.inventory->tables)}; });
    publishesOfUser<InventoryTableSelectedEvent>(
        [this](User& user) { return InventoryTableSelectedEvent{{}, getSelectedTable(user)}; });
    publishesOfUser<InventoryTableBonusesUpdatedEvent>(
        [](User& user) { return InventoryTableBonusesUpdatedEvent{{}, valuesOf(user.inventory->tableBonuses)}; });
    // New game data replaces the rows, so each `config` has to be looked up again. Before login
    // there is no user and nothing to link; the login handler does it then.
    onGameData([this](const GlobalGameData&) {
        if (const std::shared_ptr<User> user = currentUser()) updateInventoryReferences(*user->inventory);
    });
    onSideband([this](User& user, const SidebandData& sideband) { apply(user, sideband); });
    onLogin([this](User& user) {
        // Linking comes before the flag, so that `fullyInitialized` is not set while items still
        // lack their rows.
        updateInventoryReferences(*user.inventory);
        fullyInitialized = true;
    });
}

// ---- links to the catalogue: an item without a row has no `config` ----

const GlobalGameData& InventoryService::catalogue() {
    // Static, because the function returns a reference, which must stay valid after it ends. With
    // this empty catalogue the getters find no row and need no check of their own for missing game
    // data.
    static const GlobalGameData beforeTheFirst;
    const auto data = currentGameData();
    return data ? *data : beforeTheFirst;
}

void InventoryService::updateInventoryReferences(Inventory& inventory) const {
    for (const auto& [id, cue] : inventory.cues) link(*cue);
    for (const auto& [id, cueBall] : inventory.cueBalls) link(*cueBall);
    for (const auto& [id, table] : inventory.tables) link(*table);
    for (const auto& [type, bonus] : inventory.tableBonuses) link(*bonus);
}

// The row depends on the level as well as the id, so a cue whose level has changed must be linked
// again; `store` does that for each item it takes in.
void InventoryService::link(InventoryCue& cue) const { cue.config = getCueProgressionItem(cue.cueId, cue.level); }

void InventoryService::link(InventoryCueBall& cueBall) const {
    cueBall.config = getCueBallProgressionItem(cueBall.cueBallId);
}

void InventoryService::link(InventoryTable& table) const {
    // A table that has no row keeps the `config` it had, unlike cues, cue balls and bonuses, whose
    // `config` is overwritten with whatever the lookup gives. The parts below copy this pointer,
    // so it has to be set first.
    if (const std::shared_ptr<TableItem> item = getTableItem(table.tableId)) table.config = item;
    for (auto& [type, part] : table.tableParts) {
        int level = 0;
        for (InventoryTablePart::LevelInfo& info : part.levels) {
            // Levels are numbered by position and start at 1: the first entry of `part.levels` is
            // matched with the row of level 1.
            ++level;
            const auto isItsRow = [&](const std::shared_ptr<TablePartsItem>& row) {
                return row->tablePartType == type && row->level == level && row->tableId == table.tableId;
            };
            // The part rows form one flat list for all tables, so type, level and table must all
            // agree. The `true` is the result that the predicate has to give.
            info.config = firstWhere(catalogue().tableParts, isItsRow, true);
            info.tableConfig = table.config;
        }
    }
}

void InventoryService::link(InventoryTableBonus& bonus) const {
    bonus.config = getTableBonusProgressionItem(bonus.tableBonusType, bonus.level);
}

// ---- what the server has changed ----

template<class Updated, class Id, class Item>
void InventoryService::store(OrderedMap<Id, std::shared_ptr<Item>>& owned, Id Item::* id,
                             const std::vector<std::shared_ptr<Item>>& items) {
    for (const std::shared_ptr<Item>& item : items) {
        // Link, file, then publish: a listener that reads an item's `config` or asks the service
        // for the item during the event must find the new state.
        link(*item);
        // Reads as `(*item).*id`: the member that `id` points to serves as the key, so an item
        // already owned under that key is replaced.
        owned[*item.*id] = item;
    }
    publish(Updated{{}, items});
}

void InventoryService::apply(User& user, const SidebandData& sideband) {
    Inventory& inventory = *user.inventory;
    // Returns whether the bag in use is among them.
    const auto select = [&](const std::optional<OrderedMap<int, std::string>>& selections,
                            std::string InventoryBag::* selected) {
        if (!selections) return false;
        // Every bag named is changed, not only the one in use, and an index without a bag is
        // skipped.
        for (const auto& [index, id] : *selections)
            if (InventoryBag* const bag = bagAt(inventory, index)) bag->*selected = id;
        // With selections for bags 0 and 2 the answer is true if bag 2 is in use and false if bag
        // 1 is, though 0 and 2 are updated either way. It decides whether an event is due.
        return selections->contains(inventory.selectedBagIndex);
    };
    if (const auto& cues = sideband.updatedInventoryCues)
        store<InventoryCuesUpdatedEvent>(inventory.cues, &InventoryCue::cueId, *cues);
    select(sideband.updatedSelectedCueIds, &InventoryBag::selectedCueId);
    // New balls are stored before the selection is republished, because that event looks the
    // selected ball up in the inventory and would otherwise miss one that came in the same data.
    if (const auto& balls = sideband.updatedInventoryCueBalls)
        store<InventoryCueBallUpdatedEvent>(inventory.cueBalls, &InventoryCueBall::cueBallId, *balls);
    if (select(sideband.updatedSelectedCueBallIds, &InventoryBag::selectedCueBallId))
        republish<InventoryCueBallSelectedEvent>();
    if (select(sideband.updatedSelectedTableIds, &InventoryBag::selectedTableId))
        republish<InventoryTableSelectedEvent>();
    if (const auto& tables = sideband.updatedInventoryTables)
        store<InventoryTablesUpdatedEvent>(inventory.tables, &InventoryTable::tableId, *tables);
    if (const auto& bonuses = sideband.updatedInventoryTableBonuses)
        store<InventoryTableBonusesUpdatedEvent>(inventory.tableBonuses, &InventoryTableBonus::tableBonusType,
                                                 *bonuses);
}

// Common path of the commands that are answered with a bag. The answer overwrites the whole
// selected bag, not just the field that was asked for, and the promise yields a copy of it. No
// event is published here; `selectCueBall` adds its own.
template<class Command>
Promise<InventoryBag> InventoryService::changeBag(std::shared_ptr<User> user, Command command) {
    // Holding `user` keeps the record alive until the answer comes, and the bag goes to the user
    // who asked even if another has become current.
    return runCommand(std::move(command)).then(*this, [user](const UpdatedBagResult& result) {
        return user->inventory->selectedBag() = *answered(result.updatedBag);
    });
}

// Common path of the bonus commands. Passing the answer through `store` links the bonus and
// announces it, so callers need not publish anything; the event carries this one bonus only.
template<class Command>
Promise<std::shared_ptr<InventoryTableBonus>> InventoryService::changeBonus(std::shared_ptr<User> user,
                                                                            Command command) {
    return runCommand(std::move(command)).then(*this, [this, user](const UpdatedTableBonusResult& result) {
        const auto& bonus = answered(result.updatedInventoryTableBonus);
        store<InventoryTableBonusesUpdatedEvent>(user->inventory->tableBonuses, &InventoryTableBonus::tableBonusType,
                                                 {bonus});
        return bonus;
    });
}

// ---- cues ----

std::shared_ptr<InventoryCue> InventoryService::getUserInventoryCue(const User& user, const std::string& cueId) const {
    return getOrDefault(user.inventory->cues, cueId);
}

std::shared_ptr<InventoryCue> InventoryService::getSelectedCue(const User& user) const {
    return getUserInventoryCue(user, selectedId(user, &InventoryBag::selectedCueId));
}

std::shared_ptr<CueProgressionItem> InventoryService::getCueProgressionItem(const std::string& cueId, int level) const {
    return rowOfLevel(catalogue().cueProgressionConfig, cueId, level);
}

float InventoryService::getLowestCueAttribute(CueAttributes attribute) const {
    return extremesOf(catalogue(), attribute).lowest;
}

float InventoryService::getHighestCueAttribute(CueAttributes attribute) const {
    return extremesOf(catalogue(), attribute).highest;
}

Promise<InventoryBag> InventoryService::selectCue(std::shared_ptr<User> user, const std::string& cueId) {
    return changeBag(std::move(user), SelectCueCommand({cueId}));
}

// `level` is the level to reach, not the present one: `unlockCueIfLocked` passes the cue's level
// plus one. The cue in the inventory is replaced only when the answer is there, so until then the
// getters give the old one.
Promise<std::shared_ptr<InventoryCue>> InventoryService::upgradeCue(std::shared_ptr<User> user,
                                                                    const std::string& cueId, int level) {
    return runCommand(UpgradeCueCommand({cueId, level})).then(*this, [this, user](const UpdatedCueResult& result) {
        const auto& cue = answered(result.updatedInventoryCue);
        store<InventoryCuesUpdatedEvent>(user->inventory->cues, &InventoryCue::cueId, {cue});
        return cue;
    });
}

void InventoryService::unlockCueIfLocked(const std::shared_ptr<InventoryCue>& cue) {
    if (!isInventoryCueUpgradeableAndAffordable(cue) || !cue->isLocked()) return;
    const std::shared_ptr<User> user = currentUser();
    // The id is noted once per cue, and the settings are sent only when it is new. This happens
    // before the upgrade is asked for and doesn't wait for its outcome.
    if (ClientSettings& settings = *user->clientSettings; !holds(settings.firstTimeCueUnlock, cue->cueId)) {
        settings.firstTimeCueUnlock.push_back(cue->cueId);
        service<UserServiceApi>().updateClientSettings(settings);
    }
    // Several screens may ask before the server has answered, and it refuses the same upgrade twice.
    if (!cuesBeingUnlocked.insert(cue->cueId)) return;
    // A cue at level 0 asks for level 1. `finally` takes the id out after a failure as well, since
    // the cue could otherwise not be tried again while this service lives.
    upgradeCue(user, cue->cueId, cue->level + 1)
        .finally(*this, [this, id = cue->cueId] { cuesBeingUnlocked.erase(id); })
        .done();
}

// ---- cue balls ----

std::shared_ptr<InventoryCueBall> InventoryService::getUserInventoryCueBall(const User& user,
                                                                            const std::string& cueBallId) const {
    return getOrDefault(user.inventory->cueBalls, cueBallId);
}

std::shared_ptr<InventoryCueBall> InventoryService::getSelectedCueBall(const User& user) const {
    return getUserInventoryCueBall(user, selectedId(user, &InventoryBag::selectedCueBallId));
}

std::shared_ptr<CueBallProgressionItem> InventoryService::getCueBallProgressionItem(
    const std::string& cueBallId) const {
    return catalogue().findCueBall(cueBallId);
}

float InventoryService::getLowestCueBallAttribute(CueBallAttributes attribute) const {
    return extremesOf(catalogue(), attribute).lowest;
}

float InventoryService::getHighestCueBallAttribute(CueBallAttributes attribute) const {
    return extremesOf(catalogue(), attribute).highest;
}

// The level is the number of distinct values in the catalogue below this ball's own. For values 1,
// 2, 2 and 3, the ball with 3 has level 2, both balls with 2 have level 1 and the ball with 1 has
// level 0.
int InventoryService::getCueBallAttributeLevel(const std::string& cueBallId, CueBallAttributes attribute) const {
    const auto& balls = catalogue().cueBallProgressionConfig;
    // An unknown id throws here, which lets the loop below use `at` without a check.
    if (!balls.contains(cueBallId)) throw Exception("the game data has no cue ball " + cueBallId);
    if (attribute > CueBallAttributes::CurveLineLength) return 0;
    const auto value = [&](const CueBallProgressionItem& ball) {
        return valueOf(ball, attribute).value_or(ball.displayCurveLine);
    };
    // A set, so that balls sharing a value raise the level by one together and not one each.
    std::set<float> lower;
    for (const auto& [id, ball] : balls)
        if (value(*ball) < value(*balls.at(cueBallId))) lower.insert(value(*ball));
    return static_cast<int>(lower.size());
}

static void reportCueBallSelection(const std::string& cueBallId, const CueBallProgressionItem* config) {
    // Balls with unlimited refill are not reported. One without a catalogue row is, because
    // nothing shows it to be unlimited.
    if (config && config->refillType == RefillType::unlimited) return;
    postAnalytics(AnalyticsName::SELECT_NON_DEFAULT_CUE_BALL,
                  {{AnalyticsKey::CUE_BALL, cueBallId},
                   {AnalyticsKey::LOCATION, GameAnalyticsUtils::getLocationName(AnalyticsWord::MAIN_MENU)},
                   {AnalyticsKey::SOURCE, "user-select-cueBall"}});
    GameAnalyticsUtils::sendUniqueTimeBasedAnalyticsEventIfNecessary(AnalyticsName::SELECT_NON_DEFAULT_CUE_BALL_D1);
}

Promise<InventoryBag> InventoryService::selectCueBall(std::shared_ptr<User> user, const std::string& cueBallId) {
    // In the tutorial a ball that the user has is selected locally: no command is sent, the event
    // goes out at once and the promise is already resolved. A ball that he lacks takes the usual
    // way through the server.
    if (runningTutorial && getUserInventoryCueBall(*user, cueBallId)) {
        user->inventory->selectedBag().selectedCueBallId = cueBallId;
        republish<InventoryCueBallSelectedEvent>();
        return Promise<InventoryBag>::resolved(user->inventory->selectedBag());
    }
    // `user` is moved away here, so the callback must not use it. `cueBallId` is a reference, but
    // `[=]` copies the string itself, which therefore outlives the call.
    return changeBag(std::move(user), SelectCueBallCommand({cueBallId}))
        .then(*this, [=, this](const InventoryBag& bag) {
            // Also when his bag held it already: another may be in play.
            if (bag.selectedCueBallId == cueBallId) republish<InventoryCueBallSelectedEvent>();
            reportCueBallSelection(cueBallId, getCueBallProgressionItem(cueBallId).get());
            return bag;
        });
}

// ---- tables ----

std::shared_ptr<InventoryTable> InventoryService::getUserInventoryTable(const User& user,
                                                                        const std::string& tableId) const {
    return getOrDefault(user.inventory->tables, tableId);
}

std::shared_ptr<InventoryTable> InventoryService::getSelectedTable(const User& user) const {
    return getUserInventoryTable(user, selectedId(user, &InventoryBag::selectedTableId));
}

std::shared_ptr<TableItem> InventoryService::getTableItem(const std::string& tableId) const {
    return getOrDefault(catalogue().tables, tableId);
}

Promise<InventoryBag> InventoryService::selectTable(std::shared_ptr<User> user, const std::string& tableId) {
    return changeBag(std::move(user), SelectTableCommand({tableId}));
}

// The answer brings only the bag. The purchased table gets into `inventory.tables` by way of
// `apply`, so a caller should not count on finding it there when this promise resolves.
Promise<InventoryBag> InventoryService::purchaseTable(std::shared_ptr<User> user, const std::string& tableId) {
    return changeBag(std::move(user), PurchaseTableCommand({tableId}));
}

Promise<InventoryBag> InventoryService::selectTablePart(std::shared_ptr<User> user, const std::string& tableId,
                                                        TablePartType tablePartType, int level) {
    return changeBag(std::move(user), SelectTablePartCommand({tableId, tablePartType, level}));
}

Promise<InventoryBag> InventoryService::purchaseTablePart(std::shared_ptr<User> user, const std::string& tableId,
                                                          TablePartType tablePartType, int level) {
    return changeBag(std::move(user), PurchaseTablePartCommand({tableId, tablePartType, level}))
        .then(*this, [=](const InventoryBag& bag) {
            // Sent from the callback, so that a purchase which fails is not counted.
            GameAnalyticsUtils::sendAnalyticsTablePartPurchase(tableId, tablePartType, level);
            return bag;
        });
}

// ---- table bonuses ----

std::shared_ptr<InventoryTableBonus> InventoryService::getUserInventoryTableBonus(const User& user,
                                                                                  TableBonusType type) const {
    return getOrDefault(user.inventory->tableBonuses, type);
}

// Null if the type has no rows or none for this level, which leaves a bonus linked to it without a
// `config`.
std::shared_ptr<TableBonusProgressionItem> InventoryService::getTableBonusProgressionItem(TableBonusType type,
                                                                                          int level) const {
    return rowOfLevel(catalogue().tableBonusProgressionConfig, type, level);
}

Promise<std::shared_ptr<InventoryTableBonus>> InventoryService::upgradeTableBonus(std::shared_ptr<User> user,
                                                                                  TableBonusType type, int level) {
    return changeBonus(std::move(user), UpgradeTableBonusCommand({type, level}));
}

// `disabled` is the state wanted, not a toggle, so sending the same value twice asks for the same
// result.
Promise<std::shared_ptr<InventoryTableBonus>> InventoryService::setTableBonusState(std::shared_ptr<User> user,
                                                                                   TableBonusType type, bool disabled) {
    return changeBonus(std::move(user), SetTableBonusStateCommand({type, disabled}));
}
