// The hub, a tournament's details, and what follows its end.
#include <gmock/gmock.h>

#include "engine/app/Application.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/cup/api/CupLoadData.h"
#include "game/features/cup/api/TemplatePaths.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/api/TournamentCommands.h"
#include "game/features/tournaments/api/TournamentTopic.h"
#include "game/features/tournaments/screens/TournamentEndScreenController.h"
#include "game/features/tournaments/screens/TournamentEntryModals.h"
#include "game/features/tournaments/screens/TournamentHubScreenController.h"
#include "game/features/tournaments/screens/TournamentInfoScreenController.h"
#include "game/features/tournaments/screens/TournamentScorecardController.h"
#include "game/features/tournaments/screens/TournamentStandingsController.h"
#include "game/features/tournaments/widgets/TournamentHistory.h"
#include "game/features/tournaments/widgets/TournamentRewardsList.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/CorvaneCupUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"
#include "server/core/Server.h"
#include "server/features/RankedEvents.h"
#include "server/features/Rewards.h"
#include "server/tournaments/Tournament.h"
#include "tests/game/features/tournaments/TournamentGame.h"
#include "tests/support/Standings.h"

using testing::ElementsAre;

namespace {

using Entry = TournamentUserData::TournamentEntry;

// The base second has no meaning of its own: the cases below compare instants made here with one
// another, so minute(51) is simply sixty seconds past the end of a stage that closes at
// minute(50).
Instant minute(int number) { return Instant::fromUnixSeconds(1'800'000'000 + 60 * number); }

class TournamentScreensTest : public TournamentGameTest {
protected:
    // In place of the server's own schedule: that one, changed.
    void schedule(const std::string& id, const std::function<void(TournamentInfo&)>& change) {
        // The message carries this one tournament and no other. Its config is looked up in the
        // server's catalogue on each call, so the change has to set just what differs; a caller
        // that mends one fault after another relies on the earlier faults not having stuck to that
        // config.
        TournamentScheduleUpdatedMessage message;
        auto& info = *message.scheduledTournaments.emplace_back(std::make_shared<TournamentInfo>());
        info = {id, server::Tournament::of(server.catalogue(), id).config, true, {}, {}};
        change(info);
        server.push(player.id, "tournament", message);
        // Half a second lets the pushed schedule arrive before the caller opens a screen that
        // depends on it.
        headless.run(0.5f);
    }

    // Reads the models behind the list and not the rows on the screen, so tournaments that are
    // scrolled out of sight count too. Two runs of one series give the same name twice, and their
    // order is the order of the list.
    std::vector<std::string> listed() {
        std::vector<std::string> names;
        const auto& list =
            *findView(TemplatePaths::TournamentHomeScreen)->getComponentInChildren<TavGeneralScrollAdapter>();
        // The cast is to a reference, so a row of any other kind throws and fails the test instead
        // of being skipped.
        for (const auto& row : list.data.List())
            names.push_back(dynamic_cast<TournamentHubItemModel&>(*row).tournamentInfo->config->getName());
        return names;
    }

    // Waits on both sides of the press: before it, so that the modal has finished opening, and
    // after it, so that the next step doesn't meet one that is still closing.
    void closeModal() {
        settle();
        pressBack();
        settle();
    }

    // As the banner of his battle does.
    void goToBattles() {
        // The popups go first, so that a reward or a result that is open doesn't stay above the
        // battles.
        layer(LayerType::Popups).unloadAndHideAllViews().done();
        openScreen(TemplatePaths::BattleHomeScreen);
        waitForView(TemplatePaths::BattleHomeScreen);
        // Three seconds in which a result that is still queued could turn up. The callers check
        // right afterwards that none did, and without the wait that check would pass too early to
        // mean anything.
        headless.run(3);
    }
};

// Stages from minute 10 to 50 and from 60 to 80.
TEST(TournamentStates, FollowTheClockAndHisEntry) {
    using Status = TournamentStatus;
    using enum TournamentInfoScreenState;
    // Builds his entry in tournament "t". In the stage data the first number runs ahead of the
    // second while a round is under way: {1, 0} is his first, {2, 1} a replay after one finished
    // round. An open match names its stage, and cutAt the stage whose cut he missed.
    const auto entry = [](OrderedMap<int, TournamentUserData::StageData> stages, std::optional<int> open = {},
                          std::optional<int> cutAt = {}) {
        Entry made{"t", {}, {}, "", 0, {}, std::move(stages), cutAt};
        if (open) made.activeMatch = {"m", *open, {}, ""};
        return made;
    };
    // The rows walk along the clock. Minutes 51 and 55 both lie between the stages and share a
    // status, but the state is PROCESSING until the stage's third value is true. At minute 65
    // three different entries lead to MISSED_CUT: a cut at stage 0, a round begun but not
    // finished, and no entry at all.
    const struct {
        const char* name;
        int at;
        std::optional<Entry> entry;
        Status status;
        TournamentInfoScreenState state;
        // Goes to stateOf alone. The status knows nothing of prizes, which is why the last two
        // rows are both ENDED while their screens differ.
        bool hasPrize = false;
    } cases[] = {
        {"before", 5, {}, Status::NOT_STARTED, NOT_STARTED},
        {"open", 10, {}, Status::NONE, NOT_IN_PROGRESS},
        {"playing", 20, entry({{0, {1, 0}}}, 0), Status::IN_PROGRESS, IN_PROGRESS},
        {"played", 20, entry({{0, {1, 1}}}), Status::SUBMITTED, COMPLETED_ROUND},
        {"replaying", 20, entry({{0, {2, 1}}}, 0), Status::IN_PROGRESS, IN_PROGRESS},
        {"being ranked", 51, entry({{0, {1, 1}}}), Status::NOT_STARTED, PROCESSING},
        {"between the stages", 55, entry({{0, {1, 1, true}}}), Status::NOT_STARTED, NOT_STARTED},
        {"through", 65, entry({{0, {1, 1, true}}}), Status::NONE, NOT_IN_PROGRESS},
        {"cut", 65, entry({{0, {1, 1, true}}}, {}, 0), Status::MISSED_CUT, MISSED_CUT},
        {"never finished", 65, entry({{0, {1, 0, true}}}), Status::MISSED_CUT, MISSED_CUT},
        {"never entered", 65, {}, Status::MISSED_CUT, MISSED_CUT},
        {"over", 81, entry({{0, {1, 1, true}}}, {}, 0), Status::ENDED, ENDED},
        {"over, with a case", 81, entry({{0, {1, 1, true}}}), Status::ENDED, COLLECT_REWARDS, true},
    };
    const TournamentInfo tournament{"t", std::make_shared<TournamentConfigItem>(), true, {}, {}};
    // A stage is open from its very first instant: the case at minute 10 expects a tournament he
    // can enter, not one that has yet to start.
    tournament.config->stages = {{minute(10), minute(50)}, {minute(60), minute(80)}};
    for (const auto& each : cases) {
        TournamentUserData user;
        if (each.entry) user.activeEntries.set("t", *each.entry);
        const Instant now = minute(each.at);
        // The screen's state is worked out from a stage index that the caller supplies, while the
        // status finds its way from the tournament and the user. Both get the same instant, so a
        // row can't straddle two moments.
        const int stage = TournamentUIUtil::getActiveStageIndex(*tournament.config, now);
        EXPECT_EQ(TournamentUIUtil::determineTournamentStatus(tournament, user, now), each.status) << each.name;
        EXPECT_EQ(TournamentInfoScreenController::stateOf(*tournament.config, each.entry, stage, each.hasPrize, now),
                  each.state)
            << each.name;
    }
}

// Four rows, of which the first two are his: the final round and, below it, the replay. With a cut
// after two places the list becomes me, me, b, cutline, c. Had the replay taken a place, the
// cutline would stand at index 2 and not 3.
TEST(TournamentRows, AReplayIsScrolledToAndTakesNoPlaceAboveTheCut) {
    TournamentLeaderboard board;
    for (const char* const id : {"me", "me", "b", "c"}) board.entries.emplace_back().userId = id;
    board.entries[0].roundFinal = true;
    const auto rows = TournamentStandingsController::rowsOf(board, {}, 2, "me");
    EXPECT_EQ(rows.models.at(3)->templateName, "ui_pool_leaderboards_item_rank_cutline");
    // Index 1 is the replay, since the row at 0 was marked as final. That final row is handed back
    // as his best round.
    EXPECT_EQ(rows.scrollToIndex, 1);
    EXPECT_EQ(rows.bestRound, rows.models[0]);
    // One who has a single row has no earlier round to compare it with, so there is no best round
    // to show.
    EXPECT_FALSE(TournamentStandingsController::rowsOf(board, {}, 0, "b").bestRound);
}

// The coins are 100 divided by the band's last rank, so a number tells which band a row was taken
// from: 100 for rank 1, 50 for rank 2, 25 for a band that ends at 4, 10 for one that ends at 10.
TEST(TournamentRows, EachRankGetsThePrizeOfItsBand) {
    const auto coinsByRank = [](std::vector<int> maxRanks, int participants) {
        BagRewardPreview preview;
        for (const int maxRank : maxRanks) preview.rewards.push_back({maxRank, 100 / maxRank, {}, {}});
        TournamentRewardsListItemData pattern;
        pattern.maxParticipants = participants;
        std::vector<int> coins;
        for (const auto& row : pattern.forEachRank(preview)) coins.push_back(row->reward.coins);
        return coins;
    };
    // Ranks 3 and 4 share the last band and get a row each. The fifty participants add no rows
    // beyond the last band.
    EXPECT_THAT(coinsByRank({1, 2, 4}, 50), ElementsAre(100, 50, 25, 25));
    // The last band reaches to rank 10, but with three participants the list stops at rank 3.
    EXPECT_THAT(coinsByRank({1, 2, 10}, 3), ElementsAre(100, 50, 10));
    // Bands out of order: two rows come out, both with the prize of the band that stands first,
    // 100 / 10.
    EXPECT_THAT(coinsByRank({10, 2}, 50), ElementsAre(10, 10));
}

TEST_F(TournamentScreensTest, TheHubFollowsTheClockAndLeadsToRulesPrizesAndLeaders) {
    boot("veteran");
    picture("main-menu");
    openHub();
    headless.run(1);
    EXPECT_THAT(listed(),
                ElementsAre("Daily Masters", "Quick Cue", "Quick Cue", "Quick Cue", "Hot Streak", "Deckhand Cup"));
    picture("hub");
    // The hub stays open while the clock moves, so the new list has to come from the schedule
    // itself: Hot Streak now stands there twice, and the rows have changed places.
    passMinutes(20);
    EXPECT_THAT(listed(), ElementsAre("Daily Masters", "Quick Cue", "Hot Streak", "Quick Cue", "Quick Cue",
                                      "Hot Streak", "Deckhand Cup"));

    press("About");
    closeModal();
    press("Leaders");
    waitAndPress("This week");
    pictureAfter(1, "leaders-weekly");
    closeModal();
    openDetails(running("twoRoundOpen"));
    // The details open on Tour Pro without his choosing it. The prize checked below appears after
    // he has pressed Rookie.
    EXPECT_TRUE(sees("Tour Pro · Round 1"));
    press("Rookie");
    EXPECT_TRUE(waitToSee("2,400"));
    pictureAfter(0.5f, "details");
    press("Next");
    EXPECT_TRUE(waitToSee("Round 2 starts in"));
    press("Rules & rewards");
    waitAndPress("Final rewards");
    EXPECT_TRUE(waitToSee("96K"));
    headless.run(0.5f);
    // Goes up to the parent and down again, so that the row is the first among its siblings,
    // whichever of them the search came upon. Its case is then opened to see what it may hold.
    press(*findFirst<TournamentRewardsListItem>()
               ->object()
               .parent()
               ->getComponentsInChildren<TournamentRewardsListItem>()
               .at(0)
               ->object()
               .findChild("Case"));
    EXPECT_TRUE(waitToSee("Cue cards"));
    pictureAfter(0.5f, "rewards");
    closeModal();
    pressBack();
    EXPECT_TRUE(waitToSee("Not entered"));
    EXPECT_THAT(listed(), ElementsAre("Two-Round Open", "Open Final")) << "back on the tab of its kind";
    picture("hub-multi");
}

// The tournament starts with all its faults at once and loses one per round, so the answer shown
// tells which check comes first among those still failing. The league he has reached, 10, is what
// keeps Tour Pro shut in the first round.
TEST_F(TournamentScreensTest, AnEntryIsCheckedInOrder) {
    boot("veteran", [](User& user) { user.leagueUserData->maxDivisionIdReached = 10; });
    const std::string id = running("quickCue");
    const auto withAllFaults = [](int mended) {
        return [mended](TournamentInfo& info) {
            if (mended < 2) info.config->divisions[1]->maxDivisionsOver = 1;
            if (mended < 3) std::tie(info.config->requiredCueId, info.config->cueLevel) = std::tuple("cue_5", 5);
            // Stays set in all five rounds, also in the last, where he gets as far as the fee:
            // needing this table doesn't keep him out.
            info.config->requiredTableId = "table_2";
            // Without this the tournament could drop out of the schedule while he isn't eligible,
            // and there would be no details to open.
            info.config->metadata.displayWhenIneligible = true;
            info.userEligible = mended >= 4;
        };
    };
    const char* const answers[] = {"Reach the Tour Pro league", "Division unavailable", "LIGHTHOUSE (LEVEL 5)",
                                   "Not qualified", "Entry fee"};
    for (int mended = 0; const char* const answer : answers) {
        schedule(id, withAllFaults(mended));
        openDetails(id);
        // The count goes up here, after the schedule was made with the old value. The first round,
        // with mended at 0, presses Tour Pro for the league's answer; the others press Rookie,
        // whose own faults come next.
        press(mended++ == 0 ? "TourPro" : "Rookie");
        press("Enter");
        EXPECT_TRUE(waitToSee(answer));
        // By now mended is 1 in the first round. That answer goes away by itself, so there is
        // nothing to close; the later ones are modals. The cast gives both branches the type void.
        mended == 1 ? void(waitUntilGone(answer)) : closeModal();
    }
    // Four refusals and a fee that he didn't confirm: all of it is settled on the client, before a
    // command goes out.
    EXPECT_EQ(server.count<PlayTournamentCommand>(), 0);
}

TEST_F(TournamentScreensTest, WhoLacksTheFeeIsLedToTheStoreFromTheListToo) {
    boot("veteran", [](User& user) { user.globalProgress->virtualCoins = 50; });
    openHub();
    // This is the row's own button, so the check of his 50 coins has to work without the details
    // having been opened.
    press(*findFirst<TournamentHubRow>()->object().findChild("Texts/Foot/Main"));
    waitForView(TemplatePaths::OOCModal);
    closeModal();
    EXPECT_EQ(server.count<PlayTournamentCommand>(), 0);
}

TEST_F(TournamentScreensTest, RefusalsLeaveTheScreensUsable) {
    boot("veteran");
    const std::string id = running("hotStreak");
    postRound(id, {500, 500, 500});
    server.moreRoutes = [](server::Routes& routes) {
        using server::Transaction;
        // Answers without a board, as if the standings had been lost. The plus turns the lambda
        // into a plain function pointer, which works because it captures nothing.
        routes.command<GetTournamentLeaderboardCommand>(
            +[](Transaction&, const GetTournamentLeaderboardParams&) { return GetTournamentLeaderboardResult(); });
        routes.command<GetTournamentRewardsCommand>(+[](Transaction& tx, const TournamentIdParams& asked) {
            const auto tournament = server::Tournament::of(tx.catalogue(), asked.tournamentId);
            tournament.config->divisions[0]->rewardPreview.rewards.emplace_back();
            // A series for points gets its config, the others get null. So the details of Hot
            // Streak open below, while those of Quick Cue fail for want of prizes.
            return GetTournamentRewardsResult{tournament.series->forPoints ? tournament.config : nullptr};
        });
    };
    // The routes were changed after the server had started, so it starts again, and the client is
    // loaded afresh to go on with it.
    server.restart();
    reload();
    // Read after the round was posted, so that its entry is not part of the difference. The
    // refused payments below must leave both balances as they are here.
    const std::int64_t before = coins(), tickets = currentUser()->globalProgress->ticketsTournament;

    openDetails(running("quickCue"));
    waitAndPress("OK");
    EXPECT_TRUE(waitToSee("Single round")) << "without its prizes he is led back";
    // He has the coins as far as the client can tell, so the command does go out, and it is the
    // server's answer that has to be put into words.
    server.refuseNext<PlayTournamentCommand>("NOT_ENOUGH_CURRENCY");
    settle();
    press(*findFirst<TournamentHubRow>()->object().findChild("Texts/Foot/Main"));
    EXPECT_TRUE(waitToSee("enough coins"));
    server.refuseNext<GetLatestTournamentEntriesCommand>("TOO_LARGE");
    openDetails(id);
    press("Standings");
    EXPECT_TRUE(waitToSee("couldn’t be loaded"));
    closeModal();
    server.refuseNext<PlayTournamentCommand>("STAGE_CLOSED");
    press("Replay 1 of 2");
    waitAndPress("Coins");
    EXPECT_TRUE(waitToSee("may have expired"));
    EXPECT_EQ(coins(), before);
    settle();
    // Replay is not pressed again: after the refusal the choice between coins and a ticket must
    // still be open and usable. This time one ticket goes and the coins stay as they were.
    press("Ticket");
    waitForView(TemplatePaths::TournamentGameMode);
    EXPECT_EQ(server.user(player.id).globalProgress->ticketsTournament, tickets - 1);
    EXPECT_EQ(coins(), before);
}

TEST_F(TournamentScreensTest, WhoMissesTheCutIsToldAndBuysBackIn) {
    boot("veteran");
    const std::string id = running("twoRoundOpen");
    // Two shots at 40 are a poor round in this series, where the low total wins: {1, 1} makes the
    // cut in a test below. Forty minutes later the first round is over and he can still buy back
    // into the second.
    postRound(id, {40, 40});
    passMinutes(40);
    reload();
    EXPECT_TRUE(waitToSee("You missed the cut."));
    settle();
    picture("stage-missed");
    waitAndPress("Continue");
    EXPECT_TRUE(waitToSee("Best round"));
    pressContinueUntilGone(TemplatePaths::TournamentEndModal);
    // Taken once the news has been closed. Of the two attempts that follow, the refused one must
    // cost nothing and the other 400.
    const std::int64_t before = coins();
    openDetails(id);
    EXPECT_TRUE(sees("Missed the cut"));
    picture("details-missed");
    server.refuseNext<RejoinTournamentCommand>("NO_BUY_BACK");
    press("Enter");
    confirmPayment([&] { return static_cast<bool>(sees("couldn’t be entered")); });
    settle();
    press("Enter");
    confirmEntry();
    EXPECT_EQ(coins(), before - 400);
}

TEST_F(TournamentScreensTest, WhoHasBoughtBackInHearsNoMoreOfTheCut) {
    boot("veteran");
    const std::string id = running("twoRoundOpen");
    postRound(id, {40, 40});
    passMinutes(40);
    // Buys back in through the service and not the screens, so the news of the missed cut is still
    // unclaimed when the client is loaded again.
    await(tournaments().rejoinTournament(id));
    postRound(id, {}, 1);
    reload();
    // An empty list on the server shows that the menu has dealt with the old news. Looking for the
    // modal before that would prove nothing, as it might still have been on its way.
    waitUntil("the menu takes the old news", [&] { return server.user(player.id).rewards->rewardsToClaim.empty(); });
    EXPECT_FALSE(findView(TemplatePaths::TournamentEndModal));
}

// Three tournaments end while he is away, and a fourth prize is put in front of them. They come
// one at a time: the reveal of the retired one, Quick Cue and Hot Streak with an end screen and a
// reveal each, the cut he made, and last the cup's standings.
TEST_F(TournamentScreensTest, WhatEndedWhileHeWasAwayIsHandedOutInOrder) {
    boot("veteran");
    postRound(running("quickCue"), {1, 1, 1});
    postRound(running("hotStreak"), {10, 10, 10});
    postRound(running("twoRoundOpen"), {1, 1});
    const std::int64_t before = coins();
    passMinutes(41);
    // The first prize is of a series that has been taken off since: it is paid without an end screen.
    server.transact([&](server::Transaction& tx) {
        User& user = tx.user(player.id);
        const auto grant = std::make_shared<TournamentRewardGrant>();
        RewardItem item;
        item.virtualCoins = 30;
        // The grant gets its id here, so the steps below can't come earlier: the reward's
        // definition and the entry both carry that id, and it is what ties the prize to the
        // tournament.
        server::addGrant(tx, user, grant, GrantReason::tournamentComplete, item);
        grant->tournamentRewardDefn = {grant->grantId, "retired_***_7", "", 2, {}};
        Entry entry;
        entry.tournamentId = "retired_***_7";
        entry.rewardDefnId = grant->grantId;
        auto& recent = user.tournamentUserData->completedSubset[DivisionType::Rookie].recent;
        // Put at the front of his recent entries, before the tournaments that have just ended.
        recent.insert(recent.begin(), entry);
    });
    reload();
    // Nothing is awaited before this: the retired prize goes straight to its reveal, as there is
    // no tournament left to show an end screen for.
    leaveReveal();
    for (const char* const name : {"Quick Cue", "Hot Streak"}) {
        ASSERT_TRUE(waitToSee("Tournament over"));
        EXPECT_TRUE(sees(name));
        settle();
        picture("tournament-over");
        pressContinueUntilGone(TemplatePaths::TournamentEndModal);
        leaveReveal();
    }
    ASSERT_TRUE(waitToSee("You made the cut."));
    settle();
    picture("stage-made");
    pressContinueUntilGone(TemplatePaths::TournamentEndModal);
    const auto& cup = waitForView(TemplatePaths::CorvaneCupStandingsScreen).loadData<CorvaneCupStandingsLoadData>();
    EXPECT_EQ(cup.corvaneCupStats.score, currentUser()->corvaneCupUserData->activeEntry->tournamentScore);
    // A lower bound and not an exact sum, because the reveals may bring more coins than these two
    // amounts.
    EXPECT_GE(coins(), before + 2400 + 100);
    EXPECT_TRUE(server.user(player.id).rewards->rewardsToClaim.empty());
}

TEST_F(TournamentScreensTest, HisPlaceInAnEndedCupSaysNothingAboutTheNext) {
    boot("veteran");
    finishEvent(server, player.id, GameType::TOURNAMENT, 1);
    // The first tournament is left behind by two days, long enough for another cup to begin; the
    // second ends 41 minutes after it was entered. The id is asked for anew each time, since by
    // then a later Quick Cue is running.
    for (const int minutes : {2 * 24 * 60, 41}) {
        postRound(running("quickCue"), {1, 1, 1});
        passMinutes(minutes);
    }
    reload();
    for (int ended = 0; ended < 2; ++ended) {
        pressContinueUntilGone(TemplatePaths::TournamentEndModal);
        leaveReveal();
    }
    const auto& [type, cup] =
        waitForView(TemplatePaths::CorvaneCupStandingsScreen).loadData<CorvaneCupStandingsLoadData>();
    // Zero stands for no earlier place. The place he held in the cup before must not appear as the
    // one he has risen or fallen from.
    EXPECT_EQ(cup.prevRankMode, 0);
    EXPECT_EQ(cup.prevRankCorvaneCup, 0);
}

TEST_F(TournamentScreensTest, WhoLeavesTheMenuBeforeHisResultsHaveComeSeesThemOnce) {
    boot("veteran");
    postRound(running("quickCue"), {1, 1, 1});
    passMinutes(24 * 60);  // the schedule has forgotten it
    // With five seconds to each answer he can leave the menu before his results are there. He does
    // so twice, so more than one request for the same results may be under way when he comes back
    // for good.
    server.delay(Duration::fromSeconds(5));
    for (int visit = 0; visit < 2; ++visit) {
        waitAndPress("Play Pool");
        waitForView(TemplatePaths::ModeSelectScreen);
        pressBack();
    }
    waitForView(TemplatePaths::TournamentEndModal);
    // Time for a second copy to show up, if one of the earlier visits had left it behind. Exactly
    // one popup may be open after that.
    headless.run(3);
    EXPECT_EQ(layer(LayerType::Popups).views().size(), 1u);
    // The delay is lifted before loading again. The result was seen but not confirmed with
    // Continue, so it has to come back.
    server.delay({});
    reload();
    EXPECT_TRUE(waitToSee("Tournament over")) << "he hasn't answered it yet";
}

TEST_F(TournamentScreensTest, WhoIsCalledAwayFromAPrizeSeesTheOtherResultsWhenHeIsBack) {
    boot("veteran");
    postRound(running("quickCue"), {1, 1, 1});
    postRound(running("hotStreak"), {10, 10, 10});
    passMinutes(41);
    reload();
    waitForView(TemplatePaths::TournamentEndModal);
    pressContinueUntilGone(TemplatePaths::TournamentEndModal);
    // He is called away in the middle of the first prize, with Hot Streak still waiting its turn.
    // That result must not follow him to the battles, but it must not be lost either: the menu
    // brings it when he returns.
    waitForView(TemplatePaths::OpenMysteryRewards);
    goToBattles();
    EXPECT_FALSE(findView(TemplatePaths::TournamentEndModal));
    openScreen(TemplatePaths::MainMenuScreen);
    waitForView(TemplatePaths::TournamentEndModal);
    EXPECT_TRUE(sees("Hot Streak"));
}

TEST_F(TournamentScreensTest, AnEndedCupShowsItsResultsOnceAndThenEachStanding) {
    boot("veteran");
    server.transact([&](server::Transaction& tx) {
        User& user = tx.user(player.id);
        CorvaneCupEntry& cup = user.corvaneCupUserData->completedEntries.emplace_back();
        // Two prizes for one cup, the overall one first and that of the battles second. The
        // screens below come the other way round, battles before overall, so their order doesn't
        // follow the order of the grants.
        const std::shared_ptr<CorvaneCupRewardGrant> grants[] = {std::make_shared<CorvaneCupRewardGrant>(),
                                                                 std::make_shared<CorvaneCupBattleRewardGrant>()};
        for (const auto& grant : grants) {
            RewardItem item;
            item.virtualCoins = 50;
            server::addGrant(tx, user, grant, GrantReason::corvaneCupComplete, item);
            // One assignment sets the id in two places, the grant's definition and the cup's list,
            // so that the cup can be found from the prize.
            cup.rewardDefnIds.push_back(grant->corvaneCupRewardDefn.id = grant->grantId);
        }
    });
    reload();
    waitForView(TemplatePaths::CorvaneCupResultsScreen);
    // He leaves the results without dismissing them, so they are shown again on his return. Once
    // dismissed they make way for the two endings, each with a reveal of its own.
    goToBattles();
    EXPECT_FALSE(findView(TemplatePaths::CorvaneCupEndingScreen));
    openScreen(TemplatePaths::MainMenuScreen);
    dynamic_cast<UIScreen&>(waitForView(TemplatePaths::CorvaneCupResultsScreen)).dismiss();
    for (const CorvaneCupType kind : {CorvaneCupType::BATTLE, CorvaneCupType::OVERALL}) {
        auto& ending = dynamic_cast<UIScreen&>(waitForView(TemplatePaths::CorvaneCupEndingScreen));
        EXPECT_EQ(ending.loadData<CorvaneCupEndingLoadData>().type, kind);
        ending.dismiss();
        leaveReveal();
    }
    EXPECT_TRUE(server.user(player.id).rewards->rewardsToClaim.empty());
}

TEST_F(TournamentScreensTest, AThousandRowsNeedNoMoreViewsThanTwenty) {
    // Static because the route is a plain function pointer and can't capture. The loop below
    // changes it between two openings of the same modal, and the server answers with that many
    // rows.
    static int rows;
    server.moreRoutes = [](server::Routes& routes) {
        routes.command<GetTournamentLeaderboardCommand>(
            +[](server::Transaction&, const GetTournamentLeaderboardParams&) {
                const auto board = std::make_shared<TournamentLeaderboard>();
                for (int rank = 1; rank <= rows; ++rank)
                    board->entries.push_back({"bot:" + std::to_string(rank), rank, 9 + rank, 0, 3, true, {}, 0, 0, {}});
                return GetTournamentLeaderboardResult{board};
            });
    };
    server.restart();
    boot("veteran");
    // An entry without a shot, so that he takes part in the tournament whose standings are opened.
    postRound(running("quickCue"), {});
    openDetails(running("quickCue"));
    std::vector<std::size_t> views;
    for (const int count : {20, 1000}) {
        rows = count;
        press("Standings");
        UIView& modal = waitForView(TemplatePaths::TournamentStandingsModal);
        auto& list = *modal.getComponentInChildren<TavGeneralScrollAdapter>();
        // Scrolls in steps of three with a frame after each, so that the views have to be bound
        // again and again along the way. Twenty rows end at index 18, a thousand at 999.
        for (int index = 0; index < count; index += 3) {
            list.scrollTo(index, 0.3f);
            headless.frames();
        }
        // The last rank must be in sight. Otherwise a list that had stopped half way would pass
        // with few views.
        EXPECT_TRUE(sees(count == 20 ? "20th" : "1,000th"));
        views.push_back(modal.object().getComponentsInChildren<TournamentStandingsItem>(true).size());
        closeModal();
    }
    // One view more is allowed, for a row that is partly in sight. Growth with the number of rows
    // is not: a view for each would give about a thousand.
    EXPECT_LE(views[1], views[0] + 1);
}

TEST_F(TournamentScreensTest, ALinkLeadsToItsTournamentOrSaysThatItIsGone) {
    boot("veteran");
    application().openLink("corvane://tournaments/none");
    EXPECT_TRUE(waitToSee("isn’t open just now"));
    // The message is a modal and has to go before the second link is tried, which leads to the
    // details.
    closeModal();
    application().openLink("corvane://tournaments/" + running("quickCue"));
    EXPECT_TRUE(waitToSee("Rookie"));
}

// They are made for designs that the game doesn't use at present.
TEST_F(TournamentScreensTest, ViewsWithoutATemplateWorkInAPlainOne) {
    // Writes a template under the given name, with the controller's fields bound by path to the
    // objects of the body. It gives the name back, so that the result can be passed to openModal.
    // Both templates are replaced before the game boots.
    const auto plain = [this](const std::string& name, const std::string& controller) {
        replaceTemplate(name, "use widgets/ModalFrame as Plain  look=tall\n  " + controller + R"(
  object Frame/Body
    use widgets/Text as A
    use widgets/Text as B
    use widgets/Text as C
    use tournaments/Scorecard
    use widgets/PlainButton as Go
      WebImage  defaultImage="art/modes/tournament"
      Image
)");
        return name;
    };
    const std::string timesUp = plain("timesUp",
                                      "TournamentTimesUpModalController  title=Frame/Body/A  body=Frame/Body/B  "
                                      "footer=Frame/Body/C  tournamentLogo=Frame/Body/Go");
    const std::string card =
        plain("card", "StandingsScorecardModalController  tournamentScorecardController=Frame/Body/Scorecard");
    boot("veteran");
    const std::string id = running("quickCue");
    postRound(id, {11, 12, 14});

    openModal(card, StandingsScorecardModalController::LoadData{id});
    // 37 is the sum of the three shots, 11 + 12 + 14.
    EXPECT_THAT(visibleTexts(), testing::Contains("37"));
    closeModal();
    // The same template with an unknown tournament: it has to open without an entry, and the total
    // of the card shown before must not be left standing.
    openModal(card, StandingsScorecardModalController::LoadData{"none"});
    EXPECT_THAT(visibleTexts(), testing::Not(testing::Contains("37")));
    closeModal();
    openModal(timesUp, TournamentTimesUpModalController::LoadData{"", id, true, 0});
    // The stage is given as 0 and shown as round 1.
    EXPECT_TRUE(sees("Round 1 is over. You made the cut."));
}

TEST_F(TournamentScreensTest, AFinishLeavesABadgeInHisHistory) {
    replaceTemplate("history",
                    "use widgets/ModalFrame as Profile  look=tall  text=Profile\n  UIScreen\n  object Frame/Body\n"
                    "    use tournaments/History\n");
    boot("veteran", [](User& user) { user.leagueUserData->maxDivisionIdReached = 4; });
    postRound(running("quickCue"), {1, 1, 1});
    passMinutes(20);
    // Asked for after the clock has moved on, so that the finish is already part of the summary.
    // It is handed to the controller by hand, as the plain template has no profile around it to do
    // so.
    const auto summary = await(service<UserServiceApi>().getUserSummary(player.id));
    openModal("history").getComponentInChildren<TournamentHistoryController>()->setData(summary);
    EXPECT_TRUE(waitToSee("Best finishes"));
    pictureAfter(1, "history");
    // The badge is looked up from the item's parent, and pressing it must name the division in
    // which he finished.
    press(findFirst<TournamentBadgeItemController>()
              ->object()
              .parent()
              ->getComponentInChildren<TournamentBadgeController>()
              ->object());
    EXPECT_TRUE(waitToSee("Rookie badge"));
    closeModal();
    press("Next");
    EXPECT_TRUE(waitToSee("VETERAN"));
}

}  // namespace
