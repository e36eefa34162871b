// What the referees of eight-ball and nine-ball decide. Each shot is judged twice: live, and from the records of a
// simulation.
#include "engine/math/Bounds.h"
#include "engine/types/Json.h"
#include "game/app/GameTypes.h"
#include "game/table/modes/AdapterUtils.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/rules/nineball/NineBallGameLogic.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"
#include "game/table/rules/nineball/NineRuzuDuzuPlayer.h"
#include "game/table/rules/scoring/Touches.h"
#include "tests/game/table/rules/ToldShot.h"
#include "tests/support/HeadlessTest.h"

namespace {

// Judges shots written as text and compares the verdicts with tables of cases for eight-ball and
// nine-ball. The flags of state and players are reduced to one outcome, and judge demands the same
// outcome from the live events and from the records of a simulation. Players and state are reached
// through static members, so the loops over cases set them up before judge and deactivate them
// afterwards. Further tests follow a player over several shots and check the table bonuses, the
// log of contacts and the JSON form.
enum class Outcome { GoesOn, TurnPasses, BallInHand, NewRack, ShooterWins, OpponentWins };

Outcome outcomeOf(const SyncH2HRuzuDuzuGameState& state, const RuzuDuzuPlayer& shooter, const RuzuDuzuPlayer& other) {
    // A finished game comes first, since its other flags no longer matter. Exactly one of the two
    // must have won.
    if (state.gameIsComplete) {
        EXPECT_NE(shooter.isWinner, other.isWinner);
        return shooter.isWinner ? Outcome::ShooterWins : Outcome::OpponentWins;
    }
    // The cue ball in hand is a right of the next player, so it never comes without a change of
    // turn.
    if (state.cueBallInHand) EXPECT_TRUE(state.needToChangeTurn);
    // Asked before the cue ball in hand: a state with both flags counts as a new rack.
    if (state.resetTable) return Outcome::NewRack;
    if (state.cueBallInHand) return Outcome::BallInHand;
    return state.needToChangeTurn ? Outcome::TurnPasses : Outcome::GoesOn;
}
H2HShotResult reported(Outcome outcome) {
    switch (outcome) {
        case Outcome::GoesOn:
            return H2HShotResult::CONTINUE_TURN;
        case Outcome::TurnPasses:
            return H2HShotResult::END_TURN;
        case Outcome::ShooterWins:
            return H2HShotResult::WIN_GAME;
        case Outcome::OpponentWins:
            return H2HShotResult::LOSE_GAME;
        // Takes in BallInHand and NewRack, so a weak break is reported like a foul.
        default:
            return H2HShotResult::END_TURN_BALL_IN_HAND;
    }
}

class RulesTest : public HeadlessTest {
protected:
    struct Judged {
        Outcome outcome;
        std::string message;
    };

    // The players and the state lie ready.
    Judged judge(SyncH2HRuzuDuzuGameLogic& rules, int shooter, const std::string& shot) {
        // The turn has to be set first, because the live rules take the shooter from it.
        RuzuDuzuPlayer::SetTurn(shooter);
        const auto state = rules.syncH2HRuzuDuzuGameState();
        // With two players, 1 minus the index gives the other one: 1 for 0 and 0 for 1.
        const auto player = RuzuDuzuPlayer::players()[shooter], other = RuzuDuzuPlayer::players()[1 - shooter];

        ShotSimResults results;
        // The clones are made before the live events run. Both judgements therefore start from the
        // same position, and neither sees what the other has changed.
        results.gameState = state->clone();
        results.players = {player->clone(), other->clone()};
        // The same object as the first player, not another clone, so what the simulation does to
        // the shooter shows up in the list read below.
        results.shotPlayer = results.players[0];
        results.ballsStateAfterShot.emplace_back();
        results.shotResults = recordsOf(shot, [](int id) { return std::make_shared<PoolBallPhysicsBody>(bodyOf(id)); });
        // Working on the clones, this leaves the live state as the case has set it up.
        const H2HSimResults simulated = rules.syncH2HGameLogicProcessor().processSimResults(results);

        rules.onStartShot();
        for (const ToldEvent& event : tell(shot)) {
            switch (event.kind) {
                case '-':
                    rules.onBallHitBall(bodyOf(event.ball), bodyOf(event.other));
                    break;
                case '|':
                    rules.OnBallHitBoard(bodyOf(event.ball), event.other);
                    break;
                case '>':
                    rules.OnBallInPocket(bodyOf(event.ball), event.other);
                    break;
                // What remains is '^', a ball that leaves the table; it has no second number.
                default:
                    rules.onBallJumpOutOfTable(event.ball);
            }
        }
        const ShotVerdict live = rules.OnEndShot();

        // The message comes from the live verdict alone. For the simulation just the outcomes are
        // compared.
        const Judged judged{outcomeOf(*state, *player, *other), live.message.key};
        // The cast to a reference throws if the clone has lost its type, so such a mistake can't
        // pass as an equal outcome.
        EXPECT_EQ(outcomeOf(dynamic_cast<SyncH2HRuzuDuzuGameState&>(*results.gameState), *results.players[0],
                            *results.players[1]),
                  judged.outcome)
            << "the simulation's records were judged otherwise";
        // Compares the result reported by the simulation as well, which could differ although the
        // flags agree.
        EXPECT_EQ(simulated.shotResults, reported(judged.outcome));
        return judged;
    }
};

// ---- eight-ball ----

enum class Table { Break, Open, Groups, OnTheBlack };  // the shooter has the solids, and cleared them in the end

struct EightBallCase {
    const char* name;
    Table table;
    const char* shot;
    Outcome outcome;
    const char* message = "";
    Rules rules = {};
    // Empty means that the shooter has called nothing, which is not the same as pocket 0.
    std::optional<int> calledPocket = {};
    // Messages speak to the player here, whoever shoots. If player 1 pots the 11 on an open table,
    // the key is youAreSolids, and his scratch is opponentScratched.
    int shooter = 0;  // the player here, or 1: the opponent
};
using enum Outcome;
using enum Table;

// Neighbouring entries differ in one thing. In DryBreak balls 1 to 4 reach cushions; in WeakBreak
// ball 3 does so twice, which makes three balls and calls for a new rack. The black may fall in
// the break without ending the game, but off the table it loses. With groups, the first contact
// decides: 0-11 before 0-3 is a foul, after it no foul. A cushion before the first contact, as in
// "0|1 0-3", doesn't replace one after it.
const EightBallCase eightBall[] = {
    {"BreakWithAPot", Break, "0-1 3>2", GoesOn},
    {"DryBreak", Break, "0-1 1|0 2|1 3|2 4|3", TurnPasses, "noBallsSunk"},
    {"WeakBreak", Break, "0-1 1|0 2|1 3|2 3|3", NewRack, "weakBreak"},
    {"BreakWithAScratch", Break, "0-1 3>1 0>2", BallInHand, "youScratched"},
    {"BlackInTheBreak", Break, "0-1 8>0 3>1", GoesOn, "youPocketed8Ball"},
    {"BlackAndCueBallInTheBreak", Break, "0-1 8>0 3>1 0>4", BallInHand, "youPocketed8BallAndScratched"},
    {"BlackInTheBreakAndCueBallOffTheTable", Break, "0-1 8>0 3>1 0^", BallInHand, "youPocketed8Ball"},
    {"BlackOffTheTableInTheBreak", Break, "0-1 3>1 8^", OpponentWins, "youHitBlackBallOffTable"},

    {"FirstPotDecidesTheGroup", Open, "0-3 11>3 3>2", GoesOn, "youAreStripes"},
    {"OpponentTakesTheStripes", Open, "0-3 11>3", GoesOn, "youAreSolids", {}, {}, 1},
    {"BlackFirstOnAnOpenTable", Open, "0-8 3>1", BallInHand, "youHitWrongBallFirst"},
    {"OnlyTheBlackOnAnOpenTable", Open, "0-3 3-8 8>0", OpponentWins, "youPocketed8Ball"},
    {"FoulOnTheBlackForgiven",
     Open,
     "0-3 3-8 8>0",
     BallInHand,
     "youPocketed8Ball",
     {.continueOnPocket8BallAndFoul = true}},

    {"OwnBall", Groups, "0-3 3>2", GoesOn},
    {"OnlyTheOthersBall", Groups, "0-3 3|1 11>2", TurnPasses, "noBallsSunk"},
    {"OthersBallFirst", Groups, "0-11 3>2", BallInHand, "youHitWrongBallFirst"},
    {"OthersBallSecond", Groups, "0-3 0-11 3|1", TurnPasses, "noBallsSunk"},
    {"NoBallHit", Groups, "0|1", BallInHand, "cueDidntHitAnyBalls"},
    {"NoCushionAfterTheContact", Groups, "0|1 0-3", BallInHand, "ballMustHitRail"},
    {"Scratch", Groups, "0-3 3>2 0>4", BallInHand, "youScratched"},
    {"OpponentScratches", Groups, "0-11 0>4", BallInHand, "opponentScratched", {}, {}, 1},
    {"CueBallOffTheTable", Groups, "0-3 3>2 0^", BallInHand, "youHitCueOffTable"},
    {"CalledPocket", Groups, "0-3 3>2", GoesOn, "", {.callAllShots = true}, 2},
    {"OtherPocketThanCalled", Groups, "0-3 3>2", BallInHand, "wrongPocket", {.callAllShots = true}, 1},
    {"BlackTooEarly", Groups, "0-3 3>2 8>1", OpponentWins, "youPocketed8Ball"},

    {"Black", OnTheBlack, "0-8 8>2", ShooterWins},
    {"BlackIntoTheCalledPocket", OnTheBlack, "0-8 8>2", ShooterWins, "", {.call8Ball = true}, 2},
    {"BlackIntoAnotherPocket", OnTheBlack, "0-8 8>2", OpponentWins, "wrongPocket", {.call8Ball = true}, 1},
    {"BlackWithAScratch", OnTheBlack, "0-8 8>2 0>1", OpponentWins, "youPocketed8BallAndScratched"},
    {"ScratchOnTheBlackForgiven",
     OnTheBlack,
     "0-8 8>2 0>1",
     BallInHand,
     "youPocketed8BallAndScratched",
     {.continueOnPocket8BallAndScratch = true}},
    {"BlackOffAStripe", OnTheBlack, "0-11 8>2", OpponentWins, "youHitWrongBallFirst"},
    {"BlackOffTheTable", OnTheBlack, "0-8 8^", OpponentWins, "youHitBlackBallOffTable"},
};

std::shared_ptr<AightRuzuDuzuPlayer> eightBallPlayer(int id, Table table, bool isShooter) {
    const auto player = std::make_shared<AightRuzuDuzuPlayer>(id);
    if (table == Groups || table == OnTheBlack) {
        // The shooter gets the solids and the other player the stripes, whichever of them is
        // player 0.
        player->setIsStripes(!isShooter);
        // The list names the balls that are already down. With 1 to 7 gone the shooter has cleared
        // his group, while all stripes of the other player are still there.
        player->setActiveBalls(table == OnTheBlack ? std::vector{1, 2, 3, 4, 5, 6, 7} : std::vector<int>());
    }
    // Puts the 8 among the balls that the shooter may play; the other player still has his stripes
    // to pot.
    if (table == OnTheBlack && isShooter) player->onRepositioningPocketedBall(8);
    return player;
}

// ---- nine-ball ----

struct NineBallCase {
    const char* name;
    const char* shot;
    Outcome outcome;
    const char* message = "";
    // The order counts, since the lists are compared as they are: "4>2 1>2" with both balls
    // returning gives 4, then 1.
    std::vector<int> spotted = {};  // return to the table
    bool isBreak = false;
    // The balls on the table before the shot. The lowest has to be hit first: 1 in a full set, 4
    // if 4, 7 and 9 are left.
    std::set<int> balls = {1, 2, 3, 4, 5, 6, 7, 8, 9};
    Rules rules = {};
    std::optional<int> calledPocket = {};
    // Fouls in a row before this shot. With 2, a further foul is the third and loses the game,
    // even if the nine falls with it.
    int foulsBefore = 0;
    // Empty means that the table has no such rule, so a pot counts in any pocket.
    std::optional<std::vector<int>> openPockets = {};  // on tables with a rule for pockets
};

// An entry names just the fields that differ from the defaults, and must name them in the order of
// their declaration. A nine that falls without winning returns to the table. With pockets 0 and 5
// open, "0-1 4>2 1>5" sends back the 4 and keeps the turn thanks to the 1; if both drop into
// pocket 2, both return and it is a foul. A nine in the closed pocket doesn't win, but the 1 in
// pocket 5 still lets the turn go on.
const NineBallCase nineBall[] = {
    {.name = "NineInTheBreak", .shot = "0-1 9>2", .outcome = ShooterWins, .isBreak = true},
    {.name = "NothingIsCalledInTheBreak",
     .shot = "0-1 4>2",
     .outcome = GoesOn,
     .isBreak = true,
     .rules = {.callAllShots = true}},
    {.name = "WeakBreak", .shot = "0-2 2|1 3|2", .outcome = NewRack, .message = "weakBreak", .isBreak = true},
    {.name = "LowestFirst", .shot = "0-1 4>2", .outcome = GoesOn},
    {.name = "HigherBallFirst", .shot = "0-4 1>2", .outcome = BallInHand, .message = "youHitWrongBallFirst"},
    {.name = "LowestLeft", .shot = "0-4 4>2", .outcome = GoesOn, .balls = {4, 7, 9}},
    {.name = "NothingPotted", .shot = "0-1 1|2", .outcome = TurnPasses, .message = "noBallsSunk"},
    {.name = "BallOffTheTable", .shot = "0-1 1>2 3^", .outcome = BallInHand, .message = "youHitBallOutOfTable"},
    {.name = "NineOffTheOne", .shot = "0-1 1-9 9>3", .outcome = ShooterWins},
    {.name = "NineAndTheCueBall",
     .shot = "0-1 9>3 0>2",
     .outcome = BallInHand,
     .message = "youScratched",
     .spotted = {9}},
    {.name = "NineTooEarlyToCall", .shot = "0-1 9>3", .outcome = GoesOn, .spotted = {9}, .rules = {.call9Ball = true}},
    {.name = "CalledNine",
     .shot = "0-9 9>3",
     .outcome = ShooterWins,
     .balls = {9},
     .rules = {.call9Ball = true},
     .calledPocket = 3},
    {.name = "NineIntoAnotherPocket",
     .shot = "0-9 9>3",
     .outcome = BallInHand,
     .message = "wrongPocket",
     .spotted = {9},
     .balls = {9},
     .rules = {.call9Ball = true},
     .calledPocket = 2},
    {.name = "ThirdFoulInARow",
     .shot = "0-4",
     .outcome = OpponentWins,
     .message = "youFouledManyTimes",
     .foulsBefore = 2},
    {.name = "ThirdFoulWithTheNine",
     .shot = "0-1 9>2 0>3",
     .outcome = OpponentWins,
     .message = "youFouledManyTimes",
     .foulsBefore = 2},
    {.name = "FirstHitBallIntoAnOpenPocket",
     .shot = "0-1 4>2 1>5",
     .outcome = GoesOn,
     .spotted = {4},
     .openPockets = {{0, 5}}},
    {.name = "ClosedPockets",
     .shot = "0-1 4>2 1>2",
     .outcome = BallInHand,
     .message = "wrongPocket",
     .spotted = {4, 1},
     .openPockets = {{0, 5}}},
    {.name = "NineIntoAClosedPocket",
     .shot = "0-1 1>5 9>2",
     .outcome = GoesOn,
     .spotted = {9},
     .openPockets = {{0, 5}}},
};

}  // namespace

TEST_F(RulesTest, EightBall) {
    for (const EightBallCase& c : eightBall) {
        SCOPED_TRACE(c.name);
        // Made anew for each case and before anything else, because the state is then fetched
        // through the class and not from this object.
        AightRuzuDuzuGameLogic rules;
        const auto state = AightRuzuDuzuGameLogic::gameState();
        state->setInBreak(c.table == Break);
        // Where the groups are decided, their announcement has been made too. Otherwise a simple
        // pot such as OwnBall would be answered with a message about solids or stripes.
        state->playersHasBallType = state->playerTypeMessageDisplayed = c.table == Groups || c.table == OnTheBlack;
        state->rules = c.rules;
        const auto here = eightBallPlayer(0, c.table, c.shooter == 0);
        const auto opponent = eightBallPlayer(1, c.table, c.shooter == 1);
        (c.shooter ? opponent : here)->calledPocketId = c.calledPocket;
        // The place in the list has to match the id, since judge looks up the shooter by his
        // number.
        RuzuDuzuPlayer::players() = {here, opponent};

        const Judged judged = judge(rules, c.shooter, c.shot);
        EXPECT_EQ(judged.outcome, c.outcome);
        EXPECT_EQ(judged.message, c.message);
        // Clears the static players and the logic before the next case, which would otherwise
        // begin with leftovers of this one.
        RuzuDuzuPlayer::Deactivate();
        rules.Deactivate();
    }
}

TEST_F(RulesTest, NineBall) {
    for (const NineBallCase& c : nineBall) {
        SCOPED_TRACE(c.name);
        NineBallGameLogic rules;
        const auto state = NineBallGameLogic::gameState();
        state->setInBreak(c.isBreak);
        state->remainingBalls = c.balls;
        state->rules = c.rules;
        // Without open pockets the layout rules stay absent, which differs from a rule that leaves
        // no pocket open.
        if (c.openPockets) {
            state->layoutRules.emplace();
            state->layoutRules->usePocketRule = true;
            state->layoutRules->validPocketIds = c.openPockets;
        }
        // A nine-ball player is the shooter in all cases; the other one just has to be there to
        // win when the shooter loses.
        const auto shooter = std::make_shared<NineRuzuDuzuPlayer>(0);
        shooter->consecutiveFouls = c.foulsBefore;
        shooter->calledPocketId = c.calledPocket;
        RuzuDuzuPlayer::players() = {shooter, std::make_shared<NineRuzuDuzuPlayer>(1)};

        const Judged judged = judge(rules, 0, c.shot);
        EXPECT_EQ(judged.outcome, c.outcome);
        EXPECT_EQ(judged.message, c.message);
        // Checks the list of the live state, which judge doesn't compare with that of the
        // simulation.
        EXPECT_EQ(state->spottedBallIds, c.spotted);
        RuzuDuzuPlayer::Deactivate();
        rules.Deactivate();
    }
}

TEST_F(RulesTest, TableBonusesAreEarnedByLegalPots) {
    using enum TableBonusType;
    // The shooter has the solids. Two pots into lit pockets in one shot pay once. A stripe potted
    // along the way does no harm, but hitting the 9 first is a foul and costs the bonus.
    const struct {
        const char* name;
        const char* shot;  // pockets 0, 1 and 2 are lit
        std::vector<TableBonusType> earned;
        // With 9 claimed before, the next bonus is the tenth: it is still paid, marks the maximum
        // as reached and switches the bonuses off.
        int claimedBefore = 0;
    } cases[] = {
        {"a lit pocket pays once", "0-1 1>2 2>0", {pocket}},
        {"a dark one doesn't", "0-1 1>3", {}},
        {"after a foul", "0-9 1>2", {}},
        {"the opponent's ball spoils nothing", "0-1 9>0 1>1", {pocket}},
        {"the tenth is the last", "0-1 1>2", {pocket}, 9},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        AightRuzuDuzuGameLogic rules;
        const auto state = AightRuzuDuzuGameLogic::gameState();
        state->setInBreak(false);
        state->playersHasBallType = true;
        // A reference into the live state, so it shows what judge has changed; a copy would stay
        // as it was set up.
        TableBonusesManager::BonusState& bonuses = state->bonusState;
        bonuses.setBonusesLevel({1, 1, 1});
        // The cushion bonus is on as well, but none of these shots contains a cushion, so it must
        // not add to the list.
        bonuses.pocketTableBonusActive = bonuses.bumperTableBonusActive = true;
        bonuses.numberClaimedBonuses = c.claimedBefore;
        RuzuDuzuPlayer::players() = {eightBallPlayer(0, Groups, true), eightBallPlayer(1, Groups, false)};

        judge(rules, 0, c.shot);
        std::vector<TableBonusType> earned;
        for (const BonusEarned& bonus : bonuses.bonusesEarned) {
            earned.push_back(bonus.bonusType);
            // Only the tenth bonus may carry the mark, so it must be absent in the other cases.
            EXPECT_EQ(bonus.maxBonusesReached, c.claimedBefore == 9);
        }
        EXPECT_EQ(earned, c.earned);
        EXPECT_EQ(bonuses.isEnabled, c.claimedBefore < 9);
        RuzuDuzuPlayer::Deactivate();
        rules.Deactivate();
    }
}

// Three of six pockets can be chosen in 20 ways. They come in ascending order: turn 0 lights 0, 1,
// 2, turn 1 exchanges the last for 3, turn 19 ends with 3, 4, 5, and turn 20 starts again.
TEST(TableBonuses, TheLitPocketsGoThroughAllSetsOfThree) {
    for (const auto& [turn, pockets] :
         {std::pair(0, std::vector{0, 1, 2}), {1, {0, 1, 3}}, {19, {3, 4, 5}}, {20, {0, 1, 2}}})
        EXPECT_EQ(TableBonusesManager::getEnabledPocketIds(turn), pockets) << turn;
}

TEST(TableBonuses, InFastBreakTheRingKeepsClearOfTrapsAndCueBall) {
    const std::vector<NoStopForce> traps{{{0.9f, 0, 0.2f}, 0.12f}, {{0.5f, 0, -0.4f}, 0.12f}};
    const Vec3 cueBall{-1, 0, 0};
    const Bounds cloth{{}, {1.28f, 0, 0.64f}};
    // The place depends on the seed, so fifty of them are tried against the same traps and cue
    // ball.
    for (int seed = 0; seed < 50; ++seed) {
        const auto ring = TableBonusesManager::tryGetFeltBonusPosition(cloth, traps, cueBall, seed);
        // A search may find no place. The test stops here in that case, because the lines below
        // read the position without asking again.
        ASSERT_TRUE(ring && cloth.contains(*ring));
        for (const Vec3 other : {traps[0].pointOfOrigin, traps[1].pointOfOrigin, cueBall})
            EXPECT_GE(distance(*ring, other), 0.24f);
    }
}

TEST_F(RulesTest, APlayerGoesFromHisGroupToTheBlack) {
    AightRuzuDuzuGameLogic rules;
    const auto state = AightRuzuDuzuGameLogic::gameState();
    state->setInBreak(false);
    // One stripe and five solids are down before anybody has a group. They have to be taken off as
    // soon as the groups are given out.
    state->pocketedBallIds = {9, 1, 2, 3, 4, 5};  // from the break and earlier turns
    const auto here = std::make_shared<AightRuzuDuzuPlayer>(0), opponent = std::make_shared<AightRuzuDuzuPlayer>(1);
    RuzuDuzuPlayer::players() = {here, opponent};

    // The 6 falls first and makes the shooter solids. Of 1 to 7 just the 7 is left to him; the
    // opponent loses the 9 from before and the 12 from this shot, although he didn't pot them.
    judge(rules, 0, "0-6 6>1 12>2");
    EXPECT_EQ(here->GetActiveBallsIds(), std::vector{7});
    EXPECT_EQ(opponent->GetActiveBallsIds(), (std::vector{10, 11, 13, 14, 15}));
    EXPECT_FALSE(here->isBlack);

    // His last solid turns him into a player on the black: he no longer counts as solids, while
    // the opponent remains stripes.
    judge(rules, 0, "0-7 7>1");
    EXPECT_EQ(here->GetActiveBallsIds(), std::vector{8});
    EXPECT_TRUE(here->isBlack);
    EXPECT_FALSE(here->isSolids());
    EXPECT_TRUE(opponent->isStripes());

    // Without this rule the black together with a scratch would lose the game, and there would be
    // no black to bring back.
    state->rules.continueOnPocket8BallAndScratch = true;
    EXPECT_EQ(judge(rules, 0, "0-8 8>1 0>2").outcome, BallInHand);
    // An absent list, not an empty one: between the pot of the black and its return he has no ball
    // to play.
    EXPECT_FALSE(here->GetActiveBallsIds());
    // State and player keep separate lists, so both have to be told that the ball is back.
    state->onRepositioningPocketedBall(8);
    here->onRepositioningPocketedBall(8);
    EXPECT_EQ(here->GetActiveBallsIds(), std::vector{8});
}

TEST_F(RulesTest, ThePocketOfTheNineIsCalledWhateverWentDownBefore) {
    NineBallGameLogic rules;
    const auto state = NineBallGameLogic::gameState();
    state->setInBreak(false);
    state->remainingBalls = {8, 9};
    state->rules.call9Ball = true;
    const auto here = std::make_shared<NineRuzuDuzuPlayer>(0), opponent = std::make_shared<NineRuzuDuzuPlayer>(1);
    RuzuDuzuPlayer::players() = {here, opponent};

    // Potting the 8 leaves the nine alone, and the same player goes on. The call is therefore
    // asked for after a turn in which another ball went down.
    EXPECT_EQ(judge(rules, 0, "0-8 8>2").outcome, GoesOn);
    rules.onStartTime(*state, *here);
    EXPECT_TRUE(here->shouldCallShot(state->rules, *state));

    // Pocket 3 is called, but the nine drops into 1: a foul, after which the nine has to return.
    here->setCallingShot(3);
    EXPECT_EQ(judge(rules, 0, "0-9 9>1").outcome, BallInHand);
    EXPECT_EQ(state->spottedBallIds, std::vector{9});
    // The opponent's time starts before the nine is put back. He has to call its pocket all the
    // same, and the list of returning balls must be empty afterwards, or the nine would be put
    // back twice.
    rules.onStartTime(*state, *opponent);
    state->onRepositioningPocketedBall(9);
    EXPECT_TRUE(opponent->shouldCallShot(state->rules, *state));
    EXPECT_TRUE(state->spottedBallIds.empty()) << "it returns once, also when the opponent's time runs out";
}

TEST(BallCollisionEventRecorder, DropsContactsThatRepeatAtOnce) {
    using Log = BallCollisionEventRecorder;
    // A contact goes if it repeats the one directly before it, with the balls in either order. In
    // "1-2 2-1 1-2" the second goes; the third stays, because it isn't measured against a contact
    // that was dropped. Any other contact in between, such as 0-3 or another rail, makes the
    // repetition count. The numbers are places in the full log.
    const struct {
        const char* shot;
        std::vector<std::size_t> kept;
    } logs[] = {
        {"1-2 2-1 1-2", {0, 2}},
        {"1-2 0-3 2-1", {0, 1, 2}},
        {"1|4 1|4 2|4", {0, 2}},
        {"1|4 1|5 1|4", {0, 1, 2}},
    };
    for (const auto& [shot, kept] : logs) {
        Log log;
        for (const ToldEvent& event : tell(shot)) {
            if (event.kind == '-') log.addEvent<Log::BallHitBallEvent>(bodyOf(event.ball), bodyOf(event.other));
            if (event.kind == '|') log.addEvent<Log::BallHitRailEvent>(bodyOf(event.ball), event.other);
        }
        Log::Nodes expected;
        // Takes the expected entries from the full log itself, so the filter has to keep recorded
        // events and may not build new ones.
        for (const std::size_t place : kept) expected.push_back(log.collisionEvents[place]);
        EXPECT_EQ(log.getFilteredEvents(), expected) << shot;
    }
}

TEST(Touches, WhatFollowsAContactWithinAMomentBelongsToIt) {
    const PoolBallPhysicsBody cueBall = bodyOf(0), obstacle = bodyOf(8), neighbour = bodyOf(9);
    Touches touches;
    // The order of the two balls doesn't matter, as the second check shows by swapping them.
    const auto isNew = [&](const PoolBallPhysicsBody& one, const PoolBallPhysicsBody& other, double seconds) {
        return touches.isNew({one, nullptr, Fix64(seconds)}, {other});
    };
    // Each pair has its own clock: at 1.2 the neighbour is new although the cue ball already leans
    // on the obstacle. At 1.4 the pair is 0.2 past its last contact and still the same touch; at 2
    // it is 0.6 past and counts afresh.
    EXPECT_TRUE(isNew(cueBall, obstacle, 1));
    EXPECT_FALSE(isNew(obstacle, cueBall, 1.2));
    EXPECT_TRUE(isNew(cueBall, neighbour, 1.2));
    EXPECT_FALSE(isNew(cueBall, obstacle, 1.4)) << "it still leans on it";
    EXPECT_TRUE(isNew(cueBall, obstacle, 2)) << "it comes back";
}

TEST_F(RulesTest, StatesAndPlayersTravelAsJson) {
    // Has to come first, since the "type" in the text is looked up among the registered types.
    registerGameTypes();
    // Compared letter by letter after the round trip, so the order of the keys and the form of the
    // numbers, such as 0.0, are part of what is checked. Renaming or moving a described field
    // breaks it.
    const std::string state =
        R"({"type":"NineRuzuDuzuGameState","gameIsComplete":false,"needToChangeTurn":true,"inBreak":false,)"
        R"("cueBallInPocket":true,"resetTable":false,"cueBallInHand":true,"bonusState":{"lastTurnBonusEnabled":{"felt":0,"pocket":3},)"
        R"("feltTableBonusActive":false,"pocketTableBonusActive":true,"bumperTableBonusActive":false,"isEnabled":true,)"
        R"("invalidActionOccurred":false,"feltBonusPos":{"x":0.5,"y":0.0,"z":0.0},"numberClaimedBonuses":2,)"
        R"("turnNumber":4,"bonusesEarned":[],"pocketTableBonusLevel":2},)"
        R"("isInTutorial":false,"pocketedBallIds":[1,4],"cueBallJumpedOutOfTable":false,"rules":{"call8Ball":false,)"
        R"("call9Ball":true,"callAllShots":false,"cushionShot8Ball":false,"cushionShot9Ball":false,)"
        R"("cushionShotAll":false,"continueOnPocket8BallAndScratch":false,"continueOnPocket8BallAndFoul":false},)"
        R"("blackBallInPocket":false,"cueBallHasHitRightBall":true,"cueBallHasHitSomeBall":true,)"
        R"("hasRightBallInPocket":true,"remainingBalls":[2,3,5,6,7,8,9],"spottedBallIds":[9],)"
        R"("ballJumpedOutOfTable":false,"nineBallInPocket":true})";
    const auto sent = fromJson<std::shared_ptr<GameState>>(state);
    EXPECT_EQ(toJson(*sent), state);
    NineRuzuDuzuGameState here;
    // The seed isn't part of the text. It is set before the copy to show that a received state
    // doesn't overwrite it and that a clone takes it along.
    here.seed = 77;
    // The cast to a reference throws if the text was read as another type of state.
    here.copy(dynamic_cast<NineRuzuDuzuGameState&>(*sent));
    EXPECT_EQ(toJson(here), state);
    EXPECT_EQ(dynamic_cast<NineRuzuDuzuGameState&>(*here.clone()).seed, 77) << "the same pockets go on opening";
    const std::string player =
        R"({"type":"AightRuzuDuzuPlayer","isWinner":false,"shotNumber":3,"userId":"ann","isCueBall":false,)"
        R"("calledPocketId":2,"_isStripes":true,"_isSolids":false,"isBlack":false,"wasStripes":true,)"
        R"("wasSolids":false,"activeBallIds":[9,12]})";
    // The leading underscores belong to the names in the text, so they have to stay whatever the
    // fields are called in the code.
    EXPECT_EQ(toJson(*fromJson<std::shared_ptr<RuzuDuzuPlayer>>(player)), player);
    // A text with nothing but its type has to load as well, so absent fields are no error.
    EXPECT_NO_THROW(fromJson<std::shared_ptr<RuzuDuzuPlayer>>(R"({"type":"TournamentPoolPlayer"})"));
}
