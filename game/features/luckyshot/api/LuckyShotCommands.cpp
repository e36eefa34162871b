/*
 * Binds the fields of the lucky shot commands to the names under which they are read and written.
 */
#include "game/features/luckyshot/api/LuckyShotCommands.h"

#include "engine/types/TypeDescription.h"

void TakeLuckyShotParams::describe(TypeDescription<TakeLuckyShotParams>& type) {
    type.field("targetIndexAchieved", &TakeLuckyShotParams::targetIndexAchieved);
}

void TakeLuckyShotResult::describe(TypeDescription<TakeLuckyShotResult>& type) {
    // The key in the JSON differs from the field's name, so renaming the field must leave this
    // text alone.
    type.field("reward", &TakeLuckyShotResult::reward, jsonName("LuckyShotReward"))
        .field("exception", &TakeLuckyShotResult::exception);
}

void SetLuckyShotSessionStateParams::describe(TypeDescription<SetLuckyShotSessionStateParams>& type) {
    type.field("isInActiveSession", &SetLuckyShotSessionStateParams::isInActiveSession);
}
