// A shot as it is reported to the match. Each kind of match adds what it needs.
#pragma once
#include <optional>

#include "engine/types/Described.h"
#include "game/features/match/api/UserMatchAction.h"

struct UserShotTakenAction : UserShotAction {
    static void describe(TypeDescription<UserShotTakenAction>& type);
    using UserShotAction::UserShotAction;

    struct ShotStats {
        static void describe(TypeDescription<ShotStats>& type);
        int ballsPocketed = 0, stripesPocketed = 0, solidsPocketed = 0;
        int bankShots = 0, comboShots = 0, kickShots = 0, caromShots = 0;
        bool scratched = false, fouled = false, isBreak = false, sunk8Ball = false, isKrellShot = false;
        bool operator==(const ShotStats&) const = default;
    };

    std::optional<ShotStats> shotStats;  // none when his time ran out
};
