// The layouts that the server keeps, by name.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/online/models/GameLayout.h"
#include "game/online/net/ClientCommand.h"

// Asks for a single layout, chosen by its name alone.
struct GetGameLayoutParams {
    static void describe(TypeDescription<GetGameLayoutParams>& type);
    std::string gameLayoutName;
};
struct GetGameLayoutResult {
    static void describe(TypeDescription<GetGameLayoutResult>& type);
    // Test this before using it: an unknown name comes back as a result without a layout.
    std::optional<GameLayout> gameLayout;  // none for an unknown name
};
struct GetGameLayoutCommand : ClientCommand<GetGameLayoutParams, GetGameLayoutResult> {
    using ClientCommand::ClientCommand;
};

// Holds names only; the layout itself comes from GetGameLayoutCommand.
struct GetAllFastPlayGameLayoutNamesResult {
    static void describe(TypeDescription<GetAllFastPlayGameLayoutNamesResult>& type);
    std::vector<std::string> fastPlayGameLayoutNames;
};
// The parameter type is Empty because there is nothing to choose.
struct GetAllFastPlayGameLayoutNamesCommand : ClientCommand<Empty, GetAllFastPlayGameLayoutNamesResult> {
    using ClientCommand::ClientCommand;
};
