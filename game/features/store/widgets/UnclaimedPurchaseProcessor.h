// A step of the main menu: has the server fulfil what was paid in the device's store and never delivered.
#pragma once
#include "engine/async/Task.h"

namespace UnclaimedPurchaseProcessor {

// One purchase after the other, until he leaves the menu. One that fails stays with the device, and comes again at the
// next start.
Task<> process(CancellationToken visit);

}  // namespace UnclaimedPurchaseProcessor
