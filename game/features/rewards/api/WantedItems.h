// What cases and the store can still bring a player that is of use to him. The server draws from it; with none left no
// chance is shown, and the store sells him no more.
#pragma once
#include <string>
#include <vector>

#include "game/online/models/CardPacks.h"

struct GlobalGameData;
struct Inventory;

// For each table of the tours so far; once he has enough for it, for each of its parts that he still lacks.
std::vector<TablePack> wantedShards(const GlobalGameData& global, const Inventory& inventory, int tour, int count = 1);

// What the levels to come still need, beyond what he holds.
int wantedCards(const GlobalGameData& global, const Inventory& inventory, const std::string& cueId);
int wantedPoints(const GlobalGameData& global, const Inventory& inventory, TableBonusType bonus);
