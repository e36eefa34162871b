// Shows a page in the desktop's browser, or a draft in its mail program.
#pragma once
#include <string>
#include <vector>

class Browser {
public:
    // Only http, https and mailto: addresses come from servers too, and the desktop would start anything. What
    // can't be opened is shown on the sheet, to be copied.
    void open(std::string url);

    const std::vector<std::string>& opened() const { return history; }  // without a window, the oldest first

private:
    std::vector<std::string> history;
};
