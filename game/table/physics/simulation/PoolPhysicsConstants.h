// The numbers of the ball model: metres, kilograms, seconds and radians. Changing one changes the end of every shot.
#pragma once
#include "game/table/physics/numbers/FVector3.h"

namespace PoolPhysicsConstants {

inline constexpr Fix64 simulationStep = Fix64::one / Fix64(600);

// What a second leaves of a velocity, and what one step leaves: pow(damping, simulationStep).
inline constexpr Fix64 linearDamping{0.99999F}, angularDamping{0.95999F};
inline constexpr Fix64 defaultLinearDampingFactor = Fix64::fromRaw(0xFFFFFFB8);
inline constexpr Fix64 defaultAngularDampingFactor = Fix64::fromRaw(0xFFFB8A49);
inline constexpr Fix64 heavierAngularDampingFactor = angularDamping * Fix64(0.99F);

inline constexpr Fix64 poolBallMass{0.16F}, cuePoolBallMass{0.17F};
inline constexpr Fix64 poolBallRadius{0.035F}, poolBallRadiusSquared = poolBallRadius * poolBallRadius;
inline constexpr Fix64 inverseSphereInertiaFactor{2.5F};
inline constexpr Fix64 gravity{9.8F};

// How much of the speed a collision gives back, and how much it rubs.
inline constexpr Fix64 ballToBallRestitution{0.96F}, ballToRailRestitution{0.9F}, cueTipToBallRestitution = Fix64::one;
inline constexpr Fix64 ballToClothRestitution{0.5F}, ballToRailTopRestitution{0.9F};
inline constexpr Fix64 ballToBallFriction{0.05F}, ballToRailFriction{0.3F};
inline constexpr Fix64 tableRollingFriction{0.011F}, tableSlidingFriction{0.375F}, tableSideSpinFriction{0.003F};

// Thresholds on squared speeds.
inline constexpr Fix64 linearSleepThreshold{0.001F}, angularSleepThreshold{0.01F}, ballRollingThreshold{0.005F};
// Vertical speed from which a ball leaves the cloth.
inline constexpr Fix64 ballFlyVelocityThreshold{0.3F};
inline constexpr Fix64 zeroRange{1e-6F}, almostOrthogonalDotProduct{8.726e-5F};

}  // namespace PoolPhysicsConstants
