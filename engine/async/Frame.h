// The frame as a list of phases. Each folder of the engine hooks its own work into them; the frame knows none of it.
#pragma once
#include <array>
#include <functional>
#include <string>
#include <vector>

enum class Phase {
    posted,             // work from other threads: what was there when the frame began
    applicationEvents,  // pause, focus, links, low memory
    input,              // input, then pointer events
    firstFrame,
    fixedStep,  // none or several times a frame
    perFrame,
    waits,  // of routines and tasks, in the order in which they began
    tweens,
    animators,
    late,
    layout,
    draw,
    endOfFrame,  // waits for the end of the frame
    removal,     // of what was destroyed
    reports,     // of rejections that nobody handled
    count
};

class Frame {
public:
    // Work of one phase runs in the order in which it was added. An exception is reported and the frame goes on.
    void add(Phase phase, std::string name, std::function<void()> work);
    void run(float realSeconds);
    // For drawing that nobody would see.
    void skip(Phase phase, bool skipped) { skips.at(static_cast<std::size_t>(phase)) = skipped; }

private:
    void run(Phase phase);

    struct Work {
        std::string name;
        std::function<void()> run;
    };
    std::array<std::vector<Work>, static_cast<std::size_t>(Phase::count)> phases;
    std::array<bool, static_cast<std::size_t>(Phase::count)> skips{};
};

// The frame of the running application.
Frame& gameFrame();
