// Elements that fade, grow or act by their distance to a target, such as the items of a carousel near its middle.
// Distances count the units of the canvas.
#pragma once
#include "game/ui/toolkit/AnimatorParameterSetter.h"

class CanvasGroup;
class EnableDisableMessenger;

enum class ProximityAnimatorOptions { None, SetBool, SetTrigger, SetFloat, SetBoth };

// Nearness runs from 0 at the threshold to 1 at the target.
class TransformProximityAction : public AnimatorParameterBase {
public:
    static void describe(TypeDescription<TransformProximityAction>& type);
    Ref<Transform> targetTransform;
    float actionThreshold = 20;
    ProximityAnimatorOptions actionOptions = ProximityAnimatorOptions::None;
    std::string animatorFloatName, animatorBoolName;
    std::string animatorTriggerName;                     // set on coming within the threshold
    Ref<EnableDisableMessenger> enableDisableMessenger;  // its object is active within the threshold
    Ref<CanvasGroup> canvasGroup;                        // whole from half the threshold on
    float blocksRaycastsThreshold = 0.2f;                // of the nearness

protected:
    void onWake() override { onFrame(); }
    void onFrame() override;

private:
    void setParameters(bool isNear, float nearness);
    std::optional<float> lastDistance;
    float lastFloatValue = 0;
    bool lastBoolValue = false;
};

// Marks the point that scaled elements measure to.
class TransformProximityScaleTarget : public Component {
public:
    static void describe(TypeDescription<TransformProximityScaleTarget>& type);
};

class TransformProximityScale : public Component {
public:
    static void describe(TypeDescription<TransformProximityScale>& type);
    Ref<Transform> proximityTarget;  // the first marker of the scene unless set
    Ref<Transform> scaleTarget;      // its own unless set
    float scaleThresholdDistance = 20, scaleAtThreshold = 0.8f, minimumAlpha = 0;
    Ref<CanvasGroup> canvasGroup;
    bool setBlocksRaycasts = false;
    float blocksRaycastsDistance = 0.2f;

protected:
    void onFirstFrame() override;
    void onLate() override;
    LateStage lateStage() const override { return LateStage::followers; }

private:
    std::optional<float> lastDistance;
};
