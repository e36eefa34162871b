// How long a table with 16 balls takes to draw, at 1280 x 720 off screen. With PICTURES=folder it also writes what it
// drew.
#include <benchmark/benchmark.h>
#include <cmath>

// Its own <math.h> would bring a second `lerp`.
#define STBTT_ifloor(x) static_cast<int>(std::floor(x))
#define STBTT_iceil(x) static_cast<int>(std::ceil(x))
#define STBTT_sqrt(x) std::sqrt(x)
#define STBTT_pow(x, y) std::pow(x, y)
#define STBTT_fmod(x, y) std::fmod(x, y)
#define STBTT_cos(x) std::cos(x)
#define STBTT_acos(x) std::acos(x)
#define STBTT_fabs(x) std::fabs(x)
#define STB_TRUETYPE_IMPLEMENTATION
#define STBTT_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_truetype.h>
#pragma clang diagnostic pop

#include <cstdlib>
#include <fstream>
#include <iterator>
#include <random>

#include "engine/app/Application.h"
#include "engine/base/TypeDescription.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/SceneLighting.h"
#include "engine/graphics/Window.h"
#include "engine/math/Numbers.h"
#include "engine/math/Quat.h"
#include "engine/scene/Transform.h"

namespace {

constexpr float radius = 0.0349f;
constexpr Vec2 cloth = {1.12f, 0.56f};

// A disc of large triangles: the middle first, then ever thinner ones towards the edge.
std::shared_ptr<Mesh> disc(std::uint32_t corners) {
    auto mesh = std::make_shared<Mesh>("Ball");
    for (std::uint32_t i = 0; i < corners; ++i) {
        const float a = -static_cast<float>(i) / static_cast<float>(corners) * 2 * pi;
        mesh->vertices.push_back({std::cos(a), std::sin(a), 0});
    }
    for (std::uint32_t step = 1; step * 2 < corners; step *= 2)
        for (std::uint32_t i = 0; i + step < corners; i += 2 * step)
            mesh->triangles().insert(mesh->triangles().end(), {i, i + step, (i + 2 * step) % corners});
    mesh->apply();
    mesh->setBounds({{}, Vec3::one() * radius});
    return mesh;
}

std::shared_ptr<Mesh> clothMesh() {
    auto mesh = std::make_shared<Mesh>("Cloth");
    const float x = cloth.x + 0.03f, z = cloth.y + 0.03f;  // some of it lies below the cushions
    mesh->vertices = {{-x, 0, -z}, {-x, 0, z}, {x, 0, z}, {x, 0, -z}};
    mesh->triangles() = {0, 1, 2, 0, 2, 3};
    mesh->apply();
    return mesh;
}

// Extrudes a profile (distance from the nose, height) around the cloth.
std::shared_ptr<Mesh> rail(const std::vector<Vec2>& profile) {
    auto mesh = std::make_shared<Mesh>("Rail");
    const Vec2 corners[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    for (int side = 0; side < 4; ++side)
        for (std::size_t i = 0; i + 1 < profile.size(); ++i) {
            const auto first = static_cast<std::uint32_t>(mesh->vertices.size());
            for (const Vec2 point : {profile[i], profile[i + 1]})
                for (const Vec2 corner : {corners[side], corners[(side + 1) % 4]}) {
                    mesh->vertices.push_back({corner.x * (cloth.x + point.x), point.y, corner.y * (cloth.y + point.x)});
                    const Vec3 v = mesh->vertices.back();
                    mesh->uvs[0].push_back(side % 2 ? Vec2{v.x, v.z * 4} : Vec2{v.z, v.x * 4});
                }
            mesh->triangles().insert(mesh->triangles().end(),
                                     {first, first + 1, first + 2, first + 1, first + 3, first + 2});
        }
    mesh->recomputeNormals();
    mesh->apply();
    return mesh;
}

std::vector<float> noise(int size, int cells, int octaves, unsigned seed) {
    std::vector<float> result(static_cast<std::size_t>(size * size), 0);
    std::mt19937 draw(seed);
    float weight = 0.5f;
    for (int octave = 0; octave < octaves; ++octave, cells *= 2, weight /= 2) {
        std::vector<float> grid(static_cast<std::size_t>(cells * cells));
        for (float& value : grid) value = static_cast<float>(draw() % 1000) / 1000;
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                const float u = static_cast<float>(x * cells) / static_cast<float>(size),
                            v = static_cast<float>(y * cells) / static_cast<float>(size);
                const int i = static_cast<int>(u), j = static_cast<int>(v);
                const auto at = [&](int a, int b) {
                    return grid[static_cast<std::size_t>((b % cells) * cells + a % cells)];
                };
                const float s = smoothStep(0, 1, u - static_cast<float>(i)),
                            t = smoothStep(0, 1, v - static_cast<float>(j));
                result[static_cast<std::size_t>(y * size + x)] +=
                    weight * lerp(lerp(at(i, j), at(i + 1, j), s), lerp(at(i, j + 1), at(i + 1, j + 1), s), t);
            }
    }
    return result;
}

std::shared_ptr<Texture> greyTexture(const std::vector<float>& values) {
    const int size = static_cast<int>(std::sqrt(static_cast<float>(values.size())));
    auto texture = std::make_shared<Texture>(size, size);
    for (std::size_t i = 0; i < values.size(); ++i) texture->pixels()[i] = toColor32(Color{1, 1, 1, 1} * values[i]);
    texture->apply();
    return texture;
}

std::shared_ptr<Texture> weaveTexture() {
    constexpr int size = 256, threads = 32;
    std::vector<float> values = noise(size, 64, 2, 3);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float u = static_cast<float>(x * threads) / size, v = static_cast<float>(y * threads) / size;
            const bool over = (static_cast<int>(u) + static_cast<int>(v)) % 2 == 0;
            const float across = over ? u - std::floor(u) : v - std::floor(v);
            float& value = values[static_cast<std::size_t>(y * size + x)];
            value = 0.5f + (std::sin(across * pi) - 0.64f) * 0.45f + (value - 0.37f) * 0.7f;
        }
    return greyTexture(values);
}

std::shared_ptr<Texture> woodTexture() {
    constexpr int size = 512;
    const std::vector<float> rough = noise(size, 4, 5, 7), fine = noise(size, 128, 2, 9);
    auto texture = std::make_shared<Texture>(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const auto at = [&](const std::vector<float>& from, int a, int b) {
                return from[static_cast<std::size_t>((b % size) * size + a % size)];
            };
            const float ring =
                std::sin((static_cast<float>(y) / size * 6 + at(rough, std::abs(x - size / 2) / 2, y) * 3.2f) * 2 *
                         pi) *
                    0.5f +
                0.5f;
            const float pore = at(fine, std::abs(x - size / 2) / 8, y);
            const float t = clamp01(ring * 0.55f + pore * 0.6f);
            texture->pixels()[static_cast<std::size_t>(y * size + x)] =
                toColor32(lerp(Color{0.20f, 0.105f, 0.06f, 1}, Color{0.47f, 0.27f, 0.15f, 1}, t));
        }
    texture->apply();
    texture->setAnisotropy(4);
    return texture;
}

// Numbers 1 to 15 in cells of a 4 x 4 grid, dark on white.
std::shared_ptr<Texture> numberTexture() {
    constexpr int cell = 128;
    auto texture = std::make_shared<Texture>(4 * cell, 4 * cell);
    std::ifstream in("/usr/share/fonts/truetype/noto/NotoSansDisplay-Bold.ttf", std::ios::binary);
    const std::vector<unsigned char> file(std::istreambuf_iterator<char>(in), {});
    stbtt_fontinfo font;
    if (file.empty() || !stbtt_InitFont(&font, file.data(), 0)) return texture;
    const float scale = stbtt_ScaleForPixelHeight(&font, 112);
    for (int number = 1; number < 16; ++number) {
        const std::string text = std::to_string(number);
        int width = 0;
        for (const char c : text) {
            int advance = 0, bearing = 0;
            stbtt_GetCodepointHMetrics(&font, c, &advance, &bearing);
            width += static_cast<int>(static_cast<float>(advance) * scale);
        }
        int x = number % 4 * cell + (cell - width) / 2;
        for (const char c : text) {
            int left, top, w, h, advance, bearing;
            unsigned char* glyph = stbtt_GetCodepointBitmap(&font, scale, scale, c, &w, &h, &left, &top);
            stbtt_GetCodepointHMetrics(&font, c, &advance, &bearing);
            for (int j = 0; j < h; ++j)
                for (int i = 0; i < w; ++i) {
                    const int py = number / 4 * cell + cell / 2 + 38 - (top + 80 + j);
                    const auto ink = static_cast<std::uint8_t>(255 - glyph[j * w + i]);
                    texture->pixels()[static_cast<std::size_t>(py * 4 * cell + x + left + i)] = {ink, ink, ink, 255};
                }
            stbtt_FreeBitmap(glyph, nullptr);
            x += static_cast<int>(static_cast<float>(advance) * scale);
        }
    }
    texture->apply();
    return texture;
}

// The scene: cloth, cushions, rails, 16 balls with their shadows, an aiming line with its ghost ball, and dust.
class Table {
public:
    Table() {
        const Color clothColor = *parseColor("#1F6B5A");
        globalProperties().setColor(propertyId("_ClothColor"), clothColor);

        Material& felt = show("Cloth", clothMesh(), "Cloth").material();
        felt.setTexture(propertyId("_MainTex"), weaveTexture());
        felt.setTexture(propertyId("_WearTex"), greyTexture(noise(256, 4, 5, 5)));
        felt.setColor(propertyId("_Color"), clothColor);
        const auto cushionMesh = rail({{0.05f, 0.05f}, {0.004f, 0.046f}, {0, 0.042f}, {0.012f, 0}});
        Material& cushion = show("Cushions", cushionMesh, "Lit").material();
        cushion.setColor(propertyId("_Color"), clothColor);
        cushion.setFloat(propertyId("_Coat"), 0.3f);
        const auto railMesh = rail({{0.2f, -0.2f}, {0.2f, 0.046f}, {0.197f, 0.049f}, {0.053f, 0.05f}, {0.05f, 0.047f}});
        Material& wood = show("Rails", railMesh, "Lit").material();
        wood.setTexture(propertyId("_MainTex"), woodTexture());
        wood.setFloat(propertyId("_Blur"), 0.22f);
        addBalls();
        addAim();
        sceneLighting().skybox = std::make_shared<Material>(findShader("Sky"));
        Object& eye = *createObject("Camera");
        camera = &eye.addComponent<Camera>();
        camera->nearClip = 0.05f;
        camera->farClip = 20;
    }

    void lookFrom(Vec3 from, Vec3 to, float fieldOfView) {
        const Vec3 up = std::abs(from.x) < 0.01f ? Vec3::forward() : Vec3::up();
        camera->transform().setPosition(from);
        camera->transform().setRotation(lookRotation(to - from, up));
        camera->fieldOfView = fieldOfView;
    }

private:
    static MeshRenderer& show(const char* name, std::shared_ptr<Mesh> mesh, const char* shader) {
        auto& renderer = createObject(name)->addComponent<MeshRenderer>();
        renderer.mesh = std::move(mesh);
        renderer.setSharedMaterial(std::make_shared<Material>(findShader(shader), name));
        return renderer;
    }

    static void addBalls() {
        constexpr const char* colors[] = {"#F2E8CE", "#F5B800", "#1546A8", "#D1201F", "#4B2A86",
                                          "#F06A12", "#0E7A3C", "#7E1A1E", "#101012"};
        const auto ballMesh = disc(64);
        const auto square = std::make_shared<Mesh>("Square");
        square->vertices = {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}};
        square->triangles() = {0, 1, 2, 0, 2, 3};
        square->apply();
        square->setBounds({{}, {4 * radius, 0.05f, 4 * radius}});
        const auto resin = std::make_shared<Material>(findShader("Ball"));
        const auto shade = std::make_shared<Material>(findShader("Ball Shadow"));
        resin->setTexture(propertyId("_MainTex"), numberTexture());

        std::mt19937 draw(12);
        std::vector<Vec4> places, lights;
        for (int i = 0; i < 16; ++i) {
            const int row = i < 2 ? 0 : i < 4 ? 1 : i < 7 ? 2 : i < 11 ? 3 : 4, firstOfRow[] = {1, 2, 4, 7, 11};
            const auto along = static_cast<float>(row);
            Vec3 place = {0.5f + along * radius * 1.7325f, radius,
                          static_cast<float>(i - firstOfRow[row]) * 2.002f * radius - along * radius};
            if (i == 0) place = {-0.56f, radius, 0.07f};
            if (i == 3) place = {-0.2f, radius, -0.2f};
            if (i == 9) place = {0.05f, radius, 0.13f};
            if (i == 12) place = {-0.33f, radius, 0.32f};
            if (i == 8) place = {-0.42f, radius, -0.02f};
            const auto turn = [&] { return static_cast<float>(draw() % 80) - 40; };
            const Color color = *parseColor(colors[i > 8 ? i - 8 : i]);

            Object& ball = *createObject("Ball");
            ball.transform().setPosition(place);
            ball.transform().setEulerAngles({turn() + 25, 90 + turn(), turn()});
            auto& renderer = ball.addComponent<MeshRenderer>();
            renderer.mesh = ballMesh;
            renderer.setSharedMaterial(resin);
            PropertySet block;
            block.setVector(propertyId("_BallID"), {static_cast<float>(i % 4), static_cast<float>(i / 4),
                                                    i > 8 ? 1.0f : 0.0f, i == 0 ? 1.0f : 0.0f});
            block.setColor(propertyId("_BallColor"), color);
            if (i == 0) block.setColor(propertyId("_DotColor"), *parseColor("#C22020"));
            renderer.setBlock(block);

            Object& shadow = *createObject("Shadow");
            shadow.transform().setPosition(place);
            auto& shadowRenderer = shadow.addComponent<MeshRenderer>();
            shadowRenderer.mesh = square;
            shadowRenderer.setSharedMaterial(shade);

            places.push_back({place.x, place.y, place.z, radius});
            const Color light = gammaToLinear(color);
            lights.push_back({light.r, light.g, light.b, 1});
        }
        resin->setVectorArray(propertyId("_Balls"), places);
        resin->setVectorArray(propertyId("_BallColors"), lights);
    }

    static LineRenderer& line(const std::vector<Vec3>& points, bool closed) {
        auto& renderer = createObject("Line")->addComponent<LineRenderer>();
        renderer.setPositions(points);
        renderer.setClosed(closed);
        renderer.setWidthMultiplier(0.004f);
        renderer.setColor({1, 1, 1, 0.85f});
        renderer.setSharedMaterial(std::make_shared<Material>(findShader("Line")));
        renderer.material().setFloat(propertyId("_SoftEnds"), closed ? 0 : 0.03f);
        return renderer;
    }

    static void addAim() {
        const Vec3 cue = {-0.56f, radius, 0.07f}, ball = {0.05f, radius, 0.13f}, target = {0.4f, radius, 0.35f};
        const Vec3 ghost = ball - normalize(target - ball) * (2 * radius), way = normalize(ghost - cue);
        line({cue + way * (radius * 1.3f), ghost - way * radius}, false);
        line({ball, target}, false);
        std::vector<Vec3> ring;
        for (int i = 0; i < 40; ++i) {
            const float a = static_cast<float>(i) / 40 * 2 * pi;
            ring.push_back(ghost + Vec3{std::cos(a), 0, std::sin(a)} * radius);
        }
        line(ring, true);
    }

    Camera* camera;
};

struct Shot {
    const char* name;
    Vec3 from, to;
    float fieldOfView;
};
const Shot shots[] = {{"eye", {-1.75f, 0.62f, 0.1f}, {-0.1f, -0.05f, 0}, 42},
                      {"above", {-0.001f, 2.35f, 0}, {0, 0, 0}, 40},
                      {"close", {-0.72f, 0.13f, 0.16f}, {-0.42f, 0.02f, 0.02f}, 40}};

void drawTable(benchmark::State& state, Window& window, Table& table, const Shot& shot, int samples) {
    quality().antiAliasing = samples;
    window.update();
    table.lookFrom(shot.from, shot.to, shot.fieldOfView);
    drawCameras();
    if (const char* folder = std::getenv("PICTURES")) {
        const std::vector<std::uint8_t> file = captureScreen()->encodePng();
        std::ofstream(std::string(folder) + "/" + shot.name + std::to_string(samples) + ".png", std::ios::binary)
            .write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
    }
    for (auto _ : state) {
        drawCameras();
        readPixels({0, 0, 1, 1});  // waits for the driver
    }
    state.counters["drawCalls"] = drawStatistics().drawCalls;
    state.counters["triangles"] = drawStatistics().triangles;
}

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    ApplicationSettings settings;
    settings.headless = true;
    const auto application = makeOwner<Application>(settings);
    Window window({.title = "Drawing", .visible = false});
    Table table;
    for (const Shot& shot : shots)
        for (const int samples : {1, 4})
            benchmark::RegisterBenchmark(
                (std::string(shot.name) + "/samples:" + std::to_string(samples)).c_str(),
                [&, samples](benchmark::State& state) { drawTable(state, window, table, shot, samples); })
                ->Unit(benchmark::kMillisecond)
                ->MeasureProcessCPUTime()
                ->UseRealTime();
    benchmark::RunSpecifiedBenchmarks();
}
