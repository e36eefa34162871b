/*
 * Registers the eight switches of a tour's rules, each under a key equal to its member's name; a
 * switch added to the struct needs an entry of its own here to take part.
 */
#include "game/online/models/Rules.h"

#include "engine/types/TypeDescription.h"

void Rules::describe(TypeDescription<Rules>& type) {
    type.field("call8Ball", &Rules::call8Ball)
        .field("call9Ball", &Rules::call9Ball)
        .field("callAllShots", &Rules::callAllShots)
        .field("cushionShot8Ball", &Rules::cushionShot8Ball)
        .field("cushionShot9Ball", &Rules::cushionShot9Ball)
        .field("cushionShotAll", &Rules::cushionShotAll)
        .field("continueOnPocket8BallAndScratch", &Rules::continueOnPocket8BallAndScratch)
        .field("continueOnPocket8BallAndFoul", &Rules::continueOnPocket8BallAndFoul);
}
