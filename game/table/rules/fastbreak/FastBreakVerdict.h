// Who has won a fast break. The table and the server both ask here, after every shot and every turn that ran out.
#pragma once
#include "game/table/rules/fastbreak/TieBreakShotResult.h"

enum class FastBreakVerdict { open, firstWins, secondWins, tied };

struct FastBreakStanding {
    int points = 0;
    bool hasCleared = false, isOutOfShots = false;

    bool isDone() const { return hasCleared || isOutOfShots; }
};

FastBreakVerdict judgeFastBreak(const FastBreakStanding& first, const FastBreakStanding& second);
// When both have had their shot; a tie is then a draw.
FastBreakVerdict judgeTieBreak(const TieBreakShotResult& first, const TieBreakShotResult& second);
