/*
 * Checks the club's rules at three depths: sums over models read from JSON, the service against a
 * scripted link, and the service in a running game with its own server routes. On the scripted
 * link a test sees which commands were sent and answers them by hand, which shows when the service
 * asks the server and when it uses what it has kept. The game tests replace routes where a
 * particular season is needed, and must restart the server before they boot.
 */
#include "engine/types/Json.h"
#include "game/features/friends/service/SocialUserService.h"
#include "game/features/guilds/api/GuildCommands.h"
#include "game/features/guilds/service/GuildService.h"
#include "game/online/models/RewardGrant.h"
#include "tests/support/GameTest.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using Category = GuildInfo::GuildPointsCategory;

// The shares are of the member's own points. At 50, "a" has 30 of 60 in each of two categories and
// H2H wins; at 60 neither is enough. MISC counts in the total but gives no kind: "b" has 30 of 530
// in H2H, under 30 percent. "c" has 25 percent in each of four categories, above his threshold of
// 20.
TEST(GuildPointsTest, AMembersKindFollowsHisShares) {
    using enum GuildInfo::PointsSpecialization;
    const auto season = fromJson<GuildInfo::GuildLeagueInstance>(R"({"leagueScores": [
        {"userScores": {"a": {"H2H": 10, "TOURNAMENT": 30}, "b": {"H2H": 30, "MISC": 500}}},
        {"userScores": {"a": {"H2H": 20}, "c": {"H2H": 10, "TOURNAMENT": 10, "BATTLE": 10, "SIDE_EVENT": 10}}}]})");
    const std::tuple<const char*, int, GuildInfo::PointsSpecialization> cases[] = {
        {"a", 50, H2HSpecialist}, {"a", 60, BenchWarmer}, {"b", 30, BenchWarmer}, {"c", 20, QuadrupleThreat}};
    for (const auto& [userId, threshold, kind] : cases)
        EXPECT_EQ(season.getPointsSpecializationForUser(userId, threshold), kind) << userId << threshold;
    EXPECT_EQ(season.getHighestUserScoreByCategory(Category::H2H).value().first, "b") << "the later of equals";
    // The sum takes in MISC as well: 60 for "a", 530 for "b" and 40 for "c".
    EXPECT_EQ(season.getTotalGuildPoints(), 630);
}

// Equal scores go to the earlier entry here, while a season's highest score by category goes to
// the later one. Over all categories "b" has 6 points against 5, so no tie arises. A club without
// points is still listed, at the end, but a category in which nobody scored has no leader.
TEST(GuildPointsTest, TheFirstOfEqualsLeadsALeague) {
    const auto league = fromJson<GuildLeague>(R"({"leaderboard": [{"guildId": "none"},
        {"guildId": "g", "categoryGuildPoints": {"H2H": 5}, "categoryUserGuildPoints": {"H2H": {"a": 5}}},
        {"guildId": "h", "categoryGuildPoints": {"H2H": 5}, "categoryUserGuildPoints": {"H2H": {"b": 5}, "MISC": {"b": 1}}}]})");
    EXPECT_EQ(league.getUserCategoryLeader(Category::H2H).value().userId, "a");
    EXPECT_EQ(league.getUserWithMostPoints().value().userId, "b");
    EXPECT_EQ(league.getCategoryLeader(Category::H2H).value().guildId, "g");
    EXPECT_EQ(league.getCategoryEntries(Category::H2H).back().guildId, "none");
    EXPECT_FALSE(league.getCategoryLeader(Category::BATTLE));
}

class GuildServiceTest : public ScriptedServiceTest {
protected:
    // The login may send commands of its own. They are taken away here, so that a test counts only
    // what it causes.
    void SetUp() override {
        link->add<SocialUserServiceApi, SocialUserService>();
        guilds = &link->add<GuildServiceApi, GuildService>();
        logInWith(R"({"guild": {"activeGuild": "g"}})");
        takeCommands();
    }
    // Whether the server had to be asked.
    bool fetchOwnClub() {
        guilds->getGuildInfo("g");
        settle();
        if (takeCommands().empty()) return false;
        // Answering fills the cache; without it the next call could not show whether the club was
        // remembered.
        answerNext(R"({"guildInfo": {"id": "g"}})");
        return true;
    }

    // Points at the service that the link holds; it is set anew for each test.
    GuildServiceApi* guilds = nullptr;
};

TEST_F(GuildServiceTest, APushOrLeavingForgetsTheClubAndLeavingItsPrizes) {
    const auto& ownChanges = listenTo<UserGuildUpdatedEvent>();
    EXPECT_TRUE(fetchOwnClub());
    // News of another club must leave the cached one alone, while a push about his own makes the
    // next call ask again.
    pushNow("guild", "GuildUpdatedMessage", R"("guildId": "other")");
    EXPECT_FALSE(fetchOwnClub());
    pushNow("guild", "GuildUpdatedMessage", R"("guildId": "g")");
    EXPECT_TRUE(fetchOwnClub());
    EXPECT_EQ(ownChanges.size(), 2u) << "the empty one for a late subscriber, and his own club's";

    auto& grants = user().rewards->rewardsToClaim;
    grants = {std::make_shared<RewardGrant>(), std::make_shared<RewardGrant>()};
    grants[0]->reason = GrantReason::guildSeasonComplete;
    // Without an active club in the update he has left. The season's reward goes with the club and
    // the other grant stays; the cached club is forgotten too.
    sideband(R"({"guild": {}})");
    EXPECT_FALSE(guilds->isUserInGuild());
    EXPECT_EQ(grants.size(), 1u);
    EXPECT_TRUE(fetchOwnClub());
}

TEST_F(GuildServiceTest, SummariesTravelInSixteens) {
    // Seventeen requests make one full batch of sixteen and one with the single id left over.
    for (int i = 0; i < 17; ++i) guilds->getGuildSummary(std::to_string(i));
    frames(60);
    EXPECT_EQ(takeCommands().size(), 2u);
}

TEST_F(GuildServiceTest, RefusalsReject) {
    const auto joined = guilds->joinGuild("h");
    const auto kicked = guilds->kickGuildMember("a");
    failureOf(joined);
    failureOf(kicked);
    settle();
    // The answers are given in the order of the requests: the first refuses the join, the second
    // the kick.
    answerNext(R"({"exception": {"errorCode": "GUILD_FULL"}})");
    answerNext(R"({"exception": {"errorCode": "PERMISSION_DENIED"}})");
    EXPECT_NE(failureOf(joined).find("GUILD_FULL"), std::string::npos);
    EXPECT_NE(failureOf(kicked).find("PERMISSION_DENIED"), std::string::npos);
}

TEST_F(GuildServiceTest, TheDeviceKeepsTenLeaguesAndTheMembersByPoints) {
    const GuildLeague::LeaderboardEntry entry;
    // Eleven leagues are saved, one over the limit, so the oldest is dropped and the second oldest
    // stays.
    for (int i = 0; i <= 10; ++i) guilds->saveGuildLeaderboardEntrySnapshot(std::to_string(i), &entry);
    EXPECT_FALSE(guilds->getGuildLeaderboardEntrySnapshot("0"));
    EXPECT_TRUE(guilds->getGuildLeaderboardEntrySnapshot("1"));

    EXPECT_FALSE(guilds->getGuildSnapshot());
    guilds->saveGuildSnapshot(fromJson<GuildInfo>(R"({"members": [{"userId": "a"}, {"userId": "b"}, {"userId": "c"}],
        "activeLeague": {"leagueScores": [{"userScores": {"a": {"H2H": 1}}}]}})"));
    const GuildSnapshot snapshot = guilds->getGuildSnapshot().value();
    std::string order;
    for (const auto& member : snapshot.members) order += member.id;
    // Only "a" has points and comes first; "b" and "c" are equal and come out in reverse order.
    EXPECT_EQ(order, "acb");
}

using GuildGameTest = GameTest;

// Gives the same club whatever id is asked for; its season id is what leads the service on to the
// season's points.
GuildInfoResult clubInSeason(server::Transaction&, const GuildIdParams&) {
    return fromJson<GuildInfoResult>(R"({"guildInfo": {"activeLeague": {"guildLeagueSeasonId": "s"}}})");
}

// Amateur tournaments have two tables: up to 20 players each rank is worth 7, and above that ranks
// 1 to 3 are worth 50 and the rest 20. The end is set an hour ahead of the server's clock, so the
// season is still running.
GetGuildLeagueConfigResult seasonWithPoints(server::Transaction& tx, const GuildSeasonParams&) {
    const auto season =
        fromJson<std::shared_ptr<GuildLeagueSeason>>(R"({"pointsConfig": {"tournamentRankPoints": {"Amateur": [
        {"maxCohortSize": 20, "rankPoints": [{"minRank": 1, "points": 7}]},
        {"rankPoints": [{"minRank": 1, "maxRank": 3, "points": 50}, {"minRank": 4, "points": 20}]}]}}})");
    season->leagueEnd = tx.now() + Duration::fromHours(1);
    return {season, {}};
}

TEST_F(GuildGameTest, RanksEarnPointsAndARefusedInvitationIsTold) {
    server.moreRoutes = [](server::Routes& routes) {
        routes.command<GetGuildInfoCommand>(clubInSeason);
        routes.command<GetGuildLeagueConfigCommand>(seasonWithPoints);
    };
    server.restart();
    boot("beginner", [](User& user) { user.guildUserData->activeGuild = "g"; });
    auto& guilds = service<GuildServiceApi>();
    // Rank 4 of 32 earns 20 x 1.5 = 30. With exactly 20 players the small table still applies, and
    // 7 x 1.1 = 7.7 comes out as 8.
    const std::tuple<int, int, float, int> cases[] = {{4, 32, 1.5f, 30}, {3, 32, 1, 50}, {1, 20, 1.1f, 8}};
    for (const auto& [rank, players, multiplier, points] : cases)
        EXPECT_EQ(await(guilds.getUserGuildLeagueSeasonPoints(DivisionType::Amateur, rank, GameType::TOURNAMENT,
                                                              players, multiplier, 1)),
                  points);
    EXPECT_TRUE(await(guilds.hasAnyClubPointsForGameType(DivisionType::Amateur, GameType::TOURNAMENT)));
    // An unknown game is an error and does not count as nought points.
    EXPECT_THROW(await(guilds.getUserGuildLeagueSeasonPointsFromGameId("unknown", 1, GameType::BATTLE)), Exception);

    server.refuseNext<InviteToGuildCommand>("GUILD_FULL");
    // Unlike a refused join or kick, a refused invitation does not reject: the call answers false
    // and the player is told why.
    EXPECT_FALSE(await(guilds.inviteToGuild("a")));
    waitToSee("Your club is full.");
    EXPECT_TRUE(await(guilds.getClubLocationSprite({})));
}

}  // namespace
