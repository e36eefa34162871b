// Places in a box on the table. The box ("cube") is a transform: its scale is the size, and it may be turned.
#pragma once
#include <optional>

#include "engine/math/Vec.h"
#include "engine/scene/Layers.h"
#include "game/table/physics/numbers/FVector3.h"

class Transform;

namespace Geometry {

Vec3 GetLocalPosition(Vec3 position, const Transform& cube);
Vec3 GetWordPosition(Vec3 localPosition, const Transform& cube);
bool SphereInCube(Vec3 position, float radius, const Transform& cube);  // touching a face counts as inside
bool circleInCube(Vec3 position, float radius, const Transform& cube);  // its height is that of the position alone
Vec3 ClampPositionInCube(Vec3 position, float radius, const Transform& cube);

// A free place on the cloth for a ball, near the desired one or the middle of the box.
std::optional<Vec3> ReactivateBallInCube(float ballRadius, const Transform& cube, LayerMask cloth, LayerMask balls,
                                         std::optional<Vec3> desiredPosition = std::nullopt);

Vec3 positionOnTable(const FVector3& position, float ballRadius);

}  // namespace Geometry
