// A screen of 300 widgets of the kit at 540 x 960: a top bar, a navigation bar, and a list of standings with avatars.
#include <benchmark/benchmark.h>

#include "engine/app/Headless.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/Window.h"
#include "engine/motion/Animator.h"
#include "engine/scene/Resources.h"
#include "engine/scene/SceneChanges.h"
#include "engine/scene/Template.h"
#include "game/app/GameTypes.h"

namespace {

// Copies a widget of the kit into the parent. The type registration in main has to come first, as
// the templates hold the game's components.
Object& add(const std::string& widget, Object* parent) {
    return *instantiate(resources().load<Template>("widgets/" + widget), parent);
}

void show(Object& picture, const std::string& path) {
    picture.getComponent<Image>()->setSprite(resources().load<Sprite>(path));
}

// A row is eight widgets: itself, an avatar, a column, three texts, an amount and a button.
void addRow(Object& list, int rank) {
    Object& row = add("StandingsRow", &list);
    row.findChild("Rank")->getComponent<Text>()->setText(std::to_string(rank));
    row.findChild("Texts/Name")->getComponent<Text>()->setText("Player " + std::to_string(rank * 37));
    row.findChild("Texts/Caption")->getComponent<Text>()->setText("Night Owls");
    row.findChild("Score/Label")->getComponent<Text>()->setText(std::to_string(4000 - rank * 85));
    // The remainders go round the pictures, 24 avatars and 14 divisions: rank 23 shows avatar 24,
    // and rank 24 begins again with 1. So neighbouring rows differ, and drawing has to deal with
    // many sprites.
    show(*row.findChild("Avatar/Picture"), "art/avatars/" + std::to_string(rank % 24 + 1));
    show(*row.findChild("Avatar/Division"), "art/divisions/" + std::to_string(rank % 14 + 1));
    add("IconButton", &row);
}

// Builds the one screen that all cases share and returns its list, which drawFrames moves.
ScrollView& buildScreen() {
    Object* const canvas = createObject("Canvas");
    canvas->addComponent<RectTransform>();
    canvas->addComponent<Canvas>().mode = CanvasMode::Camera;  // as the game's is
    auto& camera = createObject("Camera")->addComponent<Camera>();
    camera.object().tag = "MainCamera";
    camera.orthographic = true;
    camera.clear = ClearMode::depth;
    Object& screen = add("ScreenFrame", canvas);
    screen.getComponent<Animator>()->setBool("on", true);
    Object& list = add("ScrollList", screen.findChild("Safe/Content"));
    list.findChild("Content")->getComponent<VerticalLayoutGroup>()->setSpacing(8);
    // 36 rows of eight widgets are 288; with the frame, the list, both bars and the five items
    // that makes 297.
    for (int rank = 1; rank <= 36; ++rank) addRow(*list.findChild("Content"), rank);
    add("TopBar", canvas);
    Object& bar = add("NavBar", canvas);
    for (int i = 0; i < 5; ++i) add("NavItem", &bar).getComponentInChildren<Text>()->setText("Home");
    return *list.getComponent<ScrollView>();
}

// Nothing changes at rest; scrolling moves the list's content within its view; the last case moves
// the whole screen while all rows are in sight.
enum class Motion { atRest, scrolling, allInSight };

// The time is that of a whole frame, the CPU time that of the main thread.
void drawFrames(benchmark::State& state, Headless& headless, Window& window, ScrollView& list, Motion motion) {
    // Set in every run, as the cases share the screen. With 5400 units instead of 1920 over the
    // same height, widgets shrink to about a third, and the whole list fits.
    rootCanvases().front()->referenceResolution = motion == Motion::allInSight ? Vec2{3000, 5400} : Vec2{1080, 1920};
    // The line above only writes a field, so the change is counted by hand here.
    ++sceneChanges.transforms;
    quality().antiAliasing = static_cast<int>(state.range(0));
    window.update();
    // These frames aren't measured: the new resolution and sampling, and the frame's animation,
    // get time to settle.
    headless.frames(30);
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        // Runs from 0 to 399 * 7 = 2793 units and then jumps back to the top.
        if (motion == Motion::scrolling) list.setScrolled({0, static_cast<float>(frame % 400) * 7});
        if (motion == Motion::allInSight)
            list.getComponentInParent<CanvasGroup>()->shift.y = static_cast<float>(frame % 9);
        headless.frames();
        readPixels({0, 0, 1, 1});  // waits for the driver
    }
    state.counters["drawCalls"] = drawStatistics().drawCalls;
    state.counters["triangles"] = drawStatistics().triangles;
}

}  // namespace

// The engine, the window and the screen are built once here and outlive all the cases, which use
// them by reference. The game's types are registered before the screen is built from its
// templates.
int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    Headless headless;
    registerGameTypes();
    Window window({.title = "Screens", .width = 540, .height = 960, .visible = false});
    ScrollView& list = buildScreen();
    const std::pair<const char*, Motion> cases[] = {
        {"atRest", Motion::atRest}, {"scrolling", Motion::scrolling}, {"allInSightAndMoving", Motion::allInSight}};
    // motion is captured by value, as it belongs to the loop and the benchmarks run after it.
    for (const auto& [name, motion] : cases)
        benchmark::RegisterBenchmark(
            name, [&, motion](benchmark::State& state) { drawFrames(state, headless, window, list, motion); })
            ->ArgName("samples")
            ->Arg(1)
            ->Arg(4)
            ->UseRealTime()
            ->Unit(benchmark::kMillisecond);
    benchmark::RunSpecifiedBenchmarks();
}
