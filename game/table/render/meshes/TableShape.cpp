/*
 * Turns a table's stored physics outline into the flat plan that the meshes are built from. A size
 * is read once and then served from a map; reading picks four outline points for each cushion and
 * takes the cloth's half size from the noses. The pocket methods work in a space of the pocket's
 * own, with the table ahead, and toTable turns and shifts such points into table coordinates.
 */
#include "game/table/render/meshes/TableShape.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/app/Application.h"
#include "engine/base/Exception.h"
#include "engine/base/PerRun.h"
#include "engine/data/Files.h"
#include "engine/math/Numbers.h"
#include "engine/types/JsonValue.h"
#include "game/table/physics/simulation/SerializablePoolTableBody.h"

namespace {

// Numbers are stored as the raw integers of Fix64; a part that is no integer counts as zero.
FVector3 toVector(const JsonValue& json) {
    const auto part = [&](std::string_view name) {
        const std::int64_t* raw = json[name].as<std::int64_t>();
        return raw ? Fix64::fromRaw(*raw) : Fix64::zero;
    };
    return {part("x"), part("y"), part("z")};
}

std::vector<FVector3> toVectors(const JsonValue& json) {
    std::vector<FVector3> vectors;
    if (const auto* list = json.as<JsonValue::List>())
        for (const JsonValue& item : *list) vectors.push_back(toVector(item));
    return vectors;
}

// In the order of the pockets. Yaw 0 faces +z, so pocket 4 lies at the -z side, and pocket 1 with
// 180 lies opposite.
constexpr float yaws[] = {135, 180, 225, -45, 0, 45};  // of the pockets

Vec2 fromAbove(const FVector3& v) { return {static_cast<float>(v.x), static_cast<float>(v.z)}; }

}  // namespace

const TableShape& TableShape::ofSize(int feet) {
    static PerRun<std::map<int, TableShape>> all;
    const auto known = all->find(feet);
    if (known != all->end()) return known->second;
    const std::string file = application().settings.contentFolder + "/table/" + std::to_string(feet) + "-foot.json";
    // The file is read before anything is stored, so a failed read leaves no entry. A std::map
    // doesn't move its entries, so references given out earlier survive later sizes.
    return all->emplace(feet, read(readFile(file))).first->second;
}

TableShape TableShape::read(std::string_view physicsTemplate) {
    const auto json = fromJson<JsonValue>(physicsTemplate, JsonSettings::standard, "table template");
    SerializablePoolTableBody body;
    body.boundaryLine = toVectors(json["boundaryLine"]);
    body.pocketPositions = toVectors(json["pocketPositions"]);
    const std::int64_t* radius = json["pocketRadius"].as<std::int64_t>();

    TableShape shape;
    if (body.pocketPositions.size() != shape.pockets.size() || !radius)
        throw Exception("This is no table with six pockets");
    std::ranges::transform(body.pocketPositions, shape.pockets.begin(), fromAbove);
    shape.pocketRadius = static_cast<float>(Fix64::fromRaw(*radius));
    shape.noseHeight = static_cast<float>(body.boundaryLine.at(0).y);

    // The last point repeats the first.
    const auto points = static_cast<std::ptrdiff_t>(body.boundaryLine.size()) - 1;
    for (const PoolTableEdge& edge : body.nonPocketTableEdges()) {
        // The edge gives only the nose; one point before it and one after its end add the jaws.
        // With 18 distinct points and start 0 the steps pick 17, 0, 1 and 2; adding points keeps
        // the remainder from going negative.
        const std::ptrdiff_t start = std::ranges::find(body.boundaryLine, edge.start) - body.boundaryLine.begin();
        std::vector<Vec2>& cushion = shape.cushions.at(static_cast<std::size_t>(edge.railId));
        for (const std::ptrdiff_t step : {-1, 0, 1, 2})
            cushion.push_back(fromAbove(body.boundaryLine[static_cast<std::size_t>((start + step + points) % points)]));
        // Point 1 is where the nose starts. The end cushions give the largest x, the long ones the
        // largest z.
        shape.cloth = {std::max(shape.cloth.x, std::abs(cushion[1].x)),
                       std::max(shape.cloth.y, std::abs(cushion[1].y))};
    }
    // Catches a rail without an edge (0 points) as well as one with two (8 points).
    if (std::ranges::any_of(shape.cushions, [](const auto& cushion) { return cushion.size() != 4; }))
        throw Exception("The table's line has no cushion between two of its pockets");
    return shape;
}

// Two half ellipses joined at the sides. Angle 0 points to the back and pi to the table: a corner
// pocket of radius 0.06 with beyond 0.01 gives (0, -0.07) at angle 0 and (0, 0.07) at pi.
Vec2 TableShape::besidePocket(bool side, float angle, float beyond) const {
    const float across = pocketRadius * (side ? 0.84f : 0.96f), ahead = pocketRadius * (side ? 0.84f : 1),
                behind = pocketRadius * (side ? 0.95f : 1);
    const float s = std::sin(angle), c = std::cos(angle);
    return {s * (across + beyond), -c * ((c > 0 ? behind : ahead) + beyond)};
}

Vec2 TableShape::toTable(int pocket, Vec2 ownPoint) const {
    const float turn = yaws[pocket] * pi / 180, s = std::sin(turn), c = std::cos(turn);
    return pockets[static_cast<std::size_t>(pocket)] +
           Vec2{ownPoint.x * c + ownPoint.y * s, ownPoint.y * c - ownPoint.x * s};
}

// Undoes the turn of toTable for the first jaw point of the cushion that starts here. The absolute
// x makes one angle serve both sides: an own point (0.05, 0.05) gives 135 degrees.
float TableShape::jawAngle(int pocket) const {
    const auto place = static_cast<std::size_t>(pocket);
    const float turn = yaws[place] * pi / 180, s = std::sin(turn), c = std::cos(turn);
    const Vec2 way = cushions[place].front() - pockets[place], own = {way.x * c - way.y * s, way.x * s + way.y * c};
    return std::atan2(std::abs(own.x), -own.y);
}

// Halves the range from 0 to pi 24 times, looking for where the rim crosses the line at the back
// of the cushions. This relies on a single crossing; if no tried point lies past that line, the
// result is 0.
float TableShape::wrapAngle(int pocket, float beyond) const {
    const Vec2 back = cloth + Vec2{cushionDepth, cushionDepth};
    float behind = 0, ahead = pi;
    for (int i = 0; i < 24; ++i) {
        const float angle = (behind + ahead) / 2;
        const Vec2 place = toTable(pocket, besidePocket(isSide(pocket), angle, beyond));
        (std::abs(place.x) > back.x || std::abs(place.y) > back.y ? behind : ahead) = angle;
    }
    return behind;
}
