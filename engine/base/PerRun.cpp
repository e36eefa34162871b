/*
 * Records each per-run value once it is made and destroys them in reverse, so a value goes before
 * those that its making used.
 */
#include "engine/base/PerRun.h"

#include <utility>
#include <vector>

namespace {
std::vector<PerRunBase*>& inUse() {
    static std::vector<PerRunBase*> all;
    return all;
}
}  // namespace

void* PerRunBase::makeNow() {
    void* const made = make();  // may itself use others, which then outlive it
    value = made;
    inUse().push_back(this);
    return made;
}

void PerRunBase::reset() { destroy(std::exchange(value, nullptr)); }

void PerRunBase::endRun() {
    // Tested anew each time, since a destructor may use a value and so make it again.
    while (!inUse().empty()) {
        PerRunBase* const last = inUse().back();
        inUse().pop_back();
        last->reset();
    }
}
