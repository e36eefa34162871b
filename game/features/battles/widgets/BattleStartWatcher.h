// What calls a player to the battle that he has entered, when he is elsewhere in the menus: a banner before it begins,
// and a question while it runs.
#pragma once
#include <set>
#include <string>

#include "engine/async/Task.h"
#include "game/core/startup/ComponentSingleton.h"

// One of the game's managers. It puts up each banner and each question once a battle.
class BattleStartWatcher : public ComponentSingleton<BattleStartWatcher> {
public:
    static bool isInMenusOutsideLobby();
    // True when he is on his way back. Whoever has been at the battle's table since the start isn't asked: he knows of it.
    Task<bool> offerReturn();

protected:
    void onFirstFrame() override;

private:
    void announceIfDue();
    std::set<std::string> displayedBanners;
    std::string offeredBattle;
};

// For the steps of a menu. If he goes back, it lasts until his visit to the menu ends.
Task<> offerReturnToBattle(CancellationToken visit);
