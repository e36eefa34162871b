// The table as the simulation sees it. It never changes after construction, so any number of simulations share one.
#pragma once
#include <vector>

#include "game/table/physics/simulation/PoolBallPhysicsBody.h"
#include "game/table/physics/simulation/SerializablePoolTableBody.h"

struct PocketContact {
    int pocketId;
    bool touchesRim;    // the ball isn't fully over the hole: it rests on the rim
    FVector3 rimPoint;  // below the ball, when it touches the rim
};

class PoolTablePhysicsBody {
public:
    static constexpr int backRailId = 2, frontRailId = 5;  // the short end cushions
    static constexpr int pocketCount = 6;

    // Refuses a template without a cushion line or with another number of pockets.
    explicit PoolTablePhysicsBody(const SerializablePoolTableBody& table);

    const std::vector<FVector3> boundaryLine, pocketPositions;
    const Fix64 pocketRadius, pocketRadiusSquared, edgeHeight;
    const std::vector<PoolTableEdge> nonPocketTableEdges;
    const std::vector<PoolTableEdgeRect> edgeRects;
    const FBounds clothBounds;
    const FBounds outerTableBounds;                 // round the mouths of the pockets
    const FBounds ballInsideTableValidationBounds;  // a ball that ends outside has left the table

    std::optional<PocketContact> pocketUnder(const PoolBallPhysicsBody& ball) const;
    // Away from cushions and pockets.
    bool isBallInSafeArea(const PoolBallPhysicsBody& ball) const { return safeArea.contains(ball.position.flat()); }

private:
    const FBounds safeArea;
};
