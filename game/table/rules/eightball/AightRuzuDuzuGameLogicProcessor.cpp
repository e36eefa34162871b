/*
 * Judges an eight-ball shot in two phases. While the balls roll, onPot() and onBallLeftTable()
 * note in the state and the players what went down or off the table. When they lie still,
 * onEndShot() settles the groups on an open table, checks the called pocket, and then picks one
 * outcome: the game is over, a weak break is racked again, or the table of rulings decides who
 * plays on. The order matters, because each step reads flags that earlier ones set.
 */
#include "game/table/rules/eightball/AightRuzuDuzuGameLogicProcessor.h"

#include <algorithm>

#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"

namespace {

using Logic = RuzuDuzuGameLogic;

// A shot in the words of the rules.
struct EightBallShot {
    AightRuzuDuzuGameState& state;
    AightRuzuDuzuPlayer& shooter;
    AightRuzuDuzuPlayer& opponent;
    std::optional<bool> calledPocket;  // whether the called pocket was made; empty when none was called
    bool cushionMet = true;            // the ball went off a cushion, where the match asks for that

    // Wraps references, so whatever the functions below change is changed in the match itself. A
    // state or player of another game makes the casts throw.
    explicit EightBallShot(const SyncH2HRuzuDuzuGameLogicProcessor::Shot& shot)
        : state(dynamic_cast<AightRuzuDuzuGameState&>(shot.state)),
          shooter(dynamic_cast<AightRuzuDuzuPlayer&>(shot.player)),
          opponent(dynamic_cast<AightRuzuDuzuPlayer&>(shot.opponent)) {}

    // On a player, isCueBall means that the cue ball went down in his turn; onPot() sets it.
    bool scratched() const { return shooter.isCueBall; }
    bool pottedBlack() const { return state.blackBallInPocket; }
    bool pottedBlackInBreak() const { return pottedBlack() && !scratched() && !lostCueBall() && state.inBreak(); }
    bool pottedBlackAndCueBall() const { return pottedBlack() && scratched(); }
    bool pottedNothing() const { return !state.hasRightBallInPocket; }  // of his own
    bool lostCueBall() const { return state.cueBallJumpedOutOfTable; }
    bool lostBlack() const { return state.blackBallJumpedOutOfTable; }
    bool hitNothing() const { return !state.cueBallHasHitSomeBall; }
    bool hitWrongBallFirst() const { return !state.cueBallHasHitRightBall; }
    // A pot of his own makes up for the missing cushion, so the rail counts just when nothing
    // right was potted.
    bool reachedNoCushion() const { return pottedNothing() && state.ballsThatHitRailDuringShot.empty(); }
    // An empty optional isn't equal to false, so a shot without a called pocket is not a missed
    // one.
    bool missedCalledPocket() const { return calledPocket == false; }
    bool missedCushion() const { return !cushionMet; }
};

// ---- fouls, and what else ends a turn ----

enum class Turn { goesOn, passes, passesWithBallInHand };

// As the first match wins, special rows must stand above general ones. Black and cue ball together
// match three rows, pottedBlackAndCueBall, pottedBlack and scratched, and the combined one has to
// be found first.
struct Ruling {
    bool (EightBallShot::*applies)() const;
    const char* message;
    // A row that names no turn gives the opponent the ball in hand.
    Turn turn = Turn::passesWithBallInHand;
    bool mayAmuseBot = false;
};

// The first that applies counts. When none does, the pot was legal, and the shooter goes on.
const Ruling rulings[] = {
    {&EightBallShot::pottedBlackInBreak, "Pocketed8Ball", Turn::goesOn},
    {&EightBallShot::pottedBlackAndCueBall, "Pocketed8BallAndScratched", Turn::passesWithBallInHand, true},
    {&EightBallShot::pottedBlack, "Pocketed8Ball"},
    {&EightBallShot::scratched, "Scratched", Turn::passesWithBallInHand, true},
    {&EightBallShot::lostCueBall, "HitCueOffTable", Turn::passesWithBallInHand, true},
    {&EightBallShot::lostBlack, "HitBlackBallOffTable", Turn::passesWithBallInHand, true},
    {&EightBallShot::hitNothing, "cueDidntHitAnyBalls"},
    {&EightBallShot::hitWrongBallFirst, "HitWrongBallFirst"},
    {&EightBallShot::reachedNoCushion, "ballMustHitRail"},
    {&EightBallShot::pottedNothing, "noBallsSunk", Turn::passes, true},
    {&EightBallShot::missedCalledPocket, "wrongPocket"},
    {&EightBallShot::missedCushion, "NonCushionShot"},
};

void rule(const EightBallShot& shot, ShotVerdict& verdict) {
    const bool isLocalShooter = AightRuzuDuzuGameLogicProcessor::isLocalPlayer(shot.shooter);
    const auto* const ruling = std::ranges::find_if(rulings, [&](const Ruling& r) { return (shot.*r.applies)(); });
    if (ruling == std::end(rulings)) {
        // A legal shot is silent, except that the groups are announced once as soon as they are
        // known.
        if (!shot.state.playersHasBallType || shot.state.playerTypeMessageDisplayed) return;
        // The message speaks to the player at this device. When the remote shooter has got solids,
        // the local one reads "youAreStripes".
        const AightRuzuDuzuPlayer& localPlayer = isLocalShooter ? shot.shooter : shot.opponent;
        verdict.message.key = localPlayer.isSolids() ? "youAreSolids" : "youAreStripes";
        shot.state.playerTypeMessageDisplayed = true;
        return;
    }
    // The flags are set here but not cleared, because onPot() may already have passed the turn for
    // a pocketed cue ball.
    if (ruling->turn != Turn::goesOn) shot.state.needToChangeTurn = true;
    if (ruling->turn == Turn::passesWithBallInHand) shot.state.cueBallInHand = true;
    // Shown as bad news just to a local shooter who loses his turn.
    verdict.message = {AightRuzuDuzuGameLogicProcessor::messageKey(ruling->message, shot.shooter),
                       isLocalShooter && shot.state.needToChangeTurn};
    verdict.mayAmuseBot = ruling->mayAmuseBot;
}

// ---- the end of the game ----

bool isBlackLegal(const EightBallShot& shot) {
    return shot.shooter.isBlack && !shot.scratched() && !shot.hitWrongBallFirst() && !shot.missedCalledPocket() &&
           !shot.missedCushion();
}
// What the tour forgives.
bool goesOnAfterFoulOnBlack(const EightBallShot& shot) {
    // The first rule forgives in each case, the second just a shooter who was already on the
    // black.
    const Rules& rules = shot.state.rules;
    return rules.continueOnPocket8BallAndFoul || (shot.shooter.isBlack && rules.continueOnPocket8BallAndScratch);
}
bool isGameOver(const EightBallShot& shot) {
    // A black potted too early, after the break and with no forgiving rule, gives !(false ||
    // false), so the game ends, and hasShooterWon() then makes it a loss. In the break the same
    // pot lets play go on.
    if (shot.pottedBlack()) return isBlackLegal(shot) || !(shot.state.inBreak() || goesOnAfterFoulOnBlack(shot));
    return shot.lostBlack() && !goesOnAfterFoulOnBlack(shot);
}

bool hasShooterWon(const EightBallShot& shot) {
    if (shot.lostBlack() || shot.lostCueBall() || !shot.shooter.isBlack) return false;
    // The condition asks whether a pocket was called at all; the star then reads whether it was
    // made.
    if (shot.calledPocket) return *shot.calledPocket && !shot.missedCushion();
    return !shot.scratched() && !shot.hitWrongBallFirst();  // a missing cushion doesn't cost the game
}
const char* reasonOfLoss(const EightBallShot& shot) {
    if (shot.lostBlack()) return "HitBlackBallOffTable";
    if (shot.lostCueBall()) return "HitCueOffTable";
    if (shot.shooter.isBlack && shot.hitWrongBallFirst()) return "HitWrongBallFirst";
    if (shot.scratched()) return "Pocketed8BallAndScratched";
    if (shot.missedCushion()) return "NonCushionShot";
    // Asked after a loss, so a called pocket that gets this far was missed: made, and with the
    // cushion met, it would have won.
    return shot.shooter.isBlack && shot.calledPocket ? "wrongPocket" : "Pocketed8Ball";
}

// ---- solids and stripes ----

void countPot(const EightBallShot& shot, PocketedBall pot) {
    if (AightRuzuDuzuGameLogicProcessor::isValidShotCallOut(shot.state, shot.shooter, pot.ballId))
        AightRuzuDuzuGameLogicProcessor::updateShotStats(shot.state, shot.shooter, pot);
}
void notePot(const EightBallShot& shot, PocketedBall pot) {
    if (shot.shooter.hasSameBallType(pot.ballId)) {
        // Must be set before countPot(), whose check asks for this flag once the groups are known.
        shot.state.hasRightBallInPocket = true;
        countPot(shot, pot);
    }
    // Both lists are brought up to date, since the shooter may also sink a ball of his opponent.
    shot.shooter.updateActiveBalls(pot.ballId);
    shot.opponent.updateActiveBalls(pot.ballId);
}

void assignGroups(const EightBallShot& shot, int ballId) {
    shot.state.playersHasBallType = true;
    shot.shooter.setIsStripes(Logic::isStripesBall(ballId));
    shot.opponent.setIsStripes(!Logic::isStripesBall(ballId));
    // Needs the groups from the lines above. It passes what has dropped in the whole game, so
    // balls that went down earlier, as in the break, are taken into account.
    shot.shooter.setActiveBalls(shot.state.pocketedBallIds);
    shot.opponent.setActiveBalls(shot.state.pocketedBallIds);
}
// The first ball of a group that drops legally after the break decides who plays what. True when the table was open
// and balls went down.
bool assignGroupsIfRequired(const EightBallShot& shot) {
    const bool isOpen = !shot.state.playersHasBallType && !shot.state.inBreak();
    // After a scratch or a wrong first hit the table stays open, whatever went down.
    if (!isOpen || shot.hitWrongBallFirst() || shot.scratched()) return false;
    for (const PocketedBall pot : shot.state.pocketedBallIdsDuringShot) {
        if (!shot.state.playersHasBallType) {
            // The black can't decide a group, so it is counted and the next ball is looked at.
            if (Logic::isBlackBall(pot.ballId)) {
                countPot(shot, pot);
                continue;
            }
            assignGroups(shot, pot.ballId);
        }
        // Also runs for the ball that has just decided. If 3 and then 11 drop, the shooter gets
        // solids: 3 counts as his pot, while 11 just updates the active balls.
        notePot(shot, pot);
    }
    return !shot.state.pocketedBallIdsDuringShot.empty();
}

}  // namespace

// ---- while the balls roll ----

bool AightRuzuDuzuGameLogicProcessor::isValidShotCallOut(const AightRuzuDuzuGameState& state,
                                                         const AightRuzuDuzuPlayer& player, int ballId) {
    if (state.cueBallInPocket() || state.isInTutorial || state.inBreak()) return false;
    // On an open table each pot counts; later it takes a ball of his own type.
    return !state.playersHasBallType || (state.hasRightBallInPocket && player.hasSameBallType(ballId));
}

bool AightRuzuDuzuGameLogicProcessor::onPot(const Shot& played, PocketedBall pot) const {
    const EightBallShot shot(played);
    AightRuzuDuzuGameState& state = shot.state;
    if (Logic::isCueBall(pot.ballId)) {
        shot.shooter.isCueBall = shot.shooter.myTurn;
        state.setCueBallInPocket(true);
        // Noted at once, while the balls still roll. The early return keeps the cue ball out of
        // the list of pocketed balls, from which groups are assigned.
        state.cueBallInHand = state.needToChangeTurn = true;
        return state.playersHasBallType;
    }
    state.updatePocketedBalls(pot.ballId, pot.pocketId);
    if (Logic::isBlackBall(pot.ballId)) state.blackBallInPocket = true;
    if (state.inBreak()) {
        // In the break any ball but the black keeps the shooter at the table, though it gives him
        // no group yet.
        if (!Logic::isBlackBall(pot.ballId)) state.hasRightBallInPocket = true;
    } else if (state.playersHasBallType) {
        notePot(shot, pot);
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
    // Where no cushion is asked for, cushionMet stays true and the later checks pass.
    if (shot.state.hasToPlayACushionShot(shot.shooter)) {
        shot.cushionMet = isCushionShot(shot.state.ballCollisionEventRecorder()->collisionEvents,
                                        shot.state.pocketedBallIdsDuringShot);
    }
    // Has to come before the rulings. On an open table onPot() leaves hasRightBallInPocket alone,
    // so without this step a first legal pot would be ruled as "noBallsSunk".
    verdict.activeBallsChanged = assignGroupsIfRequired(shot);
    shot.calledPocket = shot.shooter.verifyCalledShot(!shot.hitWrongBallFirst(), shot.state.pocketedBallIdsDuringShot);

    const bool isLocalShooter = isLocalPlayer(shot.shooter);
    if (isGameOver(shot)) {
        shot.shooter.isWinner = hasShooterWon(shot);
        shot.opponent.isWinner = !shot.shooter.isWinner;
        if (!shot.shooter.isWinner) verdict.message.key = messageKey(reasonOfLoss(shot), shot.shooter);
        // Bad news when the local player has lost: either he shot and didn't win, or the other one
        // shot and won.
        verdict.message.isNegative = shot.shooter.isWinner != isLocalShooter;
        shot.state.gameIsComplete = true;
        // Takes back what a pocketed cue ball may have set in onPot(), as nobody plays on.
        shot.state.needToChangeTurn = false;
    } else if (isWeakBreak(shot.state)) {
        // The opponent gets the new rack with the ball in hand. This path doesn't end the break.
        shot.state.needToChangeTurn = shot.state.resetTable = shot.state.cueBallInHand = true;
        verdict.message = {"weakBreak", isLocalShooter};
    } else {
        rule(shot, verdict);
        // Must follow rule(), which still asks whether this shot was the break to forgive a potted
        // black. A break that hit nothing doesn't use it up.
        if (!shot.hitNothing()) shot.state.setInBreak(false);
        shot.shooter.onEndShot(shot.state, true);
        shot.opponent.onEndShot(shot.state, false);
    }
    // Comes last and for all three outcomes, when winner, turn and ball in hand have been settled.
    shot.state.onEndShot(shot.shooter, shot.opponent, cueBallEndPosition);
    return verdict;
}
