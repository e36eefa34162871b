#include "engine/base/PerRun.h"

#include <vector>

namespace {
std::vector<PerRunBase*>& inUse() {
    static std::vector<PerRunBase*> all;
    return all;
}
}  // namespace

void PerRunBase::used() { inUse().push_back(this); }

void PerRunBase::endRun() {
    while (!inUse().empty()) {
        PerRunBase* const last = inUse().back();
        inUse().pop_back();
        last->reset();
    }
}
