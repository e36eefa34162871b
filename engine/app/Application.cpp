#include "engine/app/Application.h"

#include <chrono>
#include <thread>
#include <utility>

#include "engine/async/Async.h"
#include "engine/audio/Audio.h"
#include "engine/base/Exception.h"
#include "engine/base/PerRun.h"
#include "engine/input/Input.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/SceneLife.h"

namespace {

Application* running = nullptr;

double realSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

Application& application() {
    if (!running) throw Exception("No application is running");
    return *running;
}

Application::Application(ApplicationSettings given) : settings(std::move(given)) {
    if (running) throw Exception("Another application is still running");
    running = this;
    Frame& frame = gameFrame();
    frame.add(Phase::applicationEvents, "application events", [this] {
        for (const auto& event : std::exchange(events, {})) event();
    });
    frame.add(Phase::input, "input", [] { gameInput().beginFrame(); });
    frame.add(Phase::input, "sound", [] { gameAudio().step(gameClock().unscaledDeltaTime()); });
    onPause.add(*this, [](bool isPaused) { gameAudio().setPaused(isPaused); });
    SceneLife::current().hook(frame);
    frame.add(Phase::tweens, "tweens", updateTweens);
    hookAsync(frame);  // a fixed step's callbacks come before the routines that wait for it
}

Application::~Application() { end(); }

int Application::run() {
    double last = realSeconds();
    while (!isQuitting()) {
        const double now = realSeconds();
        gameFrame().run(static_cast<float>(now - std::exchange(last, now)));
        pace(now);
    }
    end();
    return *exitCode;
}

void Application::pace(double frameStart) const {
    if (vSyncCount > 0 || targetFrameRate <= 0) return;
    const double left = frameStart + 1.0 / targetFrameRate - realSeconds();
    if (left > 0) std::this_thread::sleep_for(std::chrono::duration<double>(left));
}

void Application::quit(int code) {
    if (!exitCode) exitCode = code;
}

void Application::end() {
    if (std::exchange(ended, true)) return;
    SceneLife::current().quit();
    onQuit.raise();
    SceneLife::current().end();
    endLife();
    endAsync();
    PerRunBase::endRun();
    running = nullptr;
}

void Application::pause(bool value) {
    events.push_back([this, value] {
        if (std::exchange(paused, value) == value) return;
        SceneLife::current().pause(value);
        onPause.raise(value);
    });
}

void Application::focus(bool value) {
    events.push_back([this, value] {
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
