// Matches from the join to the results, and all that can go wrong on the way.
#include <malloc.h>
#include <ranges>
#include <sqlite3.h>

#include "engine/audio/Audio.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/PointerEvents.h"
#include "engine/device/Device.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "game/core/text/LocManager.h"
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/config/LogCommand.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/Inventory.h"
#include "game/table/cameras/FlybyCameraSequence.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/RailHighlighter.h"
#include "game/table/effects/CallPocketController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/render/loading/TableDownloads.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/NewCueStickController.h"
#include "tests/game/features/h2h/driver/H2HTable.h"

namespace {

// Holds the steps and checks that the tests below share. They are public, and the using
// declarations at the end lift inherited ones, because the misfortunes are free lambdas that get
// only a reference to this class.
class OnlineMatch : public H2HTableTest {
public:
    // The number of clips that expectSettled skips before it looks for the fanfare.
    std::ptrdiff_t soundsBefore = 0;  // a lie may have sounded like the end

    // Checks the verdict, the money and the sound of one result together: a winner gets two halves
    // of the purse, a loser none.
    void expectSettled(std::int64_t coinsBefore, bool isWon) {
        EXPECT_EQ(driver().getMatchSession()->didLocalUserWinMatch(), isWon);
        expectPaid(coinsBefore, isWon ? 2 : 0);
        headless.run(0.5f);
        // The names are joined, so a fanfare played twice gives "match_wonmatch_won" and fails
        // just as a wrong or absent one does.
        std::string fanfares;
        for (const PlayedClip& played : gameAudio().played() | std::views::drop(soundsBefore))
            if (played.name.starts_with("match_")) fanfares += played.name;
        EXPECT_EQ(fanfares, isWon ? "match_won" : "match_lost");
    }

    // Analytics write to the server's log too.
    std::atomic<int> analyticsLines = 0;
    // Declared after the counter and therefore destroyed before it, so the counter outlives the
    // sink that writes to it.
    const LogSink serverLog{[this](LogLevel, const std::string& line) {
        if (line.starts_with("Client ") && line.find(": ServerLogAnalytics(") != std::string::npos) ++analyticsLines;
    }};

    // Each log command at the server must be matched by an analytics line: three commands against
    // two lines mean that one was a complaint. The client's own log is searched for complaints
    // about the other player besides.
    void expectNoComplaint() {
        EXPECT_EQ(server.count<LogCommand>(), analyticsLines.load()) << "the client has disagreed with the server";
        for (const Headless::Line& line : headless.log())
            EXPECT_THAT(line.text, testing::Not(testing::HasSubstr("other player")));
    }

    // The balls on the table, to the bit.
    void expectTable(const Encoded<EndState>& reported) {
        const auto endState = reported.decode();
        for (const BallMechanicalData& ball : endState->ballsState) {
            const PoolBall& here = *table().getBallById(ball.id);
            EXPECT_EQ(here.pocketId(), ball.pocketId) << ball.id;
            // A ball in a pocket is compared by its pocket alone; its position is left out.
            if (!ball.isInPocket()) EXPECT_EQ(here.position(), ball.position.to<Vec3>()) << ball.id;
        }
    }
    // shoot returns when the cue has been let go, so whoever needs the final positions waits here
    // afterwards.
    void waitForStillBalls() {
        waitSeconds("the balls lie still", 40, [] { return !driver().isShotInPlay(); });
    }
    // Takes the balls and the turn from the running client, starts it anew and expects to find
    // both again. The cue ball, id 0, and pocketed balls are left out of the comparison.
    void restartClient() {
        const auto before = table().physicsManager->getCurrentMechanicalStateOfBalls();
        const bool wasOwnTurn = driver().isLocalPlayersTurn();
        reload();
        waitForTurn();
        EXPECT_EQ(driver().isLocalPlayersTurn(), wasOwnTurn);
        for (const BallMechanicalData& ball : before)
            if (ball.id != 0 && !ball.isInPocket())
                EXPECT_EQ(table().getBallById(ball.id)->position(), ball.position.to<Vec3>()) << ball.id;
    }
    // The cue ball rolls past all others, and the client ends before the server hears of it.
    void missWithoutConnectionAndRestart() {
        // The order matters: the line is cut before the shot so that the server can't hear of it,
        // the balls come to rest while it is still cut, and it is mended before the reload so that
        // the new client can get back to its match.
        server.cut();
        RuzuDuzuPlayer::mainPlayer()->aimTowardsDir({0, 0, 1});
        headless.run(1);
        NewCueStickController& cue = *RuzuDuzuPlayer::mainPlayer()->cueStickController;
        const Vec3 cueBall = table().cueBall()->position();
        cue.playShot(cue.getPlayerImpulse({0, 0, 1}, cueBall + Vec3{0, 0, 1}, 0.02f));
        waitSeconds("the ball rolls", 5, [] { return driver().isShotInPlay(); });
        waitForStillBalls();
        server.mend();
        reload();
        waitForTurn();
        // The miss must still have its effect after the restart: the turn is the opponent's, and
        // he has the cue ball in hand.
        EXPECT_FALSE(driver().isLocalPlayersTurn());
        EXPECT_TRUE(table().gameState()->cueBallInHand);
    }
    // Whether the server has the shot that the local player plays in this turn.
    std::function<bool()> ownShotCounts() {
        // The session and the index are captured now, because the player's index may have moved on
        // when the answer is asked for. So call this before the shot. An end event alone isn't
        // enough, since a turn can also end without a shot; receivedShot tells the two apart.
        return [session = driver().getMatchSession(), index = RuzuDuzuPlayer::mainPlayer()->shotIndex()] {
            const auto end = session->getH2HMatchShotEvent<H2HInputCompleteEvent>(0, session->localUserId, index);
            return end && end->receivedShot;
        };
    }
    // Pulls by half of the full way, for instance 150 pixels where a full pull takes 300, and
    // doesn't wait for the turn to end as shoot does.
    void pullCue() {
        const DraggableShotSlider& meter = *RuzuDuzuPlayer::mainPlayer()->cueStickController->uiShotSlider();
        const Vec2 middle = screenPosition(static_cast<const RectTransform&>(meter.transform()));
        swipe({middle, middle - Vec2{0, meter.fullPullInPixels() / 2}});
        headless.run(0.1f);
    }
    // The controls rest while the client reconnects, so a shot after an outage has to wait for
    // them.
    void waitForCue() {
        waitSeconds("the cue rests no more", 5, [] { return RuzuDuzuPlayer::mainPlayer()->canControlCueStick(); });
    }
    static int secondsOnClock() { return driver().getPlayerUI()->getTimerSeconds(); }
    void waitForLastSeconds() {
        waitSeconds("ten seconds are left", 60, [] { return isTurnOpen() && secondsOnClock() <= 10; });
        // Reading the events here clears the old ones away, so that expectSameClocks finds only a
        // timer event sent after this point.
        peer->events();
    }
    // When the server has told both how long the turn goes on.
    void expectSameClocks() {
        waitSeconds("the clock goes on", 10, [&] { return peer->events().find("timer") != std::string::npos; });
        // The peer may hear of the timer a little ahead of the client, whose display gets half a
        // second to follow.
        headless.run(0.5f);
        const Instant end = peer->last<H2HInputTimerStartedEvent>().inputEndTime;
        // The clock shows whole seconds, hence the tolerance of one: 8 on the display agrees with
        // 8.4 seconds left at the server.
        EXPECT_NEAR(secondsOnClock(), (end - server.now()).totalSeconds(), 1);
        EXPECT_GT(secondsOnClock(), 0);
        EXPECT_TRUE(isTurnOpen() && driver().isLocalPlayersTurn());
    }
    // Sends the peer's shot after breakIt has changed it. The server has to accept the report, so
    // that what is tested is how the match goes on with it.
    void relayBroken(const std::function<void(H2HUserShotTakenAction&, H2HEndState&)>& breakIt) {
        H2HUserShotTakenAction shot = peersShot();
        const auto endState = shot.endState.decode<H2HEndState>();
        // Emptied so that breakIt can choose: it either edits the decoded state, which is then
        // encoded again, or writes raw text into the shot, which is then left as it stands.
        shot.endState = {};
        breakIt(shot, *endState);
        if (!shot.endState) shot.endState = *endState;
        ASSERT_TRUE(peer->act(shot));
        waitSeconds("the turn ends", 10, [] { return !isTurnOpen(); });
    }
    // Speaks for the peer with the index of his current shot, then gives the client two seconds to
    // take the message in.
    void sendControls(std::shared_ptr<PlayerControls> controls) {
        MatchPlayerStateUpdateMessage message;
        message.matchId = peer->info.id;
        message.update.userId = peer->id();
        message.update.setUpdatedState(
            H2HPlayerStateUpdate{SyncH2HPoolPlayer::otherPlayer()->shotIndex(), {}, {}, std::move(controls)});
        peer->send("match", message);
        headless.run(2);
    }

    using H2HTableTest::cutFor20Seconds, H2HTableTest::driver, H2HTableTest::headless, H2HTableTest::isTurnOpen,
        H2HTableTest::peer, H2HTableTest::peersShot, H2HTableTest::pictureAfter, H2HTableTest::reload,
        H2HTableTest::sees, H2HTableTest::server, H2HTableTest::shoot, H2HTableTest::table, H2HTableTest::waitAndPress,
        H2HTableTest::waitForFirstScreen, H2HTableTest::waitSeconds, H2HTableTest::waitToSee, H2HTableTest::waitUntil;
};

TEST_F(OnlineMatch, IsPlayedAgainstAComputerFromTheJoinToTheTours) {
    boot();
    const std::int64_t before = coins();
    playComputer();
    playToResults();
    // Either side may win here. The client's own view of the winner is held against the session's
    // verdict, the coins and the fanfare.
    expectSettled(before, RuzuDuzuPlayer::mainPlayer()->isWinner);
    expectNoComplaint();
    leaveResults();
    EXPECT_EQ(server.count<StopChatChannelSubscriptionCommand>(), 1);
    EXPECT_TRUE(findView(TemplatePaths::TourSelectionScreen));
    EXPECT_FALSE(findFirst<PhysicsManager>()) << "the table's scenes have gone";
}

TEST_F(OnlineMatch, DoesntWaitForAPictureThatNeverEnds) {
    boot();
    // The picture's address leads to the test server's radio stream. playPeer returns only when a
    // turn has begun or the results show, so an endless download would keep it from returning in
    // time.
    playPeer([](User& rival) { rival.profilePicURL = TestServer::url + std::string("/radio.mp3"); });
    EXPECT_TRUE(isTurnOpen());
}

TEST_F(OnlineMatch, WhoSkipsTheFlightHasAClearTable) {
    boot();
    enterWithPeer(TourType::eightball, 1);
    // The touch must fall into the running flight; a tap before it is live would skip nothing.
    waitSeconds("the flight begins", 30, [] {
        const auto* const flight = findFirst<FlybyCameraSequence>();
        return flight && flight->isLive;
    });
    gameInput().touch(1, Screen::size() / 2);
    headless.run(0.1f);
    gameInput().releaseTouch(1);
    waitForTurn();
    // Two seconds into the turn the announcement of who breaks must have left the table.
    headless.run(2);
    EXPECT_FALSE(sees("breaks first"));
}

TEST_F(OnlineMatch, DoesntWaitForTheModelOfTheOpponentsCue) {
    boot("veteran");
    // Paused before the match begins, so the model of the host's cue can't arrive while the table
    // loads.
    AssetManager::instance()->pauseAllDownloads();
    playPeer([](User& host) {
        // A copy of cue_1 is entered under the id cue_17 and selected, which leaves the host's
        // entry for cue_1 unchanged.
        const auto cue = std::make_shared<InventoryCue>(*host.inventory->cues.at("cue_1"));
        cue->cueId = host.inventory->selectedBag().selectedCueId = "cue_17";
        host.inventory->cues.set(cue->cueId, cue);
    });
    EXPECT_TRUE(isTurnOpen());
}

TEST_F(OnlineMatch, ShowsThePointsThatTheServerCountsForTheChallenge) {
    boot("veteran");
    // Asks the server anew at each call. If it has 40 points before the match and 65 after, the
    // table must show 25.
    const auto points = [&] { return server.user(player.id).h2hChallenges->activeEntry->points; };
    const int before = points();
    playComputer();
    playToResults();
    EXPECT_EQ(table().gameManager()->challengePoints().multiplied, points() - before);
}

TEST_F(OnlineMatch, OfNineBallIsPlayedToItsResults) {
    boot("veteran");
    playComputer(TourType::nineball);
    // Nine numbered balls and the cue ball.
    EXPECT_EQ(table().poolBalls.size(), 10u);
    playToResults();
    EXPECT_EQ(driver().getMatchSession()->didLocalUserWinMatch(), RuzuDuzuPlayer::mainPlayer()->isWinner);
    expectNoComplaint();
}

TEST_F(OnlineMatch, OfNineBallReportsHowManyBallsWereLeft) {
    boot("veteran");
    playComputer(TourType::nineball);
    // Adds up the local player's shots only. Play goes on until the sum is above zero, so that the
    // reported number differs from that of a match in which nothing was potted.
    const auto sunk = [&] {
        int balls = 0;
        for (const auto& [input, shot] : driver().getShotTakenActions())
            if (shot->userId == player.id) balls += shot->shotStats->ballsPocketed;
        return balls;
    };
    while (sunk() == 0) waitForTurn(), shoot();
    // Counted down from eight: with two balls sunk the report must say "6".
    const std::string left = std::to_string(8 - sunk());
    driver().onForfeit();
    waitForView(TemplatePaths::MatchResultsScreen);
    headless.run(13);  // until the reports leave
    EXPECT_THAT(device().analytics("mixpanel").calls(),
                testing::Contains(testing::HasSubstr(R"("BALLS_REMAINING":")" + left + '"')));
}

TEST_F(OnlineMatch, TellsHimThatHeHasLostByAllHisAbsences) {
    boot();
    playPeer();
    // Six absences of 20 seconds, with five seconds between them, add up to two minutes, though
    // none of them is long by itself.
    for (int cuts = 0; cuts < 6; ++cuts) cutFor20Seconds(), headless.run(5);
    EXPECT_TRUE(waitToSee("You were away too long", 1800));
    pictureAfter(3, "results-away");
}

TEST_F(OnlineMatch, IsLostByAForfeitThatTheServerHearsOfAfterARestart) {
    boot();
    playPeer();
    // Cut before the forfeit, so that the client has to carry it over the restart and the server
    // hears of it from the new one.
    server.cut();
    driver().onForfeit();
    headless.run(1);
    server.mend();
    reload();
    EXPECT_TRUE(waitToSee("Your last match ended without you"));
}

TEST_F(OnlineMatch, IsCalledOffWhenBothAreAwayTooLong) {
    boot();
    const std::int64_t before = coins();
    playPeer();
    // Both must be away while the server's time runs on, or the one who stayed would win instead.
    peer->cut();
    headless.pause();
    headless.run(0.5f);
    server.run(121);  // without a frame
    headless.resume();
    EXPECT_TRUE(waitToSee("Called off", 1800));
    pictureAfter(3, "results-called-off");
    // Nobody has won, so the fee that was taken at the start has to be back in full.
    EXPECT_EQ(coins(), before);
}

TEST_F(OnlineMatch, UsesUpOneCueBallAlsoAfterTheStandardOneAndAcrossARestart) {
    boot("beginner", [](User& user) { user.inventory->selectedBag().selectedCueBallId = "cueball_2"; });
    playPeer();
    // The second round runs in the same match after a restart. The quantity must be 4 in both, so
    // neither the restart nor a further shot uses up another ball.
    for (const bool restarts : {false, true}) {
        if (restarts) reload();
        playUntilTurnOf(true);
        shoot();
        waitForStillBalls();
        playUntilTurnOf(true);
        // Goes to the standard ball and back to the special one, a change that must not cost a
        // second one.
        for (const char* const id : {"cueball_1", "cueball_2"}) {
            await(service<InventoryServiceApi>().selectCueBall(currentUser(), id));
            headless.frames(5);
        }
        EXPECT_EQ(server.user(player.id).inventory->cueBalls.at("cueball_2")->quantity, 4);
        EXPECT_EQ(currentUser()->inventory->cueBalls.at("cueball_2")->quantity, 4);
    }
}

TEST_F(OnlineMatch, IsPlayedOnTheHostsTableWithItsBonuses) {
    boot("veteran");
    // Fetched ahead, so that the host's table is at hand when the match loads its scene.
    await(PoolUIUtil::downloadTableAssetIfRequired(*currentGameData()->tables.at("table_3")));
    playPeer([](User& host) { host.inventory->selectedBag().selectedTableId = "table_3"; });
    EXPECT_EQ(PoolGameSettings::instance()->tableSceneLoaderInfo.tableItem->id, "table_3");
    // Called for what it writes to the log, not for its result: the next line looks at the last
    // log entry for missing cushions.
    RailHighlighter::getBumperVisualHeight();
    EXPECT_THAT(headless.log().back().text, testing::Not(testing::HasSubstr("no cushions")));
    const TableBonusesManager::BonusState& bonuses = table().gameState()->bonusState;
    EXPECT_TRUE(bonuses.feltTableBonusActive && bonuses.pocketTableBonusActive && bonuses.bumperTableBonusActive);

    playUntilTurnOf(true);
    headless.run(2);
    // The shot below has to count as an ordinary one and not as a break.
    table().gameState()->setInBreak(false);
    const int litPocket = TableBonusesManager::getEnabledPocketIds(bonuses.lastTurn(TableBonusType::pocket)).front();
    // A line from the pocket into the table, with x halved so that it leans towards z: a pocket at
    // x 1 and z 2 gives (-0.5, 0, -2) before normalising, and one at z 0 a line straight along x.
    const Vec3 pocket = table().getPocket(litPocket)->target(), inwards = normalize(Vec3{-pocket.x / 2, 0, -pocket.z});
    // Ball 1 lies 0.15 from the pocket and the cue ball 0.35 on the same line, so 0.2 separates
    // their centres and a shot along the line is a straight pot. The scene's transforms are
    // synchronised after each move.
    for (const auto& [id, away] : {std::pair(1, 0.15f), {0, 0.35f}}) {
        table().getBallById(id)->setPosition(pocket + inwards * away);
        table().getBallById(id)->syncSceneTransform();
    }
    const std::shared_ptr<RuzuDuzuPlayer> local = RuzuDuzuPlayer::mainPlayer();
    local->aimTowardsDir(-inwards);
    headless.run(1);
    const Vec3 cueBall = table().cueBall()->position();
    local->cueStickController->playShot(
        local->cueStickController->getPlayerImpulse(-inwards, cueBall + inwards - Vec3::up() * 0.3f, 0.2f));
    waitSeconds("the ball drops", 5, [] { return table().getBallById(1)->inPocket(); });

    const auto paid = driver().getShotTakenAction({player.id, local->shotIndex(), 0})->tableBonuses.value();
    // These two stop the test instead of only marking it, because the lines that follow them would
    // otherwise use the front of an empty list or rest on an item that isn't there.
    ASSERT_FALSE(paid.empty());
    ASSERT_TRUE(paid.front().rewardedItem);
    EXPECT_TRUE(waitToSee(localized("table.bonus.pocket"), 60));
}

TEST_F(OnlineMatch, ShowsTheOpponentAimAndSendsTheOwnAim) {
    boot();
    playPeer();
    const auto cue = std::make_shared<CueControl>();
    cue->cuePivotRotation = lookRotation(Vec3{0, 0, 1});
    // The tip is put 0.035 behind the cue ball, as seen along the aim in z.
    cue->cueStickShotPoint = table().cueBall()->position() - Vec3{0, 0, 0.035f};
    sendControls(cue);
    EXPECT_LT(angle(SyncH2HPoolPlayer::otherPlayer()->cueStickController->cuePivot->forward(), Vec3{0, 0, 1}), 1);

    playUntilTurnOf(true);
    headless.run(2);
    // Clears what has come so far, so that the next reading holds only the aim that is changed
    // after it.
    peer->events();
    RuzuDuzuPlayer::mainPlayer()->aimTowardsDir({0, 0, -1});
    headless.run(1);
    // The text must be exactly one "aim": a second of turning the cue is not to flood the opponent
    // with messages.
    EXPECT_EQ(peer->events(), "aim");
    headless.run(1);
    EXPECT_EQ(peer->events(), "") << "a cue at rest costs nothing";
}

// MATCHES=50 makes it the long run, with every strength of the computer.
TEST_F(OnlineMatch, LightsTheSamePocketsAfterATurnWithoutShotAndARestart) {
    boot("veteran");
    playPeer();
    // The peer sends no shot here, so his turn is left to run out on the clock.
    waitSeconds("the peer's turn runs out", 90, [] { return driver().isLocalPlayersTurn(); });
    waitForTurn();
    // Reads the pockets lit for the last turn; the client must arrive at the same ones after it
    // has started anew.
    const auto litSince = [] { return table().gameState()->bonusState.lastTurn(TableBonusType::pocket); };
    const int before = litSince();
    restartClient();
    EXPECT_EQ(litSince(), before);
}

TEST_F(OnlineMatch, FollowsMatchWithoutGrowing) {
    const char* const wanted = std::getenv("MATCHES");
    // Enough coins for the fees of a long run, whatever its matches cost.
    boot("veteran", [](User& user) { user.globalProgress->virtualCoins = 1'000'000'000; });
    std::size_t objectsAfterFirst = 0;
    for (int match = 0; match < (wanted ? std::atoi(wanted) : 2); ++match) {
        // Goes through tours 1 to 12 and begins again: match 0 takes tour 1, match 11 takes tour
        // 12 and match 12 takes tour 1. Without MATCHES there are two matches, each cut short by a
        // forfeit.
        playComputer(TourType::eightball, 1 + match % 12);
        if (!wanted) driver().onForfeit();
        playToResults();
        leaveResults();
        headless.run(3);  // the table behind the menus comes back
        const std::size_t objects = findAll<Transform>(true).size();
        if (match == 0) objectsAfterFirst = objects;
        // Compared with the first match and not with the one before, so that a growth of one
        // object a match is found too, once it has added up to more than 20.
        EXPECT_LE(objects, objectsAfterFirst + 20);
        if (!wanted) continue;
        std::size_t logged = 0;
        // The test's log and the server's database grow in the same process, so their shares are
        // printed beside the total and not mistaken for the client's. These numbers are only
        // shown, not checked.
        for (const Headless::Line& line : headless.log()) logged += sizeof line + line.text.capacity();
        std::printf("match %d: %zu objects, %zu kB, of which the server's database has %lld and the test's log %zu\n",
                    match + 1, objects, mallinfo2().uordblks / 1024, sqlite3_memory_used() / 1024, logged / 1024);
    }
    expectNoComplaint();
}

// ---- misfortunes ----

enum class Turn { own, peers };
// Seen from the local player. After goesOn the test itself ends the match by letting the peer
// forfeit, so that case is settled as won.
enum class End { goesOn, won, lost };

// One case of the suite: the test brings the match to the named turn, calls strikes once and then
// checks for the given end. The name becomes part of the test's name, so it must be unique in its
// list and made of letters, digits or underscores.
struct Misfortune {
    const char* name;
    Turn during;
    std::function<void(OnlineMatch&)> strikes;
    End end = End::goesOn;
    // GoogleTest finds this by its name and prints the case by its title instead of its bytes.
    friend void PrintTo(const Misfortune& misfortune, std::ostream* out) { *out << misfortune.name; }
};

// A coordinate far beyond the table, for reports with impossible numbers.
const Fix64 huge = Fix64(2'000'000'000);

// An entry may leave the match in either player's turn, since the test plays on from whatever it
// finds. What it changes in the rules for its own purpose it has to put back.
const Misfortune misfortunes[] = {
    {"CutWhileAiming", Turn::own,
     [](OnlineMatch& m) {
         const auto counts = m.ownShotCounts();
         m.cutFor20Seconds();
         // After the outage the cue is released only when the client is back in the match.
         m.waitForCue();
         m.shoot();
         m.waitSeconds("the shot counts", 40, counts);
     }},
    {"CutForAMomentAsHePullsTheCue", Turn::own,
     [](OnlineMatch& m) {
         const auto counts = m.ownShotCounts();
         m.server.cut();
         // The outage is over before the cue is pulled. The shot must start at once, without the
         // notice about reconnecting, and reach the server within five seconds instead of the 40
         // allowed after a long one.
         m.headless.run(0.2f);
         m.server.mend();
         m.pullCue();
         EXPECT_TRUE(m.driver().isShotInPlay());
         EXPECT_FALSE(m.sees("Reconnecting"));
         m.waitSeconds("the shot counts", 5, counts);
     }},
    {"CutInTheLastSecondsOfTheOwnClock", Turn::own,
     [](OnlineMatch& m) {
         m.waitForLastSeconds();
         m.server.cut(TestServer::Cut::silent);
         m.headless.run(9);  // it has been noticed
         // Read when the outage has been noticed. From then on the clock has to stand still, so 4
         // seconds are still 4 after nine more.
         const int held = m.secondsOnClock();
         m.headless.run(9);
         EXPECT_EQ(m.secondsOnClock(), held);
         EXPECT_FALSE(RuzuDuzuPlayer::mainPlayer()->canControlCueStick());
         // The text is a prefix and fits any time from 1:40 to 1:49.
         EXPECT_TRUE(m.sees("You lose in 1:4"));
         m.server.mend();
         // The turn has outlived its old end, and both sides must now count down to the new one.
         m.expectSameClocks();
         const auto counts = m.ownShotCounts();
         m.shoot();
         m.waitSeconds("the shot counts", 5, counts);
     }},
    {"AwayFromTheGameInTheLastSecondsOfTheOwnClock", Turn::own,
     [](OnlineMatch& m) {
         m.waitForLastSeconds();
         m.headless.pause();
         m.headless.run(0.5f);
         // A minute is far more than the ten seconds left, so the turn can still be his only if
         // the server has held his clock while he was away.
         m.server.run(60);  // without a frame
         m.headless.resume();
         m.expectSameClocks();
     }},
    {"CutUntilTheClientGivesUp", Turn::own,
     [](OnlineMatch& m) {
         m.server.cut();
         ASSERT_TRUE(m.waitToSee("No connection", 2400));
         // Fits 1:20 to 1:29. The countdown to the loss has to stay on view after the client has
         // given up.
         EXPECT_TRUE(m.waitToSee("You lose in 1:2", 120));
         m.pictureAfter(1, "match-no-connection");
         m.server.mend();
         // The client ends itself here; the first screen then has to come up again before the test
         // can play on.
         m.waitUntil("the client has ended", FlowManager::instanceInvalid);
         m.waitForFirstScreen();
     }},
    {"CutAsHeCallsAPocket", Turn::own,
     [](OnlineMatch& m) {
         SyncH2HRuzuDuzuGameState& state = *m.table().gameState();
         const auto player = std::dynamic_pointer_cast<AightRuzuDuzuPlayer>(RuzuDuzuPlayer::mainPlayer());
         // Sets the table up by hand so that a call is due: the rules demand it for the black, and
         // the player is on the black with the cue ball on the table.
         state.rules.call8Ball = player->isBlack = true;
         state.cueBallInHand = false;
         PoolCameraManager::instance()->setCamMode(CamMode::ThreeD);
         // Started but not awaited, because it is completed by the taps below.
         m.driver().callShot().done();
         ASSERT_TRUE(m.waitToSee("a pocket to call it", 60));
         auto tapPocket = [tap = PointerEvent()]() mutable { findAll<CallPocketController>().front()->onClicked(tap); };
         m.server.cut();
         ASSERT_TRUE(m.waitToSee("Reconnecting"));
         // The first tap falls into the outage and must have no effect.
         tapPocket();
         m.headless.run(1);
         EXPECT_FALSE(m.sees("Pocket called")) << "his controls rest";
         m.server.mend();
         m.waitForCue();
         tapPocket();
         // The second tap is made with a good line that goes right after it; the call must still
         // be shown to the player.
         m.server.cut();
         EXPECT_TRUE(m.waitToSee("Pocket called", 120));
         m.server.mend();
         m.waitForCue();
         // Put back, so that the rest of the match is played without a call.
         state.rules.call8Ball = player->isBlack = false;
     }},
    {"CutWhileTheBallsRoll", Turn::own,
     [](OnlineMatch& m) {
         const auto counts = m.ownShotCounts();
         m.shoot();
         // The shot has been let go when the line goes, so it may have to be delivered after the
         // outage.
         m.cutFor20Seconds();
         m.waitSeconds("the shot counts", 40, counts);
     }},
    {"CutInTheOpponentsTurn", Turn::peers,
     [](OnlineMatch& m) {
         // Worked out while the client is still connected. Only the client's line is cut
         // afterwards, so the server takes the peer's shot and has to hand it on later.
         const H2HUserShotTakenAction shot = m.peersShot();
         m.server.cut();
         m.headless.run(1);
         EXPECT_TRUE(m.peer->act(shot));
         m.cutFor20Seconds();
         m.waitSeconds("the shot comes", 40, [&] { return m.driver().isShotInPlay(); });
         m.waitForStillBalls();
         // The late replay must end with exactly the balls that the peer has reported.
         m.expectTable(shot.endState);
     }},
    {"Delay", Turn::own, [](OnlineMatch& m) { m.server.delay(Duration::fromSeconds(0.3)); }},
    {"RestartInTheOwnTurn", Turn::own, &OnlineMatch::restartClient},
    {"RestartInTheOpponentsTurn", Turn::peers, &OnlineMatch::restartClient},
    {"RestartAfterAMissWithoutConnection", Turn::own, &OnlineMatch::missWithoutConnectionAndRestart},
    {"TheOwnClockRunsOut", Turn::own,
     [](OnlineMatch& m) {
         m.waitSeconds("the turn passes", 70, [&] { return !m.driver().isLocalPlayersTurn(); });
         // Letting the time pass hands the opponent the cue ball; the next case checks the same
         // the other way round.
         EXPECT_TRUE(m.table().gameState()->cueBallInHand);
     }},
    {"TheOpponentsClockRunsOut", Turn::peers,
     [](OnlineMatch& m) {
         m.waitSeconds("the turn passes", 90, [&] { return m.driver().isLocalPlayersTurn(); });
         EXPECT_TRUE(m.table().gameState()->cueBallInHand);
     }},
    {"Forfeit", Turn::peers, [](OnlineMatch& m) { m.driver().onForfeit(); }, End::lost},
    {"ForfeitWhileTheOpponentsBallsRoll", Turn::peers,
     [](OnlineMatch& m) {
         EXPECT_TRUE(m.peer->act(m.peersShot()));
         m.headless.run(1);
         // The server's answer is now half a second late, so the client has to close the game by
         // itself.
         m.server.delay(Duration::fromSeconds(0.5));
         m.driver().onForfeit();
         // Looks every tenth of a second for 0.8 seconds, which spans the delay: neither the
         // rolling balls nor the late answer may open the game again.
         for (int tenths = 0; tenths < 8; ++tenths) {
             m.headless.run(0.1f);
             EXPECT_TRUE(m.table().isGameOver());
         }
     },
     End::lost},
    {"TheOpponentForfeitsWhileTheBallsRoll", Turn::own,
     [](OnlineMatch& m) {
         m.shoot();
         // Sent while the local shot is under way, so the win comes in before the table is at
         // rest.
         m.peer->act(m.peer->action<UserForfeitMatchAction>());
     },
     End::won},
    {"TheOpponentIsGoneForGood", Turn::peers,
     [](OnlineMatch& m) {
         m.peer->cut();
         m.headless.run(100);
     },
     End::won},
    {"TheOpponentIsBackAfterTheOwnShot", Turn::own,
     [](OnlineMatch& m) {
         m.peer->cut();
         m.shoot();
         // The peer is well into his absence when he returns, with 1:40 to 1:49 left to him.
         ASSERT_TRUE(m.waitToSee("you win in 1:4", 1200));
         m.peer->resume();
         // Asked in each of 40 steps, because a notice that flashes up for a moment would escape a
         // single look at the end.
         for (int tenths = 0; tenths < 40; ++tenths) {
             m.headless.run(0.1f);
             EXPECT_FALSE(m.sees("Reconnecting")) << "his own line is fine";
         }
     }},
    {"TheOpponentMissesANewCueBall", Turn::own,
     [](OnlineMatch& m) {
         m.peer->cut();
         m.waitToSee("you win in", 30);
         // The ball is changed while the peer can't hear of it, so he has to be told after he is
         // back.
         service<InventoryServiceApi>().selectCueBall(currentUser(), "cueball_2").done();
         m.headless.run(1);
         m.peer->resume();
         m.waitSeconds("he is told the ball", 5, [&] {
             m.peer->events();
             const auto* const update =
                 m.peer->last<MatchPlayerStateUpdatedEvent>().update.getUpdatedState<H2HPlayerStateUpdate>();
             // The cast gives null for any other kind of controls, and the wait then goes on to
             // the next poll.
             const auto* const change = dynamic_cast<const CueBallChangedUpdates*>(update->playerControls.get());
             return change && change->inventoryCueBall->cueBallId == "cueball_2";
         });
     }},
    {"TheOpponentGoesWhileHisBallsRoll", Turn::peers,
     [](OnlineMatch& m) {
         H2HUserShotTakenAction shot = m.peersShot();
         // Whatever the simulation gave, the verdict leaves the turn with the peer, so the match
         // waits for the one who goes.
         shot.result = H2HShotResult::CONTINUE_TURN;
         EXPECT_TRUE(m.peer->act(shot));
         m.headless.run(1);
         m.peer->cut();
         m.waitForStillBalls();
         m.headless.run(5);
         EXPECT_TRUE(m.sees("you win in 1:5"));
         // The notice showed at most 1:59, so 120 seconds outlast it.
         m.headless.run(120);
     },
     End::won},
    {"RestartWhileTheOpponentIsAway", Turn::peers,
     [](OnlineMatch& m) {
         m.peer->cut();
         m.reload();
         // The new client hasn't seen the peer leave and has to learn of the countdown from the
         // server.
         ASSERT_TRUE(m.waitToSee("you win in 1:", 1200));
         m.waitAndPress("Pause");
         ASSERT_TRUE(m.waitToSee("The clock runs on"));
         m.waitAndPress("Resume");
         // Back in time, so the match goes on after the restart.
         m.peer->resume();
     }},
    {"ShortLists", Turn::peers,
     [](OnlineMatch& m) {
         auto placed = m.peer->action<H2HCueBallPlacedAction>(SyncH2HPoolPlayer::otherPlayer()->shotIndex());
         // A fresh end state, with nothing filled in, goes out for the placing of the cue ball.
         placed.endState = H2HEndState();
         EXPECT_TRUE(m.peer->act(placed));
         m.relayBroken([](H2HUserShotTakenAction& shot, H2HEndState& end) {
             shot.shotData->ballsMechStateBeforeShot.resize(3);
             // With no settle time the reported table replaces the shot, so the client has to cope
             // with the empty lists themselves.
             shot.shotSettleTime = 0;
             end.ballsState.clear();
             end.players.clear();
         });
     }},
    {"WildNumbers", Turn::peers,
     [](OnlineMatch& m) {
         const auto cue = std::make_shared<ForceCueControl>();
         // Finite as a float, but far outside what a cue or its slider can show.
         cue->cueSliderAngle = cue->cueUISliderValue = cue->cueStickShotPoint.x = 1e30f;
         m.sendControls(cue);
         const auto ball = std::make_shared<SelectCueBallPosition>();
         ball->position.x = huge;
         m.sendControls(ball);
         m.relayBroken([](H2HUserShotTakenAction& shot, H2HEndState& end) {
             shot.shotData->fImpulse.impulse.x = huge;
             end.ballsState[2].position.z = huge;
             // Neither pocket 99 nor the balls -5 and 700 exist, so they can't be used as an index
             // or looked up with success.
             end.ballsState[3].pocketId = 99;
             end.gameState->pocketedBallIds = {-5, 700};
         });
     }},
    {"AnUnreadableTableAndAFalseVerdict", Turn::peers,
     [](OnlineMatch& m) {
         m.relayBroken([](H2HUserShotTakenAction& shot, H2HEndState&) {
             shot.shotData->ballsMechStateBeforeShot[1].position.x = huge;
             // Proper JSON whose gameState is a number and not an object. As the shot now has an
             // end state, relayBroken sends this text unchanged.
             shot.endState.text = R"({"type":"H2HEndState","gameState":7})";
             shot.result = H2HShotResult::END_TURN;
         });
     }},
};

// Reports that would end the match for one player alone.
const Misfortune lies[] = {
    {"AnEndState", Turn::peers,
     [](OnlineMatch& m) {
         m.relayBroken([](H2HUserShotTakenAction& shot, H2HEndState& end) {
             shot.result = H2HShotResult::END_TURN;
             shot.shotSettleTime = 0;  // so that his table replaces the shot
             // Declares the game complete and slips in rules and a tutorial flag that the match
             // doesn't have.
             end.gameState->gameIsComplete = end.gameState->isInTutorial = end.gameState->rules.callAllShots = true;
             end.gameState->bonusState.disableBonuses();
         });
         m.waitSeconds("the own turn", 20, [&] { return m.isTurnOpen() && m.driver().isLocalPlayersTurn(); });
         // A restart builds the table from what the server has kept, so the false rules would show
         // here if they had been taken over.
         m.restartClient();
         EXPECT_FALSE(m.table().gameState()->rules.callAllShots || m.table().gameState()->isInTutorial);
         EXPECT_TRUE(m.table().gameState()->bonusState.isEnabled);
     }},
    {"ABreakWithBallsDown", Turn::peers,
     [](OnlineMatch& m) {
         m.relayBroken([](H2HUserShotTakenAction& shot, H2HEndState& end) {
             shot.result = H2HShotResult::END_TURN;
             // The state claims that the break is still to come although balls 1 and 2 are in
             // pocket 0.
             end.gameState->setInBreak(true);
             for (const int ball : {1, 2}) end.ballsState[ball].pocketId = 0;
         });
         m.reload();
         m.waitSeconds("the own turn", 30, [&] { return m.isTurnOpen() && m.driver().isLocalPlayersTurn(); });
         EXPECT_FALSE(m.table().gameState()->inBreak());
     }},
    {"APottedBlack", Turn::peers,
     [](OnlineMatch& m) {
         Vec3 pocket = m.table().getPocket(0)->target();
         // Raised to the height of the cue ball's centre, so that positions taken from it lie on
         // the playing level.
         pocket.y = m.table().cueBall()->position().y;
         const Vec3 way = normalize(Vec3{pocket.x / 2, 0, pocket.z});
         auto& state = dynamic_cast<AightRuzuDuzuGameState&>(*m.table().gameState());
         // Makes the client believe that the peer is on the black, so that its own replay of the
         // pot would look like the end of the game.
         AightRuzuDuzuPlayer::otherPlayer()->isBlack = state.playersHasBallType = true;
         m.relayBroken([&](H2HUserShotTakenAction& shot, H2HEndState&) {
             auto& balls = shot.shotData->ballsMechStateBeforeShot;
             // The cue ball starts 0.35 from the pocket with the black 0.08 ahead of it, which
             // leaves the black 0.27 to go on a straight line.
             const Vec3 cueBall = pocket - way * 0.35f;
             balls[0].position = FVector3::from(cueBall);
             std::ranges::find(balls, 8, &BallMechanicalData::id)->position = FVector3::from(cueBall + way * 0.08f);
             // The push acts on the back of the cue ball, one radius behind its centre. An impulse
             // of twice the mass gives it a speed of 2.
             shot.shotData->fImpulse = {FVector3::from(cueBall - way * m.table().cueBall()->radius),
                                        FVector3::from(way * (2 * PhysicsManager::cueBallMass())),
                                        {}};
             // The verdict says that the match goes on, while the balls tell of a potted black.
             shot.result = H2HShotResult::END_TURN;
         });
         m.waitSeconds("the own turn", 20, [&] { return m.isTurnOpen() && m.driver().isLocalPlayersTurn(); });
         // The match has gone on, so the black must be back on the table.
         EXPECT_FALSE(m.table().getBallById(8)->inPocket());
         AightRuzuDuzuPlayer::otherPlayer()->isBlack = state.playersHasBallType = false;
     }},
};

class Misfortunes : public OnlineMatch, public testing::WithParamInterface<Misfortune> {};

// The peer's break comes first; then the named turn is reached and the misfortune strikes. A match
// that goes on has to prove that shots still travel both ways before it is ended, while the others
// go straight to their results.
TEST_P(Misfortunes, EndInAMatchThatGoesOnOrInAnHonestResult) {
    const Misfortune& misfortune = GetParam();
    boot();
    const std::int64_t before = coins();
    playPeer();
    shoot();
    playUntilTurnOf(misfortune.during == Turn::own);

    misfortune.strikes(*this);
    // If the match goes on, a fanfare heard during the strike was false and is skipped. If the
    // strike ends the match, its fanfare may already have sounded, so counting begins at zero.
    soundsBefore = misfortune.end == End::goesOn ? std::ssize(gameAudio().played()) : 0;

    if (misfortune.end == End::goesOn) {
        playUntilTurnOf(true);
        // Taken before the shot, while the index is still that of this turn.
        const auto counts = ownShotCounts();
        shoot();
        waitSeconds("the own shot counts", 10, counts);
        playUntilTurnOf(false);
        const H2HUserShotTakenAction shot = peersShot();
        ASSERT_TRUE(peer->act(shot));
        waitSeconds("the peer's shot is replayed", 5, [] { return driver().isShotInPlay(); });
        waitForStillBalls();
        // Shows that client and peer still agree on each ball after what has happened.
        expectTable(shot.endState);
        // The peer gives up so that the outcome is known: the local player must be paid as the
        // winner.
        peer->act(peer->action<UserForfeitMatchAction>());
    }
    waitSeconds("the results", 60, showsResults);
    expectSettled(before, misfortune.end != End::lost);
}

INSTANTIATE_TEST_SUITE_P(OnlineMatch, Misfortunes, testing::ValuesIn(misfortunes),
                         [](const auto& each) { return each.param.name; });
// The same test runs over the second list; the prefix keeps its names apart from those of the
// first.
INSTANTIATE_TEST_SUITE_P(Lies, Misfortunes, testing::ValuesIn(lies), [](const auto& each) { return each.param.name; });

}  // namespace
