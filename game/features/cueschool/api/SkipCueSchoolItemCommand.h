// Skips a tier. The new place on the ladder follows as sideband data.
#pragma once
#include <string>

#include "engine/types/Described.h"
#include "game/online/net/ClientCommand.h"

struct SkipCueSchoolItemParams {
    static void describe(TypeDescription<SkipCueSchoolItemParams>& type);
    std::string itemToSkip;
};
struct SkipCueSchoolItemCommand : ClientCommand<SkipCueSchoolItemParams> {
    using ClientCommand::ClientCommand;
};
