// Sends the local player's cue to the opponent whenever it has moved.
#pragma once
#include "engine/base/Ref.h"
#include "engine/math/Quat.h"

class IH2HDriver;
class NewCueStickController;
class RuzuDuzuPlayer;

class PlayerStateObserver {
public:
    PlayerStateObserver(const RuzuDuzuPlayer& player, IH2HDriver& h2hDriver);
    void sendDataOverNetworkIfChanged();

    struct CueState {
        Quat cuePivotRotation;
        float cueUISliderValue = 0;
        Vec3 cueStickShotPoint;
        float cueSliderAngle = 0;

        // False when all four are equal but for rounding.
        bool updateStateIfChanged(const CueState& now);
    };

private:
    CueState read() const;

    Ref<NewCueStickController> cueStickController;
    CueState cueState;  // the last one sent
    Ref<IH2HDriver> h2hDriver;
};
