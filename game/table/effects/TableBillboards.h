// Components by which signs on the table get on with the camera.
#pragma once
#include "engine/scene/Component.h"

// Knows whether the camera is right above a sign and would look through it. As wide as its object.
class WorldUICameraFadeTrigger : public Component {
public:
    static void describe(TypeDescription<WorldUICameraFadeTrigger>& type);
    bool isCameraBlocked() const;
};

enum class FacePoolCameraRotationType { Normal, SingleAxis };
enum class SingleAxis { X, Y, Z };
void describe(EnumDescription<FacePoolCameraRotationType>& type);
void describe(EnumDescription<SingleAxis>& type);

// Turns its object to the camera that shows the table, upright in the picture.
class FacePoolCamera : public Component {
public:
    static void describe(TypeDescription<FacePoolCamera>& type);
    void setCameraOverride(Transform* camera) { cameraOverride = camera; }

protected:
    void onFirstFrame() override { hasCameraOverride = static_cast<bool>(cameraOverride); }
    void onLate() override;
    LateStage lateStage() const override { return LateStage::last; }  // the camera stands by then

private:
    FacePoolCameraRotationType rotationType = FacePoolCameraRotationType::Normal;
    SingleAxis singleAxis = SingleAxis::Y;
    Ref<Transform> cameraOverride;
    bool hasCameraOverride = false;
};
