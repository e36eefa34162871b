// What all views of the cup share: its figures as words, its medals and badges, and a player's record over all cups.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/features/cup/api/TrophyStats.h"
#include "game/online/models/CorvaneCupUserData.h"

struct Sprite;

namespace CorvaneCupUtils {

std::string placementOrdinalFormatter(std::optional<int> placement);  // 21st; "--" without one
std::string corvaneCupPointsFormatter(std::optional<int> points);
std::string corvaneCupTieBreakerFormatter(std::optional<int> tieBreaker);
std::string corvaneCupRankChangeFormatter(int placesGained);  // in green or red; empty for 0

std::shared_ptr<Sprite> determineCorvaneCupBracketBadgeSprite(std::optional<CorvaneCupBracket> bracket);
std::shared_ptr<Sprite> determineCorvaneCupBadgeSprite(std::optional<int> rank,
                                                       std::optional<CorvaneCupBracket> bracket);
std::shared_ptr<Sprite> determineRoyaleBadgeSprite(std::optional<int> rank);
std::shared_ptr<Sprite> determineTournamentBadgeSprite(std::optional<int> rank);

// Over those that have ended; the bracket is the first entry's.
CorvaneCupPlayerStats getPlayerStats(const std::vector<CorvaneCupEntry>& entries);

}  // namespace CorvaneCupUtils
