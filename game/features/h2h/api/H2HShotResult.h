// What a shot means for the match of two players.
#pragma once
#include "engine/types/Described.h"

enum class H2HShotResult { CONTINUE_TURN, END_TURN, END_TURN_BALL_IN_HAND, WIN_GAME, LOSE_GAME, OBJECTIVE_COMPLETE };

void describe(EnumDescription<H2HShotResult>& type);
