// What a computer opponent says. It is silent until there is a chat.
#pragma once
#include <string>
#include <vector>

class AIChatController {
public:
    // With this chance in 100 it says one of these.
    void attemptAnyMessage(const std::vector<std::string>& /*searches*/, float /*odds*/, bool /*skipDelay*/ = false) {}
};
