#include "game/table/rules/fastbreak/FastBreakVerdict.h"

using enum FastBreakVerdict;

FastBreakVerdict judgeFastBreak(const FastBreakStanding& first, const FastBreakStanding& second) {
    if (first.isDone() && second.isDone()) {
        if (first.points == second.points || (!first.hasCleared && !second.hasCleared)) return tied;
        return first.points < second.points ? firstWins : secondWins;
    }
    // Each further shot costs, so who still plays with as many points as the one who has cleared can't win any more.
    if (first.hasCleared && second.points >= first.points) return firstWins;
    if (second.hasCleared && first.points >= second.points) return secondWins;
    return open;
}

FastBreakVerdict judgeTieBreak(const TieBreakShotResult& first, const TieBreakShotResult& second) {
    return first.isEqual(second) ? tied : first.isBetter(second) ? firstWins : secondWins;
}
