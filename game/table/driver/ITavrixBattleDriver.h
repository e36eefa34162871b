// The driver of a battle.
#pragma once
#include "game/table/driver/ITavrixDriver.h"

class ITavrixBattleDriver : public virtual ITavrixDriver {
public:
    virtual void onBeastModeToggle(bool inBeastMode) = 0;  // also told when it stays as it was
};
