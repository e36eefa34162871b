// The clocks of the frame loop. All values are constant within a frame.
#pragma once

template<class E>
class EnumDescription;

enum class TimeKind { scaled, unscaled };
void describe(EnumDescription<TimeKind>& type);

class Clock {
public:
    float deltaTime() const { return delta; }  // scaled, and cut to the largest frame step
    float unscaledDeltaTime() const { return unscaledDelta; }
    float deltaTime(TimeKind kind) const { return kind == TimeKind::scaled ? delta : unscaledDelta; }
    double time() const { return scaledTime; }
    double unscaledTime() const { return realTime; }
    int frameCount() const { return frames; }

    float timeScale = 1;
    // May change between two fixed steps of one frame; gives back the very float that was set.
    float fixedTimeStep = 1.f / 60;
    float largestFrameStep = 5.f / 60;

    // Called by the application alone.
    void beginFrame(float realSeconds);
    // True, and the fixed time moved on, while a fixed step is due in this frame.
    bool nextFixedStep();

private:
    float delta = 0, unscaledDelta = 0;
    double scaledTime = 0, realTime = 0;
    double fixed = 0;  // scaled time at the latest fixed step
    int frames = 0;
};

// The clock of the running application.
Clock& gameClock();
