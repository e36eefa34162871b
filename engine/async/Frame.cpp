/*
 * Runs named pieces of work phase by phase, in the order of the enum and, within a phase, in the
 * order they were added. The clock moves first, so the whole frame sees the same time.
 */
#include "engine/async/Frame.h"

#include "engine/async/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/PerRun.h"

void Frame::add(Phase phase, std::string name, std::function<void()> work) {
    phases[static_cast<std::size_t>(phase)].push_back({std::move(name), std::move(work)});
}

void Frame::run(float realSeconds) {
    gameClock().beginFrame(realSeconds);
    for (int phase = 0; phase < static_cast<int>(Phase::count); ++phase) {
        // The fixed step repeats while one is due, so it may run several times in a frame or not
        // at all.
        if (static_cast<Phase>(phase) != Phase::fixedStep)
            run(static_cast<Phase>(phase));
        else
            while (gameClock().nextFixedStep()) run(Phase::fixedStep);
    }
}

void Frame::run(Phase phase) {
    if (skips.at(static_cast<std::size_t>(phase))) return;
    const auto& all = phases[static_cast<std::size_t>(phase)];
    for (std::size_t i = 0; i < all.size(); ++i) try {
            all[i].run();
        } catch (...) {
            // A failure is reported under the work's name, and the next piece still runs.
            reportFailure(FailureKind::callback, std::current_exception(), all[i].name);
        }
}

Frame& gameFrame() {
    static PerRun<Frame> frame;
    return *frame;
}
