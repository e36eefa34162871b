// What rooms and effects know of the table behind the menus. The manager of that scene derives from it.
#pragma once
#include "engine/base/Event.h"

class Camera;

class MenuTable {
public:
    static MenuTable* current();  // null where there is none, as in a match

    MenuTable(const MenuTable&) = delete;
    MenuTable& operator=(const MenuTable&) = delete;
    virtual Camera* environmentCamera() const = 0;
    virtual Camera* tableCamera() const = 0;

    // Events of whichever menu table there is or comes.
    static Event<>& onShowBackground();
    static Event<>& onHideBackground();

protected:
    MenuTable() = default;
    ~MenuTable() { setCurrent(false); }
    void setCurrent(bool isCurrent);  // when it wakes, and at its end
};
