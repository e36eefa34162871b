// A component that moves in the animators' phase: after tweens, before late callbacks.
#pragma once
#include "engine/async/Clock.h"
#include "engine/scene/Component.h"

class AnimatedComponent : public Component {
public:
    TimeKind time = TimeKind::scaled;

protected:
    virtual void animate(float deltaTime) = 0;
    void onEnabled() override;
    void onDisabled() override;

private:
    friend void updateAnimators();
};

// Called by the application alone.
void updateAnimators();
