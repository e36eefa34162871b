// Leagues, leaderboards and the cup on the whole client.
#include "engine/graphics/Camera.h"
#include "game/app/SelfPlay.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/features/cup/api/CupLoadData.h"
#include "game/features/cup/api/TemplatePaths.h"
#include "game/features/cup/screens/CupRows.h"
#include "game/features/cup/screens/CupScreen.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/leaderboards/widgets/LeaderboardRow.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/leagues/api/TemplatePaths.h"
#include "game/features/leagues/screens/Divisions.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/flow/ReloadManager.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/table/modes/GameModeManager.h"
#include "server/catalogue/Population.h"
#include "server/features/Friends.h"
#include "tests/support/GameTest.h"
#include "tests/support/MatchPeer.h"
#include "tests/support/Standings.h"

namespace {

using namespace TemplatePaths;

// Takes the whole client through the leaderboards, the end of a league and the cup, with a clock
// set by the constructor so that countdowns and cup numbers can be named exactly. Most tests shape
// the player on the server, play events there, jump ahead in time and then look at the screens.
// Results met at the start come as a chain of modals, which continueFrom() and leaveCase() walk in
// order; grantsWaiting() then asks the server whether the rewards were really claimed.
class StandingsScreensTest : public GameTest {
protected:
    // Three hours into a league and a cup.
    StandingsScreensTest() { headless.setWallTime(Instant::fromUnixSeconds(40'000LL * 86'400 + 3 * 3600)); }

    // Drops the current league, so that he enters a new one according to the division given. In
    // the tests below, 4 shows as "Rookie I".
    static TestServer::Edit inDivision(int division) {
        return [division](User& user) {
            user.username = "Juniper";
            user.leagueUserData->currentLeague.reset();
            user.leagueUserData->maxDivisionIdReached = division;
        };
    }
    void continueFrom(const std::string& path) {
        // The Ref turns false when this very view is destroyed, so the wait cannot be misled by
        // another view under the same path.
        const Ref<UIView> view = &waitForView(path);
        waitAndPress("Continue");
        waitUntil(path + " has gone", [&] { return !view; });
    }
    void leaveCase() {
        const Ref<UIView> reveal = &waitForView(OpenMysteryRewards);
        waitAndPress("Open all");
        // The case may ask for "Continue" more than once or not yet show it, so the press is tried
        // again on every turn until the view is gone.
        waitUntil("the case is left", [&] {
            if (reveal && sees("Continue")) tryPress("Continue");
            return !reveal;
        });
    }
    std::size_t grantsWaiting(GrantReason reason) {
        const User user = server.user(player.id);
        return std::ranges::count(user.rewards->rewardsToClaim, reason, &RewardGrant::reason);
    }
    // The player and his match are made before any client runs, so the client meets the finished
    // league at its start. The 35 days cover five leagues of a week, and the purse decides whether
    // he rises or falls.
    void comeBackAfterLeague(int purse) {
        makePlayer("veteran", inDivision(4));
        endMatch(server, player.id, purse);
        server.jump(Duration::fromDays(35));
        startClient();
    }
};

TEST_F(StandingsScreensTest, TheLeaderboardsShowHisLeagueTheWorldAndHisFriends) {
    boot("veteran", inDivision(4));
    endMatch(server, player.id, server.catalogue().fees(1, 4));
    waitAndPress("Leaderboards");
    waitForView(LeagueLeaderboardsModal);
    EXPECT_FALSE(sees("Loading"));  // the names come with the rows
    headless.run(1);
    for (const char* const text : {"Rookie I", "+6% cards", "League ends in 08:59", "Juniper", "Promotion"})
        EXPECT_TRUE(sees(text));
    picture("leaderboards-league");
    scrollTo("Relegation");
    waitAndPress("Rookie I");
    waitForView(DivisionStandingsController::templatePath);
    pictureAfter(1, "divisions");
    EXPECT_TRUE(sees("Rookie II"));
    pressBack();
    settle();

    press("GlobalTab");
    headless.run(2);
    EXPECT_TRUE(sees("Juniper"));
    EXPECT_FALSE(sees("Loading"));
    picture("leaderboards-global");

    flow().loadInternalHyperlink("leaderboard/friends").done();
    EXPECT_TRUE(waitToSee("Your place in the world"));
    pictureAfter(1, "leaderboards-friends");
}

TEST_F(StandingsScreensTest, AfterALongAbsenceTheyShowTheLeagueThatHasBegunSince) {
    boot("veteran");
    // The slow server leaves the client for a while with the league it knew a week ago, which must
    // not be shown as if it still ran.
    server.delay(Duration::fromSeconds(0.5));
    server.jump(Duration::fromDays(7));
    press("Leaderboards");
    waitForView(LeagueLeaderboardsModal);
    EXPECT_TRUE(sees("League ends in"));
}

TEST_F(StandingsScreensTest, WhenTheLeagueEndsTheOpenLeaderboardsGoOnWithTheNext) {
    boot("veteran", inDivision(4));
    endMatch(server, player.id, 123'456);
    waitAndPress("Leaderboards");
    waitForView(LeagueLeaderboardsModal);
    EXPECT_TRUE(waitToSee("123,456"));
    // Jumps exactly to the end of the league. The score of 123,456 belongs to the old one, so its
    // disappearance shows that the rows were replaced.
    server.jump(currentUser()->leagueUserData->currentLeague->endTime - server.now());
    EXPECT_TRUE(waitUntilGone("123,456"));
    EXPECT_FALSE(sees("ends in 00:00:00"));
}

TEST_F(StandingsScreensTest, TheFriendsTabExplainsItsLock) {
    boot();
    waitAndPress("Leaderboards");
    waitForView(LeagueLeaderboardsModal);
    waitAndPress("FriendsTab");
    waitForView(CueSchoolFeatureLocked);
    pressBack();
    settle();
    EXPECT_TRUE(sees("Amateur I"));
    picture("leaderboards-beginner");
}

TEST_F(StandingsScreensTest, AWonMatchMovesHimUpAmongHisFriendsAndInHisLeague) {
    const auto withTrophy = [](User& user) {
        user.h2hUserData->getTour(TourType::eightball).getTourEntry(1).trophies = 1;
    };
    const std::string friendId = server.peer(withTrophy).id();
    makePlayer("beginner", inDivision(1));
    // A beginner's friends are locked behind the cue school, as the test above shows, so it is
    // switched off before the client starts.
    server.edit(player.id, [](User& user) { user.cueSchool->enabled = false; });
    // Naming the key is enough to make the entry, so the friend is added to the player's list
    // alone.
    server.transact([&](server::Transaction& tx) { tx.open<server::FriendList>(player.id).data.friends[friendId]; });
    startClient();
    waitForFirstScreen();
    MatchPeer loser(server.peer({}, "veteran"));
    loser.join();
    await(SelfPlay::enterMatch(currentGameData()->h2hConfigs.at(TourType::eightball).at(1)).toPromise());
    ASSERT_EQ(loser.response(), "match");
    loser.sitDown();
    // A game mode may exist while the splash still covers the table, so both are asked.
    waitUntil("the table is up",
              [&] { return GameModeManager::getCurrentGameMode() && layer(LayerType::Splash).views().empty(); });
    headless.run(3);
    // The opponent gives up, which hands the player the win without a shot being played.
    loser.act(loser.action<UserForfeitMatchAction>());
    waitForView(MatchResultsScreen, 3600);
    waitAndPress("Continue", 1800);

    continueFrom(FriendsModal);
    const UIView& standings = waitForView(StandingsModal);
    // His row travels from the old rank to the new as a separate object. It is looked up at each
    // call because it disappears on landing, and that is what the wait below relies on.
    const auto copy = [&] {
        return standings.object().findChild("Frame/Body/Board/Content/PreviousRankLeaderboardItem");
    };
    headless.run(1);
    ASSERT_TRUE(copy());
    // Taken by value, since the row that holds the data is gone when the rank is checked.
    const LeaderboardItemData before = *copy()->getComponent<LeaderboardRow>()->data;
    EXPECT_EQ(before.score, 0);
    EXPECT_TRUE(sees("Juniper"));
    picture("league-move-before");
    pictureAfter(3.2f, "league-move-landing");
    waitUntil("his row has arrived", [&] { return !copy(); });
    // He started with no score and outside the first ten.
    EXPECT_GT(before.rank, 10);
    EXPECT_TRUE(sees("Juniper"));
    EXPECT_TRUE(sees("Promotion"));
    picture("league-move-after");
    pressBack();
    waitForView(TourSelectionScreen);
}

TEST_F(StandingsScreensTest, AfterFiveWeeksTheStartShowsPromotionAndCaseOnce) {
    comeBackAfterLeague(5'000'000);
    EXPECT_TRUE(waitToSee("Final standings", 3600));
    EXPECT_TRUE(waitToSee("5,000,000"));
    // The order is fixed: standings, result, divisions, case and at last the menu. Each step waits
    // for the former view to go.
    continueFrom(StandingsModal);
    EXPECT_TRUE(waitToSee("Promoted!"));
    EXPECT_TRUE(sees("Rookie II"));
    continueFrom(LeagueEndResultsModal);
    waitForView(DivisionsModal);
    pictureAfter(1, "league-divisions");
    continueFrom(DivisionsModal);
    leaveCase();
    waitForView(MainMenuScreen);
    EXPECT_EQ(grantsWaiting(GrantReason::leagueComplete), 0u);
    // With the grant claimed, a second start must go straight to the menu.
    reload();
    EXPECT_TRUE(findView(MainMenuScreen));
}

TEST_F(StandingsScreensTest, OfTwoEndedLeaguesTheLastIsShownOnceTheirClaimSucceeds) {
    makePlayer("veteran", inDivision(4));
    for (int league = 0; league < 2; ++league) {
        endMatch(server, player.id, 5'000'000);
        server.jump(Duration::fromDays(7));
        // The edit changes nothing itself, but both leagues have to be closed with a grant each,
        // which the assertion after the loop makes sure of.
        server.edit(player.id, [](User&) {});
    }
    ASSERT_EQ(grantsWaiting(GrantReason::leagueComplete), 2u);
    // The claim of the first start is refused. The menu must come up all the same, with both
    // grants still waiting for the next start.
    server.refuseNext<ClaimGlobalRewardGrantsCommand>("BUSY");
    startClient();
    waitForView(MainMenuScreen);
    EXPECT_EQ(grantsWaiting(GrantReason::leagueComplete), 2u);

    ReloadManager::reloadNextFrame("the next start");
    continueFrom(StandingsModal);
    EXPECT_TRUE(waitToSee("Rookie III"));
    continueFrom(LeagueEndResultsModal);
    // One claim takes both grants, and does so before the case is opened.
    EXPECT_EQ(grantsWaiting(GrantReason::leagueComplete), 0u);
    waitForView(DivisionsModal);
    headless.run(1);
    // Going back instead of pressing "Continue" must lead on to the case just the same.
    pressBack();
    leaveCase();
    waitForView(MainMenuScreen);
}

TEST_F(StandingsScreensTest, AModalThatFailsToOpenDoesNotHoldUpTheStart) {
    // Both templates are replaced by a bare object without a view, so opening either fails. The
    // result that comes between them must still appear.
    for (const char* const path : {StandingsModal, DivisionsModal})
        replaceTemplate(path, "object Broken\n  RectTransform\n");
    comeBackAfterLeague(0);
    EXPECT_TRUE(waitToSee("Relegated", 3600));
    pictureAfter(1, "league-relegated");
    continueFrom(LeagueEndResultsModal);
    EXPECT_TRUE(Camera::main()) << "no black screen before the menu";
    waitForView(MainMenuScreen);
    settle();
    // Without any winnings he falls from division 4 to 3.
    EXPECT_EQ(currentUser()->leagueUserData->currentLeague->divisionId, 3);
}

// The ten characters are digits, commas not counted: 999,999,999 has nine and is written out,
// while 1,250,000,000 has ten and becomes "1.25B".
TEST(LeaderboardRowTest, CoinsAreCutShortFromTenCharactersOn) {
    LeaderboardItemData row;
    row.score = 999'999'999;
    EXPECT_EQ(row.scoreText(), "999,999,999");
    row.score = 1'250'000'000;
    EXPECT_EQ(row.scoreText(), "1.25B");
}

// ---- the cup ----

TEST_F(StandingsScreensTest, TheCupsScreenLeadsFromACupToItsStandingsLeadersAndRewards) {
    boot("veteran", inDivision(4));
    // Two tournaments and the battle after them together make the 77 points expected on the cup's
    // screen.
    for (const int rank : {3, 12}) finishEvent(server, player.id, GameType::TOURNAMENT, rank);
    finishEvent(server, player.id, GameType::BATTLE, 7);
    headless.run(1);
    EXPECT_TRUE(find("CupTile").findChild("Standing/Place")->isActiveSelf());
    picture("menu-with-a-place-in-the-cup");
    openScreen(CorvaneCupScreen, CorvaneCupLoadData{player.id});
    EXPECT_TRUE(waitToSee("77 pts"));
    EXPECT_TRUE(sees("Cup level: Bronze"));
    headless.run(1);
    picture("cup-overall");

    press("InTournaments");
    EXPECT_TRUE(waitToSee("Evening Open"));
    pictureAfter(1, "cup-tournaments");
    press("OverallTab");
    waitAndPress("Corvane Cup 9845");
    headless.run(1);
    press("InBattles");
    EXPECT_TRUE(waitToSee("Battles a day"));
    pictureAfter(1, "cup-battles");
    press("Place");
    const UIView& leaders = waitForView(CorvaneCupLeaderboardModal);
    // The leaders must be those of the ended cup he picked, not of the one now running.
    EXPECT_EQ(leaders.loadData<CorvaneCupLeadersModalController::LoadData>().corvaneCupInstanceId,
              currentUser()->corvaneCupUserData->completedEntries.back().corvaneCupInstanceId);
    headless.run(1.5f);
    const auto& rows = leaders.object().getComponentInChildren<ListViewController>()->data();
    ASSERT_GE(rows.size(), 10u);
    // The cast to a reference throws if a row is of another type, so a stray row cannot pass as a
    // rank.
    const auto rankOf = [](const auto& row) { return dynamic_cast<LeaderboardItemData&>(*row).rank; };
    // Finds the first neighbours whose ranks do not rise, such as 4, 4 or 5, 4. Reaching the end
    // means that the ranks rise strictly.
    EXPECT_EQ(std::ranges::adjacent_find(rows, std::greater_equal(), rankOf), rows.end());
    picture("cup-leaders");
    pressBack();

    waitAndPress("Rewards");
    EXPECT_TRUE(waitToSee("Tour 12 Crown Case"));
    waitAndPress("RulesTab");
    EXPECT_TRUE(waitToSee("1,856 pts"));
    picture("cup-rules");
}

TEST_F(StandingsScreensTest, AComputerPlayerHasCupsToo) {
    boot("veteran");
    // The view given here opens the battles at once, without passing through the overall tab.
    openScreen(CorvaneCupScreen, CorvaneCupLoadData{"bot:7", CorvaneCupLoadData::View::ROYALE});
    EXPECT_TRUE(sees(server.catalogue().population().find("bot:7")->name));
    EXPECT_TRUE(waitToSee("Battles a day"));
    EXPECT_TRUE(sees("Battle Cup 9845"));

    server.delay(Duration::fromSeconds(1));
    for (const char* const tab : {"TournamentsTab", "BattlesTab"}) {
        press(tab);
        headless.run(0.3f);
        const UIView& cups = *findView(CorvaneCupScreen);
        // Answers take a second and the press comes after 0.3, so the row has no data yet and must
        // not open its details.
        press(*cups.object().getComponentInChildren<CorvaneCupItem>()->object().findChild("Head"));  // it still loads
        headless.run(2);
        EXPECT_FALSE(sees("Battles a day"));
    }
}

TEST_F(StandingsScreensTest, PointsCountUpAndAFirstPlaceIsMeasuredFromTheLast) {
    boot("veteran");
    const CorvaneCupStats stats = finishEvent(server, player.id, GameType::BATTLE, 8);
    headless.run(1);
    const int rank = currentUser()->corvaneCupUserData->activeEntry->battleRank;
    openModal(CorvaneCupStandingsScreen, CorvaneCupStandingsLoadData{CorvaneCupType::BATTLE, stats});
    headless.run(1.5f);
    EXPECT_EQ(textOf("Earned"), "25 pts");
    // With no earlier place to compare, the climb is counted from place 100: rank 40 would show
    // "+60".
    EXPECT_TRUE(sees("+" + std::to_string(100 - rank)));
    picture("cup-points");
    continueFrom(CorvaneCupStandingsScreen);

    server.jump(Duration::fromDays(2));  // the battle's end was the cup's, too
    headless.run(1);
    // The running cup starts again at nothing, while the stats shown next still belong to the
    // ended one.
    EXPECT_EQ(currentUser()->corvaneCupUserData->activeEntry->battleScore, 0);
    openModal(CorvaneCupStandingsScreen, CorvaneCupStandingsLoadData{CorvaneCupType::BATTLE, stats});
    headless.run(1.5f);
    // The screen must not present the ended cup's points as the new cup's score of zero.
    EXPECT_FALSE(sees("0 pts"));
    picture("cup-points-ended");
    continueFrom(CorvaneCupStandingsScreen);

    CorvaneCupStats ofBothCups = finishEvent(server, player.id, GameType::BATTLE, 8);
    // Puts 25 points from the ended cup and 25 from the running one into a single result. The
    // screen should name 50 as earned but only 25 as the present score.
    ofBothCups.score += stats.score;
    headless.run(1);
    openModal(CorvaneCupStandingsScreen, CorvaneCupStandingsLoadData{CorvaneCupType::BATTLE, ofBothCups});
    headless.run(1.5f);
    EXPECT_EQ(textOf("Earned"), "50 pts");
    EXPECT_TRUE(sees("25 pts")) << "in the running one";
}

TEST_F(StandingsScreensTest, AnEndedCupIsShownAndClaimed) {
    makePlayer("veteran");
    // Five first places at 32 points each make the 160 expected below, in the tournaments as well
    // as overall.
    for (int each = 0; each < 5; ++each) finishEvent(server, player.id, GameType::TOURNAMENT, 1);
    server.jump(Duration::fromDays(3));
    // Read before the client starts, as its start is what claims the rewards.
    const std::int64_t coins = server.user(player.id).globalProgress->virtualCoins;
    startClient();
    continueFrom(CorvaneCupResultsScreen);
    // The two standings come one after the other, each followed by a case of its own that has to
    // be left before the next appears.
    for (const char* const standing : {"Final place in tournaments", "Final place overall"}) {
        EXPECT_TRUE(waitToSee(standing));
        EXPECT_TRUE(sees("160 pts"));
        pictureAfter(1, standing);
        continueFrom(CorvaneCupEndingScreen);
        leaveCase();
    }
    settle();
    EXPECT_EQ(grantsWaiting(GrantReason::corvaneCupComplete), 0u);
    EXPECT_GT(server.user(player.id).globalProgress->virtualCoins, coins);
}

}  // namespace
