/*
 * Pairs each field of the debug commands' parameters and results with the name it goes by in its
 * type description. A field added to one of these structs needs an entry here as well, or the
 * description does not know it.
 */
#include "game/online/debug/DebugCommands.h"

#include "engine/types/TypeDescription.h"

void BigLogResult::describe(TypeDescription<BigLogResult>& type) { type.field("result", &BigLogResult::result); }

// `SetUserValueCommand` and `SetTourValueCommand` share these parameters, so a change here reaches
// both.
void SetUserValueParams::describe(TypeDescription<SetUserValueParams>& type) {
    type.field("valueType", &SetUserValueParams::valueType)
        .field("subType", &SetUserValueParams::subType)
        .field("subType2", &SetUserValueParams::subType2)
        .field("amount", &SetUserValueParams::amount)
        .field("longValue", &SetUserValueParams::longValue);
}

void FakeRewardParams::describe(TypeDescription<FakeRewardParams>& type) {
    type.field("valueType", &FakeRewardParams::valueType)
        .field("subType", &FakeRewardParams::subType)
        .field("amount", &FakeRewardParams::amount);
}

void ScheduleBattleParams::describe(TypeDescription<ScheduleBattleParams>& type) {
    type.field("secsUntilStart", &ScheduleBattleParams::secsUntilStart);
}

void SetH2HMatchDebugOptionsParams::describe(TypeDescription<SetH2HMatchDebugOptionsParams>& type) {
    // The names are plain strings: renaming a member does not change them, and they should not
    // drift by accident.
    type.field("matchId", &SetH2HMatchDebugOptionsParams::matchId)
        .field("forceCpuHoleOutNextShot", &SetH2HMatchDebugOptionsParams::forceCpuHoleOutNextShot)
        .field("toggleEnableCpuSlowPlay", &SetH2HMatchDebugOptionsParams::toggleEnableCpuSlowPlay);
}

void SetH2HMatchDebugOptionsResult::describe(TypeDescription<SetH2HMatchDebugOptionsResult>& type) {
    type.field("cpuSlowPlayEnabled", &SetH2HMatchDebugOptionsResult::cpuSlowPlayEnabled)
        .field("exception", &SetH2HMatchDebugOptionsResult::exception);
}
