// A small picture of a ball on a player's panel.
#pragma once
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class RoundedRect;
class Text;

class BallPip : public Component {
public:
    static void describe(TypeDescription<BallPip>& type);
    void show(int ballId, Color color);
    void showPotted();  // an empty place

private:
    Ref<RoundedRect> body, stripe, mark;
    Ref<Text> number;
};
