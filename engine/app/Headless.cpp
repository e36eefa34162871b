/*
 * Runs an application whose time is moved by hand. Each frame first advances the held clock and
 * then runs the game's frame with the same length, so both agree. Log lines and unhandled failures
 * are collected under one mutex until a test asks for them.
 */
#include "engine/app/Headless.h"

#include <cmath>

#include "engine/async/Frame.h"
#include "engine/async/RealTime.h"

namespace {
constexpr float frameTime = 1.f / 60;
constexpr std::size_t keptLines = 1000;
}  // namespace

Headless::Headless(const HeadlessSettings& settings)
    : owned(makeOwner<Application>(ApplicationSettings{
          .headless = true, .dataFolder = settings.dataFolder, .contentFolder = settings.contentFolder})),
      application(*owned) {
    setWorkerMode(settings.workers);
    sink = std::make_unique<LogSink>([this](LogLevel level, const std::string& text) {
        const std::lock_guard lock(mutex);
        lines.push_back({level, text});
        if (lines.size() > keptLines) lines.pop_front();
    });
    onUnhandledFailure([this](FailureKind kind, const std::exception_ptr& exception, const std::string& where) {
        const std::lock_guard lock(mutex);
        failures.push_back({kind, exception, where});
    });
}

Headless::~Headless() {
    // The application ends while the failure handler is still in place, so failures during the end
    // are recorded. The handler captures `this` and has to go afterwards.
    end();
    onUnhandledFailure({});
    setWorkerMode(WorkerMode::threads);
}

std::vector<std::string> Headless::end() {
    recorder.stop();
    application.end();
    // Taking the names empties the list, so a second call gives none.
    return application.takeLeaks();
}

void Headless::longFrame(float seconds) {
    advanceTime(Duration::fromSeconds(seconds));
    gameFrame().run(seconds);
}

void Headless::frames(int count) {
    for (int i = 0; i < count; ++i) longFrame(frameTime);
}

// The small deduction keeps rounding errors from adding a frame: 0.1 s gives 6 frames, 0.11 s
// gives 7.
void Headless::run(float seconds) { frames(static_cast<int>(std::ceil(seconds / frameTime - 1e-3f))); }

bool Headless::runUntil(const std::function<bool()>& condition, int mostFrames) {
    // The condition is tested before the first frame and once more after the last one allowed.
    for (int i = 0; !condition(); ++i) {
        if (i == mostFrames) return false;
        frames();
    }
    return true;
}

void Headless::setWallTime(Instant now) { setSystemTime(now); }

std::vector<Headless::Line> Headless::log() const {
    const std::lock_guard lock(mutex);
    return {lines.begin(), lines.end()};
}

std::vector<Headless::Failure> Headless::takeFailures() {
    const std::lock_guard lock(mutex);
    return std::exchange(failures, {});
}
