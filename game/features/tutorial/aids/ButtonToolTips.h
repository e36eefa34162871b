// Aids at buttons of the HUD. Each is shown by the flag "on" of its animator, and is over for good once it has
// done its work.
#pragma once
#include <string>

#include "engine/motion/Tween.h"
#include "game/features/tutorial/aids/TableAid.h"

class Animator;
class TavButton;

// Tells, once, that there are other cue balls than the plain one.
class CueBallButtonToolTip : public Component {
public:
    static void describe(TypeDescription<CueBallButtonToolTip>& type);
    static constexpr const char* COMPLETION_KEY = "CueBallButtonToolTip";

    // Wired to the button's own events.
    void onCueBallEquipped();
    void hide();
    void show();

private:
    static bool isValid();

    Ref<Animator> toolTipAnimator;
    Tween hideTimer;
};

// Every few matches the camera's button pulses for a player who has never pressed it.
class PerspectiveButtonTutorialController : public TableAid {
public:
    static void describe(TypeDescription<PerspectiveButtonTutorialController>& type);

private:
    void begin(RuzuDuzuGameManager& game) override;
    void onOwnTurn() override;
    void onFrame() override;
    static bool countMatch();
    static void complete();

    Ref<Animator> animator;
    Ref<TavButton> button;
    int currentShotCount = 0;
    bool isPulsing = false;
};
