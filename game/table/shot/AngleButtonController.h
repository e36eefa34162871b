// The button for the cue's elevation: a gauge from 0 to 90 degrees.
#pragma once
#include "engine/async/Task.h"
#include "game/table/shot/ShotPanelButton.h"

class Image;
class RectTransform;
class Text;

class AngleButtonController : public ShotPanelButton {
public:
    static void describe(TypeDescription<AngleButtonController>& type);
    void setLocalCueStickAngle(float degrees);

protected:
    void showCue(const NewCueStickController& cue, bool instant) override;
    void drag(Vec2 way, NewCueStickController& cue) override;

private:
    Task<> setCueImage(std::string cueId);

    Ref<Transform> angleLimit;  // what the cue can do
    std::vector<Ref<Text>> angleFields;
    std::vector<Ref<Transform>> cues;  // pictures of the cue, which turn with the angle
    Ref<RectTransform> heightRect;     // a drag as long as this is 90 degrees
    Ref<Image> cueImage;               // shows the player's cue
    std::string currentCueId;
    float angle = 0;
};
