/*
 * Turns the figures of a cup into texts and badge sprites, and sums up a player's finished cups.
 * The three badge families share one helper, which adds a word for the rank to a path stem, so
 * they use the same rank limits. Most functions accept an absent value and have a fallback for it:
 * a dash text, zero points or the plain player badge.
 */
#include "game/features/cup/widgets/CorvaneCupUtils.h"

#include "engine/data/Culture.h"
#include "engine/data/NumberText.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Resources.h"
#include "engine/types/EnumName.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/core/time/TimeUtil.h"

namespace CorvaneCupUtils {
namespace {

// The limits are inclusive and tested from the outside in: 1 gives champion, 10 top10, 11 top25,
// 26 top50 and 51 player. An absent, zero or negative rank gives player too. Each stem therefore
// needs an image for all five words.
std::shared_ptr<Sprite> badge(const std::string& stem, std::optional<int> rank) {
    const int place = rank.value_or(0);
    const char* const word = place <= 0 || place > 50 ? "player"
                             : place > 25             ? "top50"
                             : place > 10             ? "top25"
                             : place > 1              ? "top10"
                                                      : "champion";
    return resources().load<Sprite>(stem + '_' + word);
}

}  // namespace

std::string placementOrdinalFormatter(std::optional<int> placement) {
    // Zero is treated like no placement. The test also keeps the dereferences behind it from
    // touching an empty optional.
    return placement.value_or(0) == 0 ? "--" : std::to_string(*placement) + toOrdinalSuffix(*placement);
}

std::string corvaneCupPointsFormatter(std::optional<int> points) {
    // An empty optional is not equal to 1, so it goes on to the general text and is shown as 0.
    if (points == 1) return localized("corvaneCup.one-point");
    return localized("corvaneCup.points", {{"points", localizedNumber(points.value_or(0))}});
}

std::string corvaneCupTieBreakerFormatter(std::optional<int> tieBreaker) {
    return localized("corvaneCup.tie-breaker", {{"points", localizedNumber(tieBreaker.value_or(0))}});
}

std::string corvaneCupRankChangeFormatter(int placesGained) {
    if (placesGained == 0) return {};
    // Only the pattern for a gain writes a sign of its own.
    return formatText(placesGained < 0 ? "<color=#FF4050>{0}</color>" : "<color=#2EE68A>+{0}</color>", placesGained);
}

std::shared_ptr<Sprite> determineCorvaneCupBracketBadgeSprite(std::optional<CorvaneCupBracket> bracket) {
    // Without a rank the helper picks the player variant, so this is the plain medal of the
    // bracket.
    return determineCorvaneCupBadgeSprite(std::nullopt, bracket);
}

std::shared_ptr<Sprite> determineCorvaneCupBadgeSprite(std::optional<int> rank,
                                                       std::optional<CorvaneCupBracket> bracket) {
    const std::string metal = toLower(enumName(bracket.value_or(CorvaneCupBracket::TIN)));
    // Without a bracket the rank is dropped as well: rank 1 with no bracket gives the tin player
    // medal, not the tin champion.
    return badge("Images/crv-cup-medals/crvCup_medal_" + metal, bracket ? rank : std::nullopt);
}

std::shared_ptr<Sprite> determineRoyaleBadgeSprite(std::optional<int> rank) {
    return badge("Images/royale-cup-badges/royaleCup_badge", rank);
}

std::shared_ptr<Sprite> determineTournamentBadgeSprite(std::optional<int> rank) {
    return badge("Images/tournament-cup-badges/tournamentCup_badge", rank);
}

CorvaneCupPlayerStats getPlayerStats(const std::vector<CorvaneCupEntry>& entries) {
    int count = 0, best = 0, sum = 0;
    for (const CorvaneCupEntry& entry : entries) {
        if (entry.endTime > TimeUtil::now()) continue;
        // A sum of 0 means no rank has been added yet, so the first finished cup sets best, which
        // would otherwise stay at its initial 0. Ranks 12, 4 and 8 give a count of 3, a best of 4
        // and a mean of 8.
        if (sum <= 0 || entry.corvaneCupRank < best) best = entry.corvaneCupRank;
        sum += entry.corvaneCupRank;
        ++count;
    }
    // The count check avoids a division by zero when no cup has ended. The bracket is taken even
    // if the first cup is still running.
    return {count, best, count > 0 ? static_cast<float>(sum) / static_cast<float>(count) : 0,
            entries.empty() ? std::nullopt : std::optional(entries.front().bracket)};
}

}  // namespace CorvaneCupUtils
