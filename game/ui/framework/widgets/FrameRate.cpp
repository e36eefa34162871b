/*
 * Measures frames in two separate ways. FPSManager counts frames and hitches on the real clock and
 * keeps the longest frame, all since the last reset; getFPSData turns these into averages and may
 * begin a new interval. FPS divides its own frame count by unscaled game time and rewrites its
 * label once per updateInterval.
 */
#include "game/ui/framework/widgets/FrameRate.h"

#include "engine/app/Application.h"
#include "engine/async/RealTime.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/data/NumberText.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/AssetUtil.h"
#include "game/core/text/NumberExtensions.h"

static double realSeconds() { return realTimeSinceStart().totalSeconds(); }

std::string FPSManager::FPSData::ToString() const {
    // The invariant culture keeps the decimal sign the same whatever the language of the device.
    return formatText(Culture::invariant(),
                      "FPSData: interval={0:F0}s avgFrameTime={1:F1}ms averageFPS={2:F1} longestFrame={3:F1}ms "
                      "numHitches={4} numHitchesShotMeter={5} hitchThreshold={6:F0}ms",
                      intervalMilliseconds / 1000, averageFrameTimeMilliseconds, averageFPS, longestFrameMilliseconds,
                      numHitches, numHitchesShotMeter, hitchThresholdMilliseconds);
}

void FPSManager::onWake() {
    constexpr double framesOfAHitch = 8;
    const int wanted = application().targetFrameRate;
    // With a target of 60 a frame counts as a hitch above 8 / 60 s, about 133 ms. A target of zero
    // or less falls back to TargetFrameRate, which also avoids a division by zero.
    hitchThresholdSeconds = framesOfAHitch / (wanted > 0 ? wanted : TargetFrameRate);
    ComponentSingleton::onWake();
    // Gives lastFrameTime a start; from zero, the first frame would seem to have lasted since the
    // clock began.
    resetFPSCounters();
}

void FPSManager::onFrame() {
    const double now = realSeconds(), length = now - std::exchange(lastFrameTime, now);
    ++frameCount;
    longestFrame = std::max(longestFrame, length);
    if (length <= hitchThresholdSeconds) return;
    ++numHitches;
    if (tracksShotMeter) ++numHitchesShotMeter;
}

// The time away, and the first frames after it, say nothing about the game.
void FPSManager::onPause(bool paused) {
    // Frames within the three seconds are still counted, and the reset then wipes them together
    // with the time away.
    if (!paused) delayedCall(*this, 3, [this] { resetFPSCounters(); });
}

FPSManager::FPSData FPSManager::getFPSData(bool resetWhenDone) {
    const auto interval = static_cast<float>((realSeconds() - lastIntervalStart) * 1000);
    // 600 frames in 10000 ms give 16.7 ms a frame and so 60 frames a second; with no frames yet
    // both averages are 0.
    const float average = frameCount > 0 ? interval / static_cast<float>(frameCount) : 0;
    const FPSData data{.intervalMilliseconds = interval,
                       .averageFrameTimeMilliseconds = average,
                       .averageFPS = average > 0 ? 1000 / average : 0,
                       .longestFrameMilliseconds = static_cast<float>(longestFrame * 1000),
                       .hitchThresholdMilliseconds = static_cast<float>(hitchThresholdSeconds * 1000),
                       .numHitches = numHitches,
                       .numHitchesShotMeter = numHitchesShotMeter,
                       .numFrames = frameCount};
    // The figures are already copied into data, so the reset can't touch what is returned.
    if (resetWhenDone) resetFPSCounters();
    return data;
}

void FPSManager::resetFPSCounters() {
    frameCount = numHitches = numHitchesShotMeter = 0;
    longestFrame = 0;
    lastIntervalStart = lastFrameTime = realSeconds();
}

void FPSManager::setNumHitchesForShotMeter(bool isTracking) {
    tracksShotMeter = isTracking;
    // Switching the tracking off keeps the count, so that it can still be read afterwards.
    if (isTracking) numHitchesShotMeter = 0;
}

void FPS::describe(TypeDescription<FPS>& type) {
    type.name("FPS").base<Component>().field("updateInterval", &FPS::updateInterval);
}

std::int64_t FPS::getMemory() { return AssetUtil::memoryInUse(); }

void FPS::onFirstFrame() {
    fpsText = getComponent<Text>();
    // Without a Text on its object the component switches itself off, which is why onFrame may use
    // fpsText unchecked.
    setEnabled(static_cast<bool>(fpsText));
}

void FPS::onFrame() {
    ++frames;
    elapsed += gameClock().unscaledDeltaTime();
    // The second test matters when updateInterval is zero or negative: it keeps the division below
    // from a zero time.
    if (elapsed < updateInterval || elapsed <= 0) return;
    const float rate = static_cast<float>(std::exchange(frames, 0)) / std::exchange(elapsed, 0);
    fpsText->setText(formatText("{0:F2} FPS {1}", rate, toBigRounded(getMemory(), "N0")));
    // The limits belong to the better colour: exactly 30 is yellow and exactly 50 is green.
    fpsText->setColor(rate < 30 ? Color::red() : rate < 50 ? Color::yellow() : Color::green());
}
