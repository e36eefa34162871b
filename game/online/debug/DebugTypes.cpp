/*
 * Registers the debug command types in one call; a new command needs its own line in
 * `registerDebugTypes` to be included.
 */
#include "engine/types/TypeDescription.h"
#include "game/online/debug/DebugCommands.h"

void registerDebugTypes() {
    registerType<ResetUserCommand>();
    registerType<ResetFriendDataCommand>();
    registerType<BigLogCommand>();
    registerType<SetUserValueCommand>();
    registerType<SetTourValueCommand>();
    registerType<FakeRewardCommand>();
    registerType<ScheduleBattleCommand>();
    registerType<SetH2HMatchDebugOptionsCommand>();
}
