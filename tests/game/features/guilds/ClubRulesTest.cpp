// What the club's screens work out before they show it.
#include <gtest/gtest.h>

#include "engine/types/Json.h"
#include "game/features/guilds/screens/GuildMemberSettingsModalController.h"
#include "game/features/guilds/screens/GuildPointsBarChart.h"
#include "game/features/guilds/screens/GuildPointsGraph.h"
#include "game/features/guilds/screens/GuildStandingsController.h"
#include "game/features/guilds/screens/GuildSummaryModalController.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/models/User.h"

namespace {

using Category = GuildInfo::GuildPointsCategory;

// Indexes count from nought, and -1 stands for no line. A promotion line lies below the club at
// its index, a relegation line above it: in the first case index 2 gives position 3 into division
// 6, index 0 gives position 1 into division 7, and relegation index 3 gives position 3 into
// division 4. Division 14 is expected to have no promotion line. In division 13 the threshold
// draws that line instead of the indexes: at 35 the clubs with 50 and 40 points are above it, and
// at 40 still both, so equal points suffice.
TEST(ClubRulesTest, CutLines) {
    struct Case {
        int division;
        std::array<int, 4> indexes;  // of promotion by one, two and three, and of relegation
        int threshold;
        const char* lines;  // clubs above the line > its division
    };
    // The clubs have 50, 40, 30, 20 and 10 points.
    const Case cases[] = {{5, {2, 0, -1, 3}, 0, "1>7 3>6 3>4 "}, {5, {1, 1, 1, 9}, 0, "2>8 2>7 2>6 "},
                          {5, {-1, -1, -1, 1}, 0, ""},           {5, {-1, -1, -1, 5}, 0, ""},
                          {14, {2, 0, -1, 4}, 0, "4>13 "},       {13, {2, 0, -1, 4}, 35, "2>14 4>12 "},
                          {13, {2, 0, -1, 4}, 40, "2>14 4>12 "}, {13, {2, 0, -1, 2}, 25, "3>14 4>12 "},
                          {13, {2, 0, -1, 4}, 99, "0>14 4>12 "}, {13, {2, 0, -1, 4}, 15, "5>14 "}};
    for (const auto& [division, indexes, threshold, expected] : cases) {
        GuildLeague league{"", indexes[0], indexes[1], indexes[2], indexes[3], {}};
        // Five clubs go in, best first, so relegation index 9 in the second case points past the
        // last of them and gives no line.
        for (int points = 50; points > 0; points -= 10) league.leaderboard.emplace_back().guildPoints = points;
        std::string lines;
        for (const GuildCutline& line : guildCutlinesOf(league, division, threshold))
            lines += std::to_string(line.position) + ">" + std::to_string(line.division) + " ";
        EXPECT_EQ(lines, expected) << "division " << division << ", threshold " << threshold;
    }
}

// What already ties the player to a club goes before the conditions for joining: a member is
// offered leave although the club is closed and asks for division 9, and a pending application
// takes the place of apply.
TEST(ClubRulesTest, TheSummarysButton) {
    using enum GuildSummaryAction;
    using enum GuildSettings::GuildJoinMode;
    struct Case {
        GuildSettings::GuildJoinMode mode;
        GuildSummaryAction expected;
        int divisionNeeded = 3;
        const char* own = "{}";
        bool hasMembers = true;
    };
    const Case cases[] = {{PUBLIC, join},
                          {PUBLIC, requirementsNotMet, 4},
                          {PRIVATE, apply},
                          {PRIVATE, requirementsNotMet, 4},
                          {PRIVATE, alreadyApplied, 3, R"({"applications": [{"guildId": "g"}]})"},
                          {CLOSED, none},
                          {CLOSED, leave, 9, R"({"activeGuild": "g"})"},
                          {CLOSED, alreadyInClub, 3, R"({"activeGuild": "other"})"},
                          {PUBLIC, none, 3, "{}", false}};
    for (const Case& one : cases) {
        GuildInfo guild;
        guild.id = "g";
        guild.joinMode = one.mode;
        guild.minimumJoinDivisionId = one.divisionNeeded;
        // The flag converts to a size of one or nought; a club without members offers nothing,
        // even when it is public.
        guild.members.resize(one.hasMembers);
        User user;
        // A club that needs 3 accepts him and one that needs 4 does not, so the limit is
        // inclusive.
        user.leagueUserData->maxDivisionIdReached = 3;
        *user.guildUserData = fromJson<GuildUserData>(one.own);
        EXPECT_EQ(guildSummaryActionFor(guild, user), one.expected) << "case " << &one - cases;
    }
}

TEST(ClubRulesTest, WhoMayGiveWhichRole) {
    using enum GuildRole;
    // His own, the member's, and those that he may choose: member, vice captain, captain, president.
    const std::tuple<GuildRole, GuildRole, const char*> cases[] = {{CAPTAIN, MEMBER, "mv"},
                                                                   {CAPTAIN, VICE_CAPTAIN, "mv"},
                                                                   {CAPTAIN, CAPTAIN, "c"},
                                                                   {CAPTAIN, PRESIDENT, "p"},
                                                                   {PRESIDENT, CAPTAIN, "mvcp"}};
    for (const auto& [own, target, expected] : cases) {
        std::string allowed;
        // The loop relies on the roles being numbered 0 to 3 in the order of the letters; a
        // reordered enum needs a reordered string.
        for (int role = 0; role < 4; ++role)
            if (mayGiveGuildRole(own, target, static_cast<GuildRole>(role))) allowed += "mvcp"[role];
        EXPECT_EQ(allowed, expected);
    }
}

// The days stand out of order and the last one has no scores, so the sums must sort them and cope
// with missing data.
const char* const seasonText = R"({"guildId": "g", "leagueScores": [
    {"startTime": "2026-01-02T00:00:00Z", "userScores": {"me": {"H2H": 5}, "mate": {"BATTLE": 20}}},
    {"startTime": "2026-01-01T00:00:00Z", "userScores": {"me": {"H2H": 10}}},
    {"startTime": "2026-01-03T00:00:00Z"}]})";

TEST(ClubRulesTest, TheGraphSumsUpWhatHasBegun) {
    auto season = fromJson<GuildInfo::GuildLeagueInstance>(seasonText);
    // The entry listed first starts on 2 January, so two of the dates have begun and the third has
    // not. By date the sum runs 10, then 10 + 5 + 20 = 35.
    const Instant now = season.leagueScores[0].startTime;
    const LeagueScoreSnapshot average{now, {101, 2}, {}};
    const GuildPointsSeries overall = guildPointsSeriesOf(season, {average}, {}, now);
    EXPECT_EQ(overall.days, (std::vector<float>{10, 35}));
    EXPECT_FLOAT_EQ(overall.viewSize.x, 2);
    EXPECT_FLOAT_EQ(overall.viewSize.y, 60) << "by the average, which is higher";
    EXPECT_EQ(guildPointsSeriesOf(season, {average}, Category::BATTLE, now).days, (std::vector<float>{0, 20}));

    // One day is left, with no points in the category asked for, which is where an extent could
    // fall to zero.
    season.leagueScores.resize(1);
    const Vec2 view = guildPointsSeriesOf(season, {}, Category::MISC, now).viewSize;
    EXPECT_TRUE(view.x > 0 && view.y > 0) << "the chart divides by both";
}

TEST(ClubRulesTest, ALeaderHasPointsAndHasEarnedThemHere) {
    using enum GuildChallengePointsBarChartOption;
    const auto season = fromJson<GuildInfo::GuildLeagueInstance>(seasonText);
    const auto league = fromJson<GuildLeague>(R"({"leaderboard": [
        {"guildId": "g", "categoryGuildPoints": {"H2H": 15, "BATTLE": 20, "MISC": 0},
         "categoryUserGuildPoints": {"H2H": {"me": 15}, "MISC": {"me": 0}}},
        {"guildId": "former", "categoryGuildPoints": {"H2H": 40}, "categoryUserGuildPoints": {"H2H": {"me": 40}}}]})");
    const auto compare = [&](auto option, Category category) {
        return compareGuildPoints(option, category, season, league, "me");
    };
    EXPECT_TRUE(compare(CLUB, Category::BATTLE).localLeads);
    EXPECT_EQ(compare(CLUB, Category::H2H).leaderId, "former");
    // Nought points make nobody a leader; with the two ids joined, the check fails if either names
    // one.
    EXPECT_EQ(compare(CLUB, Category::MISC).leaderId + compare(USER, Category::MISC).leaderId, "");
    EXPECT_EQ(compare(USER, Category::H2H).leaderId, "me");
    // He leads with the 40 points earned in the other club, not with the 15 earned here, so the
    // lead is not a local one.
    EXPECT_FALSE(compare(USER, Category::H2H).localLeads);
}

}  // namespace
