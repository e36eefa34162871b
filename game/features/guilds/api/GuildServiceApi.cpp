/*
 * Supplies the helpers of the club service that need no instance: picking a prize tier, and
 * finding the texts and pictures for divisions and locations. Text keys and image paths are built
 * from a number or a code, so a new division or location needs matching assets.
 */
#include "game/features/guilds/api/GuildServiceApi.h"

#include "engine/data/Culture.h"
#include "engine/graphics/Sprite.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/RecordHelpers.h"

std::string GuildServiceApi::getSeasonStageIdFromDebugId(const std::string& seasonStageId) {
    return idBaseOf(seasonStageId);
}

// No result means that the division is missing, while an empty flight means that it has no fitting
// tier. The pointer refers into `tournament`, which must outlive it.
std::optional<GuildServiceApi::Flight> GuildServiceApi::getFlight(DivisionType divisionType, int cohortTier,
                                                                  const TournamentConfigItem& tournament) {
    const auto division =
        firstWhere(tournament.divisions, &TournamentConfigItem::DivisionConfig::divisionType, divisionType);
    if (!division) return std::nullopt;
    Flight flight;
    for (int index = 0; const auto& tier : division->rewardTiers) {
        const int best = flight.second ? flight.second->minTier : 0;
        // Keeps the highest `minTier` that the cohort reaches, whatever the order of the tiers.
        // With minimums 0, 3 and 6, a cohort tier of 4 gives index 1. Among equals the later one
        // wins.
        if (tier.minTier <= cohortTier && tier.minTier >= best) flight = {index, &tier};
        ++index;
    }
    return flight;
}

std::shared_ptr<Sprite> GuildServiceApi::getGuildDivisionSprite(int division) {
    return AssetManager::instance()->load<Sprite>("Images/divisions/division_" + std::to_string(division));
}

std::string GuildServiceApi::getLocalizedGuildDivisionName(int division) {
    return localized("guilds.league-division-" + std::to_string(division));
}

std::vector<std::string> GuildServiceApi::translatedClubLocations() {
    std::vector<std::string> names;
    for (const std::string& code : getClubLocations()) names.push_back(getTranslatedClubLocation(code).value_or(code));
    return names;
}

// No location is looked up as `any`. An empty text gives no result, for which
// `translatedClubLocations` puts in the bare code.
std::optional<std::string> GuildServiceApi::getTranslatedClubLocation(const std::optional<std::string>& clubLocation) {
    const std::string name = localized("location." + toLower(clubLocation.value_or("any")));
    return name.empty() ? std::nullopt : std::optional(name);
}
