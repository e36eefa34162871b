// Shows what a shot has earned of the table's bonuses, and puts out what has paid.
#pragma once
#include "game/table/rules/bonuses/TableBonusesManager.h"

class IH2HDriver;
class PoolEngineManager;

struct TableBonusRewards {
    IH2HDriver& driver;
    PoolEngineManager& table;
    std::shared_ptr<RuzuDuzuPlayer> player;
    const std::vector<BonusEarned>& bonuses;

    void showThoseOf(TableBonusesManager::BonusState::Pot pot) const;  // when the ball drops
    void showFeltBonus() const;                                        // when all lie still
};
