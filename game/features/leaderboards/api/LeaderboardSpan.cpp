/*
 * Gives each span of time the name it is described by.
 */
#include "game/features/leaderboards/api/LeaderboardSpan.h"

#include "engine/types/TypeDescription.h"

void describe(EnumDescription<LeaderboardSpan>& type) {
    type.value("ALL_TIME", LeaderboardSpan::ALL_TIME).value("WEEKLY", LeaderboardSpan::WEEKLY);
}
