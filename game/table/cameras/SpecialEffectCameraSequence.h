// A jump shot in slow motion, seen from the edge of the table.
#pragma once
#include "engine/math/Quat.h"
#include "game/table/cameras/WatchCameraSequence.h"
#include "game/table/physics/CubicBezierCurve.h"
#include "game/table/physics/SimConfig.h"

class SpecialEffectCameraSequence : public WatchCameraSequence {
public:
    static void describe(TypeDescription<SpecialEffectCameraSequence>& type);

    void setPlayer(std::shared_ptr<RuzuDuzuPlayer> player) { specialEffectCameraPlayer = std::move(player); }
    void onEnter() override;
    void beforeExit() override;

protected:
    void onFixedStep() override;

private:
    enum class State {
        MOVING_TO_VANTAGE_POSITION,
        WATCHING,
        DELAY_LEAVING_VANTAGE_POSITION,
        LEAVING_VANTAGE_POSITION,
        END
    };
    std::shared_ptr<RuzuDuzuPlayer> specialEffectCameraPlayer;
    State currentState = State::END;
    float timeElapsed = 0;
    Quat initialRotation, finalRotation;
    float initialFov = 0, fov = 0;
    CubicBezierCurve animationPath;
};
