// How smoothly the game runs: figures for the analytics, and a label for developers.
#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Ref.h"
#include "game/core/startup/ComponentSingleton.h"

class Text;

class FPSManager : public ComponentSingleton<FPSManager> {
public:
    static constexpr int TargetFrameRate = 60;

    struct FPSData {
        float intervalMilliseconds = 0, averageFrameTimeMilliseconds = 0, averageFPS = 0;
        float longestFrameMilliseconds = 0, hitchThresholdMilliseconds = 0;
        std::int64_t numHitches = 0, numHitchesShotMeter = 0, numFrames = 0;
        std::string ToString() const;
    };

    FPSData getFPSData(bool resetWhenDone);  // since the last reset
    void resetFPSCounters();
    // On while the player drags the power slider; that count begins anew.
    void setNumHitchesForShotMeter(bool isTracking);

protected:
    void onWake() override;
    void onFrame() override;
    void onPause(bool paused) override;

private:
    double hitchThresholdSeconds = 0, lastIntervalStart = 0, lastFrameTime = 0, longestFrame = 0;
    std::int64_t frameCount = 0, numHitches = 0, numHitchesShotMeter = 0;
    bool tracksShotMeter = false;
};

// Writes the frame rate and the memory in use into the text of its object.
class FPS : public Component {
public:
    static void describe(TypeDescription<FPS>& type);
    static std::int64_t getMemory();  // bytes of the heap

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    float updateInterval = 0.5f, elapsed = 0;
    int frames = 0;
    Ref<Text> fpsText;
};
