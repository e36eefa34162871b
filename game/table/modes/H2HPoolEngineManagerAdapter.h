// The table of a match between two players: it thinks out where the cue points at the start of a turn, and ends shot
// timers.
#pragma once
#include "game/table/driver/PoolEngineManager.h"

struct ShotInfo;

class H2HPoolEngineManagerAdapter : public PoolEngineManager {
public:
    static void describe(TypeDescription<H2HPoolEngineManagerAdapter>& type);

    void calculatePlayerShot(const Player& player) override;
    void cancelCalculatePlayerShot(const Player& player) override { clearCalcQuery(player); }
    void clearCalcQuery(const Player& player);
    void onStartShot(const Player& player) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer, const Player& player) override;
    void onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) override;

protected:
    // The balls that the player may play glow until he shoots.
    virtual void highlightBalls(const Player& /*player*/) {}
    virtual void clearHighlightedBalls(const Player& /*player*/) {}
    virtual void onCalculatingShot(const std::shared_ptr<ShotInfo>& /*shot*/, const Player& /*player*/,
                                   bool /*allowTimerToExpire*/) {}
};
