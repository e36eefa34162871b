// A short message on the screen of a match.
#pragma once
#include <string>

struct MessageInfo {
    std::string message;
    bool isNegative = false;  // the local player's foul or loss
    bool displayAIChatMessageIfApplicable = true;
    float delay = 0;  // seconds before it shows
};
