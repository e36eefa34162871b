/*
 * Holds the current menu table and two events that outlive it.
 */
#include "game/table/render/room/MenuTable.h"

#include "engine/base/PerRun.h"

namespace {
MenuTable* shown = nullptr;
PerRun<Event<>> showing, hiding;
}  // namespace

MenuTable* MenuTable::current() { return shown; }
Event<>& MenuTable::onShowBackground() { return *showing; }
Event<>& MenuTable::onHideBackground() { return *hiding; }

void MenuTable::setCurrent(bool isCurrent) {
    // A table that ends clears the pointer only if it is its own.
    if (isCurrent || shown == this) shown = isCurrent ? this : nullptr;
}
