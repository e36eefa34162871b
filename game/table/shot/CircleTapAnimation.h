// A circle on the cloth that grows and fades where a ball was tapped. It plays whenever its object is turned on, and
// then turns it off.
#pragma once
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class SpriteRenderer;

class CircleTapAnimation : public Component {
public:
    static void describe(TypeDescription<CircleTapAnimation>& type);

protected:
    void onWake() override;
    void onEnabled() override;

private:
    Ref<SpriteRenderer> spriteRenderer;
    float duration = 0.4f, originalScale = 1;
    Tween running;
};
