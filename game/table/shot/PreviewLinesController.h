// What the preview lines of a cue have in common: how long they may be, and the chalk-coloured flash in which they grow
// when the player gets another cue ball.
#pragma once
#include <optional>

#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class SimBasedPreviewLine;
struct PreviewLineConfig;
struct StandardPreviewLineData;

class PreviewLinesController : public Component {
public:
    static void describe(TypeDescription<PreviewLinesController>& type);

    SimBasedPreviewLine& simBasedPreviewLine() const { return *simPreviewLine; }
    void draw(const StandardPreviewLineData& data);  // in place of what the simulation showed
    void setLayer(int layer);
    void setCueSliderValue(float value);

    void setLineAnimationParameters(const PreviewLineConfig& from, const PreviewLineConfig& to);
    void setLineAnimationColor(Color color);
    void playNewLineAnimation();
    void applyNewLineInstantly();

protected:
    void onWake() override;
    void onFrame() override;

private:
    void applyLineTint(Color tint, float bloom);
    void applyVariableLineLengths(float progress);

    Ref<SimBasedPreviewLine> simPreviewLine;
    Curve chalkAnimationCurve, lineLengthAnimationCurve;  // over 0 to 1: the flash, and how far the lines have grown
    float chalkAnimationRate = 1.5f, chalkAnimationSaturation = 0.65f;
    Color lineAnimationColor = Color::white();
    std::optional<float> lineAnimationTime;
};
