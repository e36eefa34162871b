// A match of eight-ball on a table without cues and cameras: who is told what, and when.
#include "engine/base/Random.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/table/ai/CalcQuery.h"
#include "game/table/driver/ITavrixDriver.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/driver/RailHighlighter.h"
#include "game/table/modes/AdapterUtils.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameManager.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "tests/game/table/physics/TableTest.h"
#include "tests/game/table/rules/ToldShot.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Player = std::shared_ptr<RuzuDuzuPlayer>;
using Calls = std::vector<std::string>;

// Runs matches of eight-ball through their manager and checks who is told what, and in which
// order. Driver and engine append to one list of calls, so a single comparison covers the order
// across both. Some tests raise the events of the table from a shot written as text; the last one
// strikes the cue ball on the simulated table and compares the playback with the simulation. The
// constructor of the fixture prepares table, balls and engine, startMatch builds a match on them,
// and tests that start another one call OnDisable in between.
class TestDriver : public GameModeBaseDriver, public ITavrixDriver {
public:
    Calls calls;

    void gameIsOver() override { calls.push_back("game over"); }
    void onBeginTurn(const Timer&) override { calls.push_back("turn begins"); }
    void onStartShot(const Player&) override { calls.push_back("shot starts"); }
    void onEndShot(const Player&, const MessageInfo* message, const Timer&) override {
        // A missing message is written as empty text, so a null message and an empty one look the
        // same in the list.
        calls.push_back("shot ends: " + (message ? message->message : ""));
    }
    void onBallSunk(PoolBall& ball, const Player&) override { calls.push_back("sunk " + std::to_string(ball.id)); }
};

class TestEngine : public PoolEngineManager {
public:
    // Not owned. It has to be set before a match runs, because each callback that records
    // something writes through it without a check.
    TestDriver* driver = nullptr;

    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig>) override {
        // Finishes at once with null, since startMatch builds the manager itself.
        co_return nullptr;
    }
    void onStartingNextShotTimer(const Player&, bool) override { driver->calls.push_back("the table is made ready"); }
    void onEndShot(const Player&) override { driver->calls.push_back("the table rests"); }
    void onEndTime(const std::shared_ptr<GameTimer>&, const Player&) override { driver->calls.push_back("time is up"); }
};

class MatchTest : public TableTest {
protected:
    MatchTest() {
        Object& services = *createObject("Services");
        services.addComponent<LocManager>();
        services.addComponent<GameModeManager>();
        driver = &services.addComponent<TestDriver>();
        engine = &services.addComponent<TestEngine>();
        engine->driver = driver;
        // The engine works on the table and the balls of the fixture, so events raised on the
        // table concern the same balls that the engine knows.
        engine->physicsManager = table;
        std::vector<Vec3> places;
        // Sixteen balls lie in a row along the middle, 0.1 apart: ball 0 at -0.8, ball 8 at 0 and
        // ball 15 at 0.7.
        for (int i = 0; i < 16; ++i) places.push_back(onCloth(-0.8f + 0.1f * static_cast<float>(i), 0));
        putBalls(places);
        engine->poolBalls = balls;
    }

    AightRuzuDuzuGameManager& startMatch() {
        // The new manager is made before the assignment lets go of the former one, so for a moment
        // both exist. That is why a loop over several matches disables each one at its end.
        manager = makeOwner<AightRuzuDuzuGameManager>();
        manager->gameLogic = std::make_shared<AightRuzuDuzuGameLogic>();
        manager->initialize(*table, nullptr, *engine);
        // The list of players is shared by the whole process and is replaced here, before the
        // turns are set up for it.
        RuzuDuzuPlayer::players() = {std::make_shared<AightRuzuDuzuPlayer>(0),
                                     std::make_shared<AightRuzuDuzuPlayer>(1)};
        manager->attachEventListeners();
        manager->initTurns(0);
        return *manager;
    }
    std::shared_ptr<GameTimer> timer(int seconds) {
        // Start and end both count from the present, so a timer made early has already lost time
        // when its shot begins.
        return std::make_shared<GameTimer>(TimeUtil::now(), TimeUtil::now() + Duration::fromSeconds(seconds));
    }
    // As the physics tells it while a shot is played back.
    void play(const std::string& shot) {
        // Read once, so that the start and the end of the shot name the same player even if a
        // listener changes the turn in between.
        const Player player = RuzuDuzuPlayer::currentPlayer();
        table->OnStartShot.raise(player);
        // The sign tells what the second number means: a ball after '-', a rail after '|', a
        // pocket after '>'. In "0-1 3>2" the cue ball touches ball 1, then ball 3 drops into
        // pocket 2. These are events only; no ball moves.
        for (const ToldEvent& event : tell(shot)) {
            BallListener& ball = *balls[event.ball]->listener;
            if (event.kind == '-') table->OnBallHitBall.raise(ball, *balls[event.other]->listener, {});
            if (event.kind == '|') table->OnBallHitRail.raise(ball, event.other);
            if (event.kind == '>') table->OnBallHitPocket.raise(ball, *table->pocketListeners[event.other]);
            if (event.kind == '^') table->onBallJumpOutOfTable.raise(ball);
        }
        table->OnEndShot.raise(player);
    }
    void scatterBalls(Random& random) {
        std::vector<Vec3> places;
        // Each ball has its own column, 0.22 from the next, from -0.9 to 0.86. However the random
        // depths fall, no two balls start in the same spot.
        for (int i = 0; i < 9; ++i)
            places.push_back(onCloth(-0.9f + 0.22f * static_cast<float>(i), random.range(-0.45f, 0.45f)));
        // Without the swap the cue ball would start in the leftmost column in every trial.
        std::swap(places[0], places[random.range(0, 9)]);
        putBalls(places);
        // The engine holds its own list, which has to be renewed whenever the balls are put anew.
        engine->poolBalls = balls;
    }
    // The main player shoots roughly at some ball.
    std::shared_ptr<const ShotSimResults> playAtRandom(Random& random) {
        const Player shooter = RuzuDuzuPlayer::mainPlayer();
        const Vec3 aim = balls[random.range(1, 8)]->position();
        // The aim may miss the middle of the ball by up to 0.03 to either side, which gives thin
        // cuts as well as full hits.
        const FImpulse impulse = strike(aim.x, aim.z + random.range(-0.03f, 0.03f), random.range(0.3f, 0.9f));
        // The simulation gets a clone of the shooter, and below also clones of the opponent and
        // the state. Sharing the live objects would let it change them before the playback does,
        // and the comparison of both would prove nothing.
        const auto simConfig = makeOwner<SimConfig>(shooter->clone(), balls, impulse, nullptr, true);
        simConfig->actualShotPlayer = shooter;
        simConfig->allPlayers = {simConfig->shotPlayer, RuzuDuzuPlayer::players()[1]->clone()};
        simConfig->gameStateBeforeShot = manager->getClonedCurrentGameState();
        const auto running = table->startShotSimulation(simConfig);
        EXPECT_TRUE(table->playShotSimulation(simConfig));
        EXPECT_TRUE(runUntilTheBallsRest());
        // The result is read after the playback has come to rest; by then the live match has been
        // judged too.
        return running.toPromise().value();
    }
    // Empties the list while handing it out, so each check sees just what came since the last one.
    // A bare call throws away what doesn't matter.
    Calls calls() { return std::exchange(driver->calls, {}); }

    TestDriver* driver;
    TestEngine* engine;
    std::shared_ptr<AightRuzuDuzuGameManager> manager;
};

}  // namespace

TEST_F(MatchTest, AShotLeadsToTheNextTurn) {
    AightRuzuDuzuGameManager& match = startMatch();
    std::vector<bool> control;
    match.OnEnableControl.add(match, [&](bool isHere) { control.push_back(isHere); });
    match.playNextShot(timer(30));
    EXPECT_THAT(calls(), ElementsAre("the table is made ready", "turn begins"));
    EXPECT_TRUE(match.isTimerRunning());

    // Nothing falls, but four different balls reach a cushion. That is enough for a proper break,
    // so the turn passes and no new rack is needed.
    play("0-1 1|0 2|1 3|2 4|3");
    EXPECT_THAT(calls(), ElementsAre("shot starts", "the table rests", "shot ends: No legal pot."));
    EXPECT_FALSE(match.isTimerRunning());
    EXPECT_TRUE(match.isNextShotBy(*RuzuDuzuPlayer::players()[1]));

    // The end of the shot has settled who is next; the turn itself is changed here, before the
    // next shot begins.
    match.changeTurnsifRequired();
    match.playNextShot(timer(30));
    EXPECT_THAT(calls(), ElementsAre("the table is made ready", "turn begins"));
    EXPECT_THAT(control, ElementsAre(true, false)) << "the opponent isn't at this device";

    // The opponent is at the table and pots the 9, a stripe. The message speaks to the player at
    // this device, who is therefore told that he has the solids.
    play("0-9 9>2");
    EXPECT_THAT(calls(), ElementsAre("shot starts", "sunk 9", "the table rests", "shot ends: You are solids: 1 to 7, then the 8."));
    // The pot of the 9 keeps the opponent at the table, so the shot follows without a change of
    // turns. His stripes aren't cleared yet, and the 8 costs him the game.
    play("0-8 8>2");
    EXPECT_THAT(calls(), ElementsAre("shot starts", "sunk 8", "the table rests",
                                     "shot ends: Your opponent potted the 8-ball.", "game over"));
    EXPECT_EQ(RuzuDuzuPlayer::GetWinner(), RuzuDuzuPlayer::mainPlayer());
}

TEST_F(MatchTest, InAHotSeatBothPlayersAreHere) {
    RuzuDuzuGameLogic::setPlayMode(PlayMode::HotSeat);
    AightRuzuDuzuGameManager& match = startMatch();
    bool isHere = false;
    match.OnEnableControl.add(match, [&](bool value) { isHere = value; });
    // Hands the turn to player 1, for whom control would stay off if he weren't at this device.
    RuzuDuzuPlayer::ChangeTurn();
    match.playNextShot(timer(30));
    EXPECT_TRUE(isHere);
    EXPECT_TRUE(isAtThisDevice(*RuzuDuzuPlayer::players()[1]));
}

TEST_F(MatchTest, TimeRunsOutOneFrameAfterItsEndWasShown) {
    AightRuzuDuzuGameManager& match = startMatch();
    match.playNextShot(timer(2));
    calls();
    headless.run(1);
    match.update(0);
    // The elapsed time is a share of the whole, not seconds: 1 of 2 seconds gives 0.5.
    EXPECT_NEAR(match.elapsedTime(), 0.5f, 0.02f);
    headless.run(1.1f);
    // This update sees the share reach 1 but stays silent. The next one reports the end, and the
    // one after it must not report it again.
    match.update(0);
    EXPECT_GE(match.elapsedTime(), 1);
    EXPECT_THAT(calls(), IsEmpty());
    match.update(0);
    match.update(0);
    EXPECT_THAT(calls(), ElementsAre("time is up"));
    // Running out of time counts like a foul: the opponent gets the turn and may place the cue
    // ball.
    EXPECT_TRUE(match.syncH2HGameState()->cueBallInHand);
    EXPECT_TRUE(match.isNextShotBy(*RuzuDuzuPlayer::players()[1]));
}

TEST_F(MatchTest, AThinkingComputerDecidesWhetherItsTimeRunsOut) {
    enum End { timeRunsOut, shot, cancelled };
    for (const End end : {timeRunsOut, shot, cancelled}) {
        AightRuzuDuzuGameManager& match = startMatch();
        const Player bot = RuzuDuzuPlayer::mainPlayer();
        bot->botConfig = std::make_shared<MatchBotConfig>();
        match.playNextShot(timer(1));
        // The timer of the player exists only once playNextShot has handed it over, so the search
        // is attached afterwards.
        const auto search = bot->timer->calcQuery = std::make_shared<CalcQuery>(bot);
        calls();
        headless.run(1.1f);
        // Two updates past the end suffice for a player without a search. Five of them show that a
        // running search holds the end back.
        for (int i = 0; i < 5; ++i) match.update(0);
        EXPECT_THAT(calls(), IsEmpty()) << "it still thinks";
        // Has to be set before the search ends, because the end of the search is what lets the
        // clock decide.
        search->allowTimerToExpire = end == timeRunsOut;
        end == cancelled ? search->cancel() : search->dispose();
        // Gives whatever waits for the search a chance to run before the match looks at its clock
        // again.
        frames();
        match.update(0);
        EXPECT_EQ(calls(), end == timeRunsOut ? Calls{"time is up"} : Calls());
        match.OnDisable();
    }
}

TEST_F(MatchTest, TheClockStandsWhileTheDeviceSleeps) {
    AightRuzuDuzuGameManager& match = startMatch();
    match.playNextShot(timer(20));
    // A single frame of 60 seconds is three times the length of the timer. The three updates after
    // it would be enough to report the end if the gap counted.
    headless.longFrame(60);
    for (int i = 0; i < 3; ++i) match.update(0);
    EXPECT_TRUE(match.isTimerRunning());
}

TEST_F(MatchTest, TheServerEndsTheTimeOfARemoteOpponent) {
    AightRuzuDuzuGameManager& match = startMatch();
    const auto remote = timer(1);
    // With this off, reaching the end has no effect here; the time ends when callOnEndTimer is
    // called from outside.
    remote->autoEndTimer = false;
    match.playNextShot(remote);
    calls();
    headless.run(1.1f);
    for (int i = 0; i < 3; ++i) match.update(0);
    EXPECT_THAT(calls(), IsEmpty());
    match.callOnEndTimer(true);
    EXPECT_THAT(calls(), ElementsAre("time is up"));
}

TEST_F(MatchTest, AWeakBreakIsRackedAnew) {
    engine->poolEngineResources = resources().load<PoolEngineData>("table/engine");
    const auto rack = std::make_shared<GameLayout>();
    // Three balls instead of the sixteen on the table, so the number of balls alone tells whether
    // the rack was replaced.
    for (const int id : {0, 1, 8}) {
        GameLayout::MPoolBall& ball = rack->mPoolBalls.emplace_back();
        ball.id = id;
        ball.position = onCloth(0.2f * static_cast<float>(id), 0);
    }
    engine->initialGameLayout = rack;
    AightRuzuDuzuGameManager& match = startMatch();
    // The events of a told shot move nothing, so the black has to be put into its pocket by hand.
    // Only then can the new rack be seen to bring it back.
    balls[8]->setInPocketState(true, 1);
    play("0-1 8>1");
    match.changeTurnsifRequired();
    match.playNextShot(timer(30));
    EXPECT_EQ(engine->poolBalls.size(), 3u);
    EXPECT_TRUE(match.currentGameState()->inBreak());
    std::vector<RuzuDuzuGameManager::SpottedBall> spotted;
    EXPECT_FALSE(match.shouldPlaceBackAnyPocketedBall(spotted)) << "the black lies in the new rack";
}

TEST_F(MatchTest, NothingIsLeftOfTheMatchBefore) {
    startMatch();
    play("0-1 3>2");
    // Weak pointers don't keep their objects alive. They expire only if nobody else, such as a
    // listener or a static list, still holds the player or the state.
    const std::weak_ptr<RuzuDuzuPlayer> player = RuzuDuzuPlayer::mainPlayer();
    const std::weak_ptr<GameState> state = manager->currentGameState();
    manager->OnDisable();
    manager.reset();
    EXPECT_EQ(RuzuDuzuGameManager::instance(), nullptr);
    EXPECT_EQ(RuzuDuzuGameLogic::instance(), nullptr);
    EXPECT_FALSE(RuzuDuzuPlayer::initialized());
    EXPECT_TRUE(player.expired());
    EXPECT_TRUE(state.expired());

    startMatch();
    EXPECT_TRUE(manager->currentGameState()->inBreak());
    calls();
    play("0-1 3>2");
    // A pot in the break ends without a message and lets the turn go on, just as in a first match.
    EXPECT_THAT(calls(), ElementsAre("shot starts", "sunk 3", "the table rests", "shot ends: "));
}

// ---- kinds of pots ----

TEST_F(MatchTest, TellsKindsOfPotsApart) {
    using enum PocketCongratulateType;
    startMatch();
    for (const PoolTableEdge& edge : table->poolTablePhysicsBody().nonPocketTableEdges) {
        auto& rail = engine->object().addComponent<RailHighlighter>();
        rail.railId = edge.railId;
        rail.railNormal = RailHighlighter::getRailNormal(edge);
        // Each highlighter stands 0.07 off its rail along the normal.
        rail.railCenterWithOffset = RailHighlighter::getCanvasPosition(edge, 0) + rail.railNormal * 0.07f;
        engine->railHighlighters.emplace_back(&rail);
    }
    // A cushion counts if it comes before the pot and away from the pocket: rail 5 makes a bank
    // shot of ball 2, but neither rail 5 touched at pocket 3 nor rail 3 beside it does. For the
    // cue ball it has to come before its first contact, so "0-1 0|5 1-2 2>3" is a plain
    // combination. A kick followed by a combination is named a combination, yet remains a cushion
    // shot.
    const struct {
        const char* shot;  // ball 2 goes into pocket 3, which rails 2 and 3 touch
        PocketCongratulateType kind;
        bool isCushionShot;
    } pots[] = {
        {"0-2 2>3", NONE, false},          {"0-1 1-2 2>3", COMBO, false},  {"0-2 2-1 2>3", CAROM, false},
        {"0-2 2|5 2>3", BANK, true},       {"0-2 2|5@3 2>3", NONE, false}, {"0-2 2|3 2>3", NONE, false},
        {"0|5 0-2 2>3", KICK, true},       {"0|5@3 0-2 2>3", NONE, false}, {"0|5 0-1 1-2 2>3", COMBO, true},
        {"0-1 0|5 1-2 2>3", COMBO, false},
    };
    for (const auto& pot : pots) {
        SCOPED_TRACE(pot.shot);
        BallCollisionEventRecorder log;
        for (const ToldEvent& event : tell(pot.shot)) {
            using Log = BallCollisionEventRecorder;
            // A negative number means that the shot names no pocket. With "@3" the ball is placed
            // in the middle of pocket 3 at the moment it touches the rail.
            const Vec3 place = event.nearPocket < 0 ? Vec3() : table->pocketListeners[event.nearPocket]->pocketCenter();
            const PoolBallPhysicsBody ball = bodyOf(event.ball, place);
            if (event.kind == '-') log.addEvent<Log::BallHitBallEvent>(ball, bodyOf(event.other));
            if (event.kind == '|') log.addEvent<Log::BallHitRailEvent>(ball, event.other);
            if (event.kind == '>') log.addEvent<Log::BallHitPocketEvent>(ball, event.other);
        }
        // The kind is read from the filtered log, the cushion shot from the full one; 2 is the
        // ball and 3 its pocket.
        EXPECT_EQ(RuzuDuzuGameLogicProcessor::kindOfPot(log.getFilteredEvents(), {2, 3}), pot.kind);
        EXPECT_EQ(RuzuDuzuGameLogicProcessor::isCushionShot(log.collisionEvents, {{2, 3}}), pot.isCushionShot);
    }
}

// ---- the real simulation ----

TEST_F(MatchTest, SimulationAndPlaybackAreJudgedAlike) {
    Random random(12);  // brings a cushion at the edge of a pocket in the eighth shot
    int pots = 0, fouls = 0;
    for (int trial = 0; trial < 100; ++trial) {
        SCOPED_TRACE(trial);
        scatterBalls(random);
        AightRuzuDuzuGameManager& match = startMatch();
        const auto shooter = AightRuzuDuzuPlayer::mainPlayer();
        const auto live = AightRuzuDuzuGameLogic::gameState();
        // Past the break and with the groups decided, each shot is judged by the ordinary rules.
        // In a break, cushions and groups would hardly matter.
        live->setInBreak(false);
        live->playersHasBallType = live->rules.cushionShotAll = true;
        shooter->setIsStripes(false);
        shooter->setActiveBalls({});
        // The bonus for cushions is the one switched on here, so that bank and kick shots leave a
        // trace to compare.
        live->bonusState.bumperTableBonusLevel = 1;
        live->bonusState.bumperTableBonusActive = true;

        const auto results = playAtRandom(random);
        const auto& rules = match.syncH2HGameLogic().syncH2HGameLogicProcessor();
        const UserShotTakenAction::ShotStats stats = rules.processSimResults(*results).shotStats;
        // Compares whole states as text, so a difference in any field that is written fails, not
        // just one in the verdict.
        EXPECT_EQ(toJson(*live), toJson(*results->gameState));
        EXPECT_EQ(shooter->GetActiveBallsIds(), results->shotPlayer->GetActiveBallsIds());
        EXPECT_EQ((std::array{stats.bankShots, stats.kickShots, stats.comboShots, stats.caromShots}),
                  (std::array{shooter->bankShots, shooter->kickShots, shooter->comboShots, shooter->caromShots}));
        // However many cushion pots a legal shot contains, it pays one bonus.
        if (!stats.fouled && stats.bankShots + stats.kickShots > 0)
            EXPECT_EQ(live->bonusState.bonusesEarned.size(), 1u);
        if (stats.ballsPocketed == 0 && !stats.fouled) EXPECT_TRUE(live->bonusState.bonusesEarned.empty());
        pots += stats.ballsPocketed;
        fouls += stats.fouled;
        match.OnDisable();
    }
    // Without a pot and a foul among the hundred shots, the comparisons above would pass without
    // having tested much.
    EXPECT_GT(pots, 0);
    EXPECT_GT(fouls, 0);
}
