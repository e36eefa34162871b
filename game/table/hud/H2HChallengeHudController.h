// The side event's widget in a match: its multiplier, and the points of this match, which fly in as they are earned.
#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class RectTransform;
class Text;

class H2HChallengeHudController : public Component {
public:
    static void describe(TypeDescription<H2HChallengeHudController>& type);
    Event<> onShow, onHide, onShowScore, onHideScore, onMultiplierBump;
    Event<> onLevel1, onLevel2, onLevel3, onLevel4, onLevel5;

    static bool isHudShowing();
    void show();
    void hide();
    void showScore() { onShowScore.raise(); }
    void setLevel(int level);
    void setMultiplier(float value);
    void showMultiplierBump() { onMultiplierBump.raise(); }
    void setPoints(int value);
    void addPoints(float earned);
    // Counts what has flown in into the total.
    void updateTotalPoints();

private:
    void flyIn(int earned);

    float h2hChallengePointsSpawnDelay = 2;
    Ref<RectTransform> originRect;
    Ref<Text> points, multiplier;
    Ref<Object> flyingPoints;  // switched off; a copy of it flies from the origin to where it stands
    int totalPoints = 0, pointsAdding = 0;
    Tween counting;
};
