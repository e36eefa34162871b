/*
 * Range checks for the state of balls, strikes, cues and players received from another machine.
 * Each isPlausible overload tests the fields of one kind of message against the limits below and
 * returns false at the first that fails, changing nothing. The check of a whole player builds on
 * those for balls and pockets.
 */
#include "game/table/modes/Relayed.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "game/features/h2h/api/PlayerControls.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

namespace {

constexpr float tableReach = 2;       // metres from the middle of the table
constexpr float roomReach = 500;      // pocketed balls are put far below it
constexpr float fastestCueBall = 12;  // metres a second
constexpr float strongestSpin = 100;
constexpr int highestBallId = 15, mostShots = 100, mostPoints = 1000;
constexpr std::size_t mostTraps = 3;

// False for what is no number.
bool isWithin(float value, float most) { return std::abs(value) <= most; }
// Bounds each axis by itself, so the limit describes a box and not a length.
bool isWithin(Vec3 v, float most) { return isWithin(v.x, most) && isWithin(v.y, most) && isWithin(v.z, most); }
bool isWithin(Quat q, float most) { return isWithin(Vec3{q.x, q.y, q.z}, most) && isWithin(q.w, most); }
bool isCount(int value, int most) { return value >= 0 && value <= most; }

// The cue ball first, and no ball twice.
bool isSetOfBalls(const std::vector<BallMechanicalData>& balls) {
    std::set<int> ids;
    // Emptiness is tested first because front() needs an element. The insert reports false for an
    // id already seen, so ids 0, 3, 3 are refused at the third ball.
    return !balls.empty() && balls.front().id == 0 && std::ranges::all_of(balls, [&](const BallMechanicalData& ball) {
        return isCount(ball.id, highestBallId) && ids.insert(ball.id).second && Relayed::isPlausible(ball);
    });
}

}  // namespace

bool Relayed::isPocket(int pocketId) { return pocketId >= 0 && pocketId < std::ssize(PhysicsManager::allPocketIds); }

bool Relayed::isOverTable(const FVector3& position) { return isWithin(position.to<Vec3>(), tableReach); }

// Its rotation may have any length: the simulation lets that of a spinning ball grow.
bool Relayed::isPlausible(const BallMechanicalData& ball) {
    // A pocketId of -1 stands for a ball in no pocket; other values must be real pocket ids. The
    // wide room limit is used here because pocketed balls lie far from the table.
    return (ball.pocketId == -1 || isPocket(ball.pocketId)) && isWithin(ball.position.to<Vec3>(), roomReach);
}

bool Relayed::isPlausible(const FImpulse& strike) {
    // An impulse is mass times speed, so the speed limit is multiplied by the cue ball's mass
    // before comparing.
    return isOverTable(strike.point) &&
           isWithin(strike.impulse.to<Vec3>(), fastestCueBall * PhysicsManager::cueBallMass()) &&
           isWithin(static_cast<float>(strike.shotSpinPower), strongestSpin);
}

bool Relayed::isPlausible(const CueControlUpdates& cue) {
    // Limits hold in both directions: the slider value may run from -1 to 1 and the angle from -90
    // to 90.
    return isWithin(cue.cuePivotRotation, 2) && isWithin(cue.cueStickShotPoint, tableReach) &&
           isWithin(cue.cueUISliderValue, 1) && isWithin(cue.cueSliderAngle, 90);
}

bool Relayed::isPlausible(const SimultaneousH2HPoolPlayer& player) {
    const auto isShot = [](const auto& shot) {
        return isCount(shot.first, mostShots) && isCount(shot.second.totalPenaltyThisShot, mostPoints);
    };
    const auto isTurn = [](const auto& bonus) { return isCount(bonus.second, mostShots); };
    const auto liesOnTable = [](const NoStopForce& trap) { return isWithin(trap.pointOfOrigin, tableReach); };
    return isSetOfBalls(player.allBallsMechanicalData) && isCount(player.shotNumber, mostShots) &&
           std::ranges::all_of(player.resultPerShot, isShot) &&
           std::ranges::all_of(player.bonusState.lastTurnBonusEnabled, isTurn) &&
           isWithin(player.bonusState.feltBonusPos, tableReach) &&
           isWithin(player.tieBreakTargetPosition, tableReach) && player.traps.size() <= mostTraps &&
           std::ranges::all_of(player.traps, liesOnTable) &&
           (!player.hasPocketRule() || std::ranges::all_of(*player.gameRules->validPocketIds, isPocket));
}
