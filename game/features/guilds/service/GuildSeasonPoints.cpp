// The points that a place in a tournament or a battle earns the player's club.
#include <cmath>

#include "game/features/battles/api/BattleServiceApi.h"
#include "game/features/guilds/service/GuildService.h"
#include "game/features/tournaments/api/TournamentServiceApi.h"
#include "game/online/CommandResults.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"

namespace {

using RewardMap = GuildLeagueSeason::PointsConfig::RewardMap;

bool earnsByRank(GameType gameType) { return gameType == GameType::BATTLE || gameType == GameType::TOURNAMENT; }

// Takes any game type but a battle for a tournament, so callers ask earnsByRank first. The
// reference points into season, which must outlive it.
const std::vector<RewardMap>& rewardMaps(const GuildLeagueSeason& season, DivisionType divisionType,
                                         GameType gameType) {
    const auto& config = season.pointsConfig;
    const auto* const maps =
        (gameType == GameType::BATTLE ? config.battleRankPoints : config.tournamentRankPoints).find(divisionType);
    if (!maps) throw Exception("The season has no points for this division");
    return *maps;
}

int pointsOfRank(const std::vector<RewardMap>& maps, int rank, int maxParticipants) {
    // The first map that is large enough wins, so the maps must come in order of size, one without
    // a limit last. With limits of 50 and 100 and then none, 80 players use the second and 200 the
    // third.
    const auto map = std::ranges::find_if(
        maps, [&](const RewardMap& one) { return !one.maxCohortSize || *one.maxCohortSize >= maxParticipants; });
    if (map == maps.end()) throw Exception("The season has no points for so many players");
    // Both ends of a range count, and one without maxRank has no end. A rank that no range holds
    // earns 0.
    for (const auto& ranks : map->rankPoints)
        if (ranks.minRank <= rank && (!ranks.maxRank || *ranks.maxRank >= rank)) return ranks.points;
    return 0;
}

// The division of his entry in that game: of a completed one, else of an active one.
template<class Entry>
std::optional<DivisionType> divisionIn(const std::vector<Entry>& completed,
                                       const OrderedMap<std::string, Entry>& active, std::string Entry::* id,
                                       const std::string& gameId) {
    // id says which member holds the game's id, so one template serves tournaments and battles.
    // The key of the map is not consulted.
    if (const Entry* const entry = firstWhere(completed, id, gameId)) return entry->division;
    for (const auto& [key, entry] : active)
        if (entry.*id == gameId) return entry.division;
    return std::nullopt;
}

}  // namespace

Promise<int> GuildService::getUserGuildLeagueSeasonPointsFromGameId(const std::string& gameId, int rank,
                                                                    GameType gameType) {
    // The points depend on the division of his entry in this game, not on his present one. Without
    // such an entry, or for another kind of game, control falls through to the rejection at the
    // end.
    if (gameType == GameType::TOURNAMENT) {
        const TournamentUserData& data = *currentUser()->tournamentUserData;
        const auto id = &TournamentUserData::TournamentEntry::tournamentId;
        if (const auto division = divisionIn(data.completedEntries(), data.activeEntries, id, gameId))
            return tournamentPoints(gameId, *division, rank);
    } else if (gameType == GameType::BATTLE) {
        const BattleUserData& data = *currentUser()->battleUserData;
        const auto id = &BattleUserData::BattleEntry::battleId;
        if (const auto division = divisionIn(data.completedEntries, data.activeEntries, id, gameId))
            return battlePoints(gameId, *division, rank);
    }
    return rejectedWith<int>("Could not find match division.");
}

Promise<int> GuildService::tournamentPoints(const std::string& tournamentId, DivisionType divisionType, int rank) {
    // Captures copies, because it may run after this method has returned. A missing config and a
    // missing division end in the same exception.
    const auto reckon = [this, divisionType, rank](const std::shared_ptr<TournamentConfigItem>& config) {
        const auto division =
            config ? firstWhere(config->divisions, &TournamentConfigItem::DivisionConfig::divisionType, divisionType)
                   : nullptr;
        if (!division) throw Exception("Division not found in tournament");
        // Without the bonus the factor 1 leaves the points as they are.
        const float bonus = config->guildBonusEnabled ? config->guildBonusMultiplier : 1;
        return getUserGuildLeagueSeasonPoints(divisionType, rank, GameType::TOURNAMENT, division->maxParticipants,
                                              division->guildMultiplier(), bonus);
    };
    return service<TournamentServiceApi>().getTournamentConfig(tournamentId).then(*this, reckon);
}

Promise<int> GuildService::battlePoints(const std::string& battleId, DivisionType divisionType, int rank) {
    const auto reckon = [this, divisionType, rank](const std::shared_ptr<BattleInfo>& battle) {
        const std::shared_ptr<BattleConfig> config = battle ? battle->config : nullptr;
        const auto division =
            config ? firstWhere(config->divisions, &BattleConfig::DivisionConfig::divisionType, divisionType) : nullptr;
        if (!division) throw Exception("Division not found in battle");
        // A battle counts once per stage: a rank worth 10 points gives 30 in a battle of three
        // stages. It has no bonus, hence the 1.
        return getUserGuildLeagueSeasonPoints(divisionType, rank, GameType::BATTLE, division->maxParticipants,
                                              static_cast<float>(config->stages.size()), 1);
    };
    return service<BattleServiceApi>().getBattleInfo(battleId).then(*this, reckon);
}

Promise<int> GuildService::getUserGuildLeagueSeasonPoints(DivisionType divisionType, int rank, GameType gameType,
                                                          int maxParticipants, float guildPointsMultiplier,
                                                          float guildBonusPointsMultiplier) {
    // Must come first, as activeGuild() is dereferenced next.
    if (!isUserInGuild()) return Promise<int>::resolved(0);
    return getGuildLeagueSeasonConfigWithGuildId(*activeGuild()).then(*this, [=](const Season& season) {
        // These cases give 0 before rewardMaps can throw for a division that has no points. The
        // season is judged by the time at which it arrives, not by that of the call.
        if (!earnsByRank(gameType) || isOutsideDivisions(*season, divisionType, gameType) ||
            season->isCompleted(TimeUtil::now()))
            return 0;
        const int base = pointsOfRank(rewardMaps(*season, divisionType, gameType), rank, maxParticipants);
        // Rounds up once, after both factors: 3 points with 1.5 and 1.5 make 6.75 and so 7,
        // whereas rounding after each factor would make 8.
        return static_cast<int>(
            std::ceil(static_cast<float>(base) * guildPointsMultiplier * guildBonusPointsMultiplier));
    });
}

Promise<bool> GuildService::hasAnyClubPointsForGameType(DivisionType divisionType, GameType gameType) {
    if (!isUserInGuild()) return Promise<bool>::resolved(false);
    return getGuildLeagueSeasonConfigWithGuildId(*activeGuild()).then(*this, [=](const Season& season) {
        // A completed season still counts here, unlike in getUserGuildLeagueSeasonPoints: the
        // question is whether the division has points to give, for whatever number of players.
        if (!earnsByRank(gameType) || isOutsideDivisions(*season, divisionType, gameType)) return false;
        return std::ranges::any_of(rewardMaps(*season, divisionType, gameType), [](const RewardMap& map) {
            return std::ranges::any_of(map.rankPoints, [](const auto& ranks) { return ranks.points > 0; });
        });
    });
}

bool GuildService::isOutsideDivisions(const GuildLeagueSeason& season, DivisionType divisionType, GameType gameType) {
    const bool isBattle = gameType == GameType::BATTLE;
    const DivisionType highest = isBattle ? service<BattleServiceApi>().getMaxEligibleDivision()
                                          : service<TournamentServiceApi>().getMaxEligibleDivision();
    // The limit itself is still inside: with a highest division of 8 and a limit of 3, division 5
    // differs by 3 and counts, while division 4 differs by 4 and does not.
    return static_cast<int>(highest) - static_cast<int>(divisionType) >
           (isBattle ? season.maxBattleDivisionsOver : season.maxTournamentDivisionsOver);
}
