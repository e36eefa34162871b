/*
 * Derives the cushion pieces, their rails and the cloth area from the stored cushion line and
 * pocket centres. The line is cut into pieces between neighbouring points, and the middle of each
 * piece decides which pocket-to-pocket line, and so which rail, it belongs to. Filtering out short
 * and slanting pieces leaves the long cushions, and the box round those is the cloth. Nothing is
 * cached, so each call works everything out again.
 */
#include "game/table/physics/simulation/SerializablePoolTableBody.h"

#include <algorithm>
#include <stdexcept>

namespace {

// The straight line from a pocket to the next one.
struct PocketConnector {
    // The index of the pocket where the line starts, which also serves as the rail id.
    int id;
    FVector3 start, line;

    FVector3 alongLine(const FVector3& position) const { return project(position - start, normalize(line)); }
    bool passes(const FVector3& position) const {
        const FVector3 along = alongLine(position);
        // The sign rules out points before the start, which the length alone would let through.
        return dot(along, line) >= Fix64::zero && lengthSquared(along) <= lengthSquared(line);
    }
    Fix64 squaredDistanceTo(const FVector3& position) const {
        return lengthSquared(start + alongLine(position) - position);
    }
};

std::vector<PocketConnector> connect(const std::vector<FVector3>& pockets) {
    std::vector<PocketConnector> connectors;
    for (std::size_t i = 0; i < pockets.size(); i++)
        connectors.push_back({static_cast<int>(i), pockets[i], pockets[(i + 1) % pockets.size()] - pockets[i]});
    return connectors;
}

int railAt(const FVector3& position, const std::vector<PocketConnector>& connectors) {
    const PocketConnector* nearest = nullptr;
    for (const PocketConnector& connector : connectors) {
        if (!connector.passes(position)) continue;
        if (!nearest || connector.squaredDistanceTo(position) < nearest->squaredDistanceTo(position))
            nearest = &connector;
    }
    // A position beside none of the lines, such as one behind a corner, gets the rail that starts
    // at the nearest pocket.
    if (nearest) return nearest->id;
    const auto fromPocket = [&](const PocketConnector& c) { return lengthSquared(position - c.start); };
    return std::ranges::min_element(connectors, {}, fromPocket)->id;
}

bool isAlong(const FVector3& line, const FVector3& direction) {
    // Both vectors have length one, so the product is 1 or -1 when they are parallel, in either
    // sense. The tolerance allows about 2.5 degrees.
    const Fix64 turn = dot(line, direction), tolerance(0.001F);
    return abs(Fix64::one - turn) <= tolerance || abs(-Fix64::one - turn) <= tolerance;
}

}  // namespace

std::vector<PoolTableEdge> SerializablePoolTableBody::tableEdges() const {
    // railAt needs at least one connector to choose from.
    if (pocketPositions.empty()) throw std::invalid_argument("the table template has no pockets");
    const std::vector<PocketConnector> connectors = connect(pocketPositions);
    std::vector<PoolTableEdge> edges;
    // Begins at the second point, so n points give n - 1 pieces and an empty line gives none.
    for (std::size_t i = 1; i < boundaryLine.size(); i++) {
        const FVector3 &start = boundaryLine[i - 1], &end = boundaryLine[i];
        edges.push_back({start, end, railAt((start + end) * Fix64::half, connectors)});
    }
    return edges;
}

std::vector<PoolTableEdge> SerializablePoolTableBody::nonPocketTableEdges() const {
    std::vector<PoolTableEdge> edges = tableEdges();
    std::erase_if(edges, [](const PoolTableEdge& edge) {
        const FVector3 line = edge.end - edge.start, direction = normalize(line);
        // Compares squared lengths, so pieces of up to 0.5 m are dropped, as are those along
        // neither axis.
        return lengthSquared(line) <= Fix64(0.25F) ||
               (!isAlong(direction, FVector3::right) && !isAlong(direction, FVector3::forward));
    });
    return edges;
}

FBounds SerializablePoolTableBody::clothBounds() const {
    FBounds box(FVector3::zero, FVector3::one * Fix64(0.1F));
    for (const PoolTableEdge& edge : nonPocketTableEdges()) {
        box.encapsulate(edge.start);
        box.encapsulate(edge.end);
    }
    const FVector3 size = box.size();
    // Only the width and depth come from the cushions; the height is fixed at 0.5.
    return {box.center, {size.x, Fix64::half, size.z}};
}
