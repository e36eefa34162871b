// What the cup's screen is opened with.
#pragma once
#include <string>

struct CorvaneCupLoadData {
    enum class View { OVERALL, TOURNAMENT, ROYALE };
    std::string userId;
    View startOnView = View::OVERALL;
};
