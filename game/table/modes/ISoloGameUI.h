// The HUD of a game for one: what the table asks of it.
#pragma once

struct MessageInfo;

class ISoloGameUI {
public:
    virtual ~ISoloGameUI() = default;
    virtual void setGameMessage(const MessageInfo& message) = 0;
    virtual void showCueSlider() = 0;
    virtual void hideCueSlider() = 0;
    virtual void enableButtons() = 0;
    virtual void disableButtons() = 0;
};
