// What has changed in the inventory. The events hold the very items that lie in it; a new subscriber is told of all.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/core/events/EventHubChannel.h"

struct InventoryCue;
struct InventoryCueBall;
struct InventoryTable;
struct InventoryTableBonus;
struct TableItem;

struct InventoryCuesUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<InventoryCue>> inventoryCues;
};

struct InventoryCueBallUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<InventoryCueBall>> InventoryCueBalls;
};

struct InventoryCueBallSelectedEvent : EventHubEvent {
    std::shared_ptr<InventoryCueBall> inventoryCueBall;  // null when he doesn't own it
};

struct InventoryTablesUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<InventoryTable>> inventoryTables;
};

struct InventoryTableSelectedEvent : EventHubEvent {
    std::shared_ptr<InventoryTable> inventoryTable;  // null when he doesn't own it
};

struct InventoryTableBonusesUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<InventoryTableBonus>> inventoryTableBonuses;
};

// On the event bus: the player has chosen this one.
struct InventoryEquippedCueBallChanged {
    std::string CueBallId;
};

// On the event bus: he has looked at a cue that was new.
struct InventoryCueViewedEvent {};

// On the event bus: the player has chosen another cue.
struct InventoryEquippedCueChanged {
    std::string CueId;
};

// On the event bus: he has bought some of this ball.
struct CueBallPurchasedEvent {
    std::string CueBallId;
    int Quantity = 0;  // that he has now
};

// On the event bus: he has given a ball its star, or taken that away.
struct FavoriteCueBallsChanged {};

// On the event bus: the tables screen shows this one.
struct MyTableSelectedEvent {
    std::shared_ptr<TableItem> tableItem;
};
