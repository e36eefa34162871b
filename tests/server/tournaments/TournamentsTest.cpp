/*
 * Plays tournaments on a TestServer through the commands that a game sends, and checks scores,
 * coins, messages and prizes. A test gets the id of a tournament from running(), enters it with
 * play() and then shoots table by table. play() leaves the field and the match it was given in
 * fieldId and matchId, where standings() and shoot() read them, so they belong to whoever entered
 * last. pass() moves the clock and logs players in again; what the jump has settled is then read
 * from the server's user, the new login or the messages.
 */
#include <gmock/gmock.h>

#include "game/features/guilds/api/GuildCommands.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/match/api/MatchUserData.h"
#include "game/features/tournaments/api/TournamentCommands.h"
#include "game/features/tournaments/api/TournamentMatchEvents.h"
#include "game/features/tournaments/api/TournamentTopic.h"
#include "game/online/models/CorvaneCupUserData.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/UserMessageData.h"
#include "game/online/models/UserSummary.h"
#include "server/tournaments/Tournament.h"
#include "tests/support/TestServer.h"

using enum DivisionType;
using testing::ElementsAre;

namespace {

using Shot = TournamentUserShotTakenAction;
using Rows = std::vector<TournamentLeaderboard::Entry>;

class TournamentsTest : public testing::Test {
protected:
    // The one of that series which started last. The clock begins at noon, when all of them start.
    std::string running(const std::string& series) {
        // The id changes with the clock. A test that jumps keeps the id it entered with, since
        // asking again may give a later tournament of the series.
        const auto& all = server.catalogue().data<server::TournamentsData>().tournaments;
        return firstWhere(all, &server::TournamentsData::Series::id, series)->schedule.at(server.now()).id(series);
    }

    void play(Peer& who, const std::string& id, int stage = 0, DivisionType division = Rookie) {
        const PlayTournamentAnswer answer = who.run<PlayTournamentCommand>({id, division, stage, 0, false});
        ASSERT_FALSE(answer.exception) << answer.exception->errorCode;
        fieldId = answer.tournamentInstanceId;
        matchId = answer.matchInfo->id;
        who.run<StartMatchSubscriptionCommand>({matchId});
    }

    // Runs the server for 0.5 first, since a shot right after the last one is refused while the
    // balls may still roll.
    bool shoot(Peer& who, int table, int score, bool clears) {
        server.run(0.5);
        return shootAtOnce(who, table, score, clears);
    }
    bool shootAtOnce(Peer& who, int table, int score, bool clears) {
        const auto shot = std::make_shared<Shot>(who.id(), matchId, table, 0);
        shot->result = clears ? Shot::ShotResult::OBJECTIVE_COMPLETE : Shot::ShotResult::CONTINUE_TURN;
        shot->shotScore.score = score;
        shot->endState.text = R"({"ballMechStates":[]})";
        return who.run<ProcessUserMatchActionCommand>({shot}).processed;
    }

    // Each score clears one table with a single shot. A list shorter than the tournament leaves
    // the round open: quickCue has three tables, so {9, 9} stops before the last.
    void playRound(Peer& who, const std::string& id, int stage, const std::vector<int>& scores) {
        play(who, id, stage);
        for (int table = 0; const int score : scores) ASSERT_TRUE(shoot(who, table++, score, true));
    }

    // Since the last call; messages are divided by "|".
    static std::string events(Peer& who) {
        std::string line;
        for (const auto& message : who.take<MatchEventsMessage>()) {
            if (!line.empty()) line += "| ";
            for (const auto& event : message->events) line += wordFor(*event) + " ";
        }
        // Each word brings a space after it, and the last space is cut off. With no message the
        // line is empty, size() - 1 wraps around to npos, and substr() gives an empty string
        // again.
        return line.substr(0, line.size() - 1);
    }

    // The stars count the shots already taken at a table, so "table1*" has had one. The final
    // status is JSON and keeps its quotes. An event of none of the kinds tested here reads "done".
    static std::string wordFor(const MatchEvent& event) {
        if (const auto* const table = dynamic_cast<const TournamentChallengeStartedEvent*>(&event))
            return "table" + std::to_string(table->challengeIndex) + std::string(table->prevShots.size(), '*');
        if (const auto* const input = dynamic_cast<const TournamentChallengeInputStartedEvent*>(&event))
            return "input" + std::to_string(input->shotIndex);
        if (const auto* const end = dynamic_cast<const TournamentMatchCompleteEvent*>(&event))
            return toJson(end->finalStatus);
        if (dynamic_cast<const TournamentChallengeCompleteEvent*>(&event)) return "cleared";
        return dynamic_cast<const TournamentMatchStartedEvent*>(&event) ? "started" : "done";
    }

    Rows standings(Peer& who, std::optional<int> stage = {}) {
        return who.run<GetTournamentLeaderboardCommand>({fieldId, stage}).leaderboard->entries;
    }
    std::int64_t coinsOf(const Peer& who) { return server.user(who.id()).globalProgress->virtualCoins; }
    // Players who are not named keep their old login, so whoever is read through login after a
    // jump must be in the list.
    void pass(double minutes, std::initializer_list<Peer*> peers) {
        server.jump(Duration::fromMinutes(minutes));
        for (Peer* const peer : peers) peer->restart();
    }
    template<class Grant>
    std::vector<std::shared_ptr<Grant>> grantsOf(const Peer& who) {
        std::vector<std::shared_ptr<Grant>> grants;
        const User user = server.user(who.id());
        for (const auto& grant : user.rewards->rewardsToClaim)
            if (const auto wanted = std::dynamic_pointer_cast<Grant>(grant)) grants.push_back(wanted);
        return grants;
    }

    TestServer server;
    Peer ann = server.peer({}, "veteran"), bob = server.peer({}, "veteran");
    std::string fieldId, matchId;
};

TEST_F(TournamentsTest, TournamentsOfOneStageAndOfTwoAreOpenAtAnyTime) {
    for (int step = 0; step < 8; ++step) {
        pass(13, {&ann});
        std::set<std::size_t> stageCounts;
        const auto schedule = ann.take<TournamentScheduleUpdatedMessage>().back();
        for (const auto& each : schedule->scheduledTournaments)
            if (each->config->isPlayable(-1, server.now())) stageCounts.insert(each->config->stages.size());
        EXPECT_THAT(stageCounts, ElementsAre(1, 2));
    }
}

TEST_F(TournamentsTest, ARoundIsToldTableByTableAndGoesOnAfterARestart) {
    play(ann, running("quickCue"));
    EXPECT_EQ(events(ann), "started table0 input0");
    shoot(ann, 0, 1, false);
    EXPECT_FALSE(shootAtOnce(ann, 0, 2, true)) << "the balls can't lie still yet";
    shoot(ann, 0, 2, true);
    // Table 0 is cleared and takes no more shots, and table 1 can't be cleared with a score of 0.
    // Refused shots send no event: the line below has three messages for the three accepted ones.
    EXPECT_FALSE(shoot(ann, 0, 1, true));
    EXPECT_FALSE(shoot(ann, 1, 0, true));
    shoot(ann, 1, 1, false);
    EXPECT_EQ(events(ann), "done input1 | done cleared table1 input0 | done input1");

    // The match must come back from what was stored. The new subscription tells it from the start,
    // with one star for the shot already taken at table 1.
    server.restart();
    ann.restart();
    EXPECT_TRUE(ann.login.user->matchUserData->activeMatches.contains(matchId));
    ann.run<StartMatchSubscriptionCommand>({matchId});
    EXPECT_EQ(events(ann), "started cleared table1* input1");
    shoot(ann, 1, 1, true);
    shoot(ann, 2, 4, true);
    EXPECT_EQ(events(ann), "done cleared table2 input0 | done cleared \"COMPLETE\"");
    const Rows rows = standings(ann);
    // Table 0 gave 1 + 2, table 1 gave 1 + 1 and table 2 gave 4; the refused shots add nothing.
    EXPECT_EQ(firstWhere(rows, &TournamentLeaderboard::Entry::userId, ann.id())->score, 9);
    EXPECT_TRUE(server.user(ann.id()).matchUserData->activeMatches.empty());
}

TEST_F(TournamentsTest, SomeAskForAFinishInAnotherOrForACue) {
    const std::string qualifier = running("twoRoundOpen"), cup = running("deckhandCup");
    playRound(ann, qualifier, 0, {1, 1});
    pass(41, {&ann});
    playRound(ann, qualifier, 1, {1, 1});
    // Both are veterans, so bob's cue is lowered to make the difference. An empty refusal means
    // that the command went through, so ann really enters the cup.
    server.edit(bob.id(), [](User& user) { user.inventory->cues.at("cue_4")->level = 1; });
    EXPECT_EQ(bob.refusalOf<PlayTournamentCommand>({cup, Rookie, 0, 0, false}), "CUE_REQUIRED");
    EXPECT_EQ(ann.refusalOf<PlayTournamentCommand>({cup, Rookie, 0, 0, false}), "");

    pass(81, {&ann, &bob});
    const std::string final = running("openFinal");
    const auto isOpenTo = [&](Peer& who) {
        const auto schedule = who.take<TournamentScheduleUpdatedMessage>().back();
        return firstWhere(schedule->scheduledTournaments, &TournamentInfo::id, final)->userEligible;
    };
    EXPECT_TRUE(isOpenTo(ann));
    EXPECT_FALSE(isOpenTo(bob));
    EXPECT_EQ(ann.refusalOf<PlayTournamentCommand>({final, Rookie, 0, 0, false}), "");
    EXPECT_EQ(bob.refusalOf<PlayTournamentCommand>({final, Rookie, 0, 0, false}), "NOT_QUALIFIED");
}

TEST_F(TournamentsTest, ReplaysCostHalfAndTheBestRoundCounts) {
    const std::string id = running("quickCue");
    const std::int64_t before = coinsOf(ann);
    playRound(ann, id, 0, {5, 5, 5});
    playRound(ann, id, 0, {4, 4, 4});
    playRound(ann, id, 0, {9, 9});
    // The first entry costs 400 and each replay 200, even the one that is not finished.
    EXPECT_EQ(before - coinsOf(ann), 400 + 200 + 200);
    EXPECT_EQ(ann.refusalOf<PlayTournamentCommand>({id, Rookie, 0, 0, false}), "NO_REPLAYS_LEFT");
    std::vector<std::tuple<int, bool, bool>> own;
    for (const auto& row : standings(ann, 0))
        if (row.userId == ann.id()) own.emplace_back(row.score, row.roundFinal, row.rank.has_value());
    // Fewer points are better here: 12 has taken the place of the finished 15, whose row is gone.
    // The third round stands beside it with its 9 + 9 so far, and has no rank while it is not
    // final.
    EXPECT_THAT(own, ElementsAre(std::tuple(12, true, true), std::tuple(18, false, false)));

    events(ann);
    pass(21, {&ann});
    ann.run<StartMatchSubscriptionCommand>({matchId});
    EXPECT_THAT(events(ann), testing::EndsWith("\"TIME_EXPIRED\""));
    // Table 2 is the one that the open match was waiting for, so it is the expired time that
    // refuses this shot.
    EXPECT_FALSE(shoot(ann, 2, 1, true));
}

TEST_F(TournamentsTest, WhoEntersTooLateToFinishIsPaidBack) {
    Peer quick = server.peer({}, "veteran"), idle = server.peer({}, "veteran");
    const std::string id = running("twoRoundOpen");
    const std::int64_t before = coinsOf(ann);
    play(idle, id);
    playRound(bob, id, 0, {40, 40});
    // ann enters in minute 39 of a stage that is over at 40 and leaves her round open, so she gets
    // her 400 back and one message. quick came just as late but finished, and idle has been in
    // since the start; neither is paid back.
    pass(39, {&ann, &bob, &quick});
    play(ann, id);
    playRound(quick, id, 0, {2, 2});
    EXPECT_EQ(coinsOf(ann), before - 400);
    pass(1, {&ann, &bob, &quick, &idle});
    EXPECT_EQ(coinsOf(ann), before);
    EXPECT_EQ(ann.login.user->userMessageData->messages.size(), 1u);
    EXPECT_EQ(coinsOf(quick), before - 400);
    EXPECT_EQ(coinsOf(idle), before - 400) << "had time enough";

    // Minute 59. With 80 points bob has missed the cut, so he pays 400 to come back, and playing
    // stage 1 costs no more: 800 in all. At minute 60 his round is still open, and he gets back
    // the second 400 but not the first.
    pass(19, {&bob});
    bob.run<RejoinTournamentCommand>({id});
    play(bob, id, 1);
    EXPECT_EQ(coinsOf(bob), before - 800);
    pass(1, {&bob, &idle});
    const auto notes = server.user(idle.id()).userMessageData->messages;
    ASSERT_EQ(notes.size(), 1u) << "he has paid, and hears that it is over";
    EXPECT_EQ(notes[0].header, "tournament-unfinished-title");
    EXPECT_EQ(coinsOf(bob), before - 400) << "buying back in";
}

TEST_F(TournamentsTest, WhatIsRefusedCostsNothing) {
    Peer pupil = server.peer(),
         poor = server.peer([](User& user) { user.globalProgress->virtualCoins = 399; }, "veteran");
    Peer amateur = server.peer([](User& user) { user.leagueUserData->maxDivisionIdReached = 3; }, "veteran");
    const std::string open = running("twoRoundOpen");
    // His entry as a Rookie is what makes bob's request for Amateur a wrong one. It also sets
    // fieldId for the last check, where ann asks for a field that she is not in.
    play(bob, open);
    const struct {
        Peer& who;
        PlayTournamentParams asked;
        const char* code;
    } cases[] = {{pupil, {open, Amateur, 0, 0, false}, "FEATURE_LOCKED"},
                 {poor, {open, Rookie, 0, 0, false}, "NOT_ENOUGH_CURRENCY"},
                 {amateur, {open, Rookie, 0, 0, false}, "DIVISION_NOT_REACHED"},
                 {ann, {open, Rookie, 1, 0, false}, "STAGE_CLOSED"},
                 {ann, {"quickCue_***_7", Rookie, 0, 0, false}, "STAGE_CLOSED"},
                 {ann, {"nothing", Rookie, 0, 0, false}, "UNKNOWN_TOURNAMENT"},
                 {bob, {open, Amateur, 0, 0, false}, "WRONG_DIVISION"}};
    for (const auto& [who, asked, code] : cases) {
        // The whole user is compared, so a refusal that changed anything else than the coins would
        // show too.
        const std::string before = toJson(server.user(who.id()));
        EXPECT_EQ(who.refusalOf<PlayTournamentCommand>(asked), code);
        EXPECT_EQ(toJson(server.user(who.id())), before) << code;
    }
    EXPECT_FALSE(ann.run<GetTournamentLeaderboardCommand>({fieldId, 0}).leaderboard);
}

TEST_F(TournamentsTest, TheCutLetsTheBestOnForFreeAndTheRestForAPrice) {
    const std::string id = running("twoRoundOpen");
    Peer idler = server.peer({}, "veteran");
    const auto stats = [&] {
        return ann.run<UserSummaryCommand>({{ann.id()}}).userSummaries.at(ann.id())->tournamentStats;
    };
    const int entered = stats().tournamentsEntered, completed = stats().roundsCompleted;
    playRound(ann, id, 0, {2, 2});
    EXPECT_EQ(stats().tournamentsEntered, entered + 1) << "before it has ended";
    EXPECT_EQ(stats().roundsCompleted, completed + 1);
    playRound(bob, id, 0, {40, 40});
    playRound(idler, id, 0, {2});
    pass(41, {&ann, &bob, &idler});
    EXPECT_EQ(grantsOf<TournamentStageRewardGrant>(bob).size(), 1u);
    EXPECT_EQ(standings(ann, 0).size(), 31u);
    EXPECT_EQ(standings(ann, 1).size(), 15u);  // and she is the sixteenth
    // bob finished his round and only missed the cut, so he may buy himself back in; idler left a
    // table open and may not.
    EXPECT_EQ(idler.refusalOf<RejoinTournamentCommand>({id}), "NO_BUY_BACK");
    EXPECT_EQ(bob.refusalOf<PlayTournamentCommand>({id, Rookie, 1, 0, false}), "MISSED_CUT");

    const std::int64_t annsCoins = coinsOf(ann), bobsCoins = coinsOf(bob);
    EXPECT_EQ(bob.refusalOf<RejoinTournamentCommand>({id}), "");
    playRound(bob, id, 1, {2, 2});
    playRound(ann, id, 1, {3, 3});
    EXPECT_EQ(coinsOf(ann), annsCoins);
    EXPECT_EQ(coinsOf(bob), bobsCoins - 400);

    pass(3 * 24 * 60, {&ann, &bob, &idler});
    // Both stages count together: 2 + 2 + 3 + 3. Sixteen passed the cut and bob came back as one
    // more, so his place is the 17th.
    EXPECT_EQ(standings(ann).front().score, 10);
    EXPECT_EQ(grantsOf<TournamentRewardGrant>(bob).at(0)->tournamentRewardDefn.place, 17);
    EXPECT_TRUE(grantsOf<TournamentRewardGrant>(idler).empty());
    const auto prize = grantsOf<TournamentRewardGrant>(ann).at(0);
    EXPECT_EQ(ann.login.user->tournamentUserData->getEntry(id)->rewardDefnId, prize->tournamentRewardDefn.id);
    EXPECT_EQ(prize->tournamentRewardDefn.cueBagType, BagType::gold);
    EXPECT_EQ(prize->rewardItem.virtualCoins, 2400);

    const auto summary = ann.run<UserSummaryCommand>({{ann.id()}}).userSummaries.at(ann.id());
    EXPECT_EQ(summary->tournamentStats.recentBadges.at(Rookie).front().rank, 1);
    EXPECT_EQ(summary->tournamentStats.tournamentsEntered, entered + 1);
    const auto leaders = ann.run<GetGlobalTournamentLeaderboardCommand>({LeaderboardSpan::ALL_TIME});
    EXPECT_EQ(leaders.topPlayers.size(), 50u);
    EXPECT_GE(firstWhere(leaders.userLocalPlayers, &TournamentLeaderboardEntry::userId, ann.id())->coinsEarned, 2400);
}

TEST_F(TournamentsTest, WhoIsInASeriesThatIsNoLongerHeldGetsHisFeesBack) {
    const std::int64_t before = coinsOf(ann);
    // The entry costs 400 and the replay 200. Both must come back, though a single message tells
    // of it.
    play(ann, running("quickCue"));
    play(ann, running("quickCue"));
    server.transact([&](server::Transaction& tx) {
        auto& entries = tx.user(ann.id()).tournamentUserData->activeEntries;
        // The entry is copied to an id of no known series before the old one is erased. The other
        // way round, begin() would have no entry to point to.
        entries.set("retired_***_7", entries.begin()->second);
        entries.erase(running("quickCue"));
    });
    ann.restart();
    EXPECT_EQ(coinsOf(ann), before);
    EXPECT_TRUE(ann.login.user->tournamentUserData->activeEntries.empty());
    EXPECT_TRUE(ann.login.user->matchUserData->activeMatches.empty());
    EXPECT_EQ(ann.login.user->userMessageData->messages.size(), 1u);
}

TEST_F(TournamentsTest, TheFieldMovesWithTheClockAndSuitsItsDivision) {
    const auto finishedIn = [](const Rows& rows) {
        return std::ranges::count(rows, true, &Rows::value_type::roundFinal);
    };
    // Each play() overwrites fieldId, so the four fields are kept here, and middleScore() puts the
    // wanted one back.
    std::map<std::pair<std::string, DivisionType>, std::string> fields;
    for (const std::string series : {"quickCue", "hotStreak"}) {
        play(ann, running(series), 0, Amateur);
        fields[{series, Amateur}] = fieldId;
        play(bob, running(series), 0, TourPro);
        fields[{series, TourPro}] = fieldId;
    }
    const auto middleScore = [&](Peer& who, const std::string& series, DivisionType division) {
        fieldId = fields.at({series, division});
        return standings(who).at(15).score;
    };
    pass(8, {&bob});
    // fieldId is still that of the last entry, bob's in hotStreak. The second count needs it too
    // and so comes before middleScore() changes it.
    const auto early = finishedIn(standings(bob));
    pass(30, {&ann, &bob});
    EXPECT_GT(early, 0);
    EXPECT_LT(early, 31);
    EXPECT_EQ(finishedIn(standings(bob)), 31);
    // Few points are good in quickCue and many in hotStreak, so the stronger division has the
    // lower middle score in the one and the higher in the other.
    EXPECT_GT(middleScore(ann, "quickCue", Amateur), middleScore(bob, "quickCue", TourPro));
    EXPECT_LT(middleScore(ann, "hotStreak", Amateur), middleScore(bob, "hotStreak", TourPro));
}

TEST_F(TournamentsTest, ACueBallLastsATable) {
    play(ann, running("quickCue"));
    const auto aim = [&](int table) {
        const auto action = std::make_shared<TournamentAimOrCueBallUpdatedAction>(ann.id(), matchId, table, 0);
        action->cueBallId = "cueball_3";
        ann.run<ProcessUserMatchActionCommand>({action});
        return server.user(ann.id()).inventory->cueBalls.at("cueball_3")->quantity;
    };
    // The first aim at a table takes a ball and the second takes none: 24, 24, then 23 at the next
    // table.
    EXPECT_EQ(aim(0), 24);
    EXPECT_EQ(aim(0), 24);
    shoot(ann, 0, 1, true);
    EXPECT_EQ(aim(1), 23);
}

// The server sleeps while they end, so all of it is settled at once.
TEST_F(TournamentsTest, ARankCountsForTheCupAndTheClubsSeasonWithWhichItsTournamentEnds) {
    constexpr double minutesToBothEnds = 6 * 24 * 60;
    // The ends fall on whole multiples of 6 days, or 8640 minutes, of Unix time. With 1000 minutes
    // passed the jump is 7625, which leaves 15 to play the round in; the 60 that follow reach 45
    // past the end.
    const double passed = std::fmod(static_cast<double>(server.now().unixSeconds()) / 60, minutesToBothEnds);
    pass(minutesToBothEnds - passed - 15, {&ann});
    // Asked before the end, because afterwards this season is found among the completed ones.
    const std::string season = ann.run<GetActiveGuildLeagueSeasonId>({}).guildLeagueSeasonId;
    playRound(ann, running("quickCue"), 0, {1, 1, 1});
    pass(60, {&ann});

    const CorvaneCupUserData& cups = *ann.login.user->corvaneCupUserData;
    // The points go to the cup that has ended, although they are settled when the next one is
    // already active, and that one stays at 0.
    EXPECT_EQ(cups.completedEntries.back().tournamentScore, 32);
    EXPECT_EQ(cups.activeEntry->tournamentScore, 0);
    const auto club = ann.run<GetGuildInfoCommand>({*ann.login.user->guildUserData->activeGuild}).guildInfo;
    EXPECT_GT(club->completedLeagues.at(season).getPointsForUser(ann.id(), GuildInfo::GuildPointsCategory::TOURNAMENT),
              0);
}

}  // namespace
