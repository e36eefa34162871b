// How many pots of each special kind there were.
#pragma once
#include "game/features/match/api/UserShotTakenAction.h"
#include "game/table/driver/PocketCongratulateType.h"

struct PotCounts {
    int bank = 0, combo = 0, carom = 0, kick = 0;

    void add(PocketCongratulateType kind) {
        bank += kind == PocketCongratulateType::BANK;
        combo += kind == PocketCongratulateType::COMBO;
        carom += kind == PocketCongratulateType::CAROM;
        kick += kind == PocketCongratulateType::KICK;
    }
    // The beginning of a report; all else in it is empty.
    UserShotTakenAction::ShotStats potStats() const {
        return {.bankShots = bank, .comboShots = combo, .kickShots = kick, .caromShots = carom};
    }
};
