/*
 * Sets up and runs what matches without a server have in common: the table, the equipment, the
 * name plates and the question before leaving. The presence of a user decides most of it: a
 * logged-in user's table, inventory and cue ball choices are used, and otherwise the room and the
 * house equipment stand in. seatPlayers needs the players and the HUD to exist, since it fills the
 * one from the other.
 */
#include "game/features/h2h/driver/OfflineMatchDriver.h"

#include "game/core/text/LocManager.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/online/models/HouseEquipment.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/ui/framework/Dialogs.h"

// ---- loading ----

TableSceneLoaderInfo OfflineMatchDriver::determineTableToLoad() {
    // A logged-in user gets the table he selected. Otherwise an item is made up on the spot from
    // room, which a subclass can change before this is called.
    if (user) return TableSceneLoaderInfo::createFromUsersSelectedTable();
    const auto table = std::make_shared<TableItem>();
    table->asset = room;
    table->configurable = true;
    return {table};
}

// One percentage goes into each kind of miss: with 30, straight shots get 30, both bank lists {30,
// 30} and both kick configs two lists of four 30s. The parentheses of std::vector matter, as
// braces would make a list of the count and the percentage. Without combos the combo config is
// left empty.
std::shared_ptr<MatchBotConfig> OfflineMatchDriver::botThatMisses(int percent, std::optional<ComboConfig> combos) {
    const auto bot = std::make_shared<MatchBotConfig>();
    MatchBotConfig::AIRulesConfig& rules = bot->aiRulesConfig;
    rules.straightMissPct = percent;
    rules.bankShotMissPcts = rules.cushionRuleBankShotMissPcts = std::vector(2, percent);
    rules.kickShotConfig = rules.cushionRuleKickShotConfig = {std::vector(4, percent), std::vector(4, percent)};
    rules.comboConfig = combos;
    return bot;
}

void OfflineMatchDriver::seatPlayers() {
    // Must come first: the plates below read the cue ball item that this gives to each player.
    setupCueAndCueBall();
    for (const Player& player : RuzuDuzuPlayer::players()) {
        panelOf(*player).setPlayerName(nameOf(*player));
        panelOf(*player).setCueBall(player->cueBallProgressionItem->cueBallId);
    }
}

// Both play with the user's equipment, or with that of the house.
void OfflineMatchDriver::setupCueAndCueBall() {
    for (const Player& player : RuzuDuzuPlayer::players()) {
        if (user) {
            // Both seats load from the same inventory and differ only in the player id.
            loadPlayerInventory(player, *user->inventory, player->playerId);
        } else {
            player->setupCue(HouseEquipment::get().houseCue);
            player->setupCueBall(HouseEquipment::get().houseCueBall, false, false);
        }
    }
    const Player local = RuzuDuzuPlayer::mainPlayer();
    // The same cue id is given twice because both players use the same cue.
    gameUIController()->init(local->cueProgressionItem->cueId, local->cueProgressionItem->cueId);
    // Without a user there is no inventory to choose from, so cueBallSystem is not created and no
    // selection is listened for.
    if (!user) return;
    cueBallSystem = makeOwner<CueBallSystem>(user, nullptr, *gameUIController()->cueBallButton, local);
    // at throws if the equipped cue ball is not in the inventory, so the two have to agree by now.
    cueBallSystem->assignPlayerSpecifiedCueBall(user->inventory->cueBalls.at(local->cueBallProgressionItem->cueBallId),
                                                false);
    EventHub::instance()->subscribe<InventoryCueBallSelectedEvent>(
        whileRunning(), [this](const InventoryCueBallSelectedEvent& event) {
            // Later choices pass true where the initial assignment above passes false.
            cueBallSystem->assignPlayerSpecifiedCueBall(event.inventoryCueBall, true);
        });
}

void OfflineMatchDriver::afterLoad() {
    PoolGameModeBaseDriver::afterLoad();
    // There is no opponent or server to wait for, so the match may be shown as soon as the base
    // class has finished.
    raiseReadyToShow();
}

// The returned promise is resolved at once and does not wait for the answer; leaving happens
// later, in the callback, if the player says yes.
Promise<> OfflineMatchDriver::onBackButton() {
    const PlayerQuestion question{.title = "hotSeat.leaveQuestion", .yes = "hotSeat.leave", .no = "hotSeat.stay"};
    askPlayer(question).done(whileRunning(), [this](bool leaves) {
        if (leaves) quit();
    });
    return Promise<>::resolved();
}

// ---- the HUD ----

std::string OfflineMatchDriver::nameOf(const RuzuDuzuPlayer& player) const {
    if (!isAtThisDevice(player)) return localized("hotSeat.computer");
    // Ids count from 0 and the names from 1, so player 0 is shown with the number 1.
    return localized("hotSeat.player", {{"number", std::to_string(player.playerId + 1)}});
}

GenericGameModeUIController* OfflineMatchDriver::genericUIController() { return gameUIController(); }
PlayerHudElementController* OfflineMatchDriver::getPlayerUI() { return gameUIController()->userHudElement.get(); }
PlayerHudElementController* OfflineMatchDriver::getOpponentUI() { return gameUIController()->opponentHudElement.get(); }
PlayerHudElementController& OfflineMatchDriver::panelOf(const RuzuDuzuPlayer& player) {
    // Goes by the local player, not by who sits at this device: with two people at one device, the
    // second still gets the opponent's panel.
    return player.isLocalPlayer() ? *getPlayerUI() : *getOpponentUI();
}

void OfflineMatchDriver::setGameMessage(const MessageInfo& message) { gameUIController()->setGameMessage(message); }
void OfflineMatchDriver::setHint(bool enable, const std::string& text) { gameUIController()->setHint(enable, text); }
