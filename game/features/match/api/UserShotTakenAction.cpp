/*
 * Lists the members of ShotStats for the type system, seven counts and then five flags.
 */
#include "game/features/match/api/UserShotTakenAction.h"

#include "engine/types/TypeDescription.h"

void UserShotTakenAction::ShotStats::describe(TypeDescription<ShotStats>& type) {
    // The defaulted operator== takes in a new member by itself, but this list does not: the member
    // needs its own line.
    type.field("ballsPocketed", &ShotStats::ballsPocketed)
        .field("stripesPocketed", &ShotStats::stripesPocketed)
        .field("solidsPocketed", &ShotStats::solidsPocketed)
        .field("bankShots", &ShotStats::bankShots)
        .field("comboShots", &ShotStats::comboShots)
        .field("kickShots", &ShotStats::kickShots)
        .field("caromShots", &ShotStats::caromShots)
        .field("scratched", &ShotStats::scratched)
        .field("fouled", &ShotStats::fouled)
        .field("isBreak", &ShotStats::isBreak)
        .field("sunk8Ball", &ShotStats::sunk8Ball)
        .field("isKrellShot", &ShotStats::isKrellShot);
}
