// What head-to-head matches earn the player's club.
#pragma once
#include <optional>

#include "engine/async/Task.h"
#include "game/online/models/GuildLeagueSeason.h"

// Zeros for a tour too far below his highest, and once the season is over; none where the season doesn't know the tour.
// Fails without a club.
Task<std::optional<GuildLeagueSeason::PointsConfig::H2HPointMap>> guildPointsOfTour(TourType tourType, int tour);

// Queues the toast after a match, if it has earned any.
void announceGuildPoints(TourType tourType, int tour, bool hasWon);
