// The shards that a case can still bring a player. The server draws from them; with none left no chance is shown.
#pragma once
#include <vector>

#include "game/online/models/CardPacks.h"

struct GlobalGameData;
struct Inventory;

// For each table of the tours so far; once he has enough for it, for each of its parts that he still lacks.
std::vector<TablePack> wantedShards(const GlobalGameData& global, const Inventory& inventory, int tour, int count = 1);
