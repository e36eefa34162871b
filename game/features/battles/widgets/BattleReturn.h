// The way back for a player who comes to the menus while his battle runs, as after a restart.
#pragma once
#include "engine/async/Task.h"

// Asks him whether he wants to go back. If he does, the task lasts until his visit to the menus ends. Whoever has been
// at the battle's table since the start isn't asked: he knows of it.
Task<> offerReturnToBattle(CancellationToken visit);
