// The text that the player has copied: the desktop's, or one in memory while there is no window.
#pragma once
#include <string>
#include <vector>

class Clipboard {
public:
    std::string text();  // throws when it can't be read
    void setText(std::string text);

    // For tests.
    const std::vector<std::string>& written() const { return history; }  // without a window, the oldest first
    bool failNextRead = false;

private:
    std::vector<std::string> history;
};
