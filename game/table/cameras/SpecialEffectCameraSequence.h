// A jump shot in slow motion, seen from the edge of the table.
#pragma once
#include <memory>

#include "game/table/cameras/WatchCameraSequence.h"

class PoolBall;
class RuzuDuzuPlayer;
class SimConfig;
struct AimState;

class SpecialEffectCameraSequence : public WatchCameraSequence {
public:
    static void describe(TypeDescription<SpecialEffectCameraSequence>& type);

    // Whose shot it is. Without one it is that of the player who has the turn.
    std::shared_ptr<RuzuDuzuPlayer> specialEffectCameraPlayer;
    void setPlayer(std::shared_ptr<RuzuDuzuPlayer> player) { specialEffectCameraPlayer = std::move(player); }

    // At the edge of the table beside the shot, a little above it.
    Vec3 getBoundaryPosition(const AimState& aimStateBeforeShot) const;
    void setGameControllers(PoolEngineManager& engine) override;
    void onEnter() override;
    void beforeExit() override;

protected:
    void onFrame() override;

private:
    enum class State { MOVING_TO_VANTAGE_POSITION, WATCHING, DELAY_LEAVING_VANTAGE_POSITION, END };
    SimConfig* shot() const;
    PoolBall& cueBall() const;
    bool hasLanded() const;
    void leaveVantagePosition();

    State currentState = State::END;
    float timeElapsed = 0;
};
