// A template of 200 objects, half of them with ten fields and a wired event: loaded, and copied into the scene.
#include <benchmark/benchmark.h>

#include "engine/app/Headless.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

namespace {

// Has fields of many kinds, a reference to another row and an event, so that reading a template
// meets each of these. The names given in describe are those that the text of list() uses.
class Row : public Component {
public:
    static void describe(TypeDescription<Row>& type) {
        type.name("Bench.Row")
            .base<Component>()
            .field("text", &Row::text)
            .field("hint", &Row::hint)
            .field("count", &Row::count)
            .field("price", &Row::price)
            .field("spacing", &Row::spacing)
            .field("color", &Row::color)
            .field("isNew", &Row::isNew)
            .field("icons", &Row::icons)
            .field("next", &Row::next)
            .field("onClick", &Row::onClick)
            .operation("show", &Row::show);
    }
    // The operation to which the onClick of another row is wired by name.
    void show(int number) { count = number; }
    std::string text, hint;
    int count = 0;
    float price = 0;
    Vec2 spacing;
    Color color;
    bool isNew = false;
    std::vector<std::string> icons;
    Ref<Row> next;
    Event<int> onClick;
};

// Writes 100 rows with a frame in each, 200 objects under the root; the indentation says what
// belongs to what. The rows form a ring: row 5 refers to row 6, which comes later in the text, and
// row 99 to row 0.
std::string list() {
    std::string text = "object List  size=(600, 400)\n  RectTransform\n";
    for (int i = 0; i < 100; ++i) {
        const std::string row = std::to_string(i), next = std::to_string((i + 1) % 100);
        text += "  object Row" + row + "  size=(600, 40)\n    Row  text=\"Row " + row +
                "\" hint=\"a longer text\" count=" + row +
                " price=1.5 spacing=(1, 2) color=#204060 isNew=true icons=[\"a\", \"b\"]\n      next = Row" + next +
                "\n      onClick -> Row" + next + ".show\n    object Frame\n";
    }
    return text;
}

void load(benchmark::State& state) {
    // The type must be known before the text that names it is read.
    registerTypes<Row>();
    Headless headless;
    const std::string text = list();
    for (auto _ : state) benchmark::DoNotOptimize(Template::fromText(text));
}
BENCHMARK(load)->Unit(benchmark::kMicrosecond);

void copy(benchmark::State& state) {
    registerTypes<Row>();
    Headless headless;
    // The colons are needed, as the variable hides the function of the same name.
    const auto list = Template::fromText(::list());
    for (auto _ : state) {
        benchmark::DoNotOptimize(instantiate(list));
        // Removing the copy isn't timed. It has to go before the next one is made, or the copies
        // would pile up in the scene.
        state.PauseTiming();
        destroyNow(findObject("List"));
        headless.frames();
        state.ResumeTiming();
    }
}
BENCHMARK(copy)->Unit(benchmark::kMicrosecond);

}  // namespace
