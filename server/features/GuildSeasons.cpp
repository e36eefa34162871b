// The clubs' seasons: points from play, leagues and boards, and at the end promotion, relegation and prizes. A league
// is stored once a stored club plays in it; computer clubs of its division fill it up.
#include "engine/types/TypeDescription.h"
#include "game/features/guilds/api/GuildCommands.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/UserSummary.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/GuildWorld.h"
#include "server/features/Profiles.h"
#include "server/features/RankedEvents.h"
#include "server/features/Rewards.h"
#include "server/features/Solo.h"
#include "server/matches/Duel.h"
#include "server/matches/Match.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

using Category = GuildInfo::GuildPointsCategory;
using Board = std::vector<GuildLeaderboardEntry>;

// The standings and the averages walk this list, so a category in which nobody has scored still
// gets its entry, with zero points.
constexpr Category categories[] = {Category::TOURNAMENT, Category::BATTLE, Category::H2H, Category::SIDE_EVENT,
                                   Category::MISC};
// One limit for several histories: the completed seasons of a club, the season records of a member
// for that club, and the past seasons shown for a computer club. `dueAfterEnd` builds on it too,
// so raising it also keeps ended leagues longer.
constexpr std::size_t seasonsKept = 12;
constexpr int topRows = 10, rowsAround = 10;

// One league of one season, stored as a document. `guildIds` mixes stored clubs with computer
// clubs that exist by id alone and give up their places to stored ones. `finalStandings` is empty
// while the league is played; `due` is when `endLeague` next looks at it, first to rank it and
// later to see whether it can go.
struct GuildCohort {
    static constexpr const char* kind = "guildLeague";
    std::string id;
    std::optional<Instant> due;
    std::string seasonId;
    int division = 0;
    std::vector<std::string> guildIds;
    std::optional<GuildLeague> finalStandings;

    static void describe(TypeDescription<GuildCohort>& type) {
        type.field("id", &GuildCohort::id)
            .field("due", &GuildCohort::due)
            .field("seasonId", &GuildCohort::seasonId)
            .field("division", &GuildCohort::division)
            .field("guildIds", &GuildCohort::guildIds)
            .field("finalStandings", &GuildCohort::finalStandings);
    }
};

// ---- the rules of a season ----

// Nobody reaches the top division by his place.
int divisionAfter(const GuildsData& rules, int division, int place, std::int64_t points) {
    // `place` counts from 1 and must have an entry in `movesByPlace`. With 10 divisions, a club in
    // 9 with enough points goes to 10 whatever its place. Without them a move of 1 gives 10, which
    // the clamp brings back to 9. A club already in 10 may stay there, since its upper bound is
    // max(10, 9).
    const int top = rules.divisions;
    if (division == top - 1 && points >= rules.pointsForTopDivision) return top;
    return std::clamp(division + rules.movesByPlace.at(place - 1), 1, std::max(division, top - 1));
}

LeagueProgression progressionOf(int division, int next) {
    if (next == division) return LeagueProgression::NO_CHANGE;
    return next > division ? LeagueProgression::PROMOTE : LeagueProgression::RELEGATE;
}

RewardItem prizeOf(const Transaction& tx, int division, int place) {
    const auto& prizes = guildRules(tx).prizes;
    // The first prize whose `maxRank` reaches the place wins, so the list must run from the best
    // places to the worst. A place beyond the last one gets an empty item.
    const auto found = std::ranges::find_if(prizes, [&](const auto& prize) { return place <= prize.maxRank; });
    if (found == prizes.end()) return {};
    // The division is capped at the number of tours for the catalogue's lookup, but the premium
    // below grows with the full division. With 8 tours, division 10 gets the reward of 8 plus ten
    // times `cashADivision`.
    RewardItem item = tx.catalogue().rewardOf(found->prize, std::min(division, tx.catalogue().tourCount()));
    item.premium += found->cashADivision * division;
    return item;
}

// Both the season's configuration and the grant at its end are built here, so a member is shown
// the same prize that he is later paid.
GuildSeasonRewardDefn prizeShown(const Transaction& tx, const std::string& seasonId, int division, int place) {
    const RewardItem item = prizeOf(tx, division, place);
    return {seasonId, division, place, instanceOf(item), item.id};
}

// With `win` 10 and `winATour` 2, a win in tour 3 gives 16. The configuration sent to the client
// and `countMatch` both reckon with this, so that they agree.
int pointsForWin(const GuildsData::Points& points, int tour) { return points.win + points.winATour * tour; }

GuildLeagueSeason::PointsConfig pointsConfig(const Transaction& tx) {
    const GuildsData::Points& points = guildRules(tx).points;
    GuildLeagueSeason::PointsConfig config;
    // Tournaments and battles share one table of ranks, and it is the same for each division of
    // events.
    for (const EventsData::Division& division : tx.catalogue().data<EventsData>().divisions)
        config.tournamentRankPoints[division.type] = config.battleRankPoints[division.type] = {{points.eventRanks, {}}};
    for (const TourType type : {TourType::eightball, TourType::nineball, TourType::fastbreak}) {
        for (int tour = 1; tour <= tx.catalogue().tourCount(); ++tour)
            config.h2hPoints[type][tour] = {points.loss, pointsForWin(points, tour)};
    }
    return config;
}

// ---- standings ----

// How a computer club has done that no person played for.
GuildSeason computerSeason(Transaction& tx, Guild guild, const Occurrence& season, int division) {
    // The club comes by value, so the blank season and the reset of `countedUntil` stay in this
    // copy. Counting restarts at the season's start, so the result doesn't depend on what was
    // counted for the club before.
    guild.info.activeLeague = blankSeason(guildRules(tx), guild.id, season, division);
    guild.countedUntil = season.start;
    countComputerPoints(guildRules(tx), guild, tx.now());
    return *guild.info.activeLeague;
}

// Without the clubs that have ended since.
std::vector<GuildSeason> scoresOf(Transaction& tx, const GuildCohort& league) {
    const Occurrence season = need(guildRules(tx).findSeason(league.seasonId));
    std::vector<GuildSeason> scores;
    for (const std::string& id : league.guildIds) {
        // A club's own record counts if it was played in this very league; it may have played the
        // same season in another one. Otherwise its id may still stand for a computer club, whose
        // points are reckoned afresh. An id that gives neither is left out, so the standings can
        // be shorter than `guildIds`.
        const std::optional<GuildInfo> guild = presentGuild(tx, id);
        const GuildSeason* const own = guild ? guild->getGuildLeagueInstance(league.seasonId) : nullptr;
        if (own && own->guildLeagueId == league.id)
            scores.push_back(*own);
        else if (const std::optional<Guild> computer = computerGuild(tx, id))
            scores.push_back(computerSeason(tx, *computer, season, league.division));
    }
    return scores;
}

// `rankIndex` isn't known yet; `standingsOf` sets it after sorting.
GuildLeague::LeaderboardEntry entryOf(const GuildSeason& scores) {
    GuildLeague::LeaderboardEntry entry;
    entry.guildId = scores.guildId;
    entry.guildPoints = scores.getTotalGuildPoints();
    for (const Category category : categories) {
        entry.categoryGuildPoints[category] = scores.getTotalGuildPoints(category);
        entry.categoryUserGuildPoints[category] = scores.getPointsPerUser([&](Category of) { return of == category; });
    }
    return entry;
}

GuildLeague standingsOf(Transaction& tx, const GuildCohort& league) {
    // The indices start at values that mean no promotion at all, and the loop below moves them as
    // it passes the clubs.
    GuildLeague standings{league.id, -1, -1, -1, 0, {}};
    for (const GuildSeason& scores : scoresOf(tx, league)) standings.leaderboard.push_back(entryOf(scores));
    // Clubs with equal points keep the order in which they stand in `guildIds`.
    std::ranges::stable_sort(standings.leaderboard, std::greater(), &GuildLeague::LeaderboardEntry::guildPoints);
    for (int index = 0; GuildLeague::LeaderboardEntry & entry : standings.leaderboard) {
        // The points are given as 0, so the lines drawn here come from places alone and leave out
        // the way into the top division by points. In a middle division with moves 2, 1, 0, -1,
        // the double promotion ends at index 0, the single one at 1, and relegation begins at 3.
        const int move = divisionAfter(guildRules(tx), league.division, index + 1, 0) - league.division;
        if (move == 1) standings.maxPromotionIndex = index;
        if (move == 2) standings.maxPromotion2Index = index;
        if (move == 3) standings.maxPromotion3Index = index;
        // This keeps the index after the last club that doesn't fall, which is right as long as
        // the moves never rise from a better place to a worse one.
        if (move >= 0) standings.minRelegationIndex = index + 1;
        entry.rankIndex = index++;
    }
    return standings;
}

const GuildLeague::LeaderboardEntry& entryIn(const GuildLeague& standings, const std::string& guildId) {
    return need(firstWhere(standings.leaderboard, &GuildLeague::LeaderboardEntry::guildId, guildId));
}

// All clubs of a season, or those of one division.
Board boardOf(Transaction& tx, const std::string& seasonId, std::optional<int> division = {}) {
    // An unknown season gives an empty board and not an error, so the commands built on this must
    // cope with having no rows.
    const std::optional<Occurrence> season = guildRules(tx).findSeason(seasonId);
    Board board;
    if (!season) return board;
    for (const GuildInfo& guild : presentGuilds(tx)) {
        std::optional<GuildSeason> scores;
        // The club's own record tells in which division it played that season. A computer club
        // without one is reckoned as if it had played in its last known division.
        if (const GuildSeason* const own = guild.getGuildLeagueInstance(seasonId))
            scores = *own;
        else if (const std::optional<Guild> computer = computerGuild(tx, guild.id))
            scores = computerSeason(tx, *computer, *season, computer->info.lastLeagueDivision);
        // With no division asked for, the scores are compared with their own division, which lets
        // them all through.
        if (scores && scores->division == division.value_or(scores->division))
            board.push_back({0, guild.id, {static_cast<int>(scores->getTotalGuildPoints())}});
    }
    std::ranges::stable_sort(board, std::greater(), [](const auto& row) { return row.rowData.clubPoints; });
    // Ranks run from 1 without gaps or ties: two clubs with 50 points each become, say, 3 and 4.
    for (int rank = 0; GuildLeaderboardEntry & row : board) row.rank = ++rank;
    return board;
}

// ---- entering and ending ----

bool isStored(Transaction& tx, const std::string& id) { return !tx.canRead(id, Guild::kind) || tx.find<Guild>(id); }

// False when stored clubs have all its places.
bool takePlace(Transaction& tx, GuildCohort& league, const std::string& guildId) {
    // Asking again for a club that is already in changes nothing. In a full league the first club
    // that isn't stored gives way; with 10 places, 7 stored clubs and 3 computer fillers, three
    // more clubs can come before the answer is false.
    std::vector<std::string>& ids = league.guildIds;
    if (holds(ids, guildId)) return true;
    if (std::ssize(ids) >= guildRules(tx).clubsADivision) {
        // `isStored` is also true for a club that can't be read, so such a club isn't mistaken for
        // a filler and pushed out.
        const auto filler = std::ranges::find_if(ids, [&](const std::string& id) { return !isStored(tx, id); });
        if (filler == ids.end()) return false;
        ids.erase(filler);
    }
    ids.push_back(guildId);
    return true;
}

GuildCohort newLeague(Transaction& tx, std::string id, const Occurrence& season, int division) {
    // It falls due somewhat after the season's end, by `toRankEvents`. The league is just returned
    // here; the caller decides whether to store it.
    GuildCohort league{std::move(id), season.end + toRankEvents, guildRules(tx).seasonId(season), division, {}, {}};
    for (const std::string& filler : computerGuildIds(guildRules(tx), division)) {
        // A computer club that is stored gets its place through `takePlace` like the others.
        // Listing it here as well could put it into two leagues of the same season.
        if (!isStored(tx, filler)) league.guildIds.push_back(filler);
    }
    return league;
}

std::string findLeague(Transaction& tx, const std::string& guildId, const Occurrence& season, int division) {
    // Groups are tried from 1 upwards and created when they don't exist yet, so a new one is
    // opened once stored clubs fill the earlier ones. The loop ends because a new group holds
    // nothing but fillers, which give way.
    for (int group = 1;; ++group) {
        const std::string id = season.id("clubs.league." + std::to_string(division) + "." + std::to_string(group));
        if (!tx.find<GuildCohort>(id)) tx.open<GuildCohort>(id) = newLeague(tx, id, season, division);
        if (takePlace(tx, tx.open<GuildCohort>(id), guildId)) return id;
    }
}

// By then a club that has gone on playing shows other seasons.
Instant dueAfterEnd(const Transaction& tx) {
    // With seasons of 7 days and 12 kept, this is 13 times 7, or 91 days from now.
    return tx.now() + guildRules(tx).season.every.toDuration() * static_cast<double>(seasonsKept + 1);
}

// A season before the club was stored, in a division from which its place there leads to `next`.
std::optional<GuildSeason> pastSeason(Transaction& tx, const Guild& guild, const Occurrence& season, int next) {
    const GuildsData& rules = guildRules(tx);
    // The likely pasts come first: promoted by one, stayed, promoted by two, relegated by one. For
    // `next` 5 these are divisions 4, 5, 3 and 6. The first in which the club's reckoned place and
    // points really lead to `next` is taken.
    for (const int division : {next - 1, next, next - 2, next + 1}) {
        if (division < 1 || division > rules.divisions) continue;
        // The id is made from the club's own, so this league can't clash with those of
        // `findLeague`. It is a local value until a division fits, so the failed tries leave
        // nothing stored.
        GuildCohort league = newLeague(tx, season.id(guild.id + ".league"), season, division);
        if (!takePlace(tx, league, guild.id)) continue;
        league.due = dueAfterEnd(tx);
        league.finalStandings = standingsOf(tx, league);
        const GuildLeague::LeaderboardEntry& entry = entryIn(*league.finalStandings, guild.id);
        if (divisionAfter(rules, division, entry.rankIndex + 1, entry.guildPoints) != next) continue;
        GuildSeason scores = computerSeason(tx, guild, season, division);
        scores.guildLeagueId = league.id;
        scores.place = entry.rankIndex + 1;
        scores.progression = progressionOf(division, next);
        // The league must be stored along with the season, because the season names it by
        // `guildLeagueId` and its standings are looked up by that id.
        tx.open<GuildCohort>(league.id) = league;
        return scores;
    }
    return std::nullopt;
}

void rewardMember(Transaction& tx, User& member, const GuildSeason& ended) {
    auto& record = member.guildUserData->guildRecords[ended.guildId].leagueRecords[ended.guildLeagueSeasonId];
    // The end of the season and the place are noted for each member passed in, also for one who
    // gets no prize because he earned fewer points than the threshold.
    record.completedSeasonWithGuild = true;
    record.rank = ended.place;
    if (ended.getGuildPointsForUser(member.id) < guildRules(tx).points.activityThreshold) return;
    const auto grant = std::make_shared<GuildSeasonRewardGrant>();
    // The prize goes by the division in which the season was played, not by the one the club moves
    // to.
    grant->guildSeasonRewardDefn = prizeShown(tx, ended.guildLeagueSeasonId, ended.division, ended.place);
    addGrant(tx, member, grant, GrantReason::guildSeasonComplete, prizeOf(tx, ended.division, ended.place));
}

void forgetOldSeasons(GuildInfo& guild) {
    // The first key is taken to be the oldest season, so season ids must come in order of time.
    // The key is copied, so that it outlives the entry being erased.
    while (guild.completedLeagues.size() > seasonsKept)
        guild.completedLeagues.erase(std::string(guild.completedLeagues.begin()->first));
    // This must follow the loop above: a former member is kept as long as he has points in a
    // season that is still there.
    std::erase_if(guild.formerMembers,
                  [&](const auto& gone) { return guild.getAllLeaguePointsForUser(gone.userId) == 0; });
}

void endSeason(Transaction& tx, Guild& guild, const GuildLeague::LeaderboardEntry& result) {
    countComputerPoints(guildRules(tx), guild, tx.now());
    // A copy, and taken after the last computer points are in, because `enterSeason` replaces the
    // active season with a blank one. Place and progression are set on the copy before it is
    // stored, and the members' rewards read the place from it.
    GuildSeason ended = *guild.info.activeLeague;
    ended.place = result.rankIndex + 1;
    const int next = divisionAfter(guildRules(tx), ended.division, ended.place, result.guildPoints);
    ended.progression = progressionOf(ended.division, next);
    guild.info.completedLeagues.set(ended.guildLeagueSeasonId, ended);
    for (const std::string& id : personsOf(guild.info))
        if (User* const member = tx.findUser(id)) rewardMember(tx, *member, ended);
    enterSeason(tx, guild, next);
    // Counting for the computer players begins anew with the season just entered, so what they did
    // before doesn't flow into it.
    guild.countedUntil = guildRules(tx).season.at(tx.now()).start;
    forgetOldSeasons(guild.info);
    if (personsOf(guild.info).empty()) guild.due = tx.now();  // perhaps nobody's points keep it any longer
    announceChange(tx, guild);
}

// Null also for one that can't be read.
Guild* readableGuild(Transaction& tx, const std::string& id) {
    return tx.canRead(id, Guild::kind) ? tx.find<Guild>(id) : nullptr;
}

// Seasons that have come and gone since then, while the server was off, are not played.
void rankClubs(Transaction& tx, GuildCohort& league) {
    // The standings are drawn up before any club is moved on. If this runs again for a club that
    // couldn't be read earlier, those already moved still appear with their completed season.
    league.finalStandings = standingsOf(tx, league);
    for (const GuildLeague::LeaderboardEntry& result : league.finalStandings->leaderboard) {
        Guild* const guild = readableGuild(tx, result.guildId);
        // This check keeps a club from being ended twice: after `endSeason` its active season
        // belongs to another league.
        if (guild && guild->info.activeLeague->guildLeagueId == league.id) endSeason(tx, *guild, result);
    }
}

// Its standings stay as long as one of its clubs can show them. A club that can't be read holds up nobody: it is ranked
// among the others once it can.
void endLeague(Transaction& tx, GuildCohort& league) {
    const auto isStillIn = [&](const std::string& id) {
        const Guild* const guild = readableGuild(tx, id);
        return guild && guild->info.activeLeague->guildLeagueId == league.id;
    };
    // On later visits nobody is still playing here, so the final standings stay as they were.
    if (std::ranges::any_of(league.guildIds, isStillIn)) rankClubs(tx, league);
    // One unreadable club is enough to come back in a minute, and it also keeps the league from
    // being removed below, since nobody can tell yet whether that club needs it.
    if (!std::ranges::all_of(league.guildIds, [&](const std::string& id) { return tx.canRead(id, Guild::kind); })) {
        league.due = tx.now() + Duration::fromMinutes(1);
        return;
    }
    const auto remembers = [&](const std::string& id) {
        const Guild* const guild = tx.find<Guild>(id);
        const GuildSeason* const own = guild ? guild->info.getGuildLeagueInstance(league.seasonId) : nullptr;
        return own && own->guildLeagueId == league.id;
    };
    // A league that no club's seasons point to is removed; otherwise it sleeps for another
    // `seasonsKept + 1` seasons and is asked again.
    if (std::ranges::none_of(league.guildIds, remembers)) return tx.remove(league);
    league.due = dueAfterEnd(tx);
}

// Those that an earlier server has kept for good.
void wakeOldLeagues(Transaction& tx, const ServerStarted&) {
    // They become due at once, and `endLeague` then removes them or gives them a new date. From
    // the next start on they have a date and aren't matched here.
    tx.database().run("UPDATE documents SET due = ? WHERE kind = 'guildLeague' AND due IS NULL",
                      {microsecondsOf(tx.now())});
}

// ---- points from play ----

// `count` is what the result adds to in the season's statistics, if anything.
void earn(Transaction& tx, const User& user, Category category, int points, int GuildStats::* count = nullptr) {
    // All points from play pass through here. Callers may hand over 0, as for a lost checkpoint
    // match or a challenge without new stars; then neither the score nor the statistics change.
    // The same goes for a player without a club or with one that can't be read.
    Guild* const guild =
        points > 0 && user.hasActiveGuild() ? readableGuild(tx, *user.guildUserData->activeGuild) : nullptr;
    if (!guild) return;
    addScore(*guild->info.activeLeague, tx.now(), user.id, category, points);
    if (count) ++(guild->info.activeLeague->stats.*count);
    announceChange(tx, *guild);
}

void countMatch(Transaction& tx, const MatchEnded& event) {
    const GuildsData::Points& points = guildRules(tx).points;
    const MatchInfo& match = event.match.info;
    const Duel::Status status = need(firstWhere(event.duel.seats, &Duel::Seat::userId, event.user.id)).status;
    const bool hasLeft = status == Duel::Status::FORFEITED || status == Duel::Status::DISCONNECTED;
    const bool hasWon = event.outcome.placementType == h2HRewardsDefn::PlacementType::WON;
    // Who forfeits or drops out gets nothing, not even the points for a loss.
    if (match.isFriendMatch || hasLeft) return;
    if (!match.checkpointChallengeMatchId.empty())
        return earn(tx, event.user, Category::SIDE_EVENT, hasWon ? points.checkpointWin : 0);
    // Playing far below one's level earns nothing. With `mostOver` 2 and a highest tour of 6, a
    // match in tour 4 counts and one in tour 3 doesn't. Checkpoint matches have been dealt with
    // before and aren't held to this.
    if (highestTour(event.user) - event.duel.tour > points.mostOver) return;
    if (hasWon)
        earn(tx, event.user, Category::H2H, pointsForWin(points, event.duel.tour), &GuildStats::h2hMatchesWon);
    else
        earn(tx, event.user, Category::H2H, points.loss);
}

// The client reckons the same from the season's configuration, for the event's results.
void countRank(Transaction& tx, const RankedEventFinished& event) {
    const GuildsData::Points& points = guildRules(tx).points;
    // How far the event lies below the player's highest division; it is negative for an event
    // above it, which passes the check.
    const int below = static_cast<int>(highestDivision(tx.catalogue(), event.user)) - static_cast<int>(event.division);
    // The first band that reaches the rank counts, so the bands must be sorted by `maxRank`. A
    // rank beyond the last one earns nothing.
    const auto band =
        std::ranges::find_if(points.eventRanks, [&](const auto& ranks) { return event.rank <= ranks.maxRank; });
    if (below > points.mostOver || band == points.eventRanks.end()) return;
    const bool isBattle = event.gameType == GameType::BATTLE;
    const auto wins = isBattle ? &GuildStats::battlesWon : &GuildStats::tournamentsWon;
    // Fractions are rounded up: 25 points with a multiplier of 1.5 make 37.5 and so 38. Changing
    // the float or the rounding would make the client's figure differ.
    earn(tx, event.user, isBattle ? Category::BATTLE : Category::TOURNAMENT,
         static_cast<int>(std::ceil(static_cast<float>(band->points) * event.guildMultiplier)),
         event.rank == 1 ? wins : nullptr);
}

void countLuckyShot(Transaction& tx, const LuckyShotTaken& event) {
    if (event.ring) earn(tx, event.user, Category::SIDE_EVENT, guildRules(tx).points.luckyShotHit);
}

void countStars(Transaction& tx, const ChallengeCompleted& event) {
    earn(tx, event.user, Category::MISC, event.newStars * guildRules(tx).points.newStar);
}

void countReward(Transaction& tx, const RewardPaid& event) {
    earn(tx, event.user, Category::MISC, event.item.guildPoints);
}

void addToSummary(Transaction& tx, const SummaryAsked& event) {
    for (const auto& [guildId, record] : event.user.guildUserData->guildRecords) {
        for (const auto& [seasonId, league] : record.leagueRecords) {
            // A rank of 0 is what `noteSeason` writes for a season not yet ended, so it is sent as
            // no rank.
            event.summary.userGuildSummary.leagueRecords.push_back(
                {seasonId, guildId, league.completedSeasonWithGuild, league.division,
                 league.rank > 0 ? std::optional(league.rank) : std::nullopt,
                 need(guildRules(tx).findSeason(seasonId)).end});
        }
    }
}

// ---- commands ----

GetActiveGuildLeagueSeasonIdResult activeSeason(Transaction& tx, const Empty&) {
    return {guildRules(tx).seasonId(guildRules(tx).season.at(tx.now())), {}};
}

GetGuildLeagueConfigResult seasonConfig(Transaction& tx, const GuildSeasonParams& asked) {
    const GuildsData& rules = guildRules(tx);
    const Occurrence season = need(rules.findSeason(asked.guildLeagueSeasonId));
    const auto config = std::make_shared<GuildLeagueSeason>();
    config->pointsConfig = pointsConfig(tx);
    // The season's id is set after `pointsConfig` has been assigned as a whole, which would
    // otherwise overwrite it.
    config->guildLeagueSeasonId = config->pointsConfig.guildSeasonId = asked.guildLeagueSeasonId;
    config->leagueStart = season.start;
    config->leagueEnd = season.end;
    config->activityThreshold = rules.points.activityThreshold;
    config->maxH2HToursOver = config->maxTournamentDivisionsOver = config->maxBattleDivisionsOver =
        rules.points.mostOver;
    for (int division = 1; division <= rules.divisions; ++division) {
        for (int place = 1; place <= rules.clubsADivision; ++place)
            config->guildSeasonRewardDefn[division][place] = prizeShown(tx, asked.guildLeagueSeasonId, division, place);
    }
    return {config, {}};
}

GetGuildLeagueResult leagueStandings(Transaction& tx, const GetGuildLeagueParams& asked) {
    const GuildCohort* const league = tx.find<GuildCohort>(asked.guildLeagueId);
    if (!league) return {};
    // Once a league has been ranked its kept standings are shown; until then they are reckoned
    // anew at each request.
    return {std::make_shared<GuildLeague>(league->finalStandings ? *league->finalStandings : standingsOf(tx, *league))};
}

// The averages of the league in which the caller's club played that season.
GetAverageGuildLeaguePointsResult averages(Transaction& tx, const GuildSeasonParams& asked) {
    const Guild& guild = need(tx.find<Guild>(need(tx.user().guildUserData->activeGuild, "NOT_IN_GUILD")));
    const GuildSeason& own = need(guild.info.getGuildLeagueInstance(asked.guildLeagueSeasonId));
    const std::vector<GuildSeason> rivals = scoresOf(tx, need(tx.find<GuildCohort>(own.guildLeagueId)));
    // The asking club is among these too. Nothing is divided here: three clubs with 10, 20 and 30
    // points give a total of 60 and a population of 3.
    const int population = static_cast<int>(rivals.size());
    GetAverageGuildLeaguePointsResult result;
    for (std::size_t window = 0; window < own.leagueScores.size(); ++window) {
        LeagueScoreSnapshot sums{own.leagueScores[window].startTime, {0, population}, {}};
        for (const Category category : categories) sums.eventPoints[category] = {0, population};
        for (const GuildSeason& rival : rivals) {
            // The windows are matched by position, so all seasons of one league must have at least
            // as many as the caller's own.
            for (const auto& [userId, earned] : rival.leagueScores.at(window).userScores) {
                for (const auto& [category, points] : earned) {
                    sums.overallPoints.total += static_cast<int>(points);
                    sums.eventPoints[category].total += static_cast<int>(points);
                }
            }
        }
        result.averageScoreSnapshots.push_back(std::move(sums));
    }
    return result;
}

GetTourProThreePromotionPointThresholdResult topThreshold(Transaction& tx, const GuildSeasonParams&) {
    return {guildRules(tx).pointsForTopDivision};
}

// The client shows the rows around the club alone when it is among the top, and else both lists one after the other.
GetGuildLeagueLeaderboardResult seasonBoard(Transaction& tx, const GetGuildLeagueLeaderboardParams& asked) {
    const Board board = boardOf(tx, asked.guildLeagueSeasonId);
    const int count = static_cast<int>(board.size()), top = std::min(count, topRows);
    GetGuildLeagueLeaderboardResult result{{board.begin(), board.begin() + top}, {}, count, {}};
    if (const auto* const own = firstWhere(board, &GuildLeaderboardEntry::guildId, asked.guildId)) {
        // With 100 clubs, rank 4 gets ranks 1 to 14 in one piece. Rank 15 gets 11 to 25, starting
        // right after the top so that no row comes twice. Rank 40 gets 30 to 50.
        const int first = own->rank <= top ? 0 : std::max(top, own->rank - 1 - rowsAround);
        result.userLocalEntries.assign(board.begin() + first, board.begin() + std::min(count, own->rank + rowsAround));
    }
    return result;
}

GetGuildLeagueLeaderboardEntryResult boardRows(Transaction& tx, const GetGuildLeagueLeaderboardEntryParams& asked) {
    Board board = boardOf(tx, asked.guildLeagueSeasonId);
    // Counted before the other rows are erased, so that the ranks can be read against the whole
    // board.
    const int count = static_cast<int>(board.size());
    std::erase_if(board, [&](const GuildLeaderboardEntry& row) { return !holds(asked.guildIds, row.guildId); });
    return {count, board};
}

GetDivisionLeaderResult divisionLeader(Transaction& tx, const GetDivisionLeaderParams& asked) {
    const Board board = boardOf(tx, asked.guildLeagueSeasonId, asked.division);
    return {board.empty() ? std::nullopt : std::optional(board.front()), {}};
}

GetGuildCorvaneLeaderboardResult topDivision(Transaction& tx, const GuildSeasonParams& asked) {
    return {boardOf(tx, asked.guildLeagueSeasonId, guildRules(tx).divisions), {}};
}

// This world holds no championships.
GuildChampionshipResult championship(Transaction&, const GuildSeasonParams&) { return {}; }
GetGuildChampionshipWinnersResult champions(Transaction&, const Empty&) { return {}; }

}  // namespace

// This overwrites the active season, so a caller who still needs the old one must save it first,
// as `endSeason` does. The members are noted last, because their records copy the league's id,
// which is known only after `findLeague`.
void enterSeason(Transaction& tx, Guild& guild, int division) {
    const Occurrence season = guildRules(tx).season.at(tx.now());
    guild.info.activeLeague = blankSeason(guildRules(tx), guild.id, season, division);
    guild.info.activeLeague->guildLeagueId = findLeague(tx, guild.id, season, division);
    guild.info.lastLeagueDivision = division;
    for (const std::string& id : personsOf(guild.info))
        if (User* const member = tx.findUser(id)) noteSeason(*member, guild);
}

void takeUpSeasons(Transaction& tx, Guild& guild) {
    const GuildsData& rules = guildRules(tx);
    const int division = guild.info.lastLeagueDivision;
    std::vector<GuildSeason> past;
    for (int back = 1; back <= rules.pastSeasons; ++back) {
        const Occurrence season = rules.season.numbered(rules.season.at(tx.now()).number - back);
        // The search goes back in time: a club now in division 5 needs a last season that leads to
        // 5; if that was played in 4, the one before must lead to 4.
        const auto scores = pastSeason(tx, guild, season, past.empty() ? division : past.front().division);
        // Stopping here leaves a shorter history, but one without a gap or an unexplained jump
        // between divisions.
        if (!scores) break;
        past.insert(past.begin(), *scores);
    }
    for (const GuildSeason& scores : past) guild.info.completedLeagues.set(scores.guildLeagueSeasonId, scores);
    enterSeason(tx, guild, division);
}

void recallSeasons(Transaction& tx, GuildInfo& guild) {
    const std::optional<Guild> computer = computerGuild(tx, guild.id);
    if (!computer) return;
    const GuildsData& rules = guildRules(tx);
    // The list is emptied and filled again from the oldest season to the latest. Stored seasons
    // are kept and the gaps are reckoned as for a computer club. If the current season is number
    // 40, this covers 28 to 39. A club that is no computer club has been left as it is above.
    const auto stored = std::exchange(guild.completedLeagues, {});
    for (int back = seasonsKept; back > 0; --back) {
        const Occurrence season = rules.season.numbered(rules.season.at(tx.now()).number - back);
        const std::string id = rules.seasonId(season);
        const GuildSeason* const own = stored.find(id);
        const int division = computer->info.lastLeagueDivision;
        guild.completedLeagues.set(id, own ? *own : computerSeason(tx, *computer, season, division));
    }
}

void withdrawFromSeason(Transaction& tx, const Guild& guild) {
    // The league itself goes on; the place is free again for another club.
    std::erase(need(tx.find<GuildCohort>(guild.info.activeLeague->guildLeagueId)).guildIds, guild.id);
}

void noteSeason(User& member, const Guild& guild) {
    const GuildSeason& season = *guild.info.activeLeague;
    GuildUserData::GuildRecord& record = member.guildUserData->guildRecords[guild.id];
    record.activeGuildLeagueSeasonId = season.guildLeagueSeasonId;
    // Written as unfinished and without a rank, which `rewardMember` fills in at the end. Calling
    // this again for the same season starts its record afresh.
    record.leagueRecords[season.guildLeagueSeasonId] = {season.guildLeagueSeasonId, season.guildLeagueId, false,
                                                        season.division, 0};
    // One call adds at most one season, so erasing one is enough to keep the limit. As with the
    // clubs, the first key is taken as the oldest.
    if (record.leagueRecords.size() > seasonsKept)
        record.leagueRecords.erase(std::string(record.leagueRecords.begin()->first));
}

void addGuildSeasons(Routes& routes) {
    // Leagues are ended by their due time and not by a command, so `due` must be set on those that
    // are still to be ranked.
    routes.due<GuildCohort>(endLeague);
    routes.on<ServerStarted>(wakeOldLeagues);
    routes.on<MatchEnded>(countMatch);
    routes.on<RankedEventFinished>(countRank);
    routes.on<LuckyShotTaken>(countLuckyShot);
    routes.on<ChallengeCompleted>(countStars);
    routes.on<RewardPaid>(countReward);
    routes.on<SummaryAsked>(addToSummary);
    routes.command<GetActiveGuildLeagueSeasonId>(activeSeason);
    routes.command<GetGuildLeagueConfigCommand>(seasonConfig);
    routes.command<GetGuildLeagueCommand>(leagueStandings);
    routes.command<GetAverageGuildLeaguePointsCommand>(averages);
    routes.command<GetTourProThreePromotionPointThreshold>(topThreshold);
    routes.command<GetGuildLeagueLeaderboardCommand>(seasonBoard);
    routes.command<GetGuildLeagueLeaderboardEntryCommand>(boardRows);
    routes.command<GetDivisionLeaderCommand>(divisionLeader);
    routes.command<GetGuildCorvaneLeaderboardCommand>(topDivision);
    routes.command<GetGuildChampionshipCommand>(championship);
    routes.command<GetPreviousGuildChampionshipCommand>(championship);
    routes.command<GetGuildChampionshipWinnersCommand>(champions);
}

}  // namespace server
