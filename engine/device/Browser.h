// Shows a page in the desktop's browser, or a draft in its mail program.
#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"

class Browser {
public:
    // Only http, https and mailto: addresses come from servers too, and the desktop would start anything.
    void open(const std::string& url);
    Event<std::string> onUnopened;  // for whoever can show the player the address instead

    const std::vector<std::string>& opened() const { return history; }  // without a window, the oldest first

private:
    std::vector<std::string> history;
};
