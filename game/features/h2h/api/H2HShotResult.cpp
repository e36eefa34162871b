/*
 * Gives each outcome of a shot its text name. The list is kept by hand, so a new enumerator needs
 * an entry too.
 */
#include "game/features/h2h/api/H2HShotResult.h"

#include "engine/types/TypeDescription.h"

void describe(EnumDescription<H2HShotResult>& type) {
    using enum H2HShotResult;
    type.value("CONTINUE_TURN", CONTINUE_TURN)
        .value("END_TURN", END_TURN)
        .value("END_TURN_BALL_IN_HAND", END_TURN_BALL_IN_HAND)
        .value("WIN_GAME", WIN_GAME)
        .value("LOSE_GAME", LOSE_GAME)
        .value("OBJECTIVE_COMPLETE", OBJECTIVE_COMPLETE);
}
