// What is shown on the table for a while: it fades in and out when asked.
#pragma once

class IGameplayRenderEffect {
public:
    virtual ~IGameplayRenderEffect() = default;
    virtual void animateOn(bool allowSFX) = 0;
    virtual void animateOff(bool playSFX) = 0;
};
