// Rounds of tournaments, played on the table.
#include <gmock/gmock.h>

#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "game/core/text/LocManager.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/api/TournamentCommands.h"
#include "game/features/tournaments/driver/TournamentPoolGameUIController.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RewardGrant.h"
#include "game/table/hud/BallPips.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/tournament/TournamentPoolPlayer.h"
#include "game/ui/framework/Dialogs.h"
#include "tests/game/features/tournaments/TournamentGame.h"

namespace {

// Plays whole rounds through the screens, with the client and the test server in one process, so a
// test can compare what the HUD shows with what the server holds.
class RoundTest : public TournamentGameTest {
protected:
    // Goes from boot to the first open turn of a Rookie round. The edit changes the stored user
    // before the client loads him, which is how a test chooses his cue ball or its quantity.
    void enter(const std::string& series, const TestServer::Edit& edit = {}) {
        boot("veteran", edit);
        openDetails(id = running(series));
        press("Rookie");
        press("Enter");
        confirmEntry();
        waitAndPress("Play");
        waitForTurn();
    }

    // Both tables of a stage; the sum of what the HUD counted.
    int playStage() {
        clearTable();
        // Read before Continue leads on, because the next table counts its own score from the
        // start.
        const int first = TournamentPoolPlayer::mainPlayer()->score;
        pressContinueUntilGone(TemplatePaths::TournamentEndModal);
        if (findView(TemplatePaths::TournamentRulesScreen)) waitAndPress("Play");
        // The end view of this second table is still up on return, so the caller has to leave it.
        clearTable();
        return first + TournamentPoolPlayer::mainPlayer()->score;
    }

    // With the row of balls that he has left.
    static std::string table() {
        // Gives the table's index from zero, the score, each target ball and each pip, as in "1:
        // 150 in 0.25/-0.40 O -". Two such texts are equal only if the score, the pips and the
        // positions, to two decimals, agree.
        const auto shooter = TournamentPoolPlayer::mainPlayer();
        std::string text =
            std::to_string(shooter->currentChallengeConfig->index) + ": " + std::to_string(shooter->score);
        for (const auto& ball : shooter->targetBalls())
            text += ball->inPocket() ? " in" : formatText(" {0:0.00}/{1:0.00}", ball->position().x, ball->position().z);
        for (const BallPipController* const pip :
             findFirst<TournamentPoolGameUIController>()->object().getComponentsInChildren<BallPipController>())
            text += pip->showsBall() ? " O" : " -";
        return text;
    }

    // Without a stage this is his row for the whole tournament; 0 is the first round. The cached
    // boards are dropped first, or a row from before the last shots could come back. He must have
    // entered the tournament in id.
    TournamentLeaderboard::Entry ownRow(std::optional<int> stage) {
        tournaments().invalidateLeaderboardCaches(tournaments().getUserTournamentEntry(id)->tournamentInstanceId,
                                                  stage);
        for (const auto& row : await(tournaments().getTournamentLeaderboard(id, stage))->entries)
            if (row.userId == player.id) return row;
        throw Exception("he has no row");
    }

    // The view must be open and the path must lead to an object with a Text.
    std::string textAt(const std::string& view, std::string_view path) const {
        return findView(view)->object().findChild(path)->getComponent<Text>()->text();
    }
    std::string shownScore() const {
        return textAt(TemplatePaths::TournamentGameMode, "Hud/Game/Safe/Top/Score/Texts/Score");
    }

    // The running instance of the series under test, not the series name. It has to be set before
    // ownRow is called.
    std::string id;
};

TEST_F(RoundTest, TwoStagesFromTheHubToThePrize) {
    boot("veteran");
    const std::int64_t atFirst = coins();
    id = running("twoRoundOpen");
    openHub();
    waitAndPress("Multi round");
    waitAndPress("Two-Round Open");
    waitAndPress("Amateur");
    press("Enter");
    confirmEntry();
    // The entry costs 100, and this sum is the base for the later checks of his coins.
    EXPECT_EQ(coins(), atFirst - 100);
    waitAndPress("Play");
    const int firstRound = playStage();
    EXPECT_TRUE(sees("Score posted"));
    picture("round-posted");
    waitAndPress("Continue");
    EXPECT_TRUE(waitToSee("Total"));
    picture("round-scorecard");
    waitAndPress("Continue");
    EXPECT_TRUE(waitToSee("Best round"));
    pictureAfter(1, "round-standings");
    waitAndPress("Best round");
    waitForView(TemplatePaths::TournamentScorecardModal);
    waitAndPress("Close");
    waitAndPress("Continue");
    waitForView(TemplatePaths::TournamentHomeScreen);
    EXPECT_TRUE(waitToSee("Submitted - ranked"));
    pictureAfter(2, "details-submitted");
    // The server's row must agree with the sum that the HUD counted over both tables.
    EXPECT_EQ(ownRow(0).score, firstRound);

    // Moves the server past the end of the first round, so that the second one opens.
    passMinutes(40);
    ASSERT_TRUE(sees("Amateur · Round 2"));
    EXPECT_FALSE(ownRow({}).roundFinal) << "half of it is ahead";
    picture("details-second-round");
    press("Continue");
    confirmEntry();
    EXPECT_EQ(coins(), atFirst - 100) << "he has made the cut";
    waitAndPress("Play");
    const int secondRound = playStage();
    // playStage stops at the end view of its last table, and the home screen comes only after it.
    pressContinueUntilGone(TemplatePaths::TournamentEndModal);
    waitForView(TemplatePaths::TournamentHomeScreen);

    passMinutes(20);
    EXPECT_EQ(ownRow({}).score, firstRound + secondRound);
    // Fetched before collecting, because the grant is gone from the server afterwards.
    const auto prize =
        tournaments().getPendingRewardGrant(tournaments().getUserTournamentEntry(id)->rewardDefnId, false);
    EXPECT_EQ(prize->tournamentRewardDefn.place, ownRow({}).rank);
    picture("details-collect");
    waitAndPress("Collect rewards");
    leaveReveal();
    // A lower bound, so coins from the stage's grant may come on top of the prize.
    EXPECT_GE(coins(), atFirst - 100 + prize->rewardItem.virtualCoins);
    EXPECT_TRUE(server.user(player.id).rewards->rewardsToClaim.empty()) << "the stage's grant goes with it";
    EXPECT_TRUE(waitUntilGone("Collect rewards"));
}

TEST_F(RoundTest, ARoundGoesOnAfterACutAndAfterARestart) {
    // The chosen cue ball is one that gets used up, so its quantity can be checked after the
    // restart.
    enter("quickCue", [](User& user) { user.inventory->selectedBag().selectedCueBallId = "cueball_3"; });
    clearTable();
    picture("table-scorecard");
    pressContinueUntilGone(TemplatePaths::TournamentEndModal);
    if (findView(TemplatePaths::TournamentRulesScreen)) waitAndPress("Play");
    waitForTurn();
    // The line is cut before the shot, so the shot is played offline and has to be delivered after
    // the mend.
    server.cut();
    shoot();
    EXPECT_TRUE(waitToSee("Reconnecting"));
    picture("hud-offline");
    server.mend();
    headless.run(10);
    EXPECT_FALSE(sees("Reconnecting"));
    showToast("Code copied");
    ASSERT_TRUE(waitToSee("Code copied"));
    headless.run(0.5);
    picture("hud-shots");  // the toast leaves the score and the clock in view
    server.cut();
    shoot();  // it counts, though the client ends before the server hears of it
    const std::string before = table();
    // Index 1 is the second table, so the restart is tested in the middle of a round and not at
    // its start.
    EXPECT_THAT(before, testing::StartsWith("1: "));

    pressBack();
    waitForView(TemplatePaths::TournamentPauseModal);  // it goes down with the client
    server.mend();
    // The server restarts before the client reloads, so the round has to come back from what both
    // have stored and not from memory.
    server.restart();
    reload();
    waitAndPress("Play Pool");
    waitAndPress("Tournaments");
    ASSERT_TRUE(waitToSee("In progress"));
    settle();
    picture("hub-in-progress");
    waitAndPress("Continue");
    waitForTurn();
    // Score, balls and pips must all be as they were after the shot that was played offline.
    EXPECT_EQ(table(), before);
    shoot();
    // Several shots, two lost connections and a restart lie behind this count, and none of them
    // may use up a further ball.
    EXPECT_EQ(server.user(player.id).inventory->cueBalls.at("cueball_3")->quantity, 23) << "one for each table";
    pressBack();
    waitAndPress("Score card");
    // The scorecard in the pause view must show the same points as the server's row for this
    // round.
    EXPECT_EQ(textAt(TemplatePaths::TournamentPauseModal, "Frame/Body/Scorecard/Card/Totals/Points"),
              std::to_string(ownRow(0).score));
    picture("pause-scorecard");
    pressBack();
    waitAndPress("Standings");
    EXPECT_TRUE(waitToSee("In progress"));
    picture("pause-standings");
    pressBack();
    waitAndPress("Save & quit");
    EXPECT_TRUE(waitToSee("Your round is saved"));
    settle();
    pressBack();  // from the details to the lists
    settle();
    pressBack();
    waitForView(TemplatePaths::ModeSelectScreen);
}

TEST_F(RoundTest, ACueBallThatIsBoughtAgainIsPlayedAtTheNextTable) {
    enter("quickCue", [](User& user) {
        user.inventory->selectedBag().selectedCueBallId = "cueball_3";
        // One ball is left, so the first shot uses up the last of them and he has to buy more
        // during the round.
        user.inventory->cueBalls.at("cueball_3")->quantity = 1;
    });
    // Asks the server's record, not the client's copy.
    const auto left = [this] { return server.user(player.id).inventory->cueBalls.at("cueball_3")->quantity; };
    shoot();
    EXPECT_EQ(left(), 0);
    waitAndPress("Homebody");
    waitAndPress("Buy more");
    const UIView& packs = waitForView(TemplatePaths::CueBallPurchaseEquipModal);
    settle();
    press(*packs.object().findChild("Frame/Body/Packs/Small/Buy"));
    waitForView(TemplatePaths::PurchasedItemModal);
    while (layer(LayerType::Popups).getCurrentView()) pressBack(), headless.run(1);
    // The count was 0 before the purchase, so this is the size of the pack, and the test need not
    // know it.
    const int bought = left();
    EXPECT_TRUE(sees("× " + std::to_string(bought)));
    clearTable();
    pressContinueUntilGone(TemplatePaths::TournamentEndModal);
    if (findView(TemplatePaths::TournamentRulesScreen)) waitAndPress("Play");
    waitForTurn();
    shoot();
    EXPECT_EQ(TournamentPoolPlayer::mainPlayer()->cueBallProgressionItem->cueBallId, "cueball_3");
    // The rest of the first table took none of the new balls; only the first shot at the second
    // table did.
    EXPECT_EQ(left(), bought - 1);
}

TEST_F(RoundTest, WhenTimeIsUpHeIsLedOut) {
    enter("hotStreak");
    while (TournamentPoolPlayer::mainPlayer()->streak < 2) shoot();
    // Gives the shown score time to catch up with the player's.
    headless.run(1);
    EXPECT_EQ(shownScore(), localizedNumber(TournamentPoolPlayer::mainPlayer()->score));
    picture("hud-points");
    // Runs past the end of the tournament while the round is still unfinished.
    passMinutes(30);
    EXPECT_TRUE(sees("Time’s up!"));
    EXPECT_TRUE(sees("so there was no prize"));
    waitAndPress("OK");
    waitForView(TemplatePaths::TournamentHomeScreen);
    EXPECT_FALSE(tournaments().getActiveUserTournamentEntry(id));
}

TEST_F(RoundTest, ARefusedRestartLeavesTheRoundPlayableWithTheLentCue) {
    enter("dailyMasters");
    // The cue at the table is lent for the round, while the one selected in his inventory stays
    // cue_1.
    EXPECT_EQ(TournamentPoolPlayer::mainPlayer()->cueProgressionItem->cueId, "cue_13");
    EXPECT_EQ(currentUser()->inventory->selectedBag().selectedCueId, "cue_1");
    shoot();
    // Taken after the entry was paid, so only restarts can change it from here on.
    const std::int64_t before = coins();
    pressBack();
    waitAndPress("Settings");
    picture("pause-settings");
    pressBack();
    waitAndPress("Restart");
    // Has to be set before the press that sends the command, since it applies to the next one.
    server.refuseNext<PlayTournamentCommand>("STAGE_CLOSED");
    waitAndPress("Coins");
    EXPECT_TRUE(waitToSee("may have expired"));
    pressBack();
    settle();
    waitAndPress("Resume");
    clearTable();
    pressContinueUntilGone(TemplatePaths::TournamentEndModal);
    waitAndPress("Play");
    waitForTurn();

    pressBack();
    waitAndPress("Restart");
    waitAndPress("Coins");
    waitForView(TemplatePaths::TournamentRulesScreen);
    waitAndPress("Play");
    waitForTurn();
    // The accepted restart leads from the second table back to index 0 with no points.
    EXPECT_THAT(table(), testing::StartsWith("0: 0 "));
    // Two restarts were tried, but only the accepted one costs its 200 coins.
    EXPECT_EQ(coins(), before - 200);
}

TEST_F(RoundTest, NoChangeOfTheScoreIsLostWhileAnotherIsShown) {
    enter("hotStreak");
    auto& hud = *findFirst<TournamentPoolGameUIController>();
    hud.setScore(100, false);
    hud.setScore(220, false);
    // setScore takes a total, addScore a difference. The first total, 100, is shown alone; the
    // changes that queue up behind it, +120, -50 and -50, are merged into one "+20", which ends at
    // 120.
    hud.addScore({-50, TournamentScoreUpdate::Reason::HIT_EXPLODING_BALL});
    hud.addScore({-50, TournamentScoreUpdate::Reason::HIT_EXPLODING_BALL});
    EXPECT_TRUE(waitToSee("+20"));
    headless.run(1);
    EXPECT_EQ(shownScore(), "120");
}

}  // namespace
