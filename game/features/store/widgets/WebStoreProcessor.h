// A step of the main menu: follows the web store's sign-in link, then offers to collect what was bought there.
#pragma once
#include "engine/async/Task.h"

namespace WebStoreProcessor {

constexpr const char* signInCommand = "xsolla-authorization";  // of its link

// Ends when nothing is left to collect, when he declines or leaves the menu, or at the first failure, which it shows.
Task<> process(CancellationToken visit);

}  // namespace WebStoreProcessor
