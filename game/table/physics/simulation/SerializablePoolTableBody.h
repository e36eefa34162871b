// A table as its template stores it, and what follows directly from the cushion line.
#pragma once
#include <vector>

#include "game/table/physics/simulation/PoolTableEdgeRect.h"

struct SerializablePoolTableBody {
    // The cushion line at the height of the cushions, clockwise seen from above, past the pockets in the order of
    // their ids and round behind each of them; the last point repeats the first.
    std::vector<FVector3> boundaryLine;
    std::vector<FVector3> pocketPositions;  // six centres, by pocket id
    Fix64 pocketRadius;

    static void describe(TypeDescription<SerializablePoolTableBody>& type);

    std::vector<PoolTableEdge> tableEdges() const;
    // The long straight cushions without the jaws of the pockets.
    std::vector<PoolTableEdge> nonPocketTableEdges() const;
    FBounds clothBounds() const;
};
