/*
 * Answers what the logged-in player owns, has equipped and may be shown, and carries out the
 * equipping of a cue ball. The look-ups go through the inventory service with the current user,
 * whom they dereference, so they need someone to be logged in. The lists are built anew from the
 * catalogue at each call and hold its own items, not copies. Equipping sends the command, turns a
 * refusal into false, and tells the event bus and analytics only once the bag really holds the new
 * ball.
 */
#include "game/features/inventory/api/Equipment.h"

#include <algorithm>
#include <climits>

#include "engine/base/Log.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/flow/modes/PoolGameModeBaseDriver.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/User.h"
#include "game/table/modes/GameModeManager.h"
#include "game/ui/framework/UIManager.h"

InventoryServiceApi& inventoryService() { return service<InventoryServiceApi>(); }

std::shared_ptr<InventoryCue> ownedCue(const std::string& cueId) {
    return inventoryService().getUserInventoryCue(*currentUser(), cueId);
}

std::shared_ptr<InventoryCueBall> ownedCueBall(const std::string& cueBallId) {
    return inventoryService().getUserInventoryCueBall(*currentUser(), cueBallId);
}

std::shared_ptr<InventoryTable> ownedTable(const std::string& tableId) {
    return inventoryService().getUserInventoryTable(*currentUser(), tableId);
}

int cueBallQuantity(const std::string& cueBallId) {
    const auto owned = ownedCueBall(cueBallId);
    // A ball that he never had and one that he has used up both give 0.
    return owned ? owned->quantity : 0;
}

bool canPlayWith(const std::string& cueBallId) {
    // When his last ball has been charged for the match his quantity may already be 0, and the
    // second test still lets him play with that one.
    return cueBallQuantity(cueBallId) >= 1 || PoolGameModeBaseDriver::chargedCueBallId() == cueBallId;
}

const InventoryBag& equippedBag() { return currentUser()->inventory->selectedBag(); }

std::string getEquippedCueBallId() {
    // The argument of value_or is evaluated in any case, so the bag is read, and a user needed,
    // even while a table supplies the ball.
    return PoolGameModeBaseDriver::currentCueBallId().value_or(equippedBag().selectedCueBallId);
}

// The first row speaks for the whole cue: if it is hidden, no later level brings the cue into the
// list. A cue without rows is skipped before front() is called on it.
std::vector<std::shared_ptr<CueProgressionItem>> listedCues() {
    std::vector<std::shared_ptr<CueProgressionItem>> cues;
    for (const auto& [id, levels] : currentGameData()->cueProgressionConfig)
        if (!levels.empty() && !levels.front()->hidden) cues.push_back(levels.front());
    // Stable, so cues with the same orderId keep the order of the catalogue and don't swap places
    // between calls.
    std::ranges::stable_sort(cues, {}, [](const auto& cue) { return cue->metadata.orderId; });
    return cues;
}

std::vector<std::shared_ptr<TableItem>> listedTables() {
    std::vector<std::shared_ptr<TableItem>> tables;
    for (const auto& [id, table] : currentGameData()->tables)
        if (!table->metadata.hidden || ownedTable(id)) tables.push_back(table);
    std::ranges::stable_sort(tables, {}, [](const auto& table) { return table->metadata.orderId; });
    return tables;
}

// The two kinds of news are judged apart, and the cue itself counts only if the caller asks for
// it. Without news nothing is saved and no event goes out, so it can be called again for the same
// cue at little cost.
bool markCueSeen(const InventoryCue& cue, bool alsoAsNew) {
    ClientSettings& settings = editableClientSettings();
    const bool seesCue = alsoAsNew && !cue.hasSeenCue(settings);
    const bool seesUpgrade = cue.isUpgradeAvailable() && !cue.hasSeenCueUpgrade(settings);
    if (!seesCue && !seesUpgrade) return false;
    if (seesCue) settings.viewedNewCues.push_back(cue.cueId);
    // Stores the level that he has, not the one he could reach: for a cue at level 3 that can go
    // to 4, this keeps 3. It replaces the entry from an earlier level.
    if (seesUpgrade) settings.viewedUpgradableCueLevels[cue.cueId] = cue.level;
    // Changed and saved before the event is published, so that whoever hears it finds the new
    // settings.
    saveClientSettings();
    EventBusRef::instance()->eventBus().publish(InventoryCueViewedEvent{});
    return true;
}

std::string cueBallCountText(const CueBallProgressionItem& cueBall, int quantity) {
    // For an unlimited ball the quantity is ignored.
    if (cueBall.refillType == RefillType::unlimited) return localized("inventory.cueBall.unlimited");
    return localized("inventory.cueBall.count", {{"value", toBigRounded(quantity)}});
}

int recentUseRank(const InventoryCueBall& cueBall) {
    // Index 0 ranks before 3, and both before the standard ball, even if that was used last. All
    // that get INT_MAX are tied, so a sort must be stable to keep their order.
    return cueBall.cueBallId == InventoryCueBall::DEFAULT_CUEBALLID ? INT_MAX : cueBall.lastUsedIndex.value_or(INT_MAX);
}

static const char* equipLocation() {
    const UIView* const screen = layerOf(LayerType::Screen).getCurrentView();
    // On this loading screen he counts as in a game even if no game mode is set yet. There may be
    // no screen at all, hence the test for null.
    const bool isPaired = screen && screen->path == TemplatePaths::LoadingVsMatch;
    const bool isPlaying = GameModeManager::getCurrentGameMode() != nullptr;
    return isPaired || isPlaying ? "IN_GAME" : "MAIN_MENU";
}

// The strings are taken by value because the coroutine goes on after its caller's arguments may be
// gone.
Task<bool> equipCueBall(std::string cueBallId, std::string menu) {
    if (!co_await isAccepted(all(inventoryService().selectCueBall(currentUser(), cueBallId)))) co_return false;
    // The bag that the command brings is dropped by all(), so the equipped ball is looked up again
    // after the wait.
    if (equippedBag().selectedCueBallId != cueBallId) co_return false;  // the last one was used up meanwhile
    EventBusRef::instance()->eventBus().publish(InventoryEquippedCueBallChanged{cueBallId});
    postAnalytics(AnalyticsName::EQUIP_ITEM,
                  {{AnalyticsKey::ITEM_TYPE, AnalyticsWord::CUE_BALL},
                   {AnalyticsKey::WHAT, inventoryService().getCueBallProgressionItem(cueBallId)->getName()},
                   {AnalyticsKey::MENU, menu},
                   {AnalyticsKey::LOCATION, equipLocation()}});
    co_return true;
}

// Awaits the command and maps its outcome: done is true, an Exception is false and a line in the
// log.
Task<bool> isAccepted(Promise<> command) {
    try {
        co_await command;
        co_return true;
    } catch (const CancelledException&) {
        // Cancelling isn't a refusal. Were it turned into false, the waiting caller would carry on
        // as if the server had said no.
        throw;
    } catch (const Exception& refusal) {
        logWarning(std::string("The inventory stays as it was: ") + refusal.what());
        co_return false;
    }
}
