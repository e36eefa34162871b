// The time that a board of coins won covers.
#pragma once
#include "engine/types/Described.h"

enum class LeaderboardSpan { ALL_TIME, WEEKLY };
void describe(EnumDescription<LeaderboardSpan>& type);
