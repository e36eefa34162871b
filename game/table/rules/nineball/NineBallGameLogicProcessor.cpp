/*
 * Judges a nine-ball shot. While the balls roll, onPot and onBallLeftTable only record facts and
 * set ball in hand in the shared state. When they lie still, onEndShot wraps that state in a
 * NineBallShot, fills in the cushion and pocket results, and asks first whether the 9 has won,
 * then which ruling ends the turn, then whether the shooter has fouled too often. The order
 * matters, because each step reads flags that the earlier ones have set. The state's own onEndShot
 * comes last, as it needs to know whether the game is over.
 */
#include "game/table/rules/nineball/NineBallGameLogicProcessor.h"

#include <algorithm>

#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"
#include "game/table/rules/nineball/NineRuzuDuzuPlayer.h"

namespace {

// A shot in the words of the rules.
struct NineBallShot {
    NineRuzuDuzuGameState& state;
    NineRuzuDuzuPlayer& shooter;
    NineRuzuDuzuPlayer& opponent;
    bool cushionMet = true;  // the ball went off a cushion, where the match asks for that
    bool pocketMet = true;   // it went into a pocket that counts on this table

    // The casts to references throw std::bad_cast if the state or a player belongs to another
    // game. cushionMet and pocketMet stay true until onEndShot works them out, so a rule that
    // isn't in force can't be broken.
    explicit NineBallShot(const SyncH2HRuzuDuzuGameLogicProcessor::Shot& shot)
        : state(dynamic_cast<NineRuzuDuzuGameState&>(shot.state)),
          shooter(dynamic_cast<NineRuzuDuzuPlayer&>(shot.player)),
          opponent(dynamic_cast<NineRuzuDuzuPlayer&>(shot.opponent)) {}

    bool scratched() const { return state.cueBallInPocket(); }
    bool lostBall() const { return state.ballJumpedOutOfTable; }
    bool hitNothing() const { return !state.cueBallHasHitSomeBall; }
    bool hitWrongBallFirst() const { return !state.cueBallHasHitRightBall; }
    bool pottedNothing() const { return !state.hasRightBallInPocket; }
    // Holds only when pottedNothing holds too, so it must stand before that one in the rulings.
    // With no pot and no ball at a rail the shot is a foul; with no pot but one ball at a rail it
    // is a plain miss.
    bool reachedNoCushion() const { return pottedNothing() && state.ballsThatHitRailDuringShot.empty(); }
    // A shooter who had to call but named no pocket fails as well, since an empty calledPocketId
    // equals no pocket's number.
    bool missedCalledPocket() const {
        return shooter.shouldCallShot(state.rules, state) &&
               std::ranges::none_of(pots(), [&](PocketedBall pot) { return pot.pocketId == shooter.calledPocketId; });
    }
    bool missedOpenPocket() const { return !pocketMet; }
    bool missedCushion() const { return !cushionMet; }

    const std::vector<PocketedBall>& pots() const { return state.pocketedBallIdsDuringShot; }
    bool pottedNineIn(std::optional<int> pocketId) const {
        return pocketId && std::ranges::count(pots(), PocketedBall{9, *pocketId}) > 0;
    }
    bool hasPocketRule() const { return state.layoutRules && state.layoutRules->usePocketRule; }
    // Needs layoutRules to be set, so callers ask hasPocketRule first. Without a list of valid
    // pockets, each pocket counts as closed.
    bool isPocketOpen(int pocketId) const {
        const auto& open = state.layoutRules->validPocketIds;
        return open && std::ranges::count(*open, pocketId) > 0;
    }
};

// ---- fouls, and what else ends a turn ----

struct Ruling {
    bool (NineBallShot::*applies)() const;
    const char* message;
    // False only for a plain miss, which passes the turn on but leaves the cue ball where it lies.
    bool ballInHand = true;
};

// The first that applies counts. When none does, the pot was legal, and the shooter goes on.
const Ruling rulings[] = {
    {&NineBallShot::scratched, "Scratched"},
    {&NineBallShot::lostBall, "HitBallOutOfTable"},
    {&NineBallShot::hitNothing, "cueDidntHitAnyBalls"},
    {&NineBallShot::hitWrongBallFirst, "HitWrongBallFirst"},
    {&NineBallShot::reachedNoCushion, "ballMustHitRail"},
    {&NineBallShot::pottedNothing, "noBallsSunk", false},
    {&NineBallShot::missedCalledPocket, "wrongPocket"},
    {&NineBallShot::missedOpenPocket, "wrongPocket"},
    {&NineBallShot::missedCushion, "NonCushionShot"},
};

ShotMessage rule(const NineBallShot& shot) {
    NineRuzuDuzuGameState& state = shot.state;
    const bool isLocalShooter = NineBallGameLogicProcessor::isLocalPlayer(shot.shooter);
    // Returns before the break is marked as over, so the state stays in the break, and resetTable
    // has the balls set up again before the next shot.
    if (NineBallGameLogicProcessor::isWeakBreak(state)) {
        state.needToChangeTurn = state.resetTable = state.cueBallInHand = true;
        return {"weakBreak", isLocalShooter};
    }
    const auto* const ruling = std::ranges::find_if(rulings, [&](const Ruling& r) { return (shot.*r.applies)(); });
    // Comes after the search, because missedCalledPocket asks for no call during the break.
    // Cleared any earlier, a pot from the break could be ruled a wrong pocket. A shot that hit
    // nothing leaves the break still to be played.
    if (!shot.hitNothing()) state.setInBreak(false);
    if (ruling == std::end(rulings)) return {};
    state.needToChangeTurn = true;
    // Ball in hand that was granted while the balls rolled is kept, even if the ruling itself
    // wouldn't grant it.
    state.cueBallInHand = state.cueBallInHand || ruling->ballInHand;
    return {NineBallGameLogicProcessor::messageKey(ruling->message, shot.shooter), isLocalShooter};
}

// On some tables only some pockets are open: for the first ball that drops, or for the ball that was hit first.
bool meetsPocketRule(const NineBallShot& shot) {
    if (!shot.hasPocketRule() || shot.pots().empty()) return true;
    // The ball that was hit first may not have dropped at all; then only the first pot can meet
    // the rule.
    const auto firstHit = std::ranges::find(shot.pots(), shot.state.firstHitBallId, &PocketedBall::ballId);
    return shot.isPocketOpen(shot.pots().front().pocketId) ||
           (firstHit != shot.pots().end() && shot.isPocketOpen(firstHit->pocketId));
}

// ---- the end of the game ----

bool isWonWithNine(const NineBallShot& shot) {
    // Reads cueBallInHand before rule has run, so here it stands for a potted cue ball or a ball
    // off the table.
    if (!shot.state.nineBallInPocket || shot.state.cueBallInHand) return false;
    const Rules& rules = shot.state.rules;
    const bool isValid = shot.cushionMet && shot.pocketMet;
    const std::optional<int> called = shot.shooter.calledPocketId;
    if (rules.callAllShots || rules.call9Ball) {
        if ((rules.cushionShot9Ball || rules.cushionShotAll) && !isValid) return false;
        // With callAllShots the 9 may win early if it drops in the called pocket. With call9Ball
        // alone it must also be the last ball: if the 4 is still on the table, the 9 doesn't win.
        return shot.pottedNineIn(called) && (rules.callAllShots || shot.state.remainingBalls.empty());
    }
    // Without a call rule, a 9 in whatever pocket wins, unless the table has a pocket rule. Then
    // the 9 itself must be in an open pocket; another ball in one isn't enough.
    return !shot.hasPocketRule() || (isValid && std::ranges::any_of(shot.pots(), [&](PocketedBall pot) {
                                         return pot.ballId == 9 && shot.isPocketOpen(pot.pocketId);
                                     }));
}

// Counts them too.
bool wasThirdFoulInARow(const NineBallShot& shot) {
    int& fouls = shot.shooter.consecutiveFouls;
    // Runs after rule, which sets cueBallInHand for fouls. With 2 fouls so far, another makes 3
    // and ends the game, while a shot without ball in hand sets the count back to 0. A weak break
    // counts too, as it also gives ball in hand.
    fouls = shot.state.cueBallInHand ? fouls + 1 : 0;
    return fouls >= NineBallGameLogicProcessor::MAX_CONSECUTIVE_FOULS;
}

ShotMessage endGame(const NineBallShot& shot) {
    // The game ends here either by a won 9 or by too many fouls. In the second case cueBallInHand
    // is set, so the shooter loses even if the 9 went down with that foul.
    shot.shooter.isWinner = shot.state.nineBallInPocket && !shot.state.cueBallInHand;
    shot.opponent.isWinner = !shot.shooter.isWinner;
    if (shot.shooter.isWinner) return {};
    return {NineBallGameLogicProcessor::messageKey("FouledManyTimes", shot.shooter),
            NineBallGameLogicProcessor::isLocalPlayer(shot.shooter)};
}

}  // namespace

// ---- while the balls roll ----

bool NineBallGameLogicProcessor::onPot(const Shot& shot, PocketedBall pot) const {
    if (RuzuDuzuGameLogic::isCueBall(pot.ballId)) {
        shot.state.setCueBallInPocket(true);
        shot.state.cueBallInHand = shot.state.needToChangeTurn = shot.player.isCueBall = true;
        return false;
    }
    shot.state.updatePocketedBalls(pot.ballId, pot.pocketId);
    updateShotStats(shot.state, shot.player, pot);
    // Set for each object ball, whatever its number. Whether the right ball was hit first is a
    // separate question, asked by hitWrongBallFirst.
    shot.state.hasRightBallInPocket = true;
    return true;
}
void NineBallGameLogicProcessor::onBallLeftTable(State& state, int /*ballId*/) const {
    dynamic_cast<NineRuzuDuzuGameState&>(state).ballJumpedOutOfTable = true;
    state.cueBallInHand = state.needToChangeTurn = true;
}

// ---- when they lie still ----

ShotVerdict NineBallGameLogicProcessor::onEndShot(const Shot& played, Vec3 cueBallEndPosition) const {
    NineBallShot shot(played);
    NineRuzuDuzuGameState& state = shot.state;
    // Must be asked before rule ends the break, since no cushion is demanded on the break shot.
    if (state.hasToPlayACushionShot(shot.shooter))
        shot.cushionMet = isCushionShot(state.ballCollisionEventRecorder()->collisionEvents, shot.pots());
    shot.pocketMet = meetsPocketRule(shot);

    state.gameIsComplete = isWonWithNine(shot);
    ShotMessage message;
    if (!state.gameIsComplete) {
        message = rule(shot);
        state.gameIsComplete = wasThirdFoulInARow(shot);
    }
    if (state.gameIsComplete) message = endGame(shot);
    state.onEndShot(shot.shooter, shot.opponent, cueBallEndPosition);
    return {.message = message, .activeBallsChanged = !shot.pottedNothing()};
}
