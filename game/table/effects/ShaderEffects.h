// Effects that one shader value leads from 0 to 1, alone or several one after the other.
#pragma once
#include <vector>

#include "engine/scene/Component.h"
#include "game/table/effects/IGameplayRenderEffect.h"

class BasePropertyBlockController;

// Plays a single pass per runAnimation and then returns to rest by itself.
class AnimatedShaderEffectController : public Component, public IGameplayRenderAnimatedShaderEffect {
public:
    static void describe(TypeDescription<AnimatedShaderEffectController>& type);
    void reset() override;
    void runAnimation() override;
    void setPosition(Vec3 position) override;
    bool IsAnimating() const { return isAnimating; }

protected:
    void onFrame() override;

private:
    void sendTime();
    float animRate = 1;  // a second
    // May be left empty: the time still runs, but nothing is sent.
    Ref<BasePropertyBlockController> block;
    bool isAnimating = false;
    // Can go past 1 within a frame; the value is clamped only when it's sent.
    float animTime = 0;
};

struct StagedAnimation {
    static void describe(TypeDescription<StagedAnimation>& type);
    // Seconds from the start of the whole sequence, not from the stage before: delays of 0.5 and
    // 0.8 start 0.3 seconds apart.
    float timeDelay = 0;
    // Has to be set, as the sequence calls it for every stage.
    Ref<AnimatedShaderEffectController> controller;
    // Means started, not finished; a reset of the sequence clears it.
    bool alreadyActivated = false;  // not in templates
};

class StagedAnimationController : public Component, public IGameplayRenderAnimatedShaderEffect {
public:
    static void describe(TypeDescription<StagedAnimationController>& type);
    void reset() override;
    void runAnimation() override;
    void setPosition(Vec3 position) override;
    bool IsAnimating() const { return isAnimating; }

protected:
    void onFrame() override;

private:
    std::vector<StagedAnimation> animations;
    bool isAnimating = false;
    float animTime = 0;
};
