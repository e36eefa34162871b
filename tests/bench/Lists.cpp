// Lists of 10,000 rows of the kit that scroll by 40 units a frame: all work of the main thread, up to the triangles.
// The counter `made` tells how many rows were made after the list had become warm.
#include <benchmark/benchmark.h>

#include "engine/app/Headless.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/app/GameTypes.h"
#include "game/ui/framework/lists/LazyRows.h"
#include "game/ui/framework/lists/ListView.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

namespace {

// Fills a list with standings, scrolls it frame by frame and times those frames, for two kinds of
// list: one driven by a ListViewController, one by a TavGeneralScrollAdapter. Both get the same
// Standing objects, and their row classes hand over to Standing::showIn, so the rows do equal work
// and the difference lies in the lists. Each kind also runs at rest, which shows what scrolling
// adds.
constexpr int rowCount = 10000;

struct Standing : ListViewItemData, LazyGeneralItemModel {
    explicit Standing(int rank) : LazyGeneralItemModel("Row"), rank(rank) {}
    void showIn(const Object& row) const {
        // Children are found by path and used without a check, so the row widget must have both;
        // rank 3 shows "Player 21".
        row.findChild("Rank")->getComponent<Text>()->setText(std::to_string(rank));
        row.findChild("Texts/Name")->getComponent<Text>()->setText("Player " + std::to_string(rank * 7));
    }
    int rank;
};

class RecordRow : public ListViewItem<Standing> {
public:
    static void describe(TypeDescription<RecordRow>& type) { type.name("RecordRow").base<ListViewRow>(); }
    void UpdateImmediateData() override { data->showIn(object()); }
};

class ModelRow : public LazyGeneralItem {
public:
    static void describe(TypeDescription<ModelRow>& type) { type.name("ModelRow").base<Component>(); }
    void setData(LazyGeneralItemModel& model) override { static_cast<Standing&>(model).showIn(object()); }
};

void scrollThrough(benchmark::State& state, const std::string& list, float step) {
    registerGameTypes();
    // The template text names the row classes, so they are registered before it is read.
    registerType<RecordRow>();
    registerType<ModelRow>();
    Headless headless;
    Object& screen = *instantiate(Template::fromText("object UI\n  RectTransform\n  Canvas\n" + list));
    std::vector<std::shared_ptr<Standing>> standings;
    for (int i = 1; i <= rowCount; ++i) standings.push_back(std::make_shared<Standing>(i));
    // Each text holds one kind of list, and the search for the other gives null.
    if (auto* const records = screen.getComponentInChildren<ListViewController>()) records->setData(standings);
    if (auto* const models = screen.getComponentInChildren<TavGeneralScrollAdapter>())
        models->data.ResetItems(standings);

    ScrollView& view = *screen.getComponentInChildren<ScrollView>();
    const auto frame = [&] {
        // Jumps back to the top before a step would reach the end: with a range of 1000 and a step
        // of 40, 920 goes to 960 and 960 goes to 0. At step 0 the position is never set.
        if (step > 0) view.setScrolled({0, view.scrolled().y < view.range().y - step ? view.scrolled().y + step : 0});
        headless.frames();
        screen.getComponent<Canvas>()->prepare();
    };
    // At 40 units a frame this covers 4800 units, three times the height of the list, so that the
    // timed frames find its rows already made.
    for (int i = 0; i < 120; ++i) frame();
    const int warm = view.content->object().childCount();
    for (auto _ : state) frame();
    state.counters["made"] = view.content->object().childCount() - warm;
}

const std::string records = R"(  use widgets/RecordList  size=(1000, 1600)
    Content:ListViewController  templates=[Row]
  use widgets/StandingsRow as Row
    RecordRow
)";
const std::string models = R"(  use widgets/ModelList  size=(1000, 1600)  scrollItems=[Row]
  use widgets/StandingsRow as Row
    ModelRow
)";
BENCHMARK_CAPTURE(scrollThrough, records, records, 40)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(scrollThrough, models, models, 40)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(scrollThrough, recordsAtRest, records, 0)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(scrollThrough, modelsAtRest, models, 0)->Unit(benchmark::kMicrosecond);

}  // namespace
