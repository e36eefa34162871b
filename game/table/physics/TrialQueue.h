// Runs trial shots on the workers. A search needs the outcome of one trial to choose the next, and makes up to
// thousands: so the main thread takes up trial after trial within one frame, for a few milliseconds. Where jobs run at
// once, as in tests, there is no such limit, and a search ends before the clock moves on.
#pragma once
#include "engine/async/Task.h"
#include "game/table/physics/simulation/PoolPhysicsSimulator.h"

// None when it was cancelled.
Task<std::optional<SimProgressList>> simulateTrial(PoolPhysicsSimulatorParameters parameters);
