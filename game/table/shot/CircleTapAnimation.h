// A circle on the cloth that grows and fades where a ball was tapped. It plays whenever its object is turned on, and
// then turns it off.
#pragma once
#include "engine/motion/Sequence.h"
#include "engine/scene/Component.h"

class SpriteRenderer;

class CircleTapAnimation : public Component {
public:
    static void describe(TypeDescription<CircleTapAnimation>& type);

    bool isPlayingAnyAnimaiton() const;
    void animate();
    void killTweens();

protected:
    void onWake() override;
    void onEnabled() override { animate(); }
    void onDestroy() override { killTweens(); }

private:
    float duration = 0.4f;
    Ref<SpriteRenderer> spriteRenderer;
    float originalScale = 1;
    Tween sequence;
};
