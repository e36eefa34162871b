// Plays simulated shots back on the table, one report for each fixed step. Playback may begin while the worker still
// simulates.
#pragma once
#include "engine/async/Routine.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "game/table/physics/SimConfig.h"

class PocketListener;

class PhysicsSimUpdateProcessor : public Component {
public:
    static constexpr float EXTERNAL_FORCE_DELAY = 1;  // seconds that the table stands still for a trap

    std::vector<Ref<PocketListener>> pocketListeners;  // by pocket id

    // The shots that are played now; in some matches both players shoot at once.
    const std::vector<std::shared_ptr<SimConfig>>& liveShots() const { return live; }
    // Stops and cancels the shots of one player, or all without one. They end without `OnEndShot`.
    void forceStopMove(const std::shared_ptr<RuzuDuzuPlayer>& player);

protected:
    void onDestroy() override;

    void startPlayback(const std::shared_ptr<SimConfig>& simConfig);

    virtual void onShotStarted(SimConfig& simConfig) = 0;
    virtual void onShotEnded(SimConfig& simConfig) = 0;
    virtual void beforeExternalForce(IMiscForce& force, SimConfig& simConfig) = 0;

private:
    Routine processSimProgress(std::shared_ptr<SimConfig> simConfig);
    // `ahead`: so much later than reported.
    void updateBalls(const std::vector<SimPoolPhysicsBodyWrapper>& balls, const SimConfig& simConfig, Fix64 ahead = {});
    void showEvent(const SimProgress& report, const SimConfig& simConfig);
    void stopMove(const std::shared_ptr<SimConfig>& simConfig);

    std::vector<std::shared_ptr<SimConfig>> live;
};
