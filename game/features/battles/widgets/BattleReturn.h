// For whoever comes to the menus while his battle runs, as after a restart.
#pragma once
#include "engine/async/Task.h"

// Tells him, and leads him back if he likes; then it ends only with his visit. Once he has been at its table he knows.
Task<> offerReturnToBattle(CancellationToken visit);
