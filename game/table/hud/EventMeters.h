// The meters of tournaments and battles: a run of pots on its way to beast mode, and the player's place in the field.
#pragma once
#include "engine/base/Event.h"
#include "engine/motion/Sequence.h"
#include "engine/scene/Component.h"

class Looks;
class Slider;
class Text;

// The template `hud/Streak`.
class StreakBar : public Component {
public:
    static void describe(TypeDescription<StreakBar>& type);

    void setBeastModeStreak(int balls);               // that fill it, a section each
    void setStreak(int currentStreak, bool instant);  // a run of misses, below zero, changes nothing

private:
    Ref<Slider> streakSlider;
    Ref<Text> streakField;
    Ref<Object> streakDividerTemplate;  // alone in its parent
    Ref<Looks> looks;                   // beast
    Event<> onGrown;

    int targetStreakValue = 0;
    Tween growing;
};

// The template `hud/Placement`. It shows what it has been told with the next frame.
class PlacementMeter : public Component {
public:
    static void describe(TypeDescription<PlacementMeter>& type);
    static constexpr float ANIM_TIME = 0.5f;

    void setNumPayers(int players);
    void setMinPlacementRank(int cutLine);
    void setCurrentRank(int newRank);
    // Goes up to the highest that he has been meanwhile, and then to where he is.
    void setHighestAndCurrentRank(int newRank, int highestRank);
    // The upper half of the field is spread a little further up.
    float getRankPercent(int rank) const;
    void reset() { previousRank = currentRank = -1; }

protected:
    void onFrame() override;

private:
    void showRank(int rank);

    Ref<Slider> cutLineSlider, currentRankSlider;
    Ref<Text> currentRankField;
    Event<> onFirstPlace, onUp, onDown;

    int numPlayers = 0, minPlacementRank = 0, previousRank = -1, currentRank = -1;
    bool isDirty = false;
    Sequence animationTween;
    Tween secondStep;
};
