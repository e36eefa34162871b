#include "game/table/rules/eightball/AightRuzuDuzuGameLogicProcessor.h"

#include <algorithm>

#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"

namespace {

using Logic = RuzuDuzuGameLogic;
using State = AightRuzuDuzuGameState;
using Player = AightRuzuDuzuPlayer;

// A shot in the words of the rules.
struct EightBallShot {
    State& state;
    Player& shooter;
    Player& opponent;
    std::optional<bool> calledPocket;  // whether the called pocket was made; empty when none was called
    bool cushionMet = true;            // the ball went off a cushion, where the match asks for that

    explicit EightBallShot(const SyncH2HRuzuDuzuGameLogicProcessor::Shot& shot)
        : state(dynamic_cast<State&>(shot.state)),
          shooter(dynamic_cast<Player&>(shot.player)),
          opponent(dynamic_cast<Player&>(shot.opponent)) {}

    bool isBreak() const { return state.inBreak(); }
    bool scratched() const { return shooter.isCueBall; }
    bool blackDown() const { return state.blackBallInPocket; }
    bool hitNothing() const { return !state.cueBallHasHitSomeBall; }
    bool hitLegalBallFirst() const { return state.cueBallHasHitRightBall; }
    bool pottedOwnBall() const { return state.hasRightBallInPocket; }
    bool missedCalledPocket() const { return calledPocket == false; }
};

// ---- fouls, and what else ends a turn ----

struct Ruling {
    enum class Turn { unchanged, passes, passesWithBallInHand };

    const char* message;
    bool (*applies)(const EightBallShot&);
    Turn turn = Turn::passesWithBallInHand;
    bool mayAmuseBot = false;
};
using Turn = Ruling::Turn;

// The first that applies counts. When none does, the pot was legal, and the shooter goes on.
const Ruling rulings[] = {
    {"Pocketed8Ball", [](const EightBallShot& s) { return s.blackDown() && !s.scratched() && s.isBreak(); },
     Turn::unchanged},
    {"Pocketed8Ball", [](const EightBallShot& s) { return s.blackDown() && !s.scratched(); }},
    {"Pocketed8BallAndScratched", [](const EightBallShot& s) { return s.blackDown(); }, Turn::passesWithBallInHand,
     true},
    {"Scratched", [](const EightBallShot& s) { return s.scratched(); }, Turn::passesWithBallInHand, true},
    {"HitCueOffTable", [](const EightBallShot& s) { return s.state.cueBallJumpedOutOfTable; },
     Turn::passesWithBallInHand, true},
    {"HitBlackBallOffTable", [](const EightBallShot& s) { return s.state.blackBallJumpedOutOfTable; },
     Turn::passesWithBallInHand, true},
    {"cueDidntHitAnyBalls", [](const EightBallShot& s) { return s.hitNothing(); }},
    {"HitWrongBallFirst", [](const EightBallShot& s) { return !s.hitLegalBallFirst(); }},
    {"ballMustHitRail",
     [](const EightBallShot& s) { return !s.pottedOwnBall() && s.state.ballsThatHitRailDuringShot.empty(); }},
    {"noBallsSunk", [](const EightBallShot& s) { return !s.pottedOwnBall(); }, Turn::passes, true},
    {"wrongPocket", [](const EightBallShot& s) { return s.missedCalledPocket(); }},
    {"NonCushionShot", [](const EightBallShot& s) { return !s.cushionMet; }},
};

void rule(const EightBallShot& shot, ShotVerdict& verdict) {
    const bool isLocalShooter = AightRuzuDuzuGameLogicProcessor::isLocalPlayer(shot.shooter);
    const auto* const ruling = std::ranges::find_if(rulings, [&](const Ruling& r) { return r.applies(shot); });
    if (ruling == std::end(rulings)) {
        if (!shot.state.playersHasBallType || shot.state.playerTypeMessageDisplayed) return;
        const Player& localPlayer = isLocalShooter ? shot.shooter : shot.opponent;
        verdict.message.key = localPlayer.isSolids() ? "youAreSolids" : "youAreStripes";
        shot.state.playerTypeMessageDisplayed = true;
        return;
    }
    if (ruling->turn != Turn::unchanged) shot.state.needToChangeTurn = true;
    if (ruling->turn == Turn::passesWithBallInHand) shot.state.cueBallInHand = true;
    verdict.message = {AightRuzuDuzuGameLogicProcessor::messageKey(ruling->message, shot.shooter),
                       isLocalShooter && shot.state.needToChangeTurn};
    verdict.mayAmuseBot = ruling->mayAmuseBot;
}

// A break must send balls to the cushions when it pockets none.
bool isWeakBreak(const EightBallShot& shot) {
    return shot.isBreak() && !shot.pottedOwnBall() &&
           shot.state.ballsThatHitRailDuringShot.size() <
               AightRuzuDuzuGameLogicProcessor::MIN_BALLS_TO_TOUCH_RAIL_DURING_BREAK;
}

// ---- the end of the game ----

bool isBlackLegal(const EightBallShot& shot) {
    return shot.shooter.isBlack && !shot.scratched() && shot.hitLegalBallFirst() && !shot.missedCalledPocket() &&
           shot.cushionMet;
}
// What the tour forgives.
bool goesOnAfterFoulOnBlack(const EightBallShot& shot) {
    const Rules& rules = shot.state.rules;
    return rules.continueOnPocket8BallAndFoul || (shot.shooter.isBlack && rules.continueOnPocket8BallAndScratch);
}
bool isGameOver(const EightBallShot& shot) {
    if (shot.blackDown()) return isBlackLegal(shot) || !(shot.isBreak() || goesOnAfterFoulOnBlack(shot));
    return shot.state.blackBallJumpedOutOfTable && !goesOnAfterFoulOnBlack(shot);
}

bool hasShooterWon(const EightBallShot& shot) {
    if (shot.state.blackBallJumpedOutOfTable || shot.state.cueBallJumpedOutOfTable || !shot.shooter.isBlack)
        return false;
    if (shot.calledPocket) return *shot.calledPocket && shot.cushionMet;
    return !shot.scratched() && shot.hitLegalBallFirst();  // a missing cushion doesn't cost the game
}
const char* reasonOfLoss(const EightBallShot& shot) {
    if (shot.state.blackBallJumpedOutOfTable) return "HitBlackBallOffTable";
    if (shot.state.cueBallJumpedOutOfTable) return "HitCueOffTable";
    const bool hadCalledBlack = shot.calledPocket && shot.shooter.isBlack;
    if (!shot.hitLegalBallFirst() && shot.shooter.isBlack) return "HitWrongBallFirst";
    if (shot.scratched()) return "Pocketed8BallAndScratched";
    if (!shot.cushionMet) return "NonCushionShot";
    return hadCalledBlack ? "wrongPocket" : "Pocketed8Ball";
}

// ---- solids and stripes ----

void countPot(const EightBallShot& shot, PocketedBall pot) {
    if (AightRuzuDuzuGameLogicProcessor::isValidShotCallOut(shot.state, shot.shooter, pot.ballId))
        AightRuzuDuzuGameLogicProcessor::updateShotStats(shot.state, shot.shooter, pot);
}

// The first ball of a group that drops legally after the break decides who plays what.
void assignGroups(const EightBallShot& shot, int ballId) {
    shot.state.playersHasBallType = shot.state.hasRightBallInPocket = !Logic::isBlackBall(ballId);
    if (shot.state.playersHasBallType) {
        shot.shooter.setIsStripes(Logic::isStripesBall(ballId));
        shot.opponent.setIsStripes(!Logic::isStripesBall(ballId));
    }
    shot.shooter.setActiveBalls(shot.state.pocketedBallIds);
    shot.opponent.setActiveBalls(shot.state.pocketedBallIds);
}
// True when the table was open and balls went down.
bool assignGroupsIfRequired(const EightBallShot& shot) {
    if (shot.state.playersHasBallType || !shot.hitLegalBallFirst() || shot.isBreak() || shot.scratched()) return false;
    for (const PocketedBall pot : shot.state.pocketedBallIdsDuringShot) {
        if (!shot.state.playersHasBallType) {
            assignGroups(shot, pot.ballId);
            countPot(shot, pot);
        } else if (shot.shooter.hasSameBallType(pot.ballId)) {
            shot.state.hasRightBallInPocket = true;
            countPot(shot, pot);
        }
        shot.shooter.updateActiveBalls(pot.ballId);
        shot.opponent.updateActiveBalls(pot.ballId);
    }
    return !shot.state.pocketedBallIdsDuringShot.empty();
}

}  // namespace

// ---- while the balls roll ----

bool AightRuzuDuzuGameLogicProcessor::isValidShotCallOut(const AightRuzuDuzuGameState& state,
                                                         const AightRuzuDuzuPlayer& player, int ballId) {
    if (state.cueBallInPocket() || state.isInTutorial || state.inBreak()) return false;
    return !state.playersHasBallType || (state.hasRightBallInPocket && player.hasSameBallType(ballId));
}

bool AightRuzuDuzuGameLogicProcessor::onPot(const Shot& played, PocketedBall pot) const {
    const EightBallShot shot(played);
    AightRuzuDuzuGameState& state = shot.state;
    if (Logic::isCueBall(pot.ballId)) {
        shot.shooter.isCueBall = shot.shooter.myTurn;
        state.setCueBallInPocket(true);
        state.cueBallInHand = state.needToChangeTurn = true;
        return state.playersHasBallType;
    }
    state.updatePocketedBalls(pot.ballId, pot.pocketId);
    if (Logic::isBlackBall(pot.ballId)) state.blackBallInPocket = true;
    if (shot.isBreak()) {
        if (!Logic::isBlackBall(pot.ballId)) state.hasRightBallInPocket = true;
    } else if (state.playersHasBallType) {
        if (shot.shooter.hasSameBallType(pot.ballId)) {
            state.hasRightBallInPocket = true;
            countPot(shot, pot);
        }
        shot.shooter.updateActiveBalls(pot.ballId);
        shot.opponent.updateActiveBalls(pot.ballId);
    }  // on an open table the groups are settled when the balls lie still
    return state.playersHasBallType;
}

void AightRuzuDuzuGameLogicProcessor::onBallLeftTable(SyncH2HRuzuDuzuGameState& state, int ballId) const {
    if (Logic::isBlackBall(ballId)) dynamic_cast<AightRuzuDuzuGameState&>(state).blackBallJumpedOutOfTable = true;
}

// ---- when they lie still ----

ShotVerdict AightRuzuDuzuGameLogicProcessor::onEndShot(const Shot& played, Vec3 cueBallEndPosition) const {
    EightBallShot shot(played);
    ShotVerdict verdict;
    if (shot.state.hasToPlayACushionShot(shot.shooter)) {
        shot.cushionMet = isCushionShot(shot.state.ballCollisionEventRecorder()->collisionEvents,
                                        shot.state.pocketedBallIdsDuringShot);
    }
    verdict.activeBallsChanged = assignGroupsIfRequired(shot);
    shot.calledPocket = shot.shooter.verifyCalledShot(shot.hitLegalBallFirst(), shot.state.pocketedBallIdsDuringShot);

    const bool isLocalShooter = isLocalPlayer(shot.shooter);
    if (isGameOver(shot)) {
        shot.shooter.isWinner = hasShooterWon(shot);
        shot.opponent.isWinner = !shot.shooter.isWinner;
        if (!shot.shooter.isWinner) verdict.message.key = messageKey(reasonOfLoss(shot), shot.shooter);
        verdict.message.isNegative = shot.shooter.isWinner != isLocalShooter;
        shot.state.gameIsComplete = true;
        shot.state.needToChangeTurn = false;
    } else if (isWeakBreak(shot)) {
        shot.state.needToChangeTurn = shot.state.resetTable = shot.state.cueBallInHand = true;
        verdict.message = {"weakBreak", isLocalShooter};
    } else {
        rule(shot, verdict);
        if (!shot.hitNothing()) shot.state.setInBreak(false);
        shot.shooter.onEndShot(shot.state, true);
        shot.opponent.onEndShot(shot.state, false);
    }
    shot.state.onEndShot(shot.shooter, shot.opponent, cueBallEndPosition);
    return verdict;
}
