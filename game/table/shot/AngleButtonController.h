// The button for the cue's elevation: a gauge from 0 to 90 degrees.
#pragma once
#include "game/table/shot/ShotPanelButton.h"

class Image;
class RectTransform;
class Text;

class AngleButtonController : public ShotPanelButton {
public:
    static void describe(TypeDescription<AngleButtonController>& type);
    void enable() override;
    void setLocalCueStickAngle(float degrees);
    float localCueStickAngle() const;
    void applyAngleLimits(float maxVerticalAngle);

protected:
    void open() override;
    void drag(const PointerEvent& event) override;

private:
    Ref<Image> angleLimit;  // its fill is what the cue can do
    Ref<Text> angleField;
    Ref<Transform> needle;          // turns with the angle
    Ref<RectTransform> heightRect;  // a drag as long as this is 90 degrees
    float localAnglePercentage = 0;
};
