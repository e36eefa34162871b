/*
 * Brings one application up, drives its frames and takes it down. The constructor settles the
 * folders, opens what is kept in them and hangs each subsystem's work into the phases of the
 * game's frame. After that `run` just measures real time and calls the frame until `quit` has set
 * an exit code. What the window or a test reports is queued as closures, which a later frame
 * carries out. `end` takes things apart in a fixed order; `run`, the destructor or a caller may
 * reach it, and the first one does the work.
 */
#include "engine/app/Application.h"

#include <chrono>
#include <filesystem>
#include <sys/utsname.h>
#include <thread>
#include <unistd.h>
#include <utility>

#include "engine/app/EngineTypes.h"
#include "engine/async/AsyncHooks.h"
#include "engine/async/Clock.h"
#include "engine/async/Frame.h"
#include "engine/async/RealTime.h"
#include "engine/audio/Audio.h"
#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/canvas/CanvasHooks.h"
#include "engine/data/Culture.h"
#include "engine/data/Folders.h"
#include "engine/data/Secrets.h"
#include "engine/device/Device.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsHooks.h"
#include "engine/graphics/Shader.h"
#include "engine/input/Input.h"
#include "engine/motion/AnimatedComponent.h"
#include "engine/motion/TweenHooks.h"
#include "engine/preferences/Preferences.h"
#include "engine/scene/Resources.h"
#include "engine/scene/SceneLife.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Transform.h"

namespace {

// Set by the constructor and cleared as the last step of `end`, so quit callbacks and scope exits
// can still call `application()`.
Application* running = nullptr;

namespace fs = std::filesystem;

// No other process may share it, even one that makes up the same ids.
std::string makeScratchFolder() {
    // `mkdtemp` replaces the six X in place and creates the folder in the same step, so the string
    // then holds the real name.
    std::string folder = (fs::temp_directory_path() / "corvane-XXXXXX").string();
    if (!mkdtemp(folder.data())) throw Exception("Can't make the folder " + folder);
    return folder;
}

std::string findDataFolder(bool headless) { return headless ? makeScratchFolder() : userDataFolder(); }

ApplicationSettings complete(ApplicationSettings settings) {
    if (settings.contentFolder.empty()) settings.contentFolder = contentFolder();
    if (settings.dataFolder.empty()) settings.dataFolder = findDataFolder(settings.headless);
    return settings;
}

void askDevice(DeviceFacts& facts) {
    if (utsname system; uname(&system) == 0) {
        facts.deviceName = system.nodename;
        facts.deviceModel = system.machine;
        facts.system = std::string(system.sysname) + ' ' + system.release;
    }
    const std::string& tag = Culture::device().tag();
    // "de-AT" gives "de"; a tag without a hyphen is taken whole, since `find` then gives `npos`.
    facts.language = tag.substr(0, tag.find('-'));
    // Dividing by 1024 between the factors keeps the product small: 4194304 pages of 4096 bytes
    // become 4096, then 16777216, then 16384 megabytes.
    facts.memoryMegabytes = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGE_SIZE) / 1024);
}

// One that fails must not keep the rest of the end from happening.
void attempt(const char* what, const std::function<void()>& step) {
    try {
        step();
    } catch (...) {
        reportFailure(FailureKind::callback, std::current_exception(), what);
    }
}

}  // namespace

Application& application() {
    if (!running) throw Exception("No application is running");
    return *running;
}

// `complete` works on a copy, so `given` still tells whether the caller named a folder. A folder
// that the caller named is not removed at the end, even without a window.
Application::Application(ApplicationSettings given)
    : settings(complete(given)), hasOwnFolder(given.headless && given.dataFolder.empty()) {
    // A throw here skips the destructor, so the application that is still running does not get
    // torn down by this one's `end`.
    if (running) throw Exception("Another application is still running");
    running = this;
    registerEngineTypes();
    resources().setContentFolder(settings.contentFolder);
    // Loaded shaders outlive an application, as long as the next one has the same content.
    static std::string shadersFrom;
    // Stores the new folder and compares the former one in a single step.
    if (std::exchange(shadersFrom, settings.contentFolder) != settings.contentFolder)
        setShaderFolder(settings.contentFolder + "/shaders");
    settings.headless ? holdTime() : startTime();
    // This depends on the scratch folder, not on `headless`: a headless run with a given data
    // folder keeps preferences and device id there, as a windowed one does.
    preferences().open(hasOwnFolder ? "" : settings.dataFolder);
    if (!settings.headless) askDevice(facts);
    facts.deviceId = keptSecret(hasOwnFolder ? "" : settings.dataFolder + "/device");
    if (!hasOwnFolder) device().openFolder(settings.dataFolder);
    device().notifications.usesDesktop = device().alert.usesDesktop = !settings.headless;
    device().crashReports.deviceFacts = {
        {"model", facts.deviceModel}, {"system", facts.system}, {"locale", facts.language}};

    Frame& frame = gameFrame();
    frame.add(Phase::applicationEvents, "application events", [this] {
        // The list is emptied before the first event runs. What a handler queues meanwhile goes
        // into the new list and waits for the next frame, and the loop's own list stays unchanged.
        for (const auto& event : std::exchange(events, {})) attempt("application event", event);
    });
    frame.add(Phase::applicationEvents, "reminders", [] { device().notifications.update(); });
    frame.add(Phase::input, "input", [] { gameInput().beginFrame(); });
    frame.add(Phase::input, "sound", [] {
        // The ear moves before the sound step that uses it. Without a main camera it stays where
        // it was.
        if (const Camera* const camera = Camera::main())
            gameAudio().ear = {camera->transform().position(), camera->transform().rotation()};
        // Unscaled time, so slow motion or a time scale of 0 does not slow the sound down.
        gameAudio().step(gameClock().unscaledDeltaTime());
    });
    onPause.add(*this, [](bool isPaused) { gameAudio().setPaused(isPaused); });
    SceneLife::current().hook(frame);
    frame.add(Phase::tweens, "tweens", updateTweens);
    frame.add(Phase::animators, "animators", updateAnimators);
    hookGraphics(frame);
    hookCanvases(frame);
    hookAsync(frame);  // a fixed step's callbacks come before the routines that wait for it
    // Shares its phase with the posted calls of `hookAsync` and runs after them, because it is
    // added later.
    frame.add(Phase::posted, "scenes", [] { scenes().step(); });
}

Application::~Application() { end(); }

int Application::run() {
    const auto seconds = [] { return realTimeSinceStart().totalSeconds(); };
    double last = seconds();
    while (!isQuitting()) {
        const double now = seconds();
        // `last` takes the new time while its former value is subtracted, so a frame's length
        // includes the sleep in `pace` before it. The first frame is almost 0 long.
        gameFrame().run(static_cast<float>(now - std::exchange(last, now)));
        pace(now);
    }
    end();
    // The loop ends only once `exitCode` is set, so there is a value to read.
    return *exitCode;
}

void Application::pace(double frameStart) const {
    constexpr int hiddenFrameRate = 15;  // with fewer the game's clock would fall behind: see Clock::largestFrameStep
    // Hidden wins over the other settings. With vertical sync the rate is 0, which means no sleep
    // here, as does a target of -1. A target of 60 with a haste of 4 gives 240 frames a second.
    const int frameRate = isHidden ? hiddenFrameRate : vSyncCount > 0 ? 0 : targetFrameRate * haste;
    if (frameRate <= 0) return;
    // Counted from the frame's start, so its work is part of the time: at 60 frames a second, 10
    // ms of work leave about 6.7 ms to sleep. A late frame does not sleep.
    const double left = frameStart + 1.0 / frameRate - realTimeSinceStart().totalSeconds();
    if (left > 0) std::this_thread::sleep_for(std::chrono::duration<double>(left));
}

void Application::quit(int code) {
    // The first code stays; later calls change nothing.
    if (!exitCode) exitCode = code;
}

void Application::end() {
    // The flag is set before any step, so a callback that calls `end` again returns at once.
    if (std::exchange(ended, true)) return;
    SceneLife::current().quit();
    attempt("onQuit", [&] { onQuit.raise(); });
    attempt("preferences", [] { preferences().save(); });
    SceneLife::current().end();
    attempt("preferences", [] { preferences().save(); });  // what was set in the last callbacks
    device().exitReasons.noteEnd();
    endLife();
    endAsync();
    SceneLife::current().end();  // what waiting tasks have held until now
    // Read after the waiting tasks are dropped, or what they held would count as a leak, and
    // before the per-run values are reset.
    stillHeld = SceneLife::current().pinnedNames();
    PerRunBase::endRun();
    // With an error code `remove_all` reports a file system failure without throwing, which
    // matters because the destructor comes through here.
    std::error_code ignored;
    if (hasOwnFolder) fs::remove_all(settings.dataFolder, ignored);
    running = nullptr;
}

void Application::pause(bool value) {
    events.push_back([this, value] {
        // Compared when the event runs, not when it is queued: pausing twice in one frame tells
        // the listeners once, while pausing and resuming tells them both.
        if (std::exchange(paused, value) == value) return;
        SceneLife::current().pause(value);
        attempt("onPause", [&] { onPause.raise(value); });
        if (value) preferences().save();  // the system may end a paused program without a word
    });
}

void Application::focus(bool value) {
    events.push_back([this, value] {
        // An application starts focused, so a first `focus(true)` raises nothing.
        if (std::exchange(focused, value) == value) return;
        SceneLife::current().focus(value);
        onFocus.raise(value);
    });
}

void Application::lowMemory() {
    events.push_back([this] { onLowMemory.raise(); });
}

void Application::openLink(std::string link) {
    events.push_back([this, link = std::move(link)] { onDeepLink.raise(link); });
}
