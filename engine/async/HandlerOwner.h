// The owner of a handler as the one who calls it knows it: a dead owner's handler doesn't run, a living one's memory
// stays while its handler runs.
#pragma once
#include "engine/base/Owner.h"

class HandlerOwner {
public:
    explicit HandlerOwner(const Owner& owner) : life(owner.life()), memory(owner.weak_from_this()) {}
    bool isAlive() const { return life->isAlive(); }
    // None while the owner is still being constructed.
    std::shared_ptr<const Owner> pin() const { return memory.lock(); }

private:
    std::shared_ptr<const Life> life;
    std::weak_ptr<const Owner> memory;
};
