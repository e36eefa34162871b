/*
 * Measures how long views take to open and how heavy the frames after that are. `watch()` enters
 * each view that begins to load in `openings` and marks when it is seen and has shown.
 * `beginFrame()` and `endFrame()` enclose the work of a frame and add its time to every entry. An
 * entry leaves the list when its view is gone, when it takes too long, or after 60 frames shown,
 * which `record()` appends as one line to the file that `TIMES` names.
 */
#include "tests/support/OpeningTimes.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "engine/app/Application.h"
#include "engine/async/Frame.h"
#include "engine/async/WorkerPool.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Window.h"
#include "game/ui/framework/views/UILayer.h"

namespace {

constexpr double displayedEvery = 1000. / 60;  // a quicker frame waits for the display
constexpr std::size_t framesAfterwards = 60;
constexpr double longestOpening = 5000;  // what takes longer is only kept ready
constexpr int framesBetweenPictures = 30;  // while nothing opens, so that what is drawn for long is warm

}  // namespace

bool OpeningTimes::isWanted() { return std::getenv("TIMES"); }

OpeningTimes::OpeningTimes(Window& window) : window(window) {
    setWorkerMode(WorkerMode::threads);  // as for a player, whose pictures they read meanwhile
    gameFrame().add(Phase::posted, "opening times", [this] { beginFrame(); });
    gameFrame().add(Phase::reports, "opening times", [this] { endFrame(); });
}

void OpeningTimes::watch(UILayer& layer) {
    layer.onViewBeginLoad.add(layer, [this](UIView& view) {
        // Starts with the length of the last finished frame instead of zero; `endFrame()` adds the
        // current one and those that follow.
        openings.push_back({.view = Ref<UIView>(&view), .opening = lastFrame});  // in which it was asked for
    });
    const auto of = [this](UIView& view) {
        // May find nothing, for example when the entry was dropped for taking too long, so both
        // callers compare with the end.
        return std::ranges::find_if(openings, [&](const Opening& each) { return each.view.get() == &view; });
    };
    layer.onViewShow.add(layer, [this, of](UIView& view) {
        if (const auto found = of(view); found != openings.end()) found->isSeen = true;
    });
    layer.onViewDidShow.add(layer, [this, of](UIView& view) {
        if (const auto found = of(view); found != openings.end()) found->hasShown = true;
    });
}

void OpeningTimes::beginFrame() {
    // While nothing opens, only every 30th frame is drawn. The counter stands still during an
    // opening, as `++frame` is then not evaluated.
    gameFrame().skip(Phase::draw, openings.empty() && ++frame % framesBetweenPictures);
    window.update();
    // Taken after the window's update, whose time therefore doesn't count.
    began = std::chrono::steady_clock::now();
    processorBegan = std::clock();
}

void OpeningTimes::endFrame() {
    if (!openings.empty()) readPixels({0, 0, 1, 1});  // waits for the driver
    const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - began;
    // At haste 1 a frame of 5 ms counts as 16.7 ms and one of 25 ms as 25; at haste 4 the least is
    // about 4.2 ms.
    lastFrame = std::max(taken.count(), displayedEvery / application().haste);
    // `std::clock` counts the whole process, so the workers' time is in it.
    const double processor = 1000. * static_cast<double>(std::clock() - processorBegan) / CLOCKS_PER_SEC;
    // Sleeps for what is left of the frame while some view has no picture yet; a frame that took
    // longer leaves nothing to sleep.
    if (std::ranges::any_of(openings, [](const Opening& each) { return !each.isSeen; }))
        std::this_thread::sleep_for(std::chrono::duration<double, std::milli>(lastFrame) - taken);  // as a player waits
    else
        finishWorkers();  // the test's time is quicker than theirs
    std::erase_if(openings, [&](Opening& each) {
        if (!each.view || each.opening > longestOpening) return true;
        if (each.hasShown) {
            each.later.push_back(taken.count());
            each.processor += processor / framesAfterwards;
            if (each.later.size() == framesAfterwards) record(each);
            return each.later.size() == framesAfterwards;
        }
        // The sign tells the state: positive while the time still runs, negative once the first
        // picture is there. Frames of 16.7 and 30 ms after a start of 16.7 make 63.4, kept as
        // -63.4 and printed without the sign. The worst frame is still followed until the view has
        // shown.
        if (each.opening >= 0) each.opening += lastFrame;
        each.worstOpening = std::max(each.worstOpening, taken.count());
        if (each.isSeen && each.opening > 0) each.opening = -each.opening;  // its first picture is there
        return false;
    });
}

void OpeningTimes::record(Opening& opening) {
    // Sorting puts the median at index 30 and the longest frame last. The columns are path, time
    // to the first picture, worst frame while opening, median and worst frame afterwards, and mean
    // processor time, all in milliseconds.
    std::ranges::sort(opening.later);
    std::FILE* const file = std::fopen(std::getenv("TIMES"), "a");
    if (!file) return;
    std::fprintf(file, "%-60s %7.1f %7.1f %7.1f %7.1f %7.1f\n", opening.view->path.c_str(), std::abs(opening.opening),
                 opening.worstOpening, opening.later[framesAfterwards / 2], opening.later.back(), opening.processor);
    std::fclose(file);
}
