// The application without a window, a sound device or a clock: time moves only in these calls. Tests play the game
// through it.
#pragma once
#include <deque>
#include <mutex>

#include "engine/app/Application.h"
#include "engine/async/PromiseCore.h"
#include "engine/async/WorkerPool.h"
#include "engine/base/Log.h"
#include "engine/data/Instant.h"
#include "engine/scene/EventRecorder.h"

struct HeadlessSettings {
    std::string contentFolder = "";  // empty: that of the game
    std::string dataFolder = "";     // empty: preferences stay in memory
    WorkerMode workers = WorkerMode::threads;
};

class Headless {
    std::shared_ptr<Application> owned;

public:
    explicit Headless(const HeadlessSettings& settings = {});
    ~Headless();
    Headless(const Headless&) = delete;
    Headless& operator=(const Headless&) = delete;

    Application& application;

    void frames(int count = 1);     // each 1/60 s of real time; scaled and wall time follow
    void run(float seconds);        // as many such frames as it takes
    void longFrame(float seconds);  // one frame of this length, as after a hang

    // Runs frames until the condition is true, or the promise, task or operation has ended; false when it did not come.
    bool runUntil(const std::function<bool()>& condition, int mostFrames = 600);
    template<HasCore R>
    bool runUntil(const R& result, int mostFrames = 600) {
        return runUntil([core = result.core()] { return !core->isPending(); }, mostFrames);
    }

    void setWallTime(Instant now);
    void setWorkers(WorkerMode mode) { setWorkerMode(mode); }
    void finishWorkers() { ::finishWorkers(); }

    // What a device would tell the application; it hears of it in the next frame.
    void pause() { application.pause(true); }
    void resume() { application.pause(false); }
    void focus(bool focused) { application.focus(focused); }
    void lowMemory() { application.lowMemory(); }
    void openLink(std::string link) { application.openLink(std::move(link)); }

    struct Line {
        LogLevel level;
        std::string text;
    };
    struct Failure {
        FailureKind kind;
        std::exception_ptr exception;
        std::string where;
    };
    std::vector<Line> log() const;        // the last thousand lines
    std::vector<Failure> takeFailures();  // that nobody handled, since the last call
    EventRecorder& events() { return recorder; }

    // Ends the application and gives the names of destroyed objects that are still held: each is a leak. A second call
    // does nothing.
    std::vector<std::string> end();

private:
    mutable std::mutex mutex;  // of the two lists: any thread may log
    std::deque<Line> lines;
    std::vector<Failure> failures;
    std::unique_ptr<LogSink> sink;
    EventRecorder recorder;
};
