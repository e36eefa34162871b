/*
 * Founds one club for each test in the name of ann, then drives it through client commands and
 * compares refusal codes and what later reads of the club show. An empty code from refusalOf means
 * that the command was carried out. Where play would take too long, a test pays points or raises
 * an event in a transaction, and it moves the server's clock by jump or run to bring on seasons
 * and computer players. Roles, balances and time carry over from line to line, so the order of
 * steps within a test matters.
 */
#include <gtest/gtest.h>

#include "game/core/text/LocManager.h"
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/friends/api/SocialUserCommands.h"
#include "game/features/guilds/api/GuildCommands.h"
#include "game/features/guilds/api/GuildTopic.h"
#include "game/features/h2h/api/H2HShotResult.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "server/features/GuildWorld.h"
#include "server/features/RankedEvents.h"
#include "server/features/Rewards.h"
#include "tests/support/MatchPeer.h"
#include "tests/support/TestServer.h"

using enum GuildRole;
using JoinMode = GuildSettings::GuildJoinMode;

namespace {

// Ann has founded the club.
class GuildsTest : public testing::Test {
protected:
    // With the cue school left enabled, clubs are out of reach: AStrangerIsKeptOutForEachReason
    // shows the FEATURE_LOCKED that a plain server.peer() gets.
    Peer player() {
        return server.peer([](User& user) { user.cueSchool->enabled = false; });
    }
    static GuildSettings settings(const std::string& name, JoinMode mode = JoinMode::PUBLIC, int division = 1) {
        return {name, "", "Global", mode, division, std::nullopt, ""};
    }
    // Works while the club is public, has room and ann is its president. Setting MEMBER on a
    // member is accepted too. With PRESIDENT, ann would lose her office and with it the right to
    // setMode. EXPECT is used because ASSERT cannot stand in a function that returns a value.
    Peer member(GuildRole role = MEMBER) {
        Peer joined = player();
        EXPECT_EQ(joined.refusalOf<JoinGuildCommand>({id}), "");
        EXPECT_EQ(ann.refusalOf<UpdateGuildMemberRoleCommand>({joined.id(), role}), "");
        return joined;
    }
    // Sends all settings anew, so a description set before is emptied and the required division
    // goes back to 1 unless it is given.
    void setMode(JoinMode mode, int division = 1) {
        ASSERT_EQ(ann.refusalOf<ModifyGuildSettingsCommand>({id, settings("Night Owls", mode, division)}), "");
    }
    GuildInfo info() { return *ann.run<GetGuildInfoCommand>({id}).guildInfo; }
    // Pays points as a reward, without a match or event. They count for the club that the player
    // is in at that moment, so he has to join first.
    void earn(const Peer& peer, int points) {
        server.transact([&](server::Transaction& tx) {
            RewardItem item;
            item.guildPoints = points;
            server::pay(tx, tx.user(peer.id()), item);
        });
    }
    // Three days bring the end of exactly one season; SeasonsMoveTheClubAndPayThoseWhoPlayed
    // relies on that for its table.
    void endSeason() {
        server.jump(Duration::fromDays(3));
        ann.restart();
    }

    // The order of these members matters: ann needs the server and id needs ann, whose founding of
    // the club is the last step before a test begins.
    TestServer server;
    MatchPeer ann{player()};
    const std::string id = ann.run<CreateGuildCommand>({settings("Night Owls")}).guildId;
};

TEST_F(GuildsTest, FoundingTakesItsFeeOnceAndNeedsAFitName) {
    // A player starts with 50, as bob shows below, so founding took 35.
    EXPECT_EQ(server.user(ann.id()).globalProgress->premium, 15);
    EXPECT_EQ(info().getGuildMemberRole(ann.id()), PRESIDENT);
    Peer bob = player();
    GuildSettings withBadPicture = settings("Painters");
    withBadPicture.logoBytes = Bytes{1, 2, 3};
    // Names are compared without regard to case, and the second is taken although this test founds
    // no such club. 2 and 21 characters lie outside the permitted length. Bob's 50 afterwards
    // shows that a refusal costs nothing.
    const std::pair<GuildSettings, const char*> refused[] = {
        {settings("night OWLS"), "NAME_TAKEN"},
        {settings("Harbour Chalkers"), "NAME_TAKEN"},
        {settings("ab"), "INVALID_NAME"},
        {settings(std::string(21, 'a')), "INVALID_NAME"},
        {settings("Two\nlines"), "INVALID_NAME"},
        {settings("Shitty shots"), "INVALID_PROFANE"},
        {settings("Too high", JoinMode::PUBLIC, 14), "INVALID_REQUEST"},
        {withBadPicture, "INVALID_IMAGE"}};
    for (const auto& [wanted, code] : refused)
        EXPECT_EQ(bob.refusalOf<CreateGuildCommand>({wanted}), code) << wanted.name;
    EXPECT_EQ(server.user(bob.id()).globalProgress->premium, 50);
    EXPECT_EQ(ann.refusalOf<CreateGuildCommand>({settings("Second")}), "USER_ALREADY_IN_GUILD");
    ann.run<LeaveGuildCommand>({id});
    EXPECT_EQ(ann.refusalOf<CreateGuildCommand>({settings("Second")}), "NOT_ENOUGH_CURRENCY");
    EXPECT_EQ(bob.refusalOf<CreateGuildCommand>({settings("Night Owls")}), "")
        << "the club has ended with its last member";
}

TEST_F(GuildsTest, NobodyDoesMoreThanHisRoleAllows) {
    // A letter for each deed that is carried out: message, invite, accept, kick a member, make one a vice captain, make
    // one a captain, kick a captain, settings.
    const std::pair<GuildRole, const char*> rights[] = {
        {MEMBER, ""}, {VICE_CAPTAIN, "miak"}, {CAPTAIN, "miakv"}, {PRESIDENT, "miakvcKs"}};
    // The letters stand in the order in which the deeds are tried below, and a deed without its
    // letter has to end in PERMISSION_DENIED. The last one, making oneself president, is in
    // nobody's list, not even the president's.
    for (const auto& [role, expected] : rights) {
        // Ann herself acts as president, since member(PRESIDENT) would take the office from her.
        // The optional keeps any other officer alive for the reference.
        std::optional<Peer> officer;
        Peer& actor = role == PRESIDENT ? ann : officer.emplace(member(role));
        Peer kicked = member(), raised = member(), captain = member(CAPTAIN), invited = player(), applicant = player();
        // The members above have to join while the club is public. From here a newcomer has to
        // apply, which gives the deed 'a' something to accept. The end of the round opens the club
        // again for the next one.
        setMode(JoinMode::PRIVATE);
        applicant.run<SubmitGuildApplicationCommand>({id});
        std::string done;
        const auto note = [&](char deed, const std::string& refusal) {
            if (refusal.empty()) return void(done += deed);
            EXPECT_EQ(refusal, "PERMISSION_DENIED") << deed;
        };
        note('m', actor.refusalOf<SendGuildMessageCommand>({"Play tonight"}));
        note('i', actor.refusalOf<InviteToGuildCommand>({invited.id()}));
        note('a', actor.refusalOf<ResolveGuildApplicationCommand>({applicant.id(), true}));
        note('k', actor.refusalOf<KickGuildMemberCommand>({kicked.id()}));
        note('v', actor.refusalOf<UpdateGuildMemberRoleCommand>({raised.id(), VICE_CAPTAIN}));
        note('c', actor.refusalOf<UpdateGuildMemberRoleCommand>({raised.id(), CAPTAIN}));
        note('K', actor.refusalOf<KickGuildMemberCommand>({captain.id()}));
        note('s', actor.refusalOf<ModifyGuildSettingsCommand>({id, settings("Night Owls")}));
        note('!', actor.refusalOf<UpdateGuildMemberRoleCommand>({actor.id(), PRESIDENT}));
        EXPECT_EQ(done, expected);
        setMode(JoinMode::PUBLIC);
    }
}

// As clients read them: those of computer players are in every language.
TEST_F(GuildsTest, AMembersWordsAreShownAsHeWroteThemButCoverNoOthers) {
    // Six marks on one letter, of which three are to remain. The line in Thai and Vietnamese has
    // to come through unchanged.
    const std::string tower = "e\u0301\u0302\u0303\u0304\u0305\u0306";
    // Line breaks, U+2028 included, shrink to one space. The last line looks like the JSON of a
    // text in several languages, but has to be shown as typed instead of being read as one.
    const std::pair<std::string, std::string> lines[] = {
        {"up\n\n\nand\u2028away", "up and away"},
        {tower + "h?", "e\u0301\u0302\u0303h?"},
        {"\u0E19\u0E49\u0E33 ti\u1EC1n", "\u0E19\u0E49\u0E33 ti\u1EC1n"},
        {R"( {"en": "\n\n\n"})", R"( {"en": "\n\n\n"})"}};
    const auto read = LocManager::getStringFromJson;
    const ChatChannelParams channel{info().chatChannelId};
    ann.run<StartChatChannelSubscriptionCommand>(channel);
    for (const auto& [written, shown] : lines) {
        ann.take<ChatChannelUpdatedMessage>();
        ann.run<SendChatMessageCommand>({channel.channelId, ChatMessage(written).payload});
        const auto line = ann.take<ChatChannelUpdatedMessage>().at(0)->messages.at(0);
        EXPECT_EQ(read(server::need(dynamic_cast<ChatMessage::TextPayload*>(line->payload.get())).text), shown);
        ann.run<SendGuildMessageCommand>({written});
        const auto message = info().messages.back();
        EXPECT_EQ(read(server::need(dynamic_cast<GuildInfo::GuildMessage*>(message.get())).messageBody), shown);
        GuildSettings described = settings("Night Owls");
        described.description = written;
        EXPECT_EQ(ann.refusalOf<ModifyGuildSettingsCommand>({id, described}), "");
        EXPECT_EQ(read(info().description), shown);
    }
    EXPECT_EQ(ann.refusalOf<SendChatMessageCommand>({channel.channelId, ChatMessage(std::string(298, '\n')).payload}),
              "INVALID_REQUEST");
}

TEST_F(GuildsTest, GuestsWhoComeAndGoPushOutNothingThatWasSaid) {
    const ChatChannelParams channel{info().chatChannelId};
    ann.run<SendChatMessageCommand>({channel.channelId, ChatMessage("Play tonight?").payload});
    // The 30 visits could fill the chat with up to 60 notices of coming and going; the first entry
    // still has to be the words said before them.
    for (int guest = 0; guest < 30; ++guest) member().run<LeaveGuildCommand>({id});
    ann.run<StartChatChannelSubscriptionCommand>(channel);
    const auto history = ann.take<ChatChannelUpdatedMessage>().at(0)->messages;
    EXPECT_EQ(history.at(0)->payload->toString(), "Play tonight?");
    EXPECT_TRUE(dynamic_cast<GuildUserLeftChatItem*>(history.back()->inGameChatItem()));
}

TEST_F(GuildsTest, WhoWasCutHearsOnceThatHisClubHasChanged) {
    // What came before the cut is cleared so that it does not count. Three visits then change the
    // club six times, but resuming the session has to bring one update instead of six.
    ann.received().clear();
    ann.cut();
    Peer guest = player();
    for (int visit = 0; visit < 3; ++visit) {
        guest.run<JoinGuildCommand>({id});
        guest.run<LeaveGuildCommand>({id});
    }
    ASSERT_EQ(ann.resume(), SessionStatus::RESUMED);
    EXPECT_EQ(ann.take<GuildUpdatedMessage>().size(), 1);
}

TEST_F(GuildsTest, AStrangerIsKeptOutForEachReason) {
    Peer bob = member(), locked = server.peer();
    const ChatChannelParams channel{info().chatChannelId};
    EXPECT_EQ(locked.refusalOf<JoinGuildCommand>({id}), "FEATURE_LOCKED");
    EXPECT_EQ(bob.refusalOf<JoinGuildCommand>({"bot:club:1"}), "USER_ALREADY_IN_GUILD");
    // He subscribes before he is kicked, so the empty list below proves that the kick also ends a
    // running subscription.
    EXPECT_EQ(bob.refusalOf<StartChatChannelSubscriptionCommand>(channel), "");
    ann.run<SendGuildMessageCommand>({"For members"});
    ann.run<KickGuildMemberCommand>({bob.id()});
    bob.received().clear();

    ann.run<SendChatMessageCommand>({channel.channelId, ChatMessage("He is gone").payload});
    EXPECT_TRUE(bob.take<ChatChannelUpdatedMessage>().empty());
    EXPECT_EQ(bob.refusalOf<StartChatChannelSubscriptionCommand>(channel), "CHAT_DISABLED");
    EXPECT_TRUE(bob.run<GetGuildInfoCommand>({id}).guildInfo->messages.empty());
    EXPECT_EQ(server.user(bob.id()).guildUserData->messages.size(), 1) << "he is told";
    EXPECT_EQ(bob.refusalOf<JoinGuildCommand>({id}), "CANNOT_JOIN_GUILD_KICKED");
    EXPECT_EQ(bob.refusalOf<ResolveGuildInvitationCommand>({id, true}), "NOT_FOUND");

    Peer carl = player();
    // Carl falls short of division 2. The next setMode sets it back to 1, which leaves the closed
    // mode as the reason for his later refusals.
    setMode(JoinMode::PUBLIC, 2);
    EXPECT_EQ(carl.refusalOf<JoinGuildCommand>({id}), "USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT");
    setMode(JoinMode::CLOSED);
    EXPECT_EQ(carl.refusalOf<JoinGuildCommand>({id}), "CANNOT_JOIN_GUILD_NOT_PUBLIC");
    EXPECT_EQ(carl.refusalOf<SubmitGuildApplicationCommand>({id}), "CANNOT_JOIN_GUILD_NOT_PUBLIC");
    ann.run<InviteToGuildCommand>({bob.id()});
    EXPECT_EQ(bob.refusalOf<ResolveGuildInvitationCommand>({id, true}), "") << "an invitation lifts the ban";
    setMode(JoinMode::PUBLIC);
    while (info().members.size() < 25) member();
    EXPECT_EQ(carl.refusalOf<JoinGuildCommand>({id}), "GUILD_FULL");
}

TEST_F(GuildsTest, ThePresidencyIsHandedOverOrPassedOn) {
    Peer bob = member(), carl = member(VICE_CAPTAIN);
    // There is one president at a time: raising bob turns ann into a captain. When his account is
    // gone she follows him, ahead of carl, who is a vice captain.
    ann.run<UpdateGuildMemberRoleCommand>({bob.id(), PRESIDENT});
    EXPECT_EQ(info().getGuildMemberRole(ann.id()), CAPTAIN);
    server.transact([&](server::Transaction& tx) { tx.deleteUser(bob.id()); });
    EXPECT_EQ(info().getGuildMemberRole(ann.id()), PRESIDENT);
    EXPECT_EQ(info().members.size(), 2);
}

TEST_F(GuildsTest, ComputerPlayersJoinAPersonsClubAndAcceptHimIntoTheirs) {
    server.run(5 * 60);
    ann.restart();
    ASSERT_EQ(info().members.size(), 3);
    server.jump(Duration::fromHours(2));
    server.run(1);
    ann.restart();
    EXPECT_EQ(info().members.size(), 13) << "quickly up to twelve, then one an hour";
    const std::string newcomer = info().members.back().userId;
    const auto clubOfNewcomer = [&] {
        return ann.run<GetSocialUserInfoCommand>({{newcomer}}).socialUsers.at(newcomer)->guildId;
    };
    EXPECT_EQ(clubOfNewcomer(), id);
    ann.run<LeaveGuildCommand>({id});
    EXPECT_EQ(clubOfNewcomer(), "");

    const auto found = ann.run<GetOpenGuildsCommand>({{"", "", 0, false, true, true}}).guilds;
    ASSERT_GE(found.size(), 2);
    // She applies to two clubs at once. Either may accept her first, so the check below allows
    // both, and the other application has to vanish.
    for (const int choice : {0, 1}) EXPECT_EQ(ann.refusalOf<SubmitGuildApplicationCommand>({found[choice]->id}), "");
    EXPECT_EQ(ann.refusalOf<SubmitGuildApplicationCommand>({found[0]->id}), "ALREADY_APPLIED");
    server.run(21);
    const GuildUserData own = *server.user(ann.id()).guildUserData;
    EXPECT_TRUE(own.activeGuild == found[0]->id || own.activeGuild == found[1]->id);
    EXPECT_TRUE(own.applications.empty()) << "the other one is withdrawn";
}

TEST_F(GuildsTest, ComputerPlayersMakeRoomForPersons) {
    server.jump(Duration::fromDays(1));
    ann.restart();
    // With ann the club stops at 22, which keeps three places free. Eight more persons would make
    // 30, so five computer players have to go to stay at 25.
    ASSERT_EQ(info().members.size(), 22);
    std::vector<Peer> persons;
    while (persons.size() < 8) persons.push_back(member());
    EXPECT_EQ(info().members.size(), 25);
    for (const Peer& person : persons) EXPECT_TRUE(info().getGuildMember(person.id()));
}

TEST_F(GuildsTest, AMatchEarnsTheClubItsPoints) {
    MatchPeer bob(member());
    for (MatchPeer* const peer : {&ann, &bob}) peer->join("eightball-1");
    ASSERT_EQ(ann.response() + bob.response(), "matchmatch");
    for (MatchPeer* const peer : {&ann, &bob}) peer->sitDown();
    server.run(1);
    // Ann loses by her own shot: bob gets 5 points and she gets 1, which makes the 6 in the club's
    // row of the standings.
    ASSERT_TRUE(ann.act(ann.shot(0, H2HShotResult::LOSE_GAME)));

    const GuildInfo::GuildLeagueInstance season = *info().activeLeague;
    EXPECT_EQ(season.getPointsForUser(bob.id(), GuildInfo::GuildPointsCategory::H2H), 5);
    EXPECT_EQ(season.getGuildPointsForUser(ann.id()), 1);
    const auto league = ann.run<GetGuildLeagueCommand>({season.guildLeagueId}).guildLeague;
    EXPECT_EQ(league->leaderboard.size(), 8);
    EXPECT_EQ(firstWhere(league->leaderboard, &GuildLeague::LeaderboardEntry::guildId, id)->guildPoints, 6);
}

TEST_F(GuildsTest, ARankInAnEventEarnsTheClubItsPoints) {
    // The end of an event is raised directly, so nothing has to be played. Both battles add up: 60
    // points at a multiplier of 3 are 20 before it. The tournament is counted in a category of its
    // own.
    for (const auto& [type, rank, multiplier] :
         {std::tuple(GameType::TOURNAMENT, 3, 1.1f), {GameType::BATTLE, 1, 3.f}, {GameType::BATTLE, 33, 3.f}}) {
        server.transact([&](server::Transaction& tx) {
            tx.raise(server::RankedEventFinished{tx.user(ann.id()), type, "event", "", "", tx.now(),
                                                 DivisionType::Amateur, rank, 40, 0, multiplier, nullptr});
        });
    }
    const GuildInfo::GuildLeagueInstance season = *info().activeLeague;
    EXPECT_EQ(season.getTotalGuildPoints(GuildInfo::GuildPointsCategory::TOURNAMENT), 14);
    EXPECT_EQ(season.getTotalGuildPoints(GuildInfo::GuildPointsCategory::BATTLE), 60);
}

TEST_F(GuildsTest, ARivalsMembersHaveThePointsOfPastSeasonsThatItsStandingsShow) {
    // Noted before the season ends, as activeLeague names the next one afterwards.
    const std::string season = info().activeLeague->guildLeagueSeasonId, league = info().activeLeague->guildLeagueId;
    endSeason();
    const auto standings = ann.run<GetGuildLeagueCommand>({league}).guildLeague->leaderboard;
    ASSERT_EQ(standings.size(), 8);
    for (const auto& row : standings) {
        if (row.guildId == id) continue;
        const GuildInfo rival = *ann.run<GetGuildInfoCommand>({row.guildId}).guildInfo;
        std::int64_t points = 0;
        for (const auto& member : rival.members) points += rival.getLeaguePointsForUser(member.userId, season);
        EXPECT_GT(points, 0);
        EXPECT_EQ(points, row.guildPoints) << rival.name;
    }
}

TEST_F(GuildsTest, AComputerClubKeepsThePointsOfWhoHasLeftIt) {
    Peer bob = player();
    const std::string club = "bot:club:1";
    const auto shown = [&] { return *ann.run<GetGuildInfoCommand>({club}).guildInfo; };
    ASSERT_EQ(bob.refusalOf<JoinGuildCommand>({club}), "");
    earn(bob, 70);
    bob.run<LeaveGuildCommand>({club});
    // His points stay with the club under formerMembers. On his return he has all 70 again and the
    // entry is gone.
    EXPECT_EQ(shown().getAllLeaguePointsForUser(bob.id()), 70);
    EXPECT_EQ(shown().formerMembers.size(), 1);

    ASSERT_EQ(bob.refusalOf<JoinGuildCommand>({club}), "");
    EXPECT_EQ(shown().getActiveLeaguePointsForUser(bob.id()), 70);
    EXPECT_TRUE(shown().formerMembers.empty());
    bob.run<LeaveGuildCommand>({club});
    // 14 seasons are 42 days. With his points forgotten, nothing about the club needs keeping: it
    // can still be shown, but no record of it is found.
    for (int season = 0; season < 14; ++season) endSeason();
    EXPECT_TRUE(shown().formerMembers.empty()) << "old seasons are forgotten";
    server.transact(
        [&](server::Transaction& tx) { EXPECT_FALSE(tx.find<server::Guild>(club)) << "and so is the club"; });
}

TEST_F(GuildsTest, AComputerPlayerWhoHadToGoIsInNoClub) {
    Peer officer = server.peer([](User& user) { user.cueSchool->enabled = false; }, "veteran");
    const std::string club = *server.user(officer.id()).guildUserData->activeGuild;
    const std::string gone = officer.run<GetGuildInfoCommand>({club}).guildInfo->members.at(8).userId;
    const auto clubOfHis = [&] { return ann.run<GetSocialUserInfoCommand>({{gone}}).socialUsers.at(gone)->guildId; };
    EXPECT_EQ(clubOfHis(), club);
    ASSERT_EQ(officer.refusalOf<KickGuildMemberCommand>({gone}), "");
    EXPECT_EQ(clubOfHis(), "");
    // With the officer gone, the kick no longer holds.
    officer.run<LeaveGuildCommand>({club});
    EXPECT_EQ(clubOfHis(), club) << "it is again as its number has it";
}

TEST_F(GuildsTest, SeasonsMoveTheClubAndPayThoseWhoPlayed) {
    Peer idler = member();
    // Closed, so that nobody else joins while the seasons pass and the points come from ann alone.
    setMode(JoinMode::CLOSED);
    // The points that the club earns, and the division in which it finds itself then.
    const std::pair<int, int> seasons[] = {{0, 1},     {9000, 3},  {0, 2},     {9000, 4},  {9000, 6},  {9000, 8},
                                           {9000, 10}, {9000, 12}, {9000, 13}, {1800, 14}, {9000, 14}, {0, 13}};
    std::size_t grants = 0;
    // Zero points cost a division, though not below 1. 9000 lift the club by two, or by one from
    // 12 to 13, and 14 is the highest it reaches.
    for (const auto& [points, division] : seasons) {
        earn(ann, points);
        endSeason();
        EXPECT_EQ(info().activeLeague->division, division) << "after season " << info().completedLeagues.size();
        EXPECT_EQ(info().activeLeague->getTotalGuildPoints(), 0);
        // Nine of the twelve seasons have points and give ann one grant each; the idler gets none,
        // even when the club rises.
        grants += points > 0;
    }
    const auto grantsOf = [&](const Peer& peer) {
        return std::ranges::count(server.user(peer.id()).rewards->rewardsToClaim, GrantReason::guildSeasonComplete,
                                  &RewardGrant::reason);
    };
    EXPECT_EQ(grantsOf(ann), grants);
    EXPECT_EQ(grantsOf(idler), 0);
    ann.run<LeaveGuildCommand>({id});
    EXPECT_EQ(grantsOf(ann), 0);
    idler.run<LeaveGuildCommand>({id});
    server.jump(Duration::fromDays(60));
    server.run(1);
    server.transact([](server::Transaction& tx) {
        EXPECT_TRUE(tx.idsOf("guildLeague").empty()) << "nobody can look at its standings any longer";
    });
}

TEST_F(GuildsTest, WhoIsRemovedIsPaidForTheSeasonsThatHaveEnded) {
    Peer bob = member();
    earn(bob, 10);
    endSeason();
    // Read after the season and before the kick, so the increase is what the kick paid out. The
    // grant has to leave the list at the same time.
    const std::int64_t coins = server.user(bob.id()).globalProgress->virtualCoins;
    ASSERT_EQ(ann.refusalOf<KickGuildMemberCommand>({bob.id()}), "");
    EXPECT_GT(server.user(bob.id()).globalProgress->virtualCoins, coins);
    EXPECT_TRUE(server.user(bob.id()).rewards->rewardsToClaim.empty());
}

}  // namespace
