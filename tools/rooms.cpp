// Paints the rooms around the tables to content/textures/rooms/, with the light that falls on them. The eye is on the
// table, so all is dim and out of focus. A player sees a wall up to about 1.3 m: what tells rooms apart stands low.
#include "tools/Help.h"
#include "tools/Painting.h"

using namespace painting;

namespace {

// Colours here are amounts of light.
Color light(unsigned code, float strength = 1) { return gammaToLinear(rgb(code)) * strength; }

// A lamp out of focus, with its halo; `far` in metres.
float glow(float far, float size) {
    // A disc that fades out between 0.4 of the size and the full size, plus a halo that never
    // quite ends: 0.12 in the middle and half of that at twice the size.
    return 1 - rise(size * 0.4f, size, far) + 0.12f / (1 + far * far / (size * size * 4));
}

// Small lights in some cells of a grid, in metres.
float scattered(float x, float y, float cell, float share, float size) {
    // A light depends on its cell's indices alone, so each point of a cell finds the same one. The
    // last number given to random differs by purpose, so that place and brightness don't go
    // together.
    const int i = whole(x / cell), j = whole(y / cell);
    if (random(i, j, 3) > share) return 0;
    // The centre lies between 0.3 and 0.7 of the cell in both directions. A size of up to 0.3
    // cells therefore isn't cut off at the cell's edge.
    const Vec2 way{fraction(x / cell) - 0.3f - 0.4f * random(i, j, 4),
                   fraction(y / cell) - 0.3f - 0.4f * random(i, j, 5)};
    return (1 - rise(size * 0.3f, size, length(way) * cell)) * (0.3f + 0.7f * random(i, j, 6));
}

// ---- walls: `u` runs along one of about 7 m, `height` is in metres ----

// Panelled up to a moulding, plain above it, with pictures between two lights.
Color pub(float u, float height) {
    const float across = fraction(u * 6);
    const float frame = between(across, 0.13f, 0.87f, 0.06f) * between(height, 0.2f, 0.76f, 0.06f);
    const float field = between(across, 0.2f, 0.8f, 0.06f) * between(height, 0.27f, 0.69f, 0.06f);
    const float panelled = 1 - rise(0.93f, 0.99f, height);
    const float moulding = between(height, 0.9f, 0.98f, 0.02f) * 0.8f + between(height, 0, 0.12f, 0.02f) * 0.3f;
    // The frame without the field is a rim around each of the six panels, which is darkened by 40
    // per cent. Above the panelling all these parts are 0, and the plain colour remains.
    Color paint = lerp(light(0x30353D), light(0x54402F), panelled) * (1 - 0.4f * (frame - field) + moulding);

    // Four pictures, each a wooden rectangle with a smaller canvas painted over it.
    const float hung = fraction(u * 4);
    paint = lerp(paint, light(0x4B4034), between(hung, 0.3f, 0.7f, 0.012f) * between(height, 1.22f, 1.76f, 0.03f));
    paint = lerp(paint, light(0x423F3C, 0.5f + layered(u, height / 3, 30, 20, 2, 61)),
                 between(hung, 0.335f, 0.665f, 0.012f) * between(height, 1.3f, 1.68f, 0.03f));

    // Metres to the nearer of two lamps, which hang 1.3 m high at a quarter and three quarters of
    // the wall, between the pictures.
    const float x = (zigzag(u * 2) - 1) * 1.6f, y = height - 1.3f;
    // Light spreads up and down and grows wider on its way: 0.3 m to the side it has a twelfth of
    // the middle's strength at the lamp's height, but nearly half of it 1 m above or below.
    const float cone = 1 / (1 + 14 * x * x / (0.12f + y * y * 0.9f)) / (0.5f + 3.2f * y * y);
    return paint * (light(0x84868F) + light(0xFFC288, cone)) + light(0xFFBE7C, 0.2f * glow(std::hypot(x, y), 0.085f));
}

// Tall windows on the water, with the lights of the far quay.
Color harbour(float u, float height) {
    constexpr float horizon = 0.85f;
    // The roofs of the quay. Between the horizon and this line the sky is darkened to houses, and
    // their lights are kept to the same strip.
    const float skyline = horizon + 0.06f + 0.22f * noise(u, 0, 50, 1, 8);
    Color view = lerp(light(0x16283C), light(0x2C4868), between(height, horizon, 1.5f, 0.25f));
    view = view * (1 - 0.6f * between(height, horizon, skyline, 0.02f));
    view = view + light(0xFFC878,
                        0.5f * scattered(u * 7, height, 0.11f, 0.4f, 0.03f) * between(height, horizon, skyline, 0.02f));
    // Reflections: patches of glitter on the water below the horizon.
    view = view + light(0xFFC878, 0.05f * rise(0.55f, 0.9f, noise(u, height / 3, 70, 6, 9)) *
                                      noise(u, height / 3, 40, 90, 10) * between(height, 0.55f, horizon, 0.08f));
    // A product of masks, 1 in the panes and 0 on wood: five windows, each with a bar down its
    // middle and one across at 1.3 m. The view shows through where it is 1.
    const float glass = between(fraction(u * 5), 0.12f, 0.88f, 0.015f) * between(height, 0.42f, 2.3f, 0.025f) *
                        rise(0.01f, 0.06f, zigzag(u * 10 + 1e-3f)) * (1 - between(height, 1.3f, 1.34f, 0.015f));
    return lerp(light(0x161B22, 1 + 1.5f * between(height, 0.35f, 0.42f, 0.02f)), view, glass);
}

// Bricks, a string of bulbs and a row of slot machines.
Color arcade(float u, float height) {
    // Odd rows are shifted by half a brick.
    const float row = height / 0.11f, brick = u * 26 + static_cast<float>(whole(row) % 2) / 2;
    const float stone = rise(0, 0.45f, zigzag(row)) * rise(0, 0.2f, zigzag(brick));
    // The remainder gives the half bricks at both ends of a shifted row the same tone, so the wall
    // continues where it meets itself: brick 26 is brick 0 again.
    const Color paint =
        light(0x48281C, (0.55f + 0.45f * stone) * (0.7f + 0.6f * random(whole(brick) % 26, whole(row), 2)));
    // Hangs in three arcs, 1.3 m high at their ends and 1.1 m in the middle.
    const float string = 1.3f - 0.2f * std::sin(fraction(u * 3) * pi), below = string - height;
    // The string lights the bricks near it. Its 24 bulbs are 0.29 m apart, so a point is at most
    // 0.145 m to the side of the nearest.
    const Color wall = paint * (0.22f + 0.8f / (1 + below * below * 7)) +
                       light(0xFFC070, 0.4f * glow(std::hypot(zigzag(u * 24 + 0.5f) * 0.145f, below), 0.035f));

    constexpr unsigned screens[] = {0xE89430, 0x38A898, 0xD85040, 0xE8C850, 0x5888D0};
    const float across = fraction(u * 5);
    const float cabinet = between(across, 0.3f, 0.7f, 0.015f) * (1 - rise(0.9f, 0.94f, height));
    const float screen = between(across, 0.36f, 0.64f, 0.02f) * between(height, 0.52f, 0.82f, 0.03f);
    // One colour for each of the five machines. `u` must stay below 1, since 1 would pick a sixth.
    return lerp(wall, light(0x1E1612), cabinet) +
           light(screens[whole(u * 5)], 0.16f * screen * (0.3f + noise(u, height / 3, 70, 30, 4)));
}

// Dark wall with two neon tubes: a pink one that zigzags between 0.72 and 1.08 m and a straight
// blue one near the floor. The pink one rises 0.36 m over 0.58 m, so 0.85, the cosine of its
// slope, turns the height difference into the distance from the slanted tube; otherwise it would
// look thinner than the blue one.
Color club(float u, float height) {
    const auto tube = [](float far) {
        return 0.5f * (1 - rise(0.008f, 0.03f, std::abs(far))) + 0.04f / (1 + far * far * 50);
    };
    return light(0x120E1C, 0.7f + 0.3f * rise(0, 0.2f, zigzag(u * 12))) +
           light(0xFF3FAE, tube((height - 0.72f - 0.36f * zigzag(u * 6)) * 0.85f)) +
           light(0x2FD8FF, 0.6f * tube(height - 0.22f));
}

// A railing before the sea at dusk.
Color deck(float u, float height) {
    constexpr float horizon = 0.95f;
    // The glow is strongest in the middle of the wall and half as strong at both ends, so the ends
    // match.
    const float sun = 0.5f + 0.5f * std::sin(u * pi);
    const Color low = light(0xE88450, 0.3f * sun), high = light(0x4A3460, 0.6f);
    const Color sky =
        lerp(low, high, rise(horizon - 0.15f, 1.7f, height + 0.3f * (layered(u, height / 3, 5, 22, 3, 3) - 0.5f)));
    // Grows towards the horizon; the sky covers what would lie above it.
    const float glitter = rise(0.4f, 0.9f, noise(u, height / 3, 36, 110, 5)) * rise(0.4f, horizon, height);
    const Color view =
        lerp(light(0x143844) + low * (0.4f * glitter), sky, rise(horizon - 0.015f, horizon + 0.015f, height));
    const float posts = (1 - rise(0.05f, 0.1f, zigzag(u * 8))) * (1 - rise(0.72f, 0.76f, height));
    const float rails =
        between(height, 0.62f, 0.69f, 0.02f) + between(height, 0.33f, 0.37f, 0.02f) + 1 - rise(0.06f, 0.1f, height);
    // The larger of the two, so that a post and a rail don't add up where they cross.
    return lerp(view, light(0x281A12), std::max(posts, rails));
}

// Pillars of ice, snowy hills and the northern lights.
Color palace(float u, float height) {
    // Height above the curtain's wavy lower edge.
    const float hem = height - 0.7f - 0.45f * layered(u, 0, 5, 1, 2, 11);
    // The light begins sharply at the edge and fades upwards, to about a quarter after half a
    // metre. Below the edge, max keeps the exponential from growing.
    const float curtain =
        rise(-0.05f, 0.06f, hem) * std::exp(-std::max(hem, 0.0f) * 2.6f) * (0.4f + layered(u, 0, 60, 1, 2, 12));
    Color view = light(0x0E1634) + lerp(light(0x3CE6A0), light(0x8C5CF0), rise(0.1f, 0.7f, hem)) * (0.17f * curtain) +
                 light(0xFFFFFF, 0.2f * scattered(u * 7, height, 0.14f, 0.25f, 0.016f));
    const float hill = 0.35f + 0.4f * layered(u, 0, 9, 1, 3, 13);
    view = lerp(light(0x2C4260, 0.35f + height), view, rise(hill - 0.02f, hill + 0.02f, height));
    const float pillar = zigzag(u * 5);
    // Painted last, as the pillars stand before hills and sky. The first and the last are cut in
    // half by the wall's ends.
    return lerp(light(0x40648C, 0.35f + 0.7f * noise(u, height / 3, 120, 3, 14)), view, rise(0.12f, 0.15f, pillar));
}

// ---- floors: in metres from below the table's middle ----

float boards(Vec2 p, float width, float gap) {
    const int row = whole(p.y / width);
    // Boards are 1.7 m long and each row is shifted by its own amount, so their ends don't line
    // up. The tone varies by a fifth up or down.
    const float tone = 0.8f + 0.4f * random(row, whole((p.x + random(row, 0, 4) * 2) / 1.7f), 9);
    // `gap` is how much darker a joint is, not how wide: 0.35 leaves 0.65 of the light.
    return tone * (1 - gap * (1 - rise(0.02f, 0.22f, zigzag(p.y / width)))) *
           (0.8f + 0.4f * layered(p.x / 8, p.y / 6, 10, 60, 2, 70));
}

// 0 in the joints of tiles that are laid on their points.
float tiles(Vec2 p, float size) {
    // The size is measured along the axes' diagonals sum, x + y, so a tile's side is shorter by
    // the square root of 2: 0.55 gives 0.39 m.
    return rise(0, 0.09f, std::min(zigzag((p.x + p.y) / size), zigzag((p.x - p.y) / size)));
}

Color chequered(Vec2 p) {
    // Crossing any joint changes one of the two counts by 1 and so the colour. The 0.55 here must
    // equal the size given to tiles, or colours would change inside a tile.
    const bool isLight = (whole((p.x + p.y) / 0.55f) + whole((p.x - p.y) / 0.55f)) % 2 == 0;
    return lerp(light(0x261A14), light(isLight ? 0x383022 : 0x2C1812), tiles(p, 0.55f));
}

// Plain function pointers: a floor written as a lambda can't capture anything. The name begins the
// names of both pictures.
struct Room {
    std::string name;
    Color (*wall)(float u, float height);
    Color (*floor)(Vec2);
};

const Room rooms[] = {
    {"Arena", pub, [](Vec2 p) { return light(0x2E2219, boards(p, 0.16f, 0.35f)); }},
    {"BlackAsh", harbour, [](Vec2 p) { return light(0x20252C, boards(p, 0.24f, 0.45f)); }},
    {"Arcade", arcade, chequered},
    {"Neon", club, [](Vec2 p) { return lerp(light(0x3A2060), light(0x181324), tiles(p, 0.9f)); }},
    {"Island", deck, [](Vec2 p) { return light(0x3C2C20, boards({p.y, p.x}, 0.14f, 0.7f)); }},
    {"Aurora", palace,
     [](Vec2 p) {
         // The joints are brighter than the tiles here, 1.5 to 1.
         return light(0x1E2E48, (1.5f - 0.5f * tiles(p, 1.3f)) * (0.5f + layered(p.x / 8, p.y / 6, 14, 10, 4, 15)));
     }},
};

Color paintWall(const Room& room, float u, float v) {
    // Beyond 1.8 m the wall sinks into the dark, down to 15 per cent at 2.9 m. `v` spans 3 m.
    const float darkAbove = 1 - 0.85f * rise(1.8f, 2.9f, v * 3), soft = 0.88f + 0.24f * layered(u, v, 9, 5, 3, 60);
    // Light is added and scaled in linear values; the conversion for the file comes last.
    return linearToGamma((room.wall(u, v * 3) * (darkAbove * soft)).withAlpha(1));
}

// 8 m by 6 m, in the lamp's light that falls past the table.
Color paintFloor(const Room& room, float u, float v) {
    const Vec2 place{(u - 0.5f) * 8, (v - 0.5f) * 6};
    // Distance from a rectangle of 2.1 by 1 m around the middle, 0 inside it. The strength is 1.6
    // there, 0.89 at 1 m and falls towards 0.3 far away.
    const float away = std::hypot(std::max(std::abs(place.x) - 1.05f, 0.0f), std::max(std::abs(place.y) - 0.5f, 0.0f));
    return linearToGamma((room.floor(place) * (0.3f + 1.3f / (1 + 1.2f * away * away))).withAlpha(1));
}

}  // namespace

int main(int argc, char** argv) try {
    offerHelp(argc, argv, "rooms [FOLDER]");
    const std::filesystem::path folder = argc > 1 ? argv[1] : "content/textures/rooms";
    for (const Room& room : rooms) {
        write(folder / (room.name + "-wall.png"), 768, 384, [&](float u, float v) { return paintWall(room, u, v); }, 2);
        // 768 by 576 has the shape of the floor's 8 by 6 m, so boards and tiles aren't stretched.
        write(
            folder / (room.name + "-floor.png"), 768, 576, [&](float u, float v) { return paintFloor(room, u, v); }, 2);
    }
    return 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "rooms: %s\n", failure.what());
    return 1;
}
