// What all who show or choose the player's equipment need.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Task.h"
#include "game/features/inventory/api/InventoryServiceApi.h"

constexpr const char *STARTER_CUE_ID = "cue_1", *STARTER_TABLE_ID = "table_1";

InventoryServiceApi& inventoryService();

// What the player who is logged in owns; null for what he has nothing of.
std::shared_ptr<InventoryCue> ownedCue(const std::string& cueId);
std::shared_ptr<InventoryCueBall> ownedCueBall(const std::string& cueBallId);
std::shared_ptr<InventoryTable> ownedTable(const std::string& tableId);
int cueBallQuantity(const std::string& cueBallId);
// Whether he has one left, or the table at which he plays has been charged for it.
bool canPlayWith(const std::string& cueBallId);
const InventoryBag& equippedBag();
// The cue ball in play; away from the tables, the one in his bag.
std::string getEquippedCueBallId();

// The first row of each cue that isn't hidden, in the order in which players see them.
std::vector<std::shared_ptr<CueProgressionItem>> listedCues();
// The same for tables; a hidden one is listed if he has anything of it.
std::vector<std::shared_ptr<TableItem>> listedTables();
// Remembers that he has seen the upgrade that he could make, and perhaps the cue itself. True if that was news.
bool markCueSeen(const InventoryCue& cue, bool alsoAsNew);

// "× 5", or the word for a ball that isn't used up.
std::string cueBallCountText(const CueBallProgressionItem& cueBall, int quantity);
// The smaller, the more lately he played with it. The standard ball and those that he never used come last.
int recentUseRank(const InventoryCueBall& cueBall);
// Selects it and tells the bus and analytics; `menu` says where he did that. False when it isn't equipped after all.
Task<bool> equipCueBall(std::string cueBallId, std::string menu);

// Whether the server has done it. A refusal is only logged here: the link itself tells the player.
Task<bool> isAccepted(Promise<> command);
