// The screen of a battle: what the table asks of it.
#pragma once
#include <string>

#include "game/table/modes/ISoloGameUI.h"

class IBattleGameUI : public virtual ISoloGameUI {
public:
    virtual void show() = 0;
    virtual void setStreakVisible(bool isVisible) = 0;
    virtual void setBeastModeStreak(int streak) = 0;
    virtual void setStreak(int streak, bool instant) = 0;
    virtual void setPointsLabel(const std::string& text) = 0;
    virtual void setPointsValue(int points, bool instant) = 0;
    virtual void setTimerField(const std::string& text) = 0;
};
