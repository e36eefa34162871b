// Paints the catalogue's cues and cue balls: what is wrapped around their models, and their pictures for screens.
#include <algorithm>

#include "engine/math/Quat.h"
#include "tools/Help.h"
#include "tools/Painting.h"

using namespace painting;

namespace {

// Computes textures and pictures of cues and cue balls pixel by pixel from formulas. Each cue is a
// row of a text file with its colours and the names of its patterns; a pattern tells for a spot
// how much of the second colour shows. The flat texture and the lit picture for screens ask the
// same paint function, so both show the same cue. Balls work alike: a design colours a point of
// the upper half, for the texture directly and for the picture after turning and lighting. main
// writes two images for each cue and each design.
constexpr Color black = rgb(0x1A1A1E), white = rgb(0xF2EFE6);

// ---- cues ----

// A place on a cue: `along` in metres from the tip, `around` from 0 to 1.
struct Spot {
    float along, around;

    // From -0.5 to 0.5 in a cell of a grid with cells of that length, so many around.
    Vec2 inCell(float length, float count) const {
        // The result is in cells, not metres, with 0 in the middle. At 0.04 m and cells of 0.025
        // m, 1.6 cells lie behind the spot, which gives 0.1.
        return {fraction(along / length) - 0.5f, fraction(around * count) - 0.5f};
    }
    float cloud(int cellsAlong, int cellsAround, unsigned seed = 1) const {
        // 1.47 m is the whole length of a cue, the same figure that main and pictureCue use.
        return layered(along / 1.47f, around, cellsAlong, cellsAround, 3, seed);
    }
};

// How much of the second colour shows.
using Pattern = float (*)(Spot);

float plain(Spot) { return 0; }
// Four long points that reach forward from the grip.
float points(Spot s) { return zigzag(s.around * 4) < (s.along - 0.78f) / 0.24f; }
float linen(Spot s) { return rise(0.5f, 0.75f, s.cloud(300, 24)) * 0.7f; }
float bands(Spot s) { return fraction(s.along / 0.07f) < 0.45f; }
float cord(Spot s) { return fraction(s.along / 0.014f + s.around) < 0.5f; }
float rope(Spot s) { return 1 - rise(0, 0.6f, zigzag(s.along / 0.02f + s.around * 2)); }
// One turn around shifts the stripes by a full period of 0.09 m. `around` needs a whole factor in
// such patterns, or they would break where 1 meets 0.
float spiral(Spot s) { return fraction(s.along / 0.09f + s.around) < 0.5f; }
float darts(Spot s) { return fraction(s.along / 0.1f + zigzag(s.around * 2) * 0.7f) < 0.25f; }
float wedges(Spot s) { return zigzag(s.around * 4) < fraction(s.along / 0.14f); }
float spokes(Spot s) { return zigzag(s.around * 6) < 0.25f && fraction(s.along / 0.14f) < 0.85f; }
float lightning(Spot s) { return zigzag(s.around * 2 + zigzag(s.along / 0.07f) * 0.45f) < 0.22f; }
// Two full waves go around the cue, so the line closes at the seam.
float waves(Spot s) { return fraction(s.along / 0.06f + 0.3f * std::sin(s.around * 4 * pi)) < 0.35f; }
float ribbons(Spot s) { return rise(0.45f, 1, zigzag(s.around * 2 + 0.5f * std::sin(s.along * 22))); }
// Each set of stripes adds 0.45, so crossings show 0.9 of the second colour and single stripes
// half as much.
float plaid(Spot s) { return (fraction(s.along / 0.04f) < 0.45f) * 0.45f + (fraction(s.around * 3) < 0.45f) * 0.45f; }
float fading(Spot s) { return rise(0.74f, 1.44f, s.along); }
float specks(Spot s) { return rise(0.64f, 0.7f, s.cloud(170, 10)); }
// The cloud passes 0.5 along winding lines; the narrow band around that value becomes the crack.
float cracks(Spot s) { return 1 - rise(0.012f, 0.035f, std::abs(s.cloud(26, 3) - 0.5f)); }
float knots(Spot s) { return 1 - rise(0.03f, 0.14f, zigzag(s.along / 0.14f)); }
float rivets(Spot s) { return length(s.inCell(0.025f, 4)) < 0.24f; }
float keys(Spot s) {
    const int key = whole(s.along / 0.02f + 0.5f) % 7;
    const float gap = zigzag(s.along / 0.02f);
    return gap > 0.12f && !(key != 0 && key != 3 && gap < 0.6f && zigzag(s.around * 2) < 0.55f);
}
// Every second row is shifted by half a brick. What shows in the second colour is the joints, not
// the bricks.
float bricks(Spot s) {
    const float row = s.along / 0.022f;
    return fraction(row) < 0.16f || fraction(s.around * 3 + static_cast<float>(whole(row) % 2) / 2) < 0.09f;
}
// A ring with a hole of 0.15. The sine is positive in eight sectors around the middle, which reach
// out to 0.46 as teeth; between them the rim ends at 0.34.
float cogs(Spot s) {
    const Vec2 p = s.inCell(0.05f, 2);
    return length(p) > 0.15f && length(p) < (std::sin(std::atan2(p.y, p.x) * 8) > 0 ? 0.46f : 0.34f);
}
float diamonds(Spot s) {
    const Vec2 p = s.inCell(0.07f, 4);
    return std::abs(p.x) + std::abs(p.y) < 0.42f;
}
// Taking the turn away from the distance makes a spiral out of rings. The jump of the angle from
// half a turn to minus half is exactly 1, which `fraction` drops, so no seam shows.
float scrolls(Spot s) {
    const Vec2 p = s.inCell(0.06f, 2);
    return length(p) < 0.5f && fraction(length(p) * 4.5f - std::atan2(p.y, p.x) / (2 * pi)) < 0.38f;
}
// The draw depends on the numbers of the cell, not on the spot, so a window is lit or dark as a
// whole.
float windows(Spot s) {
    const Vec2 p = s.inCell(0.018f, 8);
    return std::abs(p.x) < 0.3f && std::abs(p.y) < 0.3f &&
           random(whole(s.along / 0.018f), whole(s.around * 8), 5) > 0.55f;
}

// The names that the text file may use. readSection throws on any other, so renaming one here
// breaks the rows that name it.
constexpr std::pair<std::string_view, Pattern> patterns[] = {
    {"plain", plain},         {"points", points}, {"linen", linen},       {"bands", bands},     {"cord", cord},
    {"rope", rope},           {"spiral", spiral}, {"darts", darts},       {"wedges", wedges},   {"spokes", spokes},
    {"lightning", lightning}, {"waves", waves},   {"ribbons", ribbons},   {"plaid", plaid},     {"fading", fading},
    {"specks", specks},       {"cracks", cracks}, {"knots", knots},       {"rivets", rivets},   {"keys", keys},
    {"bricks", bricks},       {"cogs", cogs},     {"diamonds", diamonds}, {"scrolls", scrolls}, {"windows", windows}};

struct Section {
    Color ground;
    Pattern pattern;
    Color second;
};

// The members stand in the order of the columns, since readCues fills them by position.
struct Cue {
    std::string name;
    Color shaft;
    Section forearm, grip;  // the sleeve behind the grip is like the forearm
    Color rings;
};

Color readColor(std::istream& words) {
    std::string word;
    words >> word;
    if (const auto color = parseColor(word)) return *color;
    throw Exception("No colour: " + word);
}

Section readSection(std::istream& words) {
    const Color ground = readColor(words);
    std::string word;
    words >> word;
    for (const auto& [name, pattern] : patterns)
        if (name == word) return {ground, pattern, readColor(words)};
    throw Exception("No pattern: " + word);
}

std::vector<Cue> readCues(const std::filesystem::path& file) {
    std::vector<Cue> cues;
    std::ifstream lines(file);
    std::string word;
    std::getline(lines, word);  // names the columns
    // A list in braces is evaluated from left to right, so the reads follow the columns: one word
    // for the name, one for the shaft, three for each section, one for the rings. Words are split
    // at spaces, so a name can't contain one.
    while (lines >> word)
        cues.push_back({word, readColor(lines), readSection(lines), readSection(lines), readColor(lines)});
    return cues;
}

// The limits are tested from the tip backwards, and each line relies on those before it having
// returned. Changing their order would let a wide zone swallow a narrow one.
Color paintCue(const Cue& cue, Spot spot) {
    const float metres = spot.along;
    const auto isNear = [&](float place, float half) { return std::abs(metres - place) < half; };
    if (metres < 0.007f) return rgb(0x3370C7);
    if (metres < 0.0115f) return rgb(0x4C3321);
    if (metres < 0.036f) return white;
    if (metres < 0.72f) return shaded(cue.shaft, 0.84f + 0.26f * spot.cloud(3, 14));
    if (metres < 0.736f || metres > 1.45f) return black;
    // The rings at 1.02 m and 1.3 m are 8 mm wide and cover the borders between forearm, grip and
    // sleeve.
    if (metres < 0.744f || metres > 1.425f || isNear(1.02f, 0.004f) || isNear(1.3f, 0.004f)) return cue.rings;
    const Section& section = metres > 1.02f && metres < 1.3f ? cue.grip : cue.forearm;
    return shaded(lerp(section.ground, section.second, section.pattern(spot)), 0.86f + 0.24f * spot.cloud(8, 12));
}

// Tip up, lit from the left, and much stouter than a cue is: screens show it small.
Color pictureCue(const Cue& cue, float u, float v) {
    // v is 0 at the butt and 1 at the tip. The rounding takes 0.012 of the height at the butt and
    // a quarter of that at the tip.
    const float fromTip = 1 - v, fromEnd = std::min(v, fromTip * 4) / 0.012f;
    // Follows a quarter circle from 0.7 of the width at the very end to the full width; halfway it
    // is already 0.96.
    const float rounded = fromEnd < 1 ? std::sqrt(fromEnd * (2 - fromEnd)) * 0.3f + 0.7f : 1;
    // -1 and 1 are the edges of the cue; anything beyond is background.
    const float across = (u - 0.5f) / (lerp(0.11f, 0.25f, fromTip) * rounded);
    // The shaft is foreshortened, which leaves more room for what tells cues apart.
    const float metres = fromTip < 0.4f ? fromTip / 0.4f * 0.72f : lerp(0.72f, 1.47f, (fromTip - 0.4f) / 0.6f);
    // Outside the cue the arcsine and the root below would have no value. The clamp keeps them
    // defined, and the alpha at the end hides those pixels.
    const float x = std::clamp(across, -1.0f, 1.0f);
    // Turns the place across the picture into an angle on a cylinder. The edges come to 0.25 and
    // 0.75, so the front half of the paint is seen, narrowing towards the sides as on a real cue.
    const Color paint = paintCue(cue, {metres, 0.5f + std::asin(x) / (2 * pi)});
    const float light = 0.5f + 0.56f * std::sqrt(1 - x * x) - 0.1f * x, gloss = std::exp(-(x + 0.4f) * (x + 0.4f) * 30);
    return lerp(shaded(paint, light), grey(1), gloss * 0.3f).withAlpha(std::abs(across) < 1);
}

// ---- cue balls ----

// The point of a ball's upper half that is seen at a place of its picture; y looks at the viewer.
using Design = Color (*)(Vec3);

// Most callers pass a condition as `cover`: true gives the opaque colour, false a clear pixel
// through which the ball's own colour shows.
Color ink(unsigned code, float cover) { return rgb(code).withAlpha(cover); }
float radiusOf(Vec3 p) { return std::hypot(p.x, p.z); }
float turnOf(Vec3 p) { return std::atan2(p.z, p.x) / (2 * pi); }
bool isRing(Vec3 p, float radius, float width) { return std::abs(radiusOf(p) - radius) < width / 2; }
float cloudAt(Vec3 p, int cells) { return layered(p.x / 2, p.z / 2, cells, cells, 4, 7); }

// In the order of their numbers, from 1.
constexpr Design designs[] = {
    [](Vec3) { return ink(0, 0); },
    [](Vec3 p) { return ink(0x2458C8, std::max({std::abs(p.x), p.y, std::abs(p.z)}) > 0.98f); },
    [](Vec3 p) { return ink(0xC82024, isRing(p, 0.36f, 0.12f)); },
    [](Vec3 p) {
        // Lifting the height with the distance from the middle bends level stripes into chevrons
        // that point up; the limits below leave three.
        const float height = p.z + std::abs(p.x) * 0.8f;
        return ink(0x1E9048,
                   std::abs(p.x) < 0.36f && std::abs(height - 0.1f) < 0.45f && fraction(height / 0.3f + 0.1f) < 0.5f);
    },
    [](Vec3 p) { return ink(0xF07818, isRing(p, 0.26f, 0.09f) || isRing(p, 0.5f, 0.09f)); },
    [](Vec3 p) { return ink(0x7438C0, radiusOf(p) < 0.7f && fraction(radiusOf(p) * 4.2f - turnOf(p)) < 0.36f); },
    [](Vec3 p) {
        // The ring test keeps the hairs between 0.13 and 0.63 from the centre, so a gap stays
        // around the dot.
        const bool isHair = std::min(std::abs(p.x), std::abs(p.z)) < 0.028f && isRing(p, 0.38f, 0.5f);
        return ink(0x16161A, isHair || isRing(p, 0.42f, 0.055f) || radiusOf(p) < 0.045f);
    },
    [](Vec3 p) {
        const float height = p.z + 0.06f * std::sin(p.x * 11);
        return ink(0x14908C, radiusOf(p) < 0.7f && std::abs(height) < 0.36f && zigzag(height / 0.27f) < 0.42f);
    },
    [](Vec3 p) { return lerp(rgb(0xC87C1C), rgb(0xF4E4BC), rise(0.005f, 0.045f, std::abs(cloudAt(p, 3) - 0.5f))); },
    [](Vec3 p) {
        // `turn` is 0 at the bottom and 0.5 at the top on both sides, which mirrors the wreath.
        // Stopping at 0.45 leaves it open at the top, and adding `aside` slants the leaves.
        const float aside = std::abs(radiusOf(p) - 0.46f), turn = std::abs(fraction(turnOf(p) + 0.75f) - 0.5f);
        const bool isLeaf = aside < 0.14f * std::sin(fraction(turn * 16 + aside * 5) * pi);
        return ink(0xC8941C, turn < 0.45f && (isLeaf || aside < 0.015f));
    },
    [](Vec3 p) {
        // The limit of the radius swings five times around between 0.2 and at most about 0.53,
        // which makes a star. This design covers the whole ball, so nothing of the ground colour
        // shows.
        if (radiusOf(p) < 0.2f / (1 - 0.62f * zigzag((turnOf(p) - 0.25f) * 5 + 0.5f))) return rgb(0x38349C);
        return lerp(rgb(0xF6E4EE), rgb(0xD8EAF6), rise(0.35f, 0.65f, cloudAt(p, 2)));
    },
};

// Counted from 0, so this is the ball of 2.png.
constexpr std::size_t dottedDesign = 1;  // straight from the front only one of its dots would show

Color paintBall(Design design, float u, float v) {
    const float x = u * 2 - 1, z = v * 2 - 1;
    // In the corners of the square there is no ball; the height stays 0 there instead of the root
    // of a negative number.
    return design({x, std::sqrt(std::max(1 - x * x - z * z, 0.0f)), z});
}

// The ball from the front, under a lamp at the upper left.
Color pictureBall(Design design, Quat turn, float u, float v) {
    // Dividing by 0.98 leaves a thin margin, so that the rim isn't cut off by the border of the
    // picture.
    const float x = (u * 2 - 1) / 0.98f, z = (v * 2 - 1) / 0.98f, depthSquared = 1 - x * x - z * z;
    const Vec3 point{x, std::sqrt(std::max(depthSquared, 0.0f)), z};
    const Vec3 painted = turn * point;
    // Designs know only the upper half, so a point that the turn brings below is looked up at its
    // mirror image.
    const Color pattern = design({painted.x, std::abs(painted.y), painted.z});
    // The design's alpha serves as the weight over the cream ground. Its colour is made opaque
    // first, or the mix would take over part of the transparency.
    const Color paint = lerp(rgb(0xFAF5E6), pattern.withAlpha(1), pattern.a);
    // Uses the point before the turn, so the lamp stays in place however the ball lies.
    const float light = 0.42f + 0.62f * rise(-0.5f, 1, dot(point, normalize(Vec3{-0.25f, 0.82f, 0.5f})));
    const float gloss = std::pow(std::max(dot(point, normalize(Vec3{-0.33f, 0.7f, 0.62f})), 0.0f), 46.0f);
    return lerp(shaded(paint, std::min(light, 1.0f)), grey(1), gloss * 0.85f).withAlpha(depthSquared > 0);
}

}  // namespace

int main(int argc, char** argv) try {
    offerHelp(argc, argv, "equipment [CONTENT FOLDER]");
    const std::filesystem::path content = argc > 1 ? argv[1] : "content";
    for (const Cue& cue : readCues(content / "art/cues/paint.txt")) {
        const std::string file = cue.name + ".png";
        // The texture runs from tip to butt along u and once around the cue along v.
        write(
            content / "textures/cues" / file, 1024, 64,
            [&](float u, float v) { return paintCue(cue, {u * 1.47f, v}); }, 3);
        write(
            content / "art/cues/upright" / file, 128, 1024, [&](float u, float v) { return pictureCue(cue, u, v); }, 3);
    }
    for (std::size_t i = 0; i < std::size(designs); ++i) {
        const std::string file = std::to_string(i + 1) + ".png";
        const Quat turn = i == dottedDesign ? euler(32, 0, 38) : Quat();
        write(
            content / "textures/cueballs" / file, 256, 256,
            [&](float u, float v) { return paintBall(designs[i], u, v); }, 3);
        write(
            content / "art/cueballs" / file, 320, 320,
            [&](float u, float v) { return pictureBall(designs[i], turn, u, v); }, 3);
    }
    return 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "equipment: %s\n", failure.what());
    return 1;
}
