// A line as one flat strip from its object onwards, which turns about its own axis to face the camera. Without points
// of its own it runs along its object's z, as long and as wide as that is scaled.
#pragma once
#include "engine/graphics/PropertySet.h"
#include "engine/scene/Component.h"

class Renderer;

class CheapLineRenderer : public Component {
public:
    static void describe(TypeDescription<CheapLineRenderer>& type);

    void setPositions(Vec3 start, Vec3 end, bool moveTransform);
    void setEndPosition(Vec3 end) { setPositions(startPt, end, false); }
    void setWidth(float width);
    void setProbeAnchor(Transform* anchor);
    void setVisibility(bool isVisible);
    PropertySet& Block() { return block; }
    void applyBlock();
    void takePositionsFromObject();

protected:
    void onFirstFrame() override;
    void onLate() override;
    LateStage lateStage() const override { return LateStage::last; }  // the camera stands by then

private:
    bool isTurnToAlign() const;
    void setBillboardScale();
    void setBillboardRotation();

    bool alignToCamera = true;
    int alignEveryNFrames = 1, alignmentStagger = 0;
    Ref<Renderer> renderer;

    std::optional<float> width;
    Vec3 startPt, endPt, cameraDir = Vec3::up();
    bool positionHasBeenSet = false;
    PropertySet block;
};
