/*
 * Derives the parts of the table from one TableShape, so that cloth, cushions, wood and leather
 * meet without sharing vertices. The usual path is a line seen from above, a profile of steps
 * beside it, one ring for each step, and a loft between the rings. Lines run clockwise around the
 * table, so left means away from its middle, and profiles go from left to right or, on outer
 * walls, upwards. Heights count from the cloth. The meshes for pockets are built around a single
 * pocket in its own space, while the cloth and the wood go through `toTable` for all six.
 */
#include "game/table/render/meshes/TableMeshes.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"
#include "game/table/render/meshes/MeshBuilder.h"
#include "game/table/render/meshes/RoomMeshes.h"

namespace {

using Corner = MeshBuilder::Corner;
using Ring = MeshBuilder::Ring;

constexpr float leatherWidth = 0.028f;  // on top of the wood, around a pocket

Vec3 withY(Vec3 place, float height) { return {place.x, height, place.z}; }
Vec3 at(Vec2 place, float height) { return {place.x, height, place.y}; }
Color32 grey(float value) { return toColor32(Color{value, value, value, 1}); }

// Distance to the left of a line, and height.
struct Step {
    // Negative to the right, which is towards the middle of the table. The height isn't relative
    // to the line but to the cloth.
    float left, height;
    float brightness = 1;
};

// The picture is laid flat over the table, in metres. Steps of one profile give rings of equal
// length because `offsetLine` keeps the number of points.
Ring ringAt(std::span<const Vec2> line, const Step& step, bool closed) {
    Ring ring;
    for (const Vec2 point : offsetLine(line, step.left, closed))
        ring.push_back({at(point, step.height), point, grey(step.brightness)});
    return ring;
}

// Along the wood a cushion is straight; its ends meet the top of its jaws.
constexpr float atWood = 0.0465f, atTop = 0.014f, topOverNose = 0.0035f;
// Steps nearer than `atWood` follow the cushion's line, jaws included. From there on, the ring is
// held to a line parallel to the rail, and its two ends are taken from the ring at `atTop`. Only
// positions change; the picture keeps its coordinates.
Ring cushionRing(const TableShape& shape, std::span<const Vec2> cushion, const Step& step) {
    Ring ring = ringAt(cushion, step, false);
    if (step.left < atWood) return ring;
    // Points 1 and 2 are the two ends of the nose; the jaws lie before and after them.
    const Vec2 middle = (cushion[1] + cushion[2]) * 0.5f;
    const bool isLong = std::abs(middle.y) > std::abs(middle.x);
    float Vec3::*const across = isLong ? &Vec3::z : &Vec3::x;
    const float most = (isLong ? shape.cloth.y : shape.cloth.x) + step.left;
    // The lower of the two heights counts: the step at nose + 0.0065 ends at nose + 0.0035, level
    // with the jaw, while the one at nose + 0.003 keeps its own.
    const Ring top = ringAt(cushion, {atTop, std::min(step.height, shape.noseHeight + topOverNose)}, false);
    const auto meet = [&](Vec3& end, Vec3 jaw) {
        // A jaw that stops short of this ring's line is drawn out to it, on its own side of the
        // table; one that already reaches further stays.
        if (std::abs(jaw.*across) < most) jaw.*across = std::copysign(most, jaw.*across);
        end = jaw;
    };
    for (Corner& corner : ring) corner.position.*across = std::clamp(corner.position.*across, -most, most);
    meet(ring.front().position, top.front().position);
    meet(ring.back().position, top.back().position);
    return ring;
}

// The wood's inner and outer border, point by point. Each pocket has its arc; between arcs both run straight.
struct Borders {
    // Points with the same index belong together across the wood. Every inner point needs its
    // outer one, or the frame's rings couldn't be joined.
    std::vector<Vec2> inner, outer;
    std::vector<bool> isLongRail;  // of the piece from this point to the next
};

// Goes around the pockets in order and adds 13 points for a corner or 11 for a side pocket. The
// straight rails need no points: they are the pieces from the last point of one pocket to the
// first of the next.
Borders woodBorders(const TableShape& shape) {
    constexpr int cornerSteps = 12, sideSteps = 10;
    constexpr float rounding = 0.06f;
    const Vec2 half = shape.outerHalf();
    Borders borders;
    for (int pocket = 0; pocket < 6; ++pocket) {
        const bool side = TableShape::isSide(pocket);
        const int steps = side ? sideSteps : cornerSteps;
        // The wood reaches 6 mm under the leather, so no gap shows between them.
        const float beyond = leatherWidth - 0.006f, wrap = shape.wrapAngle(pocket, beyond);
        for (int i = 0; i <= steps; ++i) {
            const float share = static_cast<float>(i) / static_cast<float>(steps);
            const Vec2 inner = shape.toTable(pocket, shape.besidePocket(side, wrap * (1 - 2 * share), beyond));
            borders.inner.push_back(inner);
            const float signX = inner.x < 0 ? -1.0f : 1.0f, signZ = inner.y < 0 ? -1.0f : 1.0f;
            if (side) {
                borders.outer.push_back({inner.x, half.y * signZ});
            } else if (i == 0 || i == steps) {
                // Runs clockwise: in the corners where x and z have unlike signs the short rail comes first.
                const bool isOnShort = (i == 0) == (signX * signZ < 0);
                // The first and last point lie straight across the rail from the inner ones, so
                // the rails keep square ends.
                borders.outer.push_back(isOnShort ? Vec2{half.x * signX, inner.y} : Vec2{inner.x, half.y * signZ});
            } else {
                // The points between them share a quarter circle, clockwise. Where x and z are
                // both positive it goes from 90 degrees at i = 1 to 0 at i = 11, in steps of 9.
                const float first = std::atan2(signZ, signX) + pi / 4;
                const float angle = first - pi / 2 * static_cast<float>(i - 1) / static_cast<float>(steps - 2);
                const Vec2 middle = {(half.x - rounding) * signX, (half.y - rounding) * signZ};
                borders.outer.push_back(middle + Vec2{std::cos(angle), std::sin(angle)} * rounding);
            }
            // The mitre is at i = 6, where the outer point is halfway round the corner. With both
            // signs positive the pieces up to it belong to the long rail and those from it on to
            // the short one, including the straight piece to the next pocket.
            const bool beforeMitre = i < steps / 2, isShortFirst = signX * signZ < 0;
            borders.isLongRail.push_back(side || beforeMitre != isShortFirst);
        }
    }
    return borders;
}

}  // namespace

// Makes one flat outline from the edges of the six holes. The straight lines between them run
// hidden under the cushions. Each hole also gets a short rounded wall, lofted from the bottom up
// to the very points of the outline.
std::shared_ptr<Mesh> clothMesh(const TableShape& shape) {
    constexpr int steps = 12;
    constexpr float belowCushion = 0.053f;
    const Vec2 half = shape.cloth + Vec2{belowCushion, belowCushion};
    MeshBuilder builder;
    Ring outline;
    for (int pocket = 0; pocket < 6; ++pocket) {
        const bool side = TableShape::isSide(pocket);
        // From where the hole's edge comes out below one cushion to where it goes below the next.
        float open = pi, hidden = 0;
        // Halves the range between an angle whose point is still on the cloth and one whose point
        // is outside. After 24 rounds it is pi / 2^24, about 0.0000002, which is as fine as a
        // float needs.
        for (int i = 0; i < 24; ++i) {
            const float angle = (open + hidden) / 2;
            const Vec2 place = shape.toTable(pocket, shape.besidePocket(side, angle, 0));
            (std::abs(place.x) < half.x && std::abs(place.y) < half.y ? open : hidden) = angle;
        }
        Ring edge, rounded, wall;
        for (int i = 0; i <= steps; ++i) {
            // Passes pi, the side of the hole that faces the table. Around the outline this arc is
            // hollow, which `polygon` can deal with.
            const float angle = lerp(open, 2 * pi - open, static_cast<float>(i) / steps);
            const auto point = [&](float beyond, float height, float brightness) {
                const Vec2 place = shape.toTable(pocket, shape.besidePocket(side, angle, beyond));
                return Corner{at(place, height), place, grey(brightness)};
            };
            edge.push_back(point(0, 0, 1));
            rounded.push_back(point(-0.004f, -0.003f, 0.7f));
            wall.push_back(point(-0.005f, -0.03f, 0.12f));
        }
        outline.insert(outline.end(), edge.begin(), edge.end());
        builder.loft(std::vector<Ring>{wall, rounded, edge}, false);
    }
    builder.polygon(outline);
    return builder.build("Cloth");
}

std::shared_ptr<Mesh> markMesh(const TableShape& shape) {
    // The left half of the picture is the spot of the rack, the right one that of the cue ball.
    MeshBuilder builder;
    for (const float side : {1.0f, -1.0f}) {
        // Centred halfway between the middle and the end of the cloth. The patches are 6 cm and 34
        // cm wide, yet each fills half of the picture.
        const float middle = shape.cloth.x / 2 * side, half = side > 0 ? 0.03f : 0.17f;
        const auto corner = [&](float x, float z) {
            return Corner{{middle + x * half, 0, z * half}, {(side > 0 ? 0.25f : 0.75f) + x * 0.25f, 0.5f + z * 0.5f}};
        };
        builder.quad(corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1));
    }
    return builder.build("Marks");
}

// Each cushion is an open loft from the groove over the nose down to the cloth, with a fan of
// triangles closing either end. The profile must keep this order: the steps after it rely on the
// last ring being the foot and the one before it the lower edge of the nose.
std::shared_ptr<Mesh> cushionMesh(const TableShape& shape) {
    const float nose = shape.noseHeight;
    // The cloth is tucked into a groove along the wood.
    const Step profile[] = {{0.056f, nose + 0.003f, 0.1f},  {0.0495f, nose + 0.0045f, 0.2f},
                            {atWood, nose + 0.0065f, 0.8f}, {atTop, nose + topOverNose, 0.86f},
                            {0.005f, nose + 0.0022f},       {0.0012f, nose - 0.0003f},
                            {0.0012f, nose - 0.004f},       {0.016f, 0, 0.45f}};
    MeshBuilder builder;
    for (const std::vector<Vec2>& cushion : shape.cushions) {
        std::vector<Ring> rings;
        for (const Step& step : profile) rings.push_back(cushionRing(shape, cushion, step));
        // The noses are undercut, the ends stand straight.
        for (Corner* const foot : {&rings.back().front(), &rings.back().back()}) {
            // The foot's ends are put straight below the ends of the ring above. Left at 0.016,
            // they would slant under like the nose does.
            const std::size_t end = foot == &rings.back().front() ? 0 : cushion.size() - 1;
            foot->position = withY(rings[rings.size() - 2][end].position, 0);
        }
        builder.loft(rings, false);
        for (const bool atStart : {true, false}) {  // the cut ends, behind the pockets' jaws
            const auto end = [&](std::size_t ring) { return atStart ? rings[ring].front() : rings[ring].back(); };
            Corner foot = end(0);
            foot.position.y = 0;
            // All triangles start at a point on the cloth below the groove. The two ends look in
            // opposite directions, so the order is turned for one of them.
            for (std::size_t k = 0; k + 1 < rings.size(); ++k)
                atStart ? builder.triangle(foot, end(k), end(k + 1)) : builder.triangle(foot, end(k + 1), end(k));
        }
    }
    return builder.build("Bumpers", 50);
}

// Lofts from below the outer side up over the edge, across the flat top and down into the inner
// edge. The outer rings come from the outer border and the inner ones from the inner border, so
// the band between the two groups is the top of the rail.
std::shared_ptr<Mesh> frameMesh(const TableShape& shape) {
    const float top = shape.railHeight();
    // Points beside the rounded edges keep the wood between them flat, so that the lamp's reflection runs on evenly.
    const Step outside[] = {
        {-0.022f, -0.2f, 0.5f}, {-0.022f, -0.062f, 0.45f}, {-0.006f, -0.054f, 0.6f}, {0, -0.048f},
        {0, top - 0.011f},      {-0.002f, top - 0.004f},   {-0.009f, top},           {-0.014f, top}};
    // Here left leads into the wood, so the first step is 7 mm away from the opening and the last
    // goes down its wall.
    const Step inside[] = {{0.007f, top}, {0.004f, top}, {0.001f, top - 0.001f}, {0, top - 0.004f}, {0, top - 0.02f}};
    const Borders borders = woodBorders(shape);
    std::vector<Ring> rings;
    for (const Step& step : outside) rings.push_back(ringAt(borders.outer, step, true));
    for (const Step& step : inside) rings.push_back(ringAt(borders.inner, step, true));

    // The grain runs along each rail, so both sides of a mitre need points of their own.
    MeshBuilder builder;
    const std::size_t count = borders.outer.size();
    for (std::size_t k = 0; k + 1 < rings.size(); ++k)
        for (std::size_t i = 0; i < count; ++i) {
            const std::size_t next = (i + 1) % count;
            // Both ends of a piece take the direction of the piece, not of the point, so a mitre
            // gets two sets of coordinates at one place. Taking the height from the distance
            // across lets the grain run on over the edge: 1 cm down the outer side counts like 1
            // cm further out.
            const auto grained = [&](Corner corner) {
                const Vec3 p = corner.position;
                corner.uv = borders.isLongRail[i] ? Vec2{p.x, std::abs(p.z) - p.y} : Vec2{p.z, std::abs(p.x) - p.y};
                return corner;
            };
            builder.quad(grained(rings[k][i]), grained(rings[k][next]), grained(rings[k + 1][next]),
                         grained(rings[k + 1][i]));
        }
    // A floor board below, which only polished floors show.
    const Vec2 half = shape.outerHalf() - Vec2{0.022f, 0.022f};
    const auto below = [&](float x, float z) {
        return Corner{{x * half.x, -0.199f, z * half.y}, {x * half.x, z * half.y}, grey(0.15f)};
    };
    // Anticlockwise from above, so it faces the floor. It lies 1 mm above the lowest ring and ends
    // where that ring does.
    builder.quad(below(-1, -1), below(1, -1), below(1, 1), below(-1, 1));
    return builder.build("Frame", 50);
}

// A closed strip along the outer border of the wood. A profile that runs upwards faces outwards;
// one that runs to the right faces up.
static void addBand(MeshBuilder& builder, const TableShape& shape, std::initializer_list<Step> profile) {
    const Borders borders = woodBorders(shape);
    std::vector<Ring> rings;
    for (const Step& step : profile) rings.push_back(ringAt(borders.outer, step, true));
    builder.loft(rings, true);
}

std::shared_ptr<Mesh> inlayMesh(const TableShape& shape) {
    const float top = shape.railHeight() + 0.0004f;
    MeshBuilder builder;
    // The first strip lies 22 to 28 mm inside the edge, the second around the outer side. Both
    // stand off the wood by about half a millimetre, so that the two surfaces don't flicker
    // through each other.
    addBand(builder, shape, {{-0.022f, top}, {-0.028f, top}});
    addBand(builder, shape, {{0.0005f, -0.03f}, {0.0005f, -0.02f}});
    return builder.build("Inlay");
}

std::shared_ptr<Mesh> frameTrimMesh(const TableShape& shape) {
    const float top = shape.railHeight();
    MeshBuilder builder;
    addBand(builder, shape,
            {{0.001f, top - 0.02f}, {0.001f, top - 0.006f}, {-0.006f, top + 0.001f}, {-0.016f, top + 0.0006f}});
    // The profile bends by about 45 and 47 degrees. Both are below 60, so the trim shines as one
    // rounded edge; the default of 40 would show them as creases.
    return builder.build("Trim", 60);
}

// Nine patches: an evenly dark one below the table, and around it those in which the shadow ends.
std::shared_ptr<Mesh> tableShadowMesh(const TableShape& shape) {
    constexpr float fading = 0.65f, steps[] = {-1, 0, 0, 1};
    const auto corner = [&](int i, int j) {
        // Kept as the picture's coordinates, it tells how far the shadow has faded: (0, 0) all
        // over the middle patch, (-1, 0) at the outer edge beside it and (-1, -1) at the outermost
        // corner.
        const Vec2 beyond{steps[i], steps[j]},
            inner{i < 2 ? -shape.cloth.x : shape.cloth.x, j < 2 ? -shape.cloth.y : shape.cloth.y};
        return Corner{at(inner + beyond * fading, floorHeight), beyond};
    };
    MeshBuilder builder;
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j)
            builder.quad(corner(i, j), corner(i, j + 1), corner(i + 1, j + 1), corner(i + 1, j));
    return builder.build("Shadow");
}

// Four legs in one mesh, each an open loft of square slices from the floor up. They end at -0.19,
// 1 cm above the lower edge of the frame, so the open top is hidden inside it.
std::shared_ptr<Mesh> legMesh(const TableShape& shape) {
    struct Slice {
        float height, half;
    };
    // Square, from the foot over a taper and a bead to the block below the frame
    constexpr Slice slices[] = {{floorHeight, 0.068f}, {-0.745f, 0.068f}, {-0.73f, 0.05f}, {-0.345f, 0.072f},
                                {-0.33f, 0.082f},      {-0.315f, 0.07f},  {-0.3f, 0.085f}, {-0.19f, 0.085f}};
    // The first corner comes again at the end, so the fourth side gets coordinates from 0.45 to
    // 0.6 instead of running back to 0.
    constexpr Vec2 outline[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}, {-1, -1}};
    const Vec2 half = shape.outerHalf() - Vec2{0.2f, 0.13f};
    MeshBuilder builder;
    for (const float x : {-half.x, half.x})
        for (const float z : {-half.y, half.y}) {
            std::vector<Ring> rings;
            for (const auto [height, width] : slices) {
                Ring& ring = rings.emplace_back();
                // The grain runs along them. The table keeps the lamp's light from them, the more the higher.
                for (const Vec2 corner : outline)
                    ring.push_back({{x + corner.x * width, height, z + corner.y * width},
                                    {height, 0.15f * static_cast<float>(ring.size())},
                                    grey(std::max(0.42f - 0.75f * (height - floorHeight), 0.04f))});
            }
            // The brightness falls from 0.42 at the floor to 0.42 - 0.75 * 0.5 = 0.045 half a
            // metre up, and stays at 0.04 above that.
            builder.loft(rings, false);
        }
    // Low enough to keep the bead crisp: the bend where it begins is only about 30 degrees and
    // would be smoothed by the default of 40.
    return builder.build("Legs", 20);
}

// Nine places for each sign of `side`: six on a long rail, then three on a short one.
std::vector<Vec2> sightPlaces(const TableShape& shape) {
    constexpr float fromNose = 0.128f;
    const Vec2 rail = shape.cloth + Vec2{fromNose, fromNose};
    // `cloth` holds half sizes, so a quarter of x is an eighth of the whole length. With a half
    // length of 1 m the sights stand at 0.25, 0.5 and 0.75.
    const float eighth = shape.cloth.x / 4;
    std::vector<Vec2> places;
    for (const float side : {-1.0f, 1.0f}) {
        // Step 0 is left out, since the side pocket is there.
        for (const int step : {-3, -2, -1, 1, 2, 3})
            places.push_back({eighth * static_cast<float>(step), rail.y * side});
        for (const int step : {-1, 0, 1}) places.push_back({rail.x * side, eighth * static_cast<float>(step)});
    }
    return places;
}

std::shared_ptr<Mesh> sightMesh(const TableShape& shape) {
    constexpr float halfLength = 0.0185f, halfWidth = 0.0095f;
    const float height = shape.railHeight() + 0.0004f;
    MeshBuilder builder;
    for (const Vec2 middle : sightPlaces(shape)) {
        // Only places on the short rails lie beyond the cloth in x. The longer axis of the diamond
        // points across the rail in both cases.
        const Vec2 size =
            std::abs(middle.x) > shape.cloth.x ? Vec2{halfLength, halfWidth} : Vec2{halfWidth, halfLength};
        const auto corner = [&](float x, float z) {
            return Corner{at({middle.x + x * size.x, middle.y + z * size.y}, height),
                          Vec2{x, z} * 0.5f + Vec2{0.5f, 0.5f}};
        };
        builder.quad(corner(-1, 0), corner(0, 1), corner(1, 0), corner(0, -1));
    }
    return builder.build("Sights");
}

// A single patch around the origin, but with the rail's height built in: it has to be moved in x
// and z only. It lies above the sights, which are 0.4 mm over the wood.
std::shared_ptr<Mesh> sightGlowMesh(const TableShape& shape) {
    constexpr float radius = 0.07f;
    const auto corner = [&](float x, float z) {
        return Corner{at({x * radius, z * radius}, shape.railHeight() + 0.002f), Vec2{x, z} * 0.5f + Vec2{0.5f, 0.5f}};
    };
    MeshBuilder builder;
    builder.quad(corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1));
    return builder.build("Sight glow");
}

// A seam near the outer edge of a pocket's leather.
static void addStitches(MeshBuilder& builder, const TableShape& shape, bool side) {
    constexpr float beyond = leatherWidth * 0.72f, halfWidth = 0.0007f, length = 0.0055f, gap = 0.0035f;
    const float height = shape.railHeight() + 0.0047f, radius = shape.pocketRadius + beyond;
    // Pockets 4 and 5 serve as examples of a side and a corner pocket. The seam stops 0.06 radians
    // before either end of the leather.
    const float wrap = shape.wrapAngle(side ? 4 : 5, beyond) - 0.06f;
    // Rounded down, and the rest is spread over the gaps: a seam of 20 cm gets 22 stitches, 9.09
    // mm apart instead of 9.
    const int count = static_cast<int>(2 * wrap * radius / (length + gap));
    for (int i = 0; i < count; ++i) {
        const float middle = wrap * (2 * (static_cast<float>(i) + 0.5f) / static_cast<float>(count) - 1);
        const auto corner = [&](float along, float across) {
            // Lengths along the seam become angles by dividing by its radius.
            const float angle = middle + along * length / 2 / radius;
            return Corner{at(shape.besidePocket(side, angle, beyond + across * halfWidth), height),
                          {angle * radius, across * halfWidth}};
        };
        builder.quad(corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1));
    }
}

// Lofts the leather from its outer edge over the lip and down into the hole, closes the two ends
// of the upper part and adds the seam. The result lies around the pocket's own origin, so one mesh
// can serve every pocket of its kind.
std::shared_ptr<Mesh> pocketMesh(const TableShape& shape, bool side) {
    constexpr int steps = 18;
    const float top = shape.railHeight();
    // From the outer seam over the lip into the hole
    constexpr float hide = 0.4f;  // its stitches are lighter
    const Step profile[] = {{leatherWidth, top - 0.004f, hide * 0.3f},
                            {leatherWidth - 0.001f, top + 0.0015f, hide * 0.7f},
                            {leatherWidth * 0.82f, top + 0.004f, hide},
                            {leatherWidth * 0.45f, top + 0.0045f, hide},
                            {0.005f, top + 0.002f, hide},
                            {0.0005f, top - 0.005f, hide * 0.8f},
                            {0, 0.012f, hide * 0.3f},
                            {-0.004f, -0.035f, hide * 0.08f}};
    std::vector<Ring> rings;
    // The way along the profile so far, used as the picture's second coordinate so that steep
    // parts aren't stretched. The first two steps are 1 mm and 5.5 mm apart, which makes 5.6 mm.
    // `step` must stay a reference into the array for this.
    float unrolled = 0;
    for (const Step& step : profile) {
        // On top it ends where the cushions begin; the wall goes on behind their ends.
        const float wrap = step.height < shape.noseHeight ? shape.jawAngle(side ? 4 : 5) + 0.03f
                                                          : shape.wrapAngle(side ? 4 : 5, step.left);
        if (&step != profile)
            unrolled += length(Vec2{step.left, step.height} - Vec2{(&step)[-1].left, (&step)[-1].height});
        Ring ring;
        for (int i = 0; i <= steps; ++i) {
            const float angle = wrap * (1 - 2 * static_cast<float>(i) / steps);
            ring.push_back({at(shape.besidePocket(side, angle, step.left), step.height),
                            {angle * shape.pocketRadius, unrolled},
                            grey(step.brightness)});
        }
        rings.push_back(std::move(ring));
    }
    MeshBuilder builder;
    builder.loft(rings, false);
    for (const bool atStart : {true, false}) {
        const auto end = [&](std::size_t ring) { return atStart ? rings[ring].front() : rings[ring].back(); };
        // With eight rings k runs from 1 to 4, so the fan joins rings 0 to 5. The last two form
        // the wall in the hole, which goes on behind the cushions and needs no end.
        for (std::size_t k = 1; k + 3 < rings.size(); ++k)
            atStart ? builder.triangle(end(0), end(k), end(k + 1)) : builder.triangle(end(0), end(k + 1), end(k));
    }
    addStitches(builder, shape, side);
    return builder.build(side ? "Side pocket" : "Corner pocket", 60);
}

// A raised hoop from 17 to 43 mm beyond the hole. It covers the joint at 28 mm, where the leather
// ends on the wood.
std::shared_ptr<Mesh> pocketTrimMesh(const TableShape& shape, bool side) {
    constexpr int steps = 18;
    const float top = shape.railHeight(), sunk = top - 0.001f;  // its edges lie in the wood
    std::vector<Ring> rings;
    for (const Step& step :
         {Step{0.043f, sunk}, {0.038f, top + 0.005f}, {0.03f, top + 0.007f}, {0.022f, top + 0.0055f}, {0.017f, sunk}}) {
        // Asked for each ring anew, as the angle depends on the distance from the hole.
        const float wrap = shape.wrapAngle(side ? 4 : 5, step.left);
        Ring& ring = rings.emplace_back();
        for (int i = 0; i <= steps; ++i)
            ring.push_back(
                {at(shape.besidePocket(side, wrap * (1 - 2 * static_cast<float>(i) / steps), step.left), step.height)});
    }
    MeshBuilder builder;
    builder.loft(rings, false);
    return builder.build("Pocket trim", 60);
}

// A dark tube with a floor 10 cm down. Its rim is 1 mm wider than the hole and 1 mm below the
// cloth, so it starts hidden under the cloth's edge.
std::shared_ptr<Mesh> dropMesh(const TableShape& shape, bool side) {
    constexpr int steps = 20;
    const Step profile[] = {{0.001f, -0.001f, 0.6f}, {0, -0.04f, 0.2f}, {0, -0.1f, 0}};
    std::vector<Ring> rings;
    for (const Step& step : profile) {
        Ring ring;
        // Stops before the full circle, since the closed loft joins the last point to the first
        // and `polygon` can't take a repeated point. The negative angle makes the ring clockwise,
        // as the floor needs.
        for (int i = 0; i < steps; ++i)
            ring.push_back(
                {at(shape.besidePocket(side, -pi * 2 * static_cast<float>(i) / steps, step.left), step.height),
                 {},
                 grey(step.brightness)});
        rings.push_back(std::move(ring));
    }
    MeshBuilder builder;
    builder.loft(rings, true);
    builder.polygon(rings.back());
    return builder.build("Drop");
}
