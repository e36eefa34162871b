// A shot as it is reported to the match.
#pragma once
#include "engine/types/Described.h"

struct UserShotTakenAction {
    struct ShotStats {
        static void describe(TypeDescription<ShotStats>& type);
        int ballsPocketed = 0, stripesPocketed = 0, solidsPocketed = 0;
        int bankShots = 0, comboShots = 0, kickShots = 0, caromShots = 0;
        bool scratched = false, fouled = false, isBreak = false, sunk8Ball = false, isKrellShot = false;
        bool operator==(const ShotStats&) const = default;
    };
};
