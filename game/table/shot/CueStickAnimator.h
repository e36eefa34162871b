// Moves a cue without the player's hand: in before a computer's shot, round to a direction, onto the ball, and away
// after it. One animation runs at a time.
#pragma once
#include <optional>

#include "engine/async/Task.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class NewCueStickController;
class ShotControls;
class SimConfig;

class CueStickAnimator : public Component {
public:
    static void describe(TypeDescription<CueStickAnimator>& type);
    static constexpr float strokeTime = 0.1f;

    void init(NewCueStickController& cueStickController);
    bool isAnyAnimationInProgress() const { return running.has_value(); }
    // Whoever waits for the running animation goes on as if it had ended, or is cancelled.
    void stopAnyAnimation(bool cancelWaiter);

    // Each ends the running one and cancels its waiter.
    Task<> playPreShotAnimation(Vec3 aimDirection, float animationTime);
    Task<> playPostShotAnimation(float time, float forceUsed);
    Task<> hitCueBallWithCueStick(std::shared_ptr<SimConfig> simConfig);
    // As an even turn, or as a person swipes: with pauses, and slower when a ball comes into the line.
    Task<> aimTowards(Vec3 direction, bool emulateSwipeMotion, float animationTime, bool accelarateMore);

    // Where a line from the cue ball backwards leaves the table.
    Vec3 getBoundaryPoint(Vec3 origin, Vec3 forward) const;

protected:
    void onDestroy() override { stopAnyAnimation(true); }

private:
    using Motion = Task<bool>;  // false when it was stopped
    struct Running {
        CancellationSource cancellation;
        CompletionSource<> end;
    };
    Task<> runAlone(std::function<Motion(CancellationToken)> motion);
    Task<> settle(Motion motion, Running own);
    Motion slideIn(Vec3 aimDirection, float animationTime, CancellationToken token);
    Motion stroke(std::shared_ptr<SimConfig> simConfig, CancellationToken token);
    Motion turn(Vec3 direction, float animationTime, CancellationToken token);
    Motion swipe(Vec3 direction, float animationTime, bool accelarateMore, CancellationToken token);
    Motion leave(float animationTime, float forceUsed, CancellationToken token);
    Motion followThrough(float animationTime, float forceUsed, CancellationToken token);
    Motion swingBack(float animationTime, CancellationToken token);
    float getDegreesToRotateThisFrame(float acceleration, bool speedUp, float& speed) const;

    std::optional<Running> running;
    Ref<Transform> cueSlider, cueShotPoint, cuePivot;
    Ref<ShotControls> shotController;
    Ref<NewCueStickController> cueStickController;
};
