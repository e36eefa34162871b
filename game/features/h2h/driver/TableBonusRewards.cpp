/*
 * Matches the bonuses a player has earned against one potted ball or against the felt, passes each
 * match to the HUD and puts out its marking on the table. Pots are handled ball by ball and skip
 * felt entries, while the felt has a call of its own, so neither shows the other's reward.
 */
#include "game/features/h2h/driver/TableBonusRewards.h"

#include <algorithm>

#include "game/table/driver/IH2HDriver.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/hud/CommonPoolGameUIController.h"

void TableBonusRewards::showThoseOf(TableBonusesManager::BonusState::Pot pot) const {
    bool isRewarded = false, isLast = false;
    for (const BonusEarned& bonus : bonuses) {
        if (bonus.bonusType != TableBonusType::felt && bonus.ballId == pot.ballId && bonus.pocketId == pot.pocketId) {
            if (bonus.bonusType == TableBonusType::pocket) table.turnOffPocketTextAnimation(player);
            driver.gameUIController()->onReceivingTableBonusReward(player, bonus);
            isRewarded = true;
        }
        isLast |= isRewarded && bonus.maxBonusesReached;
    }
    // Waits for the loop to finish, so that each reward of this pot is shown before the table's
    // bonuses go out.
    if (isLast) table.turnOffTableBonuses(player);
}

void TableBonusRewards::showFeltBonus() const {
    const auto felt = std::ranges::find(bonuses, TableBonusType::felt, &BonusEarned::bonusType);
    if (felt == bonuses.end()) return;
    table.turnOffFeltBonus(player, true);
    driver.gameUIController()->onReceivingTableBonusReward(player, *felt);
    if (std::ranges::any_of(bonuses, &BonusEarned::maxBonusesReached)) table.turnOffTableBonuses(player);
}
