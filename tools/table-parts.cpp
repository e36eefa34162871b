// Draws close-ups of a table's parts, each at all its levels on the plain table, on one sheet in
// content/textures/table-parts/, from which content/PoolTables/Pictures.family cuts its sprites. Run it again when a
// table's look has changed.
#include <algorithm>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Window.h"
#include "engine/scene/Transform.h"
#include "game/app/GameTypes.h"
#include "game/app/TableServices.h"
#include "tools/Help.h"
#include "tools/Painting.h"
#include "tools/StagedTable.h"

namespace {

// A cell is the side of both the hidden window and one picture on the sheet, so captures are
// copied without scaling.
constexpr int cell = 192, levels = 4;

// Only the direction from eye to to counts, not how far apart they are.
struct View {
    Vec3 eye, to;
};
// From left to right: corner pocket, side pocket, cloth, cushion, frame.
constexpr View views[] = {{{0.86f, 0.42f, 0.3f}, {1.15f, 0.02f, 0.59f}},
                          {{0, 0.4f, 0.26f}, {0, 0.02f, 0.62f}},
                          {{-0.4f, 1.3f, -0.3f}, {0.62f, 0, 0.24f}},
                          {{0.26f, 0.2f, 0.26f}, {0.56f, 0.03f, 0.6f}},
                          {{1.6f, 0.35f, 1.15f}, {1.2f, 0, 0.64f}}};
// The sheet grows with the list of views: five of them make 5 * 192 = 960 pixels.
constexpr int width = cell * static_cast<int>(std::size(views));

}  // namespace

int main(int argc, char** argv) try {
    offerHelp(argc, argv, "table-parts Arena|BlackAsh|... [FOLDER]", 1);
    const std::string table = argv[1];
    const std::filesystem::path folder = argc > 2 ? argv[2] : "content/textures/table-parts";
    Headless headless;
    registerGameTypes();
    createTableServices();
    Window window({.title = "Table parts", .width = cell, .height = cell, .visible = false});
    window.update();
    loadTable(headless, table, 8);
    auto& camera = createObject("Camera")->addComponent<Camera>();
    camera.object().tag = "MainCamera";
    camera.nearClip = 0.03f;
    camera.fieldOfView = 34;

    Texture sheet(width, cell * levels);
    for (int part = 0; const View& view : views) {
        camera.transform().setPosition(view.eye);
        camera.transform().setRotation(lookRotation(view.to - view.eye, Vec3::up()));
        for (int level = 0; level < levels; ++level) {
            // The index of the view is cast to the type of the part, so views must stay in the
            // order of TablePartType.
            upgradeTable(headless, level, static_cast<TablePartType>(part));
            // The capture waits for these frames so that it shows the upgraded part.
            headless.frames(5);
            const std::shared_ptr<Texture> picture = captureScreen();
            // Rows are copied singly because the sheet's are longer than the picture's. For part
            // 2, level 1 and y 10, pixel 10 * 192 = 1920 of the picture goes to (192 + 10) * 960 +
            // 384 = 194304 of the sheet.
            for (int y = 0; y < cell; ++y)
                std::copy_n(picture->pixels().begin() + y * cell, cell,
                            sheet.pixels().begin() + (level * cell + y) * width + part * cell);
        }
        ++part;
    }
    // Written once all cells are filled, so an earlier failure leaves an old sheet as it was.
    painting::write(folder / (table + ".png"), sheet);
    return 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "table-parts: %s\n", failure.what());
    return 1;
}
