/*
 * Turns a stored table into the fixed geometry that the simulation asks about. The template is
 * checked while the first member is being built, and the later members are derived from it and
 * from each other in the order of their declaration. After that the body only answers questions,
 * such as which pocket a ball is over and whether the ball fits into the hole or overlaps its rim.
 */
#include "game/table/physics/simulation/PoolTablePhysicsBody.h"

#include <stdexcept>

using namespace PoolPhysicsConstants;

namespace {

// Returns its argument, so the check can run inside the initialiser list, before boundaryLine[0]
// is read.
const SerializablePoolTableBody& checked(const SerializablePoolTableBody& table) {
    if (table.boundaryLine.size() < 2) throw std::invalid_argument("the table template has no cushion line");
    if (table.pocketPositions.size() != PoolTablePhysicsBody::pocketCount)
        throw std::invalid_argument("the table template has " + std::to_string(table.pocketPositions.size()) +
                                    " pockets instead of 6");
    return table;
}

std::vector<PoolTableEdgeRect> facesBelow(const std::vector<PoolTableEdge>& edges, Fix64 height, Fix64 pocketRadius) {
    std::vector<PoolTableEdgeRect> faces;
    for (const PoolTableEdge& edge : edges) faces.emplace_back(edge, height, pocketRadius);
    return faces;
}

FBounds boundsOfPockets(const std::vector<FVector3>& pockets, Fix64 radius) {
    FBounds box(FVector3::zero, {Fix64(0.1F), Fix64(0.5F), Fix64(0.1F)});
    // Pushes each pocket outwards from the origin by its radius, which presumes a table centred
    // there: a pocket 1.5 from the origin extends the box to 1.56 with a radius of 0.06.
    for (const FVector3& pocket : pockets) box.encapsulate(pocket + normalize(pocket) * radius);
    return box;
}

}  // namespace

// Both areas change the full size of the cloth, so half goes to each side: a radius of 0.035 adds
// 0.0175 per side to the validation bounds, and 2.5 radii take 0.04375 per side off the safe area.
PoolTablePhysicsBody::PoolTablePhysicsBody(const SerializablePoolTableBody& table)
    : boundaryLine(checked(table).boundaryLine),
      pocketPositions(table.pocketPositions),
      pocketRadius(table.pocketRadius),
      pocketRadiusSquared(pocketRadius * pocketRadius),
      edgeHeight(boundaryLine[0].y),
      nonPocketTableEdges(table.nonPocketTableEdges()),
      edgeRects(facesBelow(table.tableEdges(), edgeHeight, pocketRadius)),
      clothBounds(table.clothBounds()),
      outerTableBounds(boundsOfPockets(pocketPositions, pocketRadius)),
      ballInsideTableValidationBounds(clothBounds.center, clothBounds.size() + FVector3::one * poolBallRadius),
      safeArea(clothBounds.center, clothBounds.size() - FVector3::one * poolBallRadius * Fix64(2.5F)) {}

std::optional<PocketContact> PoolTablePhysicsBody::pocketUnder(const PoolBallPhysicsBody& ball) const {
    for (int i = 0; i < pocketCount; i++) {
        // Height is ignored; only the horizontal distance of the ball's centre counts.
        const FVector3 fromCenter = (ball.position - pocketPositions[i]).flat();
        const Fix64 square = lengthSquared(fromCenter);
        if (square > pocketRadiusSquared) continue;
        // With a pocket of 0.06 and a ball of 0.035, a centre within 0.025 is clear of the rim,
        // and one between 0.025 and 0.06 touches it.
        const Fix64 inner = pocketRadius - ball.radius;
        if (square <= inner * inner) return PocketContact{i, false, {}};
        return PocketContact{i, true, pocketPositions[i] + normalize(fromCenter) * pocketRadius};
    }
    return {};
}
