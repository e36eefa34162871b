// A player of the modes with traps on the cloth.
#pragma once
#include <optional>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Vec.h"

class PoolBall;
struct NoStopForce;

class ITrapPlayer {
public:
    virtual ~ITrapPlayer() = default;
    virtual void removeTrapAt(std::optional<Vec3> position) = 0;
    // Without new traps he keeps his own.
    virtual void updateBallSet(const std::vector<Ref<PoolBall>>& balls,
                               const std::optional<std::vector<NoStopForce>>& newTraps) = 0;
    virtual std::vector<Ref<PoolBall>> targetBalls() const = 0;
    virtual std::vector<Ref<PoolBall>> allBalls() const = 0;
};
