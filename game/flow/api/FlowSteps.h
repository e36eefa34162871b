// What features add to the screen flow, which can't know them. The start-up list names the steps in their order; each
// begins when the one before has resolved.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"

struct EndedMatch {
    std::optional<std::string> cueSchoolId, checkpointChallengeId;
};

struct FlowSteps {
    virtual ~FlowSteps() = default;

    std::vector<std::function<Promise<>()>> afterLogin = {};                   // before the first screen
    std::vector<std::function<Promise<>(const EndedMatch&)>> afterMatch = {};  // on the way back to the menus
};
