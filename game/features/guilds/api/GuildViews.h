// What the bars around the menus need to know of the club screen.
#pragma once

class IGuildScreen {
public:
    virtual ~IGuildScreen() = default;
    virtual bool hasHistory() const = 0;  // the back key leads to an earlier tab of the club, not out of it
};
