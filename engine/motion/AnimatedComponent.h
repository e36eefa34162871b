// A component that moves in the animators' phase: after tweens, before late callbacks.
#pragma once
#include <optional>

#include "engine/async/Clock.h"
#include "engine/scene/Component.h"

class AnimatedComponent : public Component {
public:
    std::optional<TimeKind> time;  // none: unscaled on a canvas, scaled elsewhere

protected:
    virtual void animate(float deltaTime) = 0;
    void onEnabled() override;
    void onDisabled() override;

private:
    friend void updateAnimators();
    TimeKind usualTime = TimeKind::scaled;
};

// Called by the application alone.
void updateAnimators();
