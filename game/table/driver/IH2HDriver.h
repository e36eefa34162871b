// The driver of a match between two players.
#pragma once
#include "game/table/driver/ITavrixDriver.h"

class CommonPoolGameUIController;
class PlayerHudElementController;
enum class TableBonusType;
struct Quat;

class IH2HDriver : public virtual ITavrixDriver {
public:
    virtual PlayerHudElementController* getPlayerUI() = 0;
    virtual PlayerHudElementController* getOpponentUI() = 0;
    virtual CommonPoolGameUIController* gameUIController() = 0;

    // The opponent sees the cue move: its turn, the point on the cue ball, the power slider and the angle in degrees.
    virtual void sendCueControlInfo(Quat cuePivotRotation, Vec3 cueStickShotPoint, float cueUISliderValue,
                                    float cueSliderAngle) = 0;
    virtual void forceSendCueControlInfo(Quat cuePivotRotation, Vec3 cueStickShotPoint, float cueUISliderValue,
                                         float cueSliderAngle) = 0;  // even when nothing changed

    // How many turns must pass before the bonus may come again.
    virtual int getTableBonusProgressionItemFrequency(TableBonusType bonusType, int level) = 0;
};
