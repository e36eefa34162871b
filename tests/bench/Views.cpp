// What opening a modal costs the main thread: from the call to the first frame in which it shows, with its triangles.
#include <benchmark/benchmark.h>

#include "engine/app/Headless.h"
#include "engine/canvas/Canvas.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "game/app/GameTypes.h"
#include "game/core/text/LocManager.h"
#include "game/ui/framework/UIManager.h"

namespace {

std::string leaderboardModal() {
    std::string text = "use widgets/ModalFrame as Leaders  text=Leaders\n  UIScreen\n  object Frame/Body\n";
    for (int row = 1; row <= 13; ++row)
        text += "    use widgets/StandingsRow as Row" + std::to_string(row) +
                "\n      Rank:Text  text=" + std::to_string(row) + "\n      Texts/Name:Text  text=\"Player " +
                std::to_string(row) + "\"\n";
    return text + "  object Frame/Buttons\n    use widgets/MainButton  text=@common.ok\n";
}

int objectsOf(const Object& tree) {
    int count = 1;
    for (int i = 0; i < tree.childCount(); ++i) count += objectsOf(*tree.child(i));
    return count;
}

// With the argument 1 its template is read anew each time, as that of a modal which hasn't been open lately.
void openAModal(benchmark::State& state) {
    registerGameTypes();
    Headless game;
    createObject("Texts")->addComponent<LocManager>();
    game.runUntil(scenes().load(UIManager::sceneName, SceneMode::additive));
    UIManager& ui = *UIManager::instance();
    UILayer& popups = *ui.getUILayer(LayerType::Popups);
    const std::string text = leaderboardModal();
    std::shared_ptr<Template> source = Template::fromText(text);
    state.counters["objects"] = objectsOf(source->root());

    for (auto _ : state) {
        if (state.range(0)) {
            source.reset();
            source = Template::fromText(text);
        }
        UIView* const modal = instantiate(source, &popups.object())->getComponent<UIView>();
        popups.addView(modal).done();
        game.runUntil([&] { return modal->isShowing; });
        game.frames();
        ui.canvas->prepare();

        state.PauseTiming();
        popups.unloadAndDestroyAllViews().done();
        game.frames(2);
        state.ResumeTiming();
    }
}
BENCHMARK(openAModal)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
