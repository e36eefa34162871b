// A canvas of 1,000 elements: 250 rows with a box, two texts and a button, in a column.
#include <benchmark/benchmark.h>

#include "engine/app/Application.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/RoundedRect.h"
#include "engine/canvas/Text.h"
#include "engine/scene/SceneChanges.h"

namespace {

// Builds the screen and lays it out once, so the benchmarks start from a settled canvas and don't
// time the first layout. Each of the 250 rows counts as four elements: itself, two texts and a
// button.
struct Screenful {
    Screenful() {
        root.addComponent<RectTransform>();
        canvas = &root.addComponent<Canvas>();
        column = &add(root).addComponent<VerticalLayoutGroup>();
        for (int i = 0; i < 250; ++i) {
            Object& row = add(column->object());
            row.addComponent<RoundedRect>().setRadius(12);
            row.addComponent<HorizontalLayoutGroup>().setSpacing(10);
            auto& name = add(row).addComponent<Text>();
            name.setText("Player " + std::to_string(i));
            names.push_back(&name);
            add(row).addComponent<Text>().setText(std::to_string(i * 250));
            Object& button = add(row);
            button.addComponent<RoundedRect>();
            button.addComponent<Button>();
            button.addComponent<LayoutElement>().setPreferredWidth(120);
        }
        updateCanvasLayout();
        canvas->prepare();
    }
    // The RectTransform goes on first, before the caller adds anything that is laid out.
    static Object& add(Object& parent) {
        Object& object = *createObject("Element", &parent);
        object.addComponent<RectTransform>();
        return object;
    }

    // Members are made in this order, so the application exists before the first object and is
    // released after the other members.
    std::shared_ptr<Application> app = makeOwner<Application>(ApplicationSettings{true, {}, "content"});
    Object& root = *createObject("UI");
    Canvas* canvas;
    VerticalLayoutGroup* column;
    std::vector<Text*> names;
};

// Rebuilds the whole column each time, changed or not, and leaves out prepare().
void layOutAll(benchmark::State& state) {
    Screenful screen;
    for (auto _ : state) rebuildLayout(static_cast<RectTransform&>(screen.column->transform()));
}
BENCHMARK(layOutAll)->Unit(benchmark::kMicrosecond);

// Times what a frame costs when there is nothing to do.
void frameWithoutChanges(benchmark::State& state) {
    Screenful screen;
    for (auto _ : state) {
        updateCanvasLayout();
        screen.canvas->prepare();
    }
}
BENCHMARK(frameWithoutChanges)->Unit(benchmark::kMicrosecond);

void frameWhileOnlyTheTableMoves(benchmark::State& state) {
    Screenful screen;
    for (auto _ : state) {
        // Raises the counter as a movement in the scene would, while no element of the canvas
        // changes.
        ++sceneChanges.transforms;
        updateCanvasLayout();
        screen.canvas->prepare();
    }
}
BENCHMARK(frameWhileOnlyTheTableMoves)->Unit(benchmark::kMicrosecond);

void frameWithOneNewText(benchmark::State& state) {
    Screenful screen;
    int count = 0;
    for (auto _ : state) {
        // The count goes round from 0 to 59, so each text differs from the one before and the
        // change is real. One row of 250 is touched.
        screen.names[100]->setText("0:" + std::to_string(++count % 60));
        updateCanvasLayout();
        screen.canvas->prepare();
    }
}
BENCHMARK(frameWithOneNewText)->Unit(benchmark::kMicrosecond);

// The growing number makes each text new, so no earlier result can be reused. DoNotOptimize keeps
// the compiler from dropping the unused layout.
void shapeNewText(benchmark::State& state) {
    int count = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(layoutText("The winner of frame " + std::to_string(++count) + " breaks", {}, {900, 100}));
}
BENCHMARK(shapeNewText)->Unit(benchmark::kMicrosecond);

}  // namespace
