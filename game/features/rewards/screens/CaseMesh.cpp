/*
 * Builds the mesh of a reward case from a CaseStyle when the component's template loads. The
 * component creates a Workshop, has it make one piece, and hands the finished mesh to the
 * renderer. Pieces are assembled from a few primitives (bevelled slabs, profiles turned around an
 * axis, bows and arches), all added to one MeshBuilder, with Paint writing colour and finish into
 * the corners. The style's rank decides which finishes and fittings appear. A piece that has to be
 * shifted must set lift before it adds anything, because lift is added to points as they are made.
 */
#include "game/features/rewards/screens/CaseMesh.h"

#include <numbers>

#include "engine/graphics/MeshRenderer.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/meshes/MeshBuilder.h"

namespace {

constexpr float fullTurn = 2 * std::numbers::pi_v<float>;
constexpr float halfWidth = 0.5f, halfDepth = 0.31f, boxHeight = 0.44f, archHeight = 0.25f;
constexpr float band = 0.055f;    // how broad the fittings are
constexpr float relief = 0.016f;  // how far they stand out
constexpr float strapAt = 0.3f, wall = 0.04f;
constexpr float bothSides[] = {-1, 1};

// As `Case.shader` reads them from the first texture coordinate.
enum class Finish { enamel, metal, lining, gloss, planks, rays };

struct Paint {
    Color color;
    Finish finish;
    // The finish travels as the first texture coordinate, from 0 for enamel to 5 for rays, so the
    // order of the enumerators matters to the shader.
    MeshBuilder::Corner at(Vec3 place) const { return {place, {static_cast<float>(finish), 0}, toColor32(color)}; }
};

constexpr Paint ebony{{0.05f, 0.06f, 0.09f, 1}, Finish::gloss}, ivory{{0.97f, 0.95f, 0.9f, 1}, Finish::gloss};
constexpr Paint gold{{1, 0.76f, 0.25f, 1}, Finish::metal};

// Where a turned piece stands: its axis, and the direction of its first corner.
struct Mount {
    // The defaults suit fittings on the front: the axis points out towards -z and the first corner
    // is at the top. Axis and up must be unit vectors at right angles, since turn builds its
    // circle from up and their cross product.
    Vec3 at, axis = {0, 0, -1}, up = {0, 1, 0};
};

class Workshop {
public:
    explicit Workshop(const CaseStyle& style)
        : style(style),
          metal{style.metal, Finish::metal},
          lining{style.lining, Finish::lining},
          body{style.body, style.rank == 0 ? Finish::planks : Finish::enamel} {}

    void makeBox() {
        addWalls();
        addFrame(0, band);
        addFrame(boxHeight - band, boxHeight);
        for (const float x : bothSides) {
            for (const float z : bothSides) addCorner(x, z);
            addStrap(x * strapAt);
            addGrip({x * (halfWidth + relief), 0.27f, 0}, {0, 0, 0.09f}, {x * 0.035f, -0.11f, 0});
        }
        addBadge({0, boxHeight - 0.15f, -halfDepth - relief});
    }

    void makeLid() {
        // The arch is modelled around z = 0, from -0.31 to 0.31. Shifting it by -0.31 puts the
        // back edge at 0, where the lid turns, and the front edge at -0.62.
        lift = {0, 0, -halfDepth};
        addFrame(0, band);
        addArch(-halfWidth, halfWidth, 0, body);
        addArch(-halfWidth + wall, halfWidth - wall, -wall, lining);
        for (const float x : bothSides) {
            addArch(x * (halfWidth - band), x * (halfWidth + relief), relief, metal);
            // Fills the gable inside the end hoop. It reaches 0.518 where the hoop ends at 0.516,
            // so the two end faces don't share a plane.
            addArch(x * (halfWidth - band), x * (halfWidth + relief + 0.002f), -band, body);
            addArch(x * strapAt - band * 0.7f, x * strapAt + band * 0.7f, relief, metal);
            // Shares below 0.5 lie on the front half of the arch, so the back gets no studs.
            for (const float share : {0.12f, 0.27f, 0.42f}) addStudOnArch(x * strapAt, share);
            turn({{x * strapAt - 0.06f, 0, halfDepth + relief}, {1, 0, 0}},
                 {{0, 0}, {0.028f, 0}, {0.028f, 0.12f}, {0, 0.12f}}, 10, metal);
        }
        if (style.rank >= 4)
            addCrown();
        else if (style.rank >= 2)
            addGrip({0, band + archHeight - 0.01f, 0}, {0.13f, 0, 0}, {0, 0.11f, 0});
    }

    // Coins heaped in a spiral, and cards that lean against the lid.
    void makeTreasure() {
        constexpr int coins = 46;
        // A bed that fills the space below the coins. Its sides at 0.45 and 0.26 stay just inside
        // the lining, whose inner faces are at 0.452 and 0.262.
        slab({-0.45f, 0.2f, -0.26f}, {0.45f, 0.33f, 0.26f}, gold);
        for (int i = 0; i < coins; ++i) {
            // Steps of 2.4 radians, close to the golden angle, keep the coins from lining up, and
            // the square root spreads them evenly over the ellipse. Coin 0 lies in the middle at
            // height 0.425; coin 45 has an out of about 0.99 and lies at about 0.352, still above
            // the bed's top at 0.33.
            const float n = static_cast<float>(i), out = std::sqrt(n / coins), angle = n * 2.4f;
            const Vec3 at{0.4f * out * std::cos(angle), 0.425f - 0.075f * out * out, 0.2f * out * std::sin(angle)};
            // The tilt depends on the index alone, so the heap comes out the same each time. The y
            // of 1 keeps the axis from running along z, where the cross product below would be
            // zero.
            const Vec3 axis = normalize(Vec3{0.45f * std::sin(n * 5), 1, 0.4f * std::cos(n * 3) - 0.25f});
            turn({at, axis, normalize(cross(axis, Vec3{0, 0, 1}))},
                 {{0.058f, -0.016f}, {0.058f, 0}, {0.046f, 0}, {0.042f, -0.006f}, {0, -0.006f}}, 12, gold);
        }
        addCard(-1, {0.5f, 0.83f, 1, 1});
        addCard(1, {0.8f, 0.4f, 1, 1});
        addCard(0, {0.18f, 0.75f, 0.5f, 1});
    }

    MeshBuilder mesh;

private:
    // The corners may come in any order, which lets callers mirror a slab with a factor of -1: low
    // takes the smaller of each coordinate, and from + to - low is then the larger.
    void slab(Vec3 from, Vec3 to, Paint paint, float bevel = 0.007f) {
        const Vec3 low{std::min(from.x, to.x), std::min(from.y, to.y), std::min(from.z, to.z)};
        mesh.box(low + lift, from + to - low + lift, bevel, [&](Vec3 place, Vec3) { return paint.at(place); });
    }

    // A profile of radius and height, turned around the axis. Every second corner may be drawn in, for a star.
    void turn(Mount mount, std::initializer_list<Vec2> profile, int sides, Paint paint, float notch = 1) {
        const Vec3 across = cross(mount.axis, mount.up);
        std::vector<MeshBuilder::Ring> rings;
        for (const Vec2 point : profile) {
            MeshBuilder::Ring& ring = rings.emplace_back();
            for (int i = 0; i < sides; ++i) {
                const float angle = fullTurn * static_cast<float>(i) / static_cast<float>(sides);
                // Odd corners are drawn in by notch, so a star needs an even number of sides and
                // gets half as many points.
                const Vec3 out = (mount.up * std::cos(angle) + across * std::sin(angle)) * (i % 2 ? notch : 1);
                ring.push_back(paint.at(lift + mount.at + out * point.x + mount.axis * point.y));
            }
        }
        mesh.loft(rings, true);
    }

    // The profile follows a quarter ellipse: at its middle point both factors are 0.7, and 0.7² +
    // 0.7² is 0.98, close to 1.
    void dome(Mount mount, float radius, float height, Paint paint, int sides = 10) {
        turn(mount,
             {{radius, 0},
              {radius * 0.92f, height * 0.38f},
              {radius * 0.7f, height * 0.7f},
              {radius * 0.38f, height * 0.92f},
              {0, height}},
             sides, paint);
    }

    void addWalls() {
        // From rank 2 the rays cover both long walls, front and back; the short ones keep the
        // body's finish.
        const Paint front = style.rank >= 2 ? Paint{style.body, Finish::rays} : body;
        const float top = boxHeight - 0.01f, innerX = halfWidth - wall, innerZ = halfDepth - wall;
        for (const float side : bothSides) {
            slab({-halfWidth, 0, side * halfDepth}, {halfWidth, top, side * (innerZ + 0.01f)}, front);
            slab({side * halfWidth, 0, -innerZ}, {side * (innerX + 0.01f), top, innerZ}, body);
            // The lining overlaps the wall so that no gap shows between them: in depth the wall
            // ends at 0.28 and the lining runs from 0.282 to 0.262.
            slab({-innerX, 0, side * (innerZ + 0.012f)}, {innerX, top, side * (innerZ - 0.008f)}, lining);
            slab({side * (innerX + 0.012f), 0, -innerZ}, {side * (innerX - 0.008f), top, innerZ}, lining);
        }
        slab({-innerX, 0, -innerZ}, {innerX, 0.12f, innerZ}, lining);
    }

    void addFrame(float bottom, float top) {
        // The width makes the frame's inner edge flush with the inside of the wall: 0.5224 -
        // 0.0624 = 0.46, which is halfWidth - wall.
        const float x = halfWidth + relief * 1.4f, z = halfDepth + relief * 1.4f, broad = wall + relief * 1.4f;
        for (const float side : bothSides) {
            slab({-x, bottom, side * z}, {x, top, side * (z - broad)}, metal, 0.012f);
            slab({side * x, bottom, -z}, {side * (x - broad), top, z}, metal, 0.012f);
        }
    }

    // A post; on better cases with steps at its bottom, and a foot.
    void addCorner(float x, float z) {
        const Vec3 corner{x * (halfWidth + relief), 0, z * (halfDepth + relief)};
        // The signs x and z pick the corner. Each lower, wider step is set back another 0.003, so
        // that overlapping plates don't share a face.
        const auto plate = [&](float reach, float top, float inset) {
            slab(corner - Vec3{x, 0, z} * inset, corner + Vec3{-x * reach, top, -z * band}, metal);
        };
        plate(band, boxHeight - 0.01f, 0);
        if (style.rank < 1) return;
        plate(band + 0.04f, 0.17f, 0.003f);
        plate(band + 0.08f, 0.115f, 0.006f);
        // The foot hangs from y = 0 down to -0.06, so from rank 2 the box reaches below its
        // origin. Its axis is vertical, so the default up would be parallel to it and x serves
        // instead.
        if (style.rank >= 2) dome({corner - Vec3{x, 0, z} * 0.07f, {0, -1, 0}, {1, 0, 0}}, 0.075f, 0.06f, metal);
    }

    void addStrap(float x) {
        for (const float z : bothSides)
            slab({x - band * 0.7f, 0.01f, z * (halfDepth - 0.01f)},
                 {x + band * 0.7f, boxHeight - 0.01f, z * (halfDepth + relief)}, metal);
        for (const float y : {0.13f, 0.31f}) dome({{x, y, -halfDepth - relief}}, 0.016f, 0.014f, metal);
    }

    // A bow from one side of a point to the other.
    void addGrip(Vec3 at, Vec3 span, Vec3 reach) {
        constexpr int steps = 10, sides = 8;
        constexpr float thickness = 0.018f;
        // span and reach must not be parallel, or this cross product is zero and the bow has no
        // plane.
        const Vec3 flat = normalize(cross(span, reach));
        std::vector<MeshBuilder::Ring> rings(steps + 1);
        for (int step = 0; step <= steps; ++step) {
            const Vec2 bow = archPoint(static_cast<float>(step) / steps, 0.55f);
            // Leads from -span through reach to +span: at step 5 the bow is at (0, 1), so way is
            // just reach.
            const Vec3 way = span * bow.x + reach * bow.y;
            for (int i = 0; i < sides; ++i) {
                const float angle = fullTurn * static_cast<float>(i) / sides;
                const Vec3 around = normalize(way) * std::cos(angle) + flat * std::sin(angle);
                rings[step].push_back(metal.at(lift + at + way + around * thickness));
            }
        }
        mesh.loft(rings, true);
    }

    // From (-1, 0) over (0, 1) to (1, 0); the lower the roundness, the nearer to a box.
    static Vec2 archPoint(float share, float roundness = 0.8f) {
        // Rounding can leave the sine at share 1 slightly below zero, and a negative base with a
        // fractional exponent gives NaN, hence the max. For the same reason the power of along is
        // taken without its sign, which copysign puts back.
        const float along = -std::cos(share * fullTurn / 2), up = std::max(0.0f, std::sin(share * fullTurn / 2));
        return {std::copysign(std::pow(std::abs(along), roundness), along), std::pow(up, roundness)};
    }

    // A share of 0 is the front edge, 0.5 the ridge and 1 the back edge. With nothing raised the
    // ridge is at 0.055 + 0.25 = 0.305.
    static Vec3 onArch(float x, float share, float raised) {
        const Vec2 point = archPoint(share);
        return {x, band + point.y * (archHeight + raised), point.x * (halfDepth + raised)};
    }

    // A hoop of the lid. Only the shell and its lining are closed at the ends; the hoops would show through them.
    void addArch(float from, float to, float raised, Paint paint) {
        constexpr int steps = 18;
        const bool isHoop = raised > 0;
        // One ring is the whole arch at a given x, open at the bottom, hence the false passed to
        // loft. A share of 0 gathers all its points in the middle of the base line, which is how
        // the shell closes its ends.
        const auto ring = [&](float x, float height, float share) {
            MeshBuilder::Ring points;
            for (int i = 0; i <= steps; ++i) {
                const Vec3 point = onArch(x, static_cast<float>(i) / steps, height);
                points.push_back(paint.at(lift + Vec3{x, band + (point.y - band) * share, point.z * share}));
            }
            return points;
        };
        // An end hoop reaches past halfWidth and turns in by band to meet the gable, while a strap
        // stops at the shell. On the left side from is -0.445 and to is -0.516, so the bevel must
        // take the sign of that direction.
        const float inner = isHoop && std::abs(to) > halfWidth ? -band : 0, bevel = std::copysign(0.006f, to - from);
        const std::vector<MeshBuilder::Ring> hoop{ring(from, 0, 1), ring(from + bevel, raised, 1),
                                                  ring(to - bevel, raised, 1), ring(to, raised / 2, 1),
                                                  ring(to, inner, 1)};
        const std::vector<MeshBuilder::Ring> shell{ring(from, raised, 0), ring(from, raised, 1), ring(to, raised, 1),
                                                   ring(to, raised, 0)};
        mesh.loft(isHoop ? hoop : shell, false);
    }

    void addStudOnArch(float x, float share) {
        const Vec3 at = onArch(x, share, relief);
        // The direction to a point slightly further along the arch, crossed with x, gives the
        // normal that points out of the lid.
        const Vec3 out = normalize(cross(onArch(x, share + 0.01f, relief) - at, Vec3{1, 0, 0}));
        const Mount mount{at, out, {1, 0, 0}};
        // Of the shares that makeLid passes, only 0.12 is low enough for a gem in a six-sided
        // setting, and only from rank 3.
        if (style.rank < 3 || share > 0.2f) return dome(mount, 0.016f, 0.014f, metal);
        turn(mount, {{0.056f, -0.01f}, {0.05f, 0.012f}, {0, 0.012f}}, 6, metal);
        turn(mount, {{0.042f, 0.012f}, {0.024f, 0.036f}, {0, 0.036f}}, 6, {style.gem, Finish::gloss});
    }

    void addBadge(Vec3 at) {
        const float radius = style.isStar ? 0.2f : style.badgeSides == 4 ? 0.19f : 0.145f;
        // The plate starts 0.02 behind its place so that it sinks into the box. The first corner
        // is at the top, so four sides give a diamond.
        turn({at}, {{radius, -0.02f}, {radius, 0.012f}, {radius - 0.025f, 0.032f}, {0, 0.032f}}, style.badgeSides,
             metal, style.isStar ? 0.72f : 1);
        const auto front = [at](float y, float out) { return Mount{at + Vec3{0, y, -out}}; };
        if (style.rank == 0) {
            // A keyhole from a disc and a triangle: the triangle's tip reaches up to 0.013 and the
            // disc down to -0.009, so they overlap.
            dome(front(0.025f, 0.032f), 0.034f, 0.003f, ebony, 14);
            turn(front(-0.035f, 0.032f), {{0.048f, 0}, {0.045f, 0.003f}, {0, 0.003f}}, 3, ebony);
            return;
        }
        dome(front(0, 0.03f), 0.1f, 0.06f, ebony, 24);
        dome(front(0, 0.079f), 0.052f, 0.013f, ivory, 20);
        // Two rings with open middles overlap into an 8 on the ivory spot.
        for (const auto [y, size] : {Vec2{0.016f, 0.018f}, Vec2{-0.014f, 0.021f}})
            turn(front(y, 0.088f), {{size, 0}, {size - 0.004f, 0.007f}, {size - 0.01f, 0.004f}}, 14, ebony);
    }

    void addCrown() {
        const Mount top{{0, band + archHeight - 0.02f, 0}, {0, 1, 0}, {0, 0, -1}};
        turn(top, {{0.14f, 0}, {0.145f, 0.05f}, {0.125f, 0.06f}, {0.13f, 0.085f}, {0.11f, 0.085f}}, 20, metal);
        dome(top, 0.115f, 0.14f, lining, 14);
        for (int i = 0; i < 7; ++i) {
            const float angle = fullTurn * static_cast<float>(i) / 7;
            const Vec3 out{std::sin(angle), 0, -std::cos(angle)}, axis = normalize(top.axis + out * 0.3f);
            // The spike leans outwards, so its up is taken at right angles to both the leaning
            // axis and out. Its profile narrows to 0.008 and swells again to 0.02 for the knob at
            // the tip.
            const Mount spike{top.at + out * 0.11f + top.axis * 0.06f, axis, normalize(cross(axis, out))};
            turn(spike, {{0.045f, 0}, {0.008f, 0.11f}, {0.02f, 0.125f}, {0.018f, 0.142f}, {0, 0.15f}}, 8, metal);
            dome({top.at + out * 0.14f + top.axis * 0.035f, out}, 0.016f, 0.014f, {style.gem, Finish::gloss});
        }
    }

    // One card of a fan of three; its place runs from -1 to 1.
    void addCard(float place, Color color) {
        const Vec3 up = normalize(Vec3{place * 0.4f, 1, 0.25f}), across = normalize(cross(up, Vec3{0, 0, 1}));
        // The outer cards stand 0.03 further back than the middle one, which therefore lies in
        // front of them.
        const Vec3 foot{place * 0.13f, 0.36f, 0.08f + std::abs(place) * 0.03f};
        // nearer moves a layer towards the front, so that the ivory sheet, the coloured one and
        // the star don't share a plane.
        const auto sheet = [&](float half, float from, float to, float nearer, Paint paint) {
            const auto corner = [&](float x, float y) {
                return paint.at(foot + across * x + up * y - Vec3{0, 0, nearer});
            };
            mesh.quad(corner(-half, from), corner(-half, to), corner(half, to), corner(half, from));
        };
        sheet(0.105f, 0, 0.3f, 0, ivory);
        sheet(0.09f, 0.015f, 0.285f, 0.003f, {color, Finish::gloss});
        turn({foot + up * 0.18f - Vec3{0, 0, 0.012f}, cross(up, across), up}, {{0.055f, 0}, {0, 0.015f}}, 8, gold,
             0.4f);
    }

    // Only a reference is kept, so the style must outlive the workshop.
    const CaseStyle& style;
    const Paint metal, lining, body;
    Vec3 lift;  // moves all that is added
};

}  // namespace

void CaseStyle::describe(TypeDescription<CaseStyle>& type) {
    type.field("body", &CaseStyle::body)
        .field("metal", &CaseStyle::metal)
        .field("lining", &CaseStyle::lining)
        .field("gem", &CaseStyle::gem)
        .field("rank", &CaseStyle::rank)
        .field("badgeSides", &CaseStyle::badgeSides)
        .field("isStar", &CaseStyle::isStar);
}

void describe(EnumDescription<CaseMesh::Piece>& type) {
    using enum CaseMesh::Piece;
    type.value("box", box).value("lid", lid).value("treasure", treasure);
}

void CaseMesh::describe(TypeDescription<CaseMesh>& type) {
    type.name("CaseMesh").base<Component>().field("piece", &CaseMesh::piece).field("style", &CaseMesh::style);
}

// The fields must have been filled in by now, since the mesh is built from them here, and the
// object must already have a MeshRenderer.
void CaseMesh::onTemplateLoaded() {
    Workshop workshop(style);
    if (piece == Piece::box) workshop.makeBox();
    if (piece == Piece::lid) workshop.makeLid();
    if (piece == Piece::treasure) workshop.makeTreasure();
    getComponent<MeshRenderer>()->mesh = workshop.mesh.build("Case", 50);
}
