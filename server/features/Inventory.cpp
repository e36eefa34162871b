// What a player takes to his matches.
#include "game/online/models/Inventory.h"

#include "game/features/inventory/api/InventoryCommands.h"
#include "game/online/models/User.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"

namespace server {
namespace {

// An honest client may ask for one that has just been used up: his bag then stays as it is.
UpdatedBagResult selectCueBall(Transaction& tx, const SelectCueBallParams& asked) {
    Inventory& inventory = *tx.user().inventory;
    if (need(inventory.cueBalls, asked.cueBallId).quantity >= 1)
        inventory.selectedBag().selectedCueBallId = asked.cueBallId;
    return {inventory.selectedBag()};
}

}  // namespace

void addInventory(Routes& routes) { routes.command<SelectCueBallCommand>(selectCueBall); }

}  // namespace server
