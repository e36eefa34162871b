// The model of a cue. Its tip is at its origin and its butt ahead; it stands below the object that the player aims
// with, and throws a shadow on the cloth.
#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class BlockPropertyController;

struct Cue3DOffsetSettings {
    static void describe(TypeDescription<Cue3DOffsetSettings>& type);
    bool isEnabled = false;
    float constantVerticalOffset = 0.0871f, constantTiltAngle = 3;  // metres; degrees that lift the butt
    float tiltAtTableSide = 40, tiltNearBalls = 20;
};

class Cue3DMesh : public Component {
public:
    static void describe(TypeDescription<Cue3DMesh>& type);

    void hideFromCamera(bool hide);
    void setFixedAngle(bool isFixed) { isFixedAngle = isFixed; }
    void setIs3DCamera(bool is3D) { is3DCamera = is3D; }

protected:
    void onEnabled() override;
    void onLate() override;
    LateStage lateStage() const override { return LateStage::followers; }

private:
    void placeOn(const Transform& parent);
    void showShadow(bool isShown);

    Cue3DOffsetSettings offsetIn2D, offsetIn3D;
    Ref<Transform> endMarker;
    Ref<BlockPropertyController> shadow;
    bool useShadow = true;
    std::string cueLayer = "Default";
    bool isFixedAngle = false, is3DCamera = false;
};
