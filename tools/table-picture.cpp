// Draws the picture of a table for lists, from its model and without its room, into content/PoolTables/TABLE/UI/.
#include "engine/graphics/Camera.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Window.h"
#include "engine/scene/Transform.h"
#include "game/app/GameTypes.h"
#include "game/app/TableServices.h"
#include "game/table/render/parts/TableComponent.h"
#include "game/table/render/utils/Pool3DArtLayers.h"
#include "tools/Help.h"
#include "tools/Painting.h"
#include "tools/StagedTable.h"

namespace {

// The window is samples times as large each way, 1260 by 840, which leaves nine rendered pixels
// for each one of the finished picture.
constexpr int width = 420, height = 280, samples = 3;
constexpr Vec3 eye{1.9f, 2.5f, -4.6f}, aim{-0.06f, -0.33f, 0};
constexpr float brightness = 1.35f;  // lists show it on dark cards, without its lamp

// Takes the pixel that holds the point, without blending. u and v must be at least 0 and less than
// 1: with a width of 1260, u = 0.5 gives column 630, but u = 1 would give 1260, which is already
// in the next row.
Color colorAt(const Texture& picture, float u, float v) {
    const auto column = static_cast<int>(u * static_cast<float>(picture.width()));
    const auto row = static_cast<int>(v * static_cast<float>(picture.height()));
    return toColor(picture.pixels()[row * picture.width() + column]);
}

}  // namespace

int main(int argc, char** argv) try {
    offerHelp(argc, argv, "table-picture Arena|BlackAsh|... [FOLDER]", 1);
    const std::string table = argv[1];
    const std::filesystem::path folder = argc > 2 ? argv[2] : "content/PoolTables/" + table + "/UI";
    Headless headless;
    registerGameTypes();
    createTableServices();
    Window window({.title = "Table picture", .width = width * samples, .height = height * samples, .visible = false});
    window.update();
    loadTable(headless, table, 8);
    upgradeTable(headless, 0);
    for (TableComponent* const part : findAll<TableComponent>()) part->setShadowEnabled(false);
    auto& camera = createObject("Camera")->addComponent<Camera>();
    camera.object().tag = "MainCamera";
    camera.fieldOfView = 23;
    // With only the table's layer drawn, the ground shows wherever the table doesn't cover it, and
    // the alpha below is worked out from that.
    camera.cullingMask = Pool3DArtLayers::cTABLE();
    camera.clear = ClearMode::color;
    camera.transform().setPosition(eye);
    camera.transform().lookAt(aim);
    // Only the ground changes between two calls, so both pictures match pixel for pixel.
    const auto pictureOn = [&](Color ground) {
        camera.background = ground;
        headless.frames(5);
        return captureScreen();
    };

    // What differs between a black and a white ground is see-through.
    const auto onBlack = pictureOn(Color::black()), onWhite = pictureOn(Color::white());
    const auto paint = [&](float u, float v) {
        const Color dark = colorAt(*onBlack, u, v);
        // A pixel with cover a shows c * a on black and c * a + 1 - a on white, so the difference
        // is 1 - a. Green 0.3 on black and 0.5 on white give a cover of 0.8.
        const float cover = clamp01(1 - (colorAt(*onWhite, u, v).g - dark.g));
        // The colour on black is already multiplied by the cover, so dividing by it brings back
        // the table's own colour. The floor of 0.01 keeps empty pixels from a division by zero.
        return painting::shaded(dark, brightness / std::max(cover, 0.01f)).withAlpha(cover);
    };
    painting::write(folder / (table + "_table.png"), width, height, paint, samples);
    return 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "table-picture: %s\n", failure.what());
    return 1;
}
