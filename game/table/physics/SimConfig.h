// Everything that the simulation of one shot needs, and the controls of its playback.
#pragma once
#include <map>
#include <unordered_map>

#include "engine/async/Task.h"
#include "engine/base/Ref.h"
#include "engine/data/Instant.h"
#include "game/table/physics/AimState.h"
#include "game/table/physics/simulation/PoolPhysicsSimulator.h"

class BallListener;
class GameState;
class PoolBall;
class RuzuDuzuPlayer;
struct NoStopForce;

// Which scene ball a ball of the simulation stands for.
using BallListeners = std::unordered_map<const PoolBallPhysicsBody*, Ref<BallListener>>;

// Made by `makeOwner`.
class SimConfig : public Owner {
public:
    static constexpr float SHOT_DELAY_DURATION = 1.8f;  // what an online shot waits for its special effects
    enum class SimStatus { NORMAL, EASE_FROM_SLOW_TO_NORMAL_MOTION, PAUSE, STOPPED };

    // Takes over the balls as they lie, cue ball first. A shot that is simulated and forgotten can't be played back.
    SimConfig(std::shared_ptr<RuzuDuzuPlayer> shotPlayer, std::vector<Ref<PoolBall>> poolBalls,
              const FImpulse& fImpulse, std::shared_ptr<const AimState> shotAimState, bool recordSimUpdates);

    const FImpulse fImpulse;
    const std::shared_ptr<const AimState> shotAimState;
    const std::shared_ptr<RuzuDuzuPlayer> shotPlayer;  // a copy, taken at the strike
    const std::vector<Ref<PoolBall>> poolBalls;
    const bool simulateAndForget;
    const bool canPlaySpecialEffects;
    const float playbackSpeed;  // simulated seconds in one of playback

    std::shared_ptr<RuzuDuzuPlayer> actualShotPlayer;
    std::vector<std::shared_ptr<RuzuDuzuPlayer>> allPlayers;  // copies
    std::shared_ptr<GameState> gameStateBeforeShot;           // a copy
    MiscForces miscForces;
    bool saveReplayInfo = false;
    std::optional<Instant> shotStartTime;  // of the playback

    static float currentPlaybackSpeed();
    static MiscForces convertToSimMiscForce(const std::vector<NoStopForce>& forces);

    SimStatus simStatus() const { return status; }
    void setSimStatus(SimStatus status);
    bool isPlayingSim() const { return status == SimStatus::NORMAL; }
    bool pausePlayingSim() const { return status == SimStatus::PAUSE; }
    bool playSimInSlowMotion() const { return status == SimStatus::EASE_FROM_SLOW_TO_NORMAL_MOTION; }
    bool startedPlayingSim() const { return shotStartTime.has_value(); }
    bool stopPlayingSim() const { return stopped; }
    // Ends the simulation and the playback.
    void cancelSim();

    // For the physics of the table.
    const BallBodies& simBalls() const { return bodies; }
    const BallListeners& physicsBodyListeners() const { return listeners; }
    // In the order of their ids, as far as they have arrived. They come while the worker still simulates.
    const SimProgressList& simProgressResults() const { return reports; }
    std::shared_ptr<SimProgressSink> simProgressUpdates();  // none when the shot isn't recorded
    CancellationToken token() const { return cancellation.token(); }
    void onStartingActualShot();

private:
    Task<> easeSpeedToNormalMotion();
    void endSlowMotion();

    BallBodies bodies;
    BallListeners listeners;
    SimProgressList reports;
    CancellationSource cancellation;
    std::optional<CancellationSource> slowMotion;
    SimStatus status = SimStatus::NORMAL;
    bool stopped = false;
};
