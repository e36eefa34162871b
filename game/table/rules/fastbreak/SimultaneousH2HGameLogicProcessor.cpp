/*
 * Decides who has won a fast break and replays simulated shots through the same player methods
 * that keep the score of a real one. A simulated shot goes through the shooter's onStartShot, then
 * the recorded events, then onEndShot, and only after that are its results and statistics read
 * from him. The verdict is drawn from both players' scores, or from their tie-break shots once a
 * tie-break is on. It is written into the state and the two players, so whoever calls this must
 * hand over objects that may be changed.
 */
#include "game/table/rules/fastbreak/SimultaneousH2HGameLogicProcessor.h"

#include <algorithm>

#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/ShotStats.h"
#include "game/table/rules/fastbreak/FastBreakShotInfo.h"
#include "game/table/rules/fastbreak/FastBreakVerdict.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/rules/scoring/ShotEvents.h"
#include "game/table/rules/scoring/Traps.h"

using Judge = SimultaneousH2HGameLogicProcessor;
using Penalty = SimultaneousH2HPenalty;

// ---- the match ----

namespace {

FastBreakVerdict verdictOn(const Judge::State& state, const Judge::Player& player1, const Judge::Player& player2) {
    const auto standingOf = [](const Judge::Player& player) {
        return FastBreakStanding{player.totalScore(), player.isFinished, player.reachedMaxShotLimit()};
    };
    if (!state.inTieBreak()) return judgeFastBreak(standingOf(player1), standingOf(player2));
    const auto &result1 = player1.tieBreakShotResult, &result2 = player2.tieBreakShotResult;
    // The tie-break stays open until both have a result; a turn that was let pass counts too, as
    // it leaves a result of its own.
    return result1 && result2 ? judgeTieBreak(*result1, *result2) : FastBreakVerdict::open;
}

}  // namespace

// Each call overwrites the tie and both winner flags, so an earlier verdict doesn't linger when
// the scores change.
bool SimultaneousH2HGameLogicProcessor::checkAndSetWinnerInfo(State& state, Player& player1, Player& player2) {
    const FastBreakVerdict verdict = verdictOn(state, player1, player2);
    state.gameTied = verdict == FastBreakVerdict::tied;
    player1.isWinner = verdict == FastBreakVerdict::firstWins;
    player2.isWinner = verdict == FastBreakVerdict::secondWins;
    // A first tie has tieBreakNum -1: gameTied becomes true, yet the answer is false, because the
    // tie-break is still to come. With tieBreakNum 0 the same tie returns true and the match is
    // drawn.
    return state.gameTied ? state.inTieBreak() : verdict != FastBreakVerdict::open;
}

void SimultaneousH2HGameLogicProcessor::onEndShot(State& state, Player& shooter, Player& other,
                                                  std::vector<BallMechanicalData> shootersBalls) const {
    // Has to come before the verdict, which reads the isFinished and the tie-break result that
    // this call sets.
    shooter.onEndShot(std::move(shootersBalls));
    state.gameIsComplete = checkAndSetWinnerInfo(state, shooter, other);
}

// ---- simulated shots ----

namespace {

// Feeds a copy of the shooter.
class SimulatedShot : public ShotEvents {
public:
    explicit SimulatedShot(Judge::Player& shooter) : shooter(shooter) {}

    std::vector<BallMechanicalData> newBalls;  // that traps brought

    void onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall, Vec3) override {
        shooter.onBallHitBall(ball, hitBall);
    }
    void onBallHitRail(const PoolBallPhysicsBody& ball, int railId) override { shooter.onBallHitRail(ball, railId); }
    void onBallInPocket(const PlayedBall& ball, int pocketId) override { shooter.onPocketingBall(ball, pocketId); }
    void onBallJumpOutOfTable(const PoolBallPhysicsBody& ball) override { shooter.onBallJumpOutOfTable(ball.id); }
    // Balls that a trap brings are gathered in newBalls, as the results of the simulation don't
    // hold them; processSimResults adds them at the end.
    void onTrapsSprung(const MiscForces& traps) override {
        springTraps(traps, shooter, shooter.shotNumber, *RuzuDuzuGameManager::instance()->poolEngineManager, newBalls);
    }

private:
    Judge::Player& shooter;
};

// Reads the shooter after his shot was replayed. Outside the tie-break he must have a record for
// the current shot, which onStartShot makes sure of.
UserShotTakenAction::ShotStats getShotStats(const Judge::Player& shooter, const AimState* aim) {
    const auto events = shooter.ballCollisionEventRecorder->getFilteredEvents();
    PotCounts kinds;
    UserShotTakenAction::ShotStats stats;
    if (!shooter.inTieBreak)
        for (const Penalty& penalty : shooter.lastShotResult()->penalties) {
            // Both ids are read without a check below; penaltyForPocketing fills them in for this
            // type.
            if (penalty.type != Penalty::Type::SunkTargetBall) continue;
            ++stats.ballsPocketed;
            kinds.add(Judge::kindOfPot(events, {*penalty.ballId, *penalty.pocketId}));
        }
    stats.comboShots = kinds.combo;
    stats.caromShots = kinds.carom;
    stats.kickShots = kinds.kick;
    stats.bankShots = kinds.bank;
    stats.scratched = shooter.cueBallInPocket;
    stats.isBreak = shooter.inBreak() && !shooter.inTieBreak;
    // A hard stroke that touched nothing doesn't count, and without an aim there is no force to
    // judge.
    stats.isKrellShot =
        aim && aim->forceApplied > ShotStats::MIN_FORCE_TO_BE_CONSIDERED_A_KRELL_SHOT && !events.empty();
    return stats;
}

}  // namespace

SimultaneousH2HSimResults SimultaneousH2HGameLogicProcessor::processSimResults(const ShotSimResults& results) const {
    // A state or player of another kind makes these casts throw std::bad_cast.
    auto& state = dynamic_cast<State&>(*results.gameState);
    auto& shooter = dynamic_cast<Player&>(*results.shotPlayer);
    // The players must include somebody besides the shooter, since the result is dereferenced
    // unchecked.
    const auto other =
        std::ranges::find_if(results.players, [&](const auto& one) { return one != results.shotPlayer; });

    // Clears the events and rails of the previous shot and opens the record that the replay adds
    // to, so it can't come after readShot.
    shooter.onStartShot();
    SimulatedShot shot(shooter);
    readShot(results, shot);
    std::vector<BallMechanicalData> balls = results.ballsStateAfterShot;
    // New balls go to the end: the tie-break takes the first state for the cue ball, and isDone
    // pairs states with balls by index.
    balls.insert(balls.end(), shot.newBalls.begin(), shot.newBalls.end());
    onEndShot(state, shooter, dynamic_cast<Player&>(**other), std::move(balls));

    SimultaneousH2HSimResults judged;
    judged.shotResults = shooter.isFinished ? H2HShotResult::OBJECTIVE_COMPLETE : H2HShotResult::CONTINUE_TURN;
    judged.shotStats = getShotStats(shooter, results.preShotAimState.get());
    judged.fastbreakShotInfo.shotResult = *shooter.lastShotResult();
    // An invalid or missed shot leaves the distance unset instead of reporting infinity.
    if (shooter.inTieBreak && shooter.tieBreakShotResult->isValid())
        judged.fastbreakShotInfo.tieBreakerDistance = shooter.tieBreakShotResult->distanceToTarget;
    return judged;
}

// Tries a shot out for its worth; the copies in the results are used up by it, so they can't be
// judged twice.
SimultaneousH2HGameLogicProcessor::Trial SimultaneousH2HGameLogicProcessor::judgeTrial(
    const ShotInfo&, const ShotSimResults& results) const {
    const SimultaneousH2HShotProgress shot = processSimResults(results).fastbreakShotInfo.shotResult;
    // Taking the shot costs 1, so a total of 1 is no foul. A total of 2, say with a scratch, is
    // one, even if a target ball went in as well, because this test comes first.
    if (shot.totalPenaltyThisShot > Penalty::pointsFor(Penalty::Type::TakeShot)) return Trial::Foul;
    return shot.targetBallSunkCount ? Trial::Pot : Trial::Legal;
}
