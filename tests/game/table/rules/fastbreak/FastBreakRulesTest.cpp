// What shots of fast break cost, and who wins.
#include "game/app/GameTypes.h"
#include "tests/game/table/rules/ToldShot.h"
#include "tests/game/table/rules/fastbreak/FastBreakTable.h"

namespace {

// 1 and 2 are target balls, 8 and 9 obstacles, 12 fills the table, and 5 isn't to be pocketed.
const struct {
    // Each shot is told in the short form, and a row lists what it must cost. In "Pot" the
    // pocketed ball adds an entry but no points, so the total stays at the 1 for taking the shot.
    const char* name;
    const char* shot;
    // Names of the penalties in the order they are given, with a blank between them. In
    // "LeansOnTwoObstacles" ball 8 is touched twice but listed once, so the total is 1 + 1 + 1 =
    // 3.
    const char* penalties;
    int total;
    // Left empty, the row is played without the pocket rule.
    std::vector<int> openPockets = {};
    bool isFinished = false;
} shots[] = {
    {"Miss", "0|1 0-1", "TakeShot", 1},
    {"Pot", "0-1 1>2", "TakeShot SunkTargetBall", 1},
    {"AllTargetBalls", "0-1 1>2 2>4", "TakeShot SunkTargetBall SunkTargetBall", 1, {}, true},
    {"Scratch", "0-1 0>3", "TakeShot ScratchedBall", 2},
    {"CueBallOffTheTable", "0-1 0^", "TakeShot ScratchedBall", 2},
    {"TargetBallOffTheTable", "0-1 1^", "TakeShot", 1},
    {"FillingBall", "0-12 12>3", "TakeShot", 1},
    {"WrongBall", "0-5 5>3", "TakeShot InvalidBallSunk", 2},
    {"ObstacleHitByAnObjectBall", "0-1 1-8", "TakeShot HitPenaltyBall", 2},
    {"LeansOnTwoObstacles", "0-8 0-9 0-8 9-0", "TakeShot HitPenaltyBall HitPenaltyBall", 3},
    {"ObstaclesAmongThemselves", "8-9", "TakeShot", 1},
    {"OpenPocket", "0-1 1>2", "TakeShot SunkTargetBall", 1, {2, 4}},
    {"ClosedPocketAndScratch", "0-1 1>0 0>3", "TakeShot IllegalPocket ScratchedBall", 4, {2, 4}},
};

}  // namespace

// Judges told shots without any physics. The same text is turned into simulation records by
// simulated and into calls of the live rules by playLive, and both must come to the same verdict.
class FastBreakRules : public FastBreakTable {
protected:
    // The id must belong to a ball on this player's table, because the result of the search is
    // dereferenced at once.
    static PoolBall& sceneBall(const SimultaneousH2HPoolPlayer& player, int id) {
        const auto balls = player.allBalls();
        return **std::ranges::find(balls, id, [](const auto& one) { return one->id; });
    }

    static ShotSimResults simulated(const std::string& shot, const SimultaneousH2HPoolPlayer& player) {
        ShotSimResults results;
        std::map<int, BallBody> bodies;
        for (const auto& one : player.allBalls()) {
            // One body is made for each ball and shared by all records. The listener is looked up
            // by the body's address, so a second body with the same id would not be found.
            bodies[one->id] = std::make_shared<PoolBallPhysicsBody>(one->listener->body());
            results.bodyToListener[bodies[one->id].get()] = one->listener;
        }
        // An id that isn't on the table makes at() throw, so a mistyped shot can't go unnoticed.
        results.shotResults = recordsOf(shot, [&](int id) { return bodies.at(id); });
        return results;
    }
    // Calls the rules in the order of a real shot: start, events as told, end. The player's turn
    // must have begun before.
    void playLive(const std::string& shot, SimultaneousH2HPoolPlayer& player) const {
        SimultaneousH2HGameLogic& rules = match().simultaneousH2HGameLogic();
        rules.onStartShot(player);
        for (const ToldEvent& event : tell(shot)) {
            PoolBall& ball = sceneBall(player, event.ball);
            if (event.kind == '>') {
                // The ball is put into its pocket before the rules hear of it, so they meet it in
                // its final state.
                ball.setInPocketState(true, event.other);
                rules.onBallInPocket(player, *ball.listener, *engine->getPocket(event.other));
            } else if (event.kind == '^') {
                rules.onBallJumpOutOfTable(player, *ball.listener);
            } else if (event.kind == '-') {
                rules.onBallHitBall(player, *ball.listener, *sceneBall(player, event.other).listener);
            } else {
                // Only the rail is passed on. A pocket told after "@" plays no part here, nor in
                // the records.
                rules.onBallHitRail(player, *ball.listener, event.other);
            }
        }
        rules.onEndShot(player);
    }
};

TEST_F(FastBreakRules, WhatShotsCost) {
    GameLayout layout;
    layout.mPoolBalls = {ball(1, 0, 0),
                         ball(2, 0.2f, 0),
                         ball(8, 0.4f, 0, BallType::ObstacleBall),
                         ball(9, 0.6f, 0, BallType::ObstacleBall),
                         ball(12, 0.8f, 0, BallType::NothingBall),
                         ball(5, 0, 0.3f, BallType::NonTargetBall)};
    for (const auto& [name, shot, penalties, total, openPockets, isFinished] : shots) {
        SCOPED_TRACE(name);
        // The layout is shared by all rows, so the pocket rule of the row before has to go first.
        layout.challengeMetaInfo.reset();
        if (!openPockets.empty())
            layout.challengeMetaInfo = {
                .usePocketRule = true, .invalidatePocketOnSinkingBall = true, .validPocketIds = openPockets};
        setUp(layout);
        match().playNextShot(ann());
        // The records and the clones must be taken before playLive. Afterwards Ann already bears
        // the cost of the shot, and the second judgement would start from the wrong state.
        ShotSimResults records = simulated(shot, *ann());
        records.gameState = match().getClonedCurrentGameState();
        records.players = match().getAllClonedPlayers();
        records.shotPlayer = records.players[0];
        playLive(shot, *ann());
        // A told shot moves no balls by itself, so the records borrow the final state of the balls
        // from the live table.
        records.ballsStateAfterShot = ann()->allBallsMechanicalData;
        const auto judged =
            dynamic_cast<const SimultaneousH2HGameLogicProcessor&>(*RuzuDuzuGameLogic::instance()->gameLogicProcessor())
                .processSimResults(records);

        const SimultaneousH2HShotProgress& result = *ann()->lastShotResult();
        std::string text;
        for (const auto& penalty : result.penalties) {
            // As JSON the type is a quoted string, and substr cuts off the two quotes: 10
            // characters with them become the 8 of TakeShot.
            const std::string type = toJson(penalty.type);
            text += (text.empty() ? "" : " ") + type.substr(1, type.size() - 2);
        }
        EXPECT_EQ(text, penalties);
        EXPECT_EQ(result.totalPenaltyThisShot, total);
        EXPECT_EQ(ann()->isFinished, isFinished);
        // The processor changes the cloned player that the records point to, so his verdict can be
        // held against Ann's.
        EXPECT_EQ(FastBreakDriver::verdict(dynamic_cast<SimultaneousH2HPoolPlayer&>(*records.shotPlayer)),
                  FastBreakDriver::verdict(*ann()));
        EXPECT_EQ(judged.shotResults, isFinished ? H2HShotResult::OBJECTIVE_COMPLETE : H2HShotResult::CONTINUE_TURN);
        // With pockets 2 and 4 open, a pot in 2 leaves only 4. A ball in a closed pocket isn't
        // listed as a sunk target, so that row skips this check.
        if (result.find(SimultaneousH2HPenalty::Type::SunkTargetBall) && !openPockets.empty())
            EXPECT_EQ(ann()->gameRules->validPocketIds, std::vector{4}) << "the pocket is used up";
        tearDown();
    }
}

TEST_F(FastBreakRules, WhoWins) {
    enum Outcome { GoesOn, AnnWins, BobWins, Tie };
    // Where a player stands: his points and the number of the shot he has come to. While he is
    // aiming, that shot has begun but isn't struck yet.
    struct Stand {
        int score, shots;
        bool isFinished = false, isAiming = false;
    };
    constexpr int limit = 5;
    const struct {
        const char* name;
        Stand ann, bob;
        // A shot costs at least 1. With Ann finished at 7, Bob at 7 can only reach 8 and has lost,
        // but from 6 he can still draw level. If nobody finished, unequal points are a tie too.
        Outcome outcome;
    } cases[] = {
        {"BothPlay", {4, 3}, {3, 3}, GoesOn},
        {"FewerPointsWin", {6, 4, true}, {5, 4, true}, BobWins},
        {"EqualPoints", {5, 4, true}, {5, 5, true}, Tie},
        {"NobodyFinished", {5, 5}, {9, 5}, Tie},
        {"CannotCatchUp", {7, 4, true}, {7, 3}, AnnWins},
        {"MayStillCatchUp", {7, 4, true}, {6, 3}, GoesOn},
        {"HasHisLastShotLeft", {7, 5}, {6, 5, false, true}, GoesOn},
    };
    for (const auto& [name, annStands, bobStands, outcome] : cases) {
        SCOPED_TRACE(name);
        const auto player = [](int id, const Stand& stand) {
            const auto made = std::make_shared<SimultaneousH2HPoolPlayer>();
            made->playerId = id;
            made->maxShotsAllowed = limit;
            made->isFinished = stand.isFinished;
            // Begins all turns but the last: for 4 shots it runs with 1, 2 and 3 and leaves
            // shotNumber at 4 for the turn begun below.
            for (made->shotNumber = 1; made->shotNumber < stand.shots; ++made->shotNumber) made->onStartTurn();
            made->onStartTurn();
            if (!stand.isAiming) made->onStartShot();
            // Whatever the turns have charged so far is made up to the wanted score in the first
            // shot, so this must come after them.
            made->resultPerShot[1].totalPenaltyThisShot += stand.score - made->totalScore();
            return made;
        };
        const auto ann = player(0, annStands), bob = player(1, bobStands);
        // The list of players is static, so each row fills it by hand and calls Deactivate at its
        // end.
        RuzuDuzuPlayer::players() = {ann, bob};
        SimultaneousH2HGameState state;
        const bool isOver = SimultaneousH2HGameLogicProcessor::checkAndSetWinnerInfo(state, *ann, *bob);
        // A tie returns false, just like a match that goes on. Only gameTied tells the two apart.
        EXPECT_EQ(isOver, outcome == AnnWins || outcome == BobWins);
        EXPECT_EQ(ann->isWinner, outcome == AnnWins);
        EXPECT_EQ(bob->isWinner, outcome == BobWins);
        EXPECT_EQ(state.gameTied, outcome == Tie);
        RuzuDuzuPlayer::Deactivate();
    }
}

TEST(FastBreakJson, AMissedTieBreakShotIsInfinitelyFarAway) {
    // This test has no fixture, so the types are registered here before objects are read through
    // pointers to their base types.
    registerGameTypes();
    const std::string player =
        R"({"type":"SimultaneousH2HPoolPlayer","isWinner":false,"shotNumber":3,"userId":"ann","resultPerShot":{"2":)"
        R"({"shotIndex":1,"totalPenaltyThisShot":2,"targetBallSunkCount":0,"penalties":[{"type":"HitPenaltyBall",)"
        R"("penaltyPoints":1,"isConsideredAFoul":true,"ballId":8,"position":{"x":0.5,"y":0.0,"z":1.0}}],)"
        R"("timeTakenToPlayShot":4.5}},"isFinished":true,"allBallsMechanicalData":[],"inTieBreak":true,)"
        R"("tieBreakTargetPosition":{"x":1.0,"y":0.0,"z":0.0},"tieBreakShotResult":{"type":"IN_VALID",)"
        R"("distanceToTarget":"Infinity","isValid":false},"traps":[],"bonusState":{"lastTurnBonusEnabled":{"felt":0,"pocket":3},)"
        R"("feltTableBonusActive":false,"pocketTableBonusActive":true,"bumperTableBonusActive":false,"isEnabled":true,)"
        R"("invalidActionOccurred":false,"feltBonusPos":{"x":0.5,"y":0.0,"z":0.0},"numberClaimedBonuses":2,)"
        R"("turnNumber":4,"bonusesEarned":[],"pocketTableBonusLevel":2}})";
    // The text must come back character for character, so the order of fields and the form of
    // numbers count too. JSON has no number for infinity, which is why the distance is written as
    // a string.
    EXPECT_EQ(toJson(*fromJson<std::shared_ptr<RuzuDuzuPlayer>>(player)), player);
    const std::string state =
        R"({"type":"SimultaneousH2HGameState","gameIsComplete":true,"needToChangeTurn":false,"gameTied":true,)"
        R"("tieBreakNum":0,"gameLayout":{"mPoolBalls":[],"mTargetRings":[]},"isInTutorial":false})";
    EXPECT_EQ(toJson(*fromJson<std::shared_ptr<GameState>>(state)), state);
}
