#include "game/table/modes/Relayed.h"

#include <cmath>

#include "game/features/h2h/api/PlayerControls.h"
#include "game/table/physics/PhysicsManager.h"

namespace {

constexpr float tableReach = 2;       // metres from the middle of the table
constexpr float roomReach = 500;      // pocketed balls are put far below it
constexpr float fastestCueBall = 12;  // metres a second
constexpr float strongestSpin = 100;

// False for what is no number.
bool isWithin(float value, float most) { return std::abs(value) <= most; }
bool isWithin(Vec3 v, float most) { return isWithin(v.x, most) && isWithin(v.y, most) && isWithin(v.z, most); }
bool isWithin(Quat q, float most) { return isWithin(Vec3{q.x, q.y, q.z}, most) && isWithin(q.w, most); }

}  // namespace

bool Relayed::isPocket(int pocketId) { return pocketId >= 0 && pocketId < std::ssize(PhysicsManager::allPocketIds); }

bool Relayed::isOverTable(const FVector3& position) { return isWithin(position.to<Vec3>(), tableReach); }

bool Relayed::isPlausible(const BallMechanicalData& ball) {
    return (ball.pocketId == -1 || isPocket(ball.pocketId)) && isWithin(ball.position.to<Vec3>(), roomReach) &&
           isWithin(ball.rotation.to<Quat>(), 2);
}

bool Relayed::isPlausible(const FImpulse& strike) {
    return isOverTable(strike.point) &&
           isWithin(strike.impulse.to<Vec3>(), fastestCueBall * PhysicsManager::cueBallMass()) &&
           isWithin(static_cast<float>(strike.shotSpinPower), strongestSpin);
}

bool Relayed::isPlausible(const CueControlUpdates& cue) {
    return isWithin(cue.cuePivotRotation, 2) && isWithin(cue.cueStickShotPoint, tableReach) &&
           isWithin(cue.cueUISliderValue, 1) && isWithin(cue.cueSliderAngle, 90);
}
