// What fast break explains to a player who hasn't finished the tutorial: four bubbles that come and go with his first
// shots, and the rules until he breaks.
#pragma once
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class Animator;

class FastBreakTips : public Component {
public:
    static void describe(TypeDescription<FastBreakTips>& type);

    void begin();  // the HUD has come up
    // They watch the local player's shots.
    void processBubblesAtStartOfShot(int shotNumber);
    void processBubblesAtEndOfShot(int shotNumber);
    void removeFTUERules();

private:
    void followCameras();
    void showFTUERules(bool value);
    void showCameraBubble(bool value);
    static void showBubble(Animator& bubble, bool value);

    Ref<Animator> animatorShotTimerBubble, animatorTargetBallsBubble, animatorOpponentScoreBubble;
    Ref<Animator> animatorToggleCameraBubble, ftueRules;
    bool hasBegun = false, hasFtueToolTipInit = false, ftueRulesRemoved = false;
    int lastShotStarted = 0;
};
