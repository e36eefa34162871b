// What is shown on the table for a while.
#pragma once
#include "engine/math/Vec.h"

// Fades in and out when asked.
class IGameplayRenderEffect {
public:
    virtual ~IGameplayRenderEffect() = default;
    virtual void animateOn(bool allowSFX) = 0;
    virtual void animateOff(bool playSFX) = 0;
};

// Runs once from its beginning to its end.
class IGameplayRenderAnimatedShaderEffect {
public:
    virtual ~IGameplayRenderAnimatedShaderEffect() = default;
    virtual void reset() = 0;
    virtual void runAnimation() = 0;
    virtual void setPosition(Vec3 position) = 0;  // on the cloth, whatever its height
};
