// A cancellation token for code that knows nothing of the engine, such as the ball simulation.
#pragma once
#include <stop_token>

struct StopToken : std::stop_token {};
