// Under `./check --times FILE` it draws what a player would see while views open, and appends a line for each opening:
// its template, and milliseconds from the request to the first picture, of the worst frame until then, of the median
// and of the worst frame in the second after it has shown, and of the processor's work in such a frame.
#pragma once
#include <chrono>
#include <ctime>
#include <vector>

#include "engine/base/Ref.h"

class UILayer;
class UIView;
class Window;

class OpeningTimes {
public:
    static bool isWanted();
    explicit OpeningTimes(Window& window);
    void watch(UILayer& layer);

private:
    struct Opening {
        Ref<UIView> view;
        double opening = 0, worstOpening = 0, processor = 0;
        bool isSeen = false, hasShown = false;
        std::vector<double> later = {};
    };
    void beginFrame();
    void endFrame();
    static void record(Opening& opening);

    Window& window;
    std::vector<Opening> openings;
    std::chrono::steady_clock::time_point began;
    std::clock_t processorBegan = 0;
    double lastFrame = 0;  // milliseconds, with its wait for the display
    int frame = 0;
};
