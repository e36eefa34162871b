// The order of every purchase on the tables screen.
#pragma once
#include <functional>
#include <string>

#include "engine/async/Task.h"
#include "game/online/models/CurrencyPrice.h"

// Sends him to the store until he can pay, then runs the command under that lock. False when he gives up, and when the
// server refuses.
Task<bool> payFor(CurrencyPrice price, std::string lockKey, std::function<Promise<>()> command);
