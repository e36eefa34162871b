// The glow under a ball that may be played.
#pragma once
#include "engine/scene/Component.h"

class ParticleSystem;
class SceneObjectStateManager;

class BallIndicator : public Component {
public:
    static void describe(TypeDescription<BallIndicator>& type);
    void highlight(bool enable);
    void adjustPosition();  // just below the ball, however that has rolled

private:
    Ref<ParticleSystem> ps;
    Ref<SceneObjectStateManager> goStateMgr;
};
