// Who has earned how many points for his club, and who leads.
#include <algorithm>

#include "game/features/guilds/api/GuildLeague.h"

namespace {

using Category = GuildInfo::GuildPointsCategory;
using Instance = GuildInfo::GuildLeagueInstance;

// Accepts whatever it is handed. The parameter is generic, so the same lambda fits both the
// category and the user predicate of `getPoints`.
constexpr auto every = [](const auto&) { return true; };

// Makes a predicate that accepts one value. The lambda owns its copy of `wanted`, so it does not
// depend on the caller's argument staying alive.
template<class T>
auto only(T wanted) {
    return [wanted = std::move(wanted)](const T& given) { return given == wanted; };
}

// Adds up a user's points over clubs and categories: 30 in one club and 20 in another give 50. The
// club is lost in the sum, which is why `getUserWithMostPoints` leaves it empty. The map is built
// anew on each call, so asking `getTotalPointsForUser` for many users walks the whole board each
// time.
OrderedMap<std::string, std::int64_t> totalsByUser(const GuildLeague& league) {
    OrderedMap<std::string, std::int64_t> totals;
    for (const GuildLeague::LeaderboardEntry& entry : league.leaderboard)
        for (const auto& [category, users] : entry.categoryUserGuildPoints)
            for (const auto& [userId, points] : users) totals[userId] += points;
    return totals;
}

}  // namespace

// ---- one club in one season ----

OrderedMap<std::string, std::int64_t> Instance::getPointsPerUser(const CategoryFilter& categoryPredicate) const {
    // A user gets an entry once one of his categories passes the predicate. Someone without such a
    // category is absent from the result, not listed with zero.
    OrderedMap<std::string, std::int64_t> totals;
    for (const TimeSeriesScoreData& window : leagueScores)
        for (const auto& [userId, scores] : window.userScores)
            for (const auto& [category, points] : scores)
                if (categoryPredicate(category)) totals[userId] += points;
    return totals;
}

// The shared sum behind the club's totals: points count when both the user and the category pass.
// No match gives 0.
std::int64_t Instance::getPoints(const CategoryFilter& categoryPredicate, const UserFilter& userIdPredicate) const {
    std::int64_t sum = 0;
    for (const TimeSeriesScoreData& window : leagueScores)
        for (const auto& [userId, scores] : window.userScores) {
            // Tested before the categories, so the scores of a refused user are not walked.
            if (!userIdPredicate(userId)) continue;
            for (const auto& [category, points] : scores)
                if (categoryPredicate(category)) sum += points;
        }
    return sum;
}

std::int64_t Instance::getGuildPointsForUser(const std::string& userId) const { return getPoints(every, only(userId)); }

std::int64_t Instance::getPointsForUser(const std::string& userId, Category category) const {
    return getPoints(only(category), only(userId));
}

// The test asks whether a category was given, not which one. Without one, MISC counts as well.
std::int64_t Instance::getTotalGuildPoints(std::optional<Category> category) const {
    return category ? getPoints(only(*category), every) : getPoints(every, every);
}

// Users with zero or less are passed over, so a category in which nobody has scored gives no
// result. Among equals, the user met last in the map is returned, unlike the leaders of
// `GuildLeague`, where the first one stays.
std::optional<std::pair<std::string, std::int64_t>> Instance::getHighestUserScoreByCategory(Category category) const {
    std::optional<std::pair<std::string, std::int64_t>> best;
    for (const auto& [userId, points] : getPointsPerUser(only(category)))
        if (points > 0 && (!best || points >= best->second)) best = {userId, points};
    return best;
}

// Names the kind of play that brought at least half of the user's points, after sorting out those
// with too few points to judge.
GuildInfo::PointsSpecialization Instance::getPointsSpecializationForUser(const std::string& userId,
                                                                         int benchWarmerThreshold) const {
    using enum PointsSpecialization;
    // The conversion to float matters for the shares below, since whole numbers would turn 3 / 4
    // into 0.
    const auto pointsIn = [&](Category category) { return static_cast<float>(getPointsForUser(userId, category)); };
    // The order settles a tie: with 300 from H2H and 300 from battles both shares are 0.5, and H2H
    // is returned because it comes first. MISC is not listed, so those points count neither for a
    // share nor for the total.
    const std::pair<PointsSpecialization, float> shares[] = {{H2HSpecialist, pointsIn(Category::H2H)},
                                                             {TournamentSpecialist, pointsIn(Category::TOURNAMENT)},
                                                             {BattleSpecialist, pointsIn(Category::BATTLE)},
                                                             {SideEventSpecialist, pointsIn(Category::SIDE_EVENT)}};
    float total = 0;
    for (const auto& [kind, points] : shares) total += points;
    // A total equal to the threshold is still too low. With a threshold of zero or more, this also
    // keeps a total of 0 away from the division below.
    if (total <= static_cast<float>(benchWarmerThreshold)) return BenchWarmer;
    for (const auto& [kind, points] : shares)
        if (points / total >= 0.5f) return kind;
    return QuadrupleThreat;
}

// ---- one club ----

std::int64_t GuildInfo::getActiveLeaguePointsForUser(const std::string& userId) const {
    return activeLeague ? activeLeague->getGuildPointsForUser(userId) : 0;
}

// An empty season id stands for the active league, so a caller need not look up its id.
std::int64_t GuildInfo::getLeaguePointsForUser(const std::string& userId,
                                               const std::string& guildLeagueSeasonId) const {
    return guildLeagueSeasonId.empty() ? getActiveLeaguePointsForUser(userId)
                                       : getSpecifiedLeaguePointsForUser(userId, guildLeagueSeasonId);
}

// A season that the club has no record of counts as 0, the same as one in which the user earned
// nothing.
std::int64_t GuildInfo::getSpecifiedLeaguePointsForUser(const std::string& userId,
                                                        const std::string& guildLeagueSeasonId) const {
    const Instance* const season = getGuildLeagueInstance(guildLeagueSeasonId);
    return season ? season->getGuildPointsForUser(userId) : 0;
}

// Adds the active league to the completed ones without comparing their ids, so a season must be in
// one of the two places, not in both.
std::int64_t GuildInfo::getAllLeaguePointsForUser(const std::string& userId) const {
    std::int64_t sum = getActiveLeaguePointsForUser(userId);
    for (const auto& [seasonId, season] : completedLeagues) sum += season.getGuildPointsForUser(userId);
    return sum;
}

GuildInfo::PointsSpecialization GuildInfo::getActiveLeagueSpecializationForUser(const std::string& userId,
                                                                                int benchWarmerThreshold) const {
    return activeLeague ? activeLeague->getPointsSpecializationForUser(userId, benchWarmerThreshold)
                        : PointsSpecialization::BenchWarmer;
}

// ---- a league ----

std::int64_t GuildLeague::getTotalPointsForUser(const std::string& userId) const { return totalsByUser(*this)[userId]; }

// Compares sums over the whole league. The strict comparison keeps the first of several equals,
// and a league without user points gives no result.
std::optional<GuildLeague::UserCategoryEntry> GuildLeague::getUserWithMostPoints() const {
    std::optional<UserCategoryEntry> best;
    for (const auto& [userId, points] : totalsByUser(*this))
        if (!best || points > best->guildPoints) best = UserCategoryEntry{userId, "", points};
    return best;
}

// Compares what a user earned within one club, not his sum over clubs, so the entry can name that
// club.
std::optional<GuildLeague::UserCategoryEntry> GuildLeague::getUserCategoryLeader(Category category) const {
    std::optional<UserCategoryEntry> best;
    for (const LeaderboardEntry& entry : leaderboard) {
        const auto* const users = entry.categoryUserGuildPoints.find(category);
        if (!users) continue;
        for (const auto& [userId, points] : *users)
            if (!best || points > best->guildPoints) best = UserCategoryEntry{userId, entry.guildId, points};
    }
    return best;
}

// Clubs without the category are listed with 0, so the result has as many entries as the
// leaderboard. The stable sort keeps clubs with equal points in leaderboard order.
std::vector<GuildLeague::CategoryEntry> GuildLeague::getCategoryEntries(Category category) const {
    std::vector<CategoryEntry> entries;
    for (const LeaderboardEntry& entry : leaderboard) {
        const std::int64_t* const points = entry.categoryGuildPoints.find(category);
        entries.push_back({entry.guildId, points ? *points : 0});
    }
    std::ranges::stable_sort(entries, std::greater(), &CategoryEntry::points);
    return entries;
}

// Unlike `getCategoryEntries`, a club without the category is skipped here, so no leader is
// returned when no club has it. A club that has it with 0 points can still lead.
std::optional<GuildLeague::CategoryEntry> GuildLeague::getCategoryLeader(Category category) const {
    std::optional<CategoryEntry> best;
    for (const LeaderboardEntry& entry : leaderboard) {
        const std::int64_t* const points = entry.categoryGuildPoints.find(category);
        if (points && (!best || *points > best->points)) best = CategoryEntry{entry.guildId, *points};
    }
    return best;
}
