// Writes the template of a pool table from a list of points that describes one quarter of it; content/table/ has the
// lists. Each line is `height H`, `radius R` (of the pockets), `corner X Z` or `side X Z` (their centres) or `point X
// Z`.
#include <cmath>
#include <fstream>
#include <iostream>
#include <sstream>

#include "game/table/physics/simulation/PoolTablePhysicsBody.h"
#include "tools/ShotFile.h"

namespace {

// Coordinates on a grid of 2^-16 m keep the normals of straight cushions exact. One that is a bit off makes the balls
// miss the cushion's face.
Fix64 onGrid(double metres) { return Fix64::fromRaw(std::llround(metres * 65536) * 65536); }

SerializablePoolTableBody readTable(std::istream& in) {
    SerializablePoolTableBody table;
    table.pocketPositions.resize(PoolTablePhysicsBody::pocketCount);
    std::vector<FVector3> quarter;
    Fix64 height;
    for (std::string line; std::getline(in, line);) {
        std::istringstream words(line);
        std::string kind;
        if (!(words >> kind) || kind[0] == '#') continue;
        double first = 0, second = 0;
        words >> first;
        const bool isNumber = kind == "height" || kind == "radius";
        if (!isNumber) words >> second;
        const FVector3 place{onGrid(first), {}, onGrid(second)};
        if (!words) throw std::invalid_argument("a number is missing: " + line);
        if (kind == "height")
            height = onGrid(first);
        else if (kind == "radius")
            table.pocketRadius = onGrid(first);
        else if (kind == "corner")
            table.pocketPositions[0] = place;
        else if (kind == "side")
            table.pocketPositions[1] = place;
        else if (kind == "point")
            quarter.push_back(place);
        else
            throw std::invalid_argument("unknown word: " + line);
    }

    const FVector3 corner = table.pocketPositions[0], side = table.pocketPositions[1];
    table.pocketPositions = {corner, side, {-corner.x, {}, corner.z}, -corner, -side, {corner.x, {}, -corner.z}};
    std::vector<FVector3>& line = table.boundaryLine;
    for (FVector3 point : quarter) line.push_back({point.x, height, point.z});
    for (std::size_t i = line.size(); i-- > 0;)
        if (line[i].x != Fix64::zero) line.push_back({-line[i].x, height, line[i].z});
    for (std::size_t i = 0, half = line.size(); i < half; i++) line.push_back({-line[i].x, height, -line[i].z});
    if (!quarter.empty()) line.push_back(line.front());
    return table;
}

void check(const SerializablePoolTableBody& table) {
    const PoolTablePhysicsBody body(table);
    if (body.nonPocketTableEdges.size() != PoolTablePhysicsBody::pocketCount)
        throw std::invalid_argument("there must be one straight cushion of more than 0.5 m between two pockets");
    for (const PoolTableEdge& edge : body.nonPocketTableEdges)
        if (!PoolTableEdgeRect(edge, body.edgeHeight, body.pocketRadius).plane.isInFront(FVector3::zero))
            throw std::invalid_argument("the cushion line must run clockwise");
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc != 2) throw std::invalid_argument("name one list of points");
        std::ifstream list(argv[1]);
        if (!list) throw std::invalid_argument("the file can't be read");
        const SerializablePoolTableBody table = readTable(list);
        check(table);
        shotfile::Json json;
        for (const FVector3& point : table.boundaryLine) json["boundaryLine"].push_back(shotfile::toJson(point));
        for (const FVector3& pocket : table.pocketPositions)
            json["pocketPositions"].push_back(shotfile::toJson(pocket));
        json["pocketRadius"] = table.pocketRadius.raw();
        std::cout << json.dump() << std::endl;
    } catch (const std::exception& failure) {
        std::cerr << "table-template: " << failure.what() << std::endl;
        return 1;
    }
}
