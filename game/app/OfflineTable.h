// A game at the table without a server and without the start-up of the client: `./play --table`, tools and tests.
#pragma once
#include "game/features/h2h/driver/TestPoolGameModeController.h"

// Plain rules and no help: against that computer, or without one for two people.
TestModeConfig casualGame(TourType tourType = TourType::eightball, std::shared_ptr<const MatchBotConfig> computer = {});

// In place of the game before, if there was one. Ends when the balls are racked.
Task<TestPoolGameModeController*> openOfflineTable(TestModeConfig config);

// Rack after rack, and the breaks alternate. Who leaves ends the application.
Task<> playRacksAtOfflineTable(TestModeConfig config);
// The same for fast break, against a computer of that strength.
Task<> playFastBreaksAtOfflineTable(int computerStrength);
