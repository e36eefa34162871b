/*
 * Tracks the cue ball a player has in play, shows it on the button and the panel, and takes one
 * from the stock when a limited kind is used. Changes go through equip, which charges at once if
 * the player has already shot or aimed; otherwise processCueBall charges later. consumedId keeps
 * the two from charging twice for the same ball in play.
 */
#include "game/flow/modes/CueBallSystem.h"

#include "game/core/events/EventBusRef.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/hud/CueBallButtonController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

CueBallSystem::CueBallSystem(std::shared_ptr<User> user, PlayerHudElementController* panel,
                             CueBallButtonController& button, std::shared_ptr<RuzuDuzuPlayer> player)
    : user(std::move(user)), panel(panel), button(&button), player(std::move(player)) {
    EventBusRef::instance()->eventBus().subscribe<InventoryEquippedCueBallChanged>(
        *this, [this](const InventoryEquippedCueBallChanged& change) {
            if (change.CueBallId == InventoryCueBall::DEFAULT_CUEBALLID) assignPlayerDefaultCueBall(true);
        });
}

CueBallSystem::CueBall CueBallSystem::CurrentlyEquippedCueBall() const {
    // The inventory's entry is preferred, as its quantity is the one that counts. A ball that
    // isn't in the inventory is returned as it was equipped, and null means that none is.
    const auto* const owned = equipped ? user->inventory->cueBalls.find(equipped->cueBallId) : nullptr;
    return owned ? *owned : equipped;
}

bool CueBallSystem::HasConsumed() const { return equipped && equipped->cueBallId == consumedId; }
void CueBallSystem::setConsumedCueBall() { consumedId = equipped->cueBallId; }

void CueBallSystem::assignPlayerSpecifiedCueBall(const CueBall& cueBall, bool playEquipCueBallAnim) {
    if (!cueBall) return;
    const CueBall inPlay = CurrentlyEquippedCueBall();
    // Quantity 0 means that the last one has been taken from the stock and is in play now. A
    // request for the default ball is then ignored, so the last one stays in play; a change to
    // another kind still goes through.
    const bool isLastOfItsKind = inPlay && inPlay->quantity == 0;
    if (isLastOfItsKind && cueBall->cueBallId == InventoryCueBall::DEFAULT_CUEBALLID) return;
    equip(cueBall, playEquipCueBallAnim, false);
}

void CueBallSystem::assignPlayerDefaultCueBall(bool playEquipAnim) {
    equip(user->inventory->cueBalls.at(InventoryCueBall::DEFAULT_CUEBALLID), playEquipAnim, true);
}

void CueBallSystem::equip(const CueBall& cueBall, bool playEquipCueBallAnim, bool forcePlay) {
    if (equipped && equipped->cueBallId == cueBall->cueBallId) return;
    equipped = cueBall;
    player->cueBallProgressionItem = cueBall->config;
    if (panel) panel->setCueBall(cueBall->cueBallId);
    button->setCueBall(cueBall, playEquipCueBallAnim, forcePlay);
    player->applyCueBall(true, false);
    SendCueBallEquipUpdate.raise(equipped);
    // While neither flag is set, changing balls costs nothing.
    if (!playerHasFirstShot && !playerHasShotOrAimed) return;
    if (isConsumable() && !HasConsumed()) consumeCueBall();
    // Raised for unlimited balls too, unlike in processCueBall.
    SendCueBallDeductUpdate.raise(equipped);
}

bool CueBallSystem::isConsumable() const {
    // A ball without a config is treated as unlimited.
    return equipped && equipped->config && equipped->config->refillType != RefillType::unlimited;
}

void CueBallSystem::processCueBall() {
    if (!isConsumable() || HasConsumed()) return;
    consumeCueBall();
    SendCueBallDeductUpdate.raise(equipped);
    button->playCueBallDeductAnim();
}

void CueBallSystem::consumeCueBall() {
    // Marked before the stock is looked at, so a ball with none left also counts as consumed and
    // isn't tried again.
    setConsumedCueBall();
    const CueBall inPlay = CurrentlyEquippedCueBall();
    const int before = inPlay->quantity;
    if (before <= 0) return;
    // Lowers the quantity in the entry itself: from 3, the button gets 3 and 2, and the entry
    // keeps 2.
    button->setCueBallDeductData(before, --inPlay->quantity);
}

void CueBallSystem::playFirstCueBallEquipAnim(bool hardReset) { button->playFirstCueBallEquipAnim(true, hardReset); }

void CueBallSystem::forceChangeCueBallButtonImage(const std::string& cueBallId) {
    button->forceSetCueBallImage(cueBallId);
}

std::string CueBallSystem::getCueBallSystemDebuggingInfo() const {
    const CueBall inPlay = CurrentlyEquippedCueBall();
    std::string info =
        !inPlay ? "NO CurrentlyEquippedCueBall\n"
                : "CurrentlyEquippedCueBall: " + inPlay->cueBallId + " " + std::to_string(inPlay->quantity) + "\n";
    for (const std::string& line : debugTraces) info += line + "\n";
    return info;
}
