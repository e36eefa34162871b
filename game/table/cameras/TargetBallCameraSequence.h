// The fine aim: a close view from behind the ball that will be hit, on the way that it will take.
#pragma once
#include "engine/motion/Tween.h"
#include "game/table/cameras/AimCameraSequence.h"
#include "game/table/cameras/Pivot.h"
#include "game/table/shot/PreviewLineInfo.h"

class Cue3DController;

class TargetBallCameraSequence : public AimCameraSequence {
public:
    static void describe(TypeDescription<TargetBallCameraSequence>& type);

    float targetCamAngle = 45, targetCamDistance = 1.1f;

    bool canEnter() const;
    Pivot pivot() const { return turnsAround; }
    void setPivot(Pivot pivot);
    // Does another aim still hit the ball that the player zoomed in on?
    bool isValidTarget(const PartialPoolPhysicsSimulationData& newSimData) const;
    bool isValidTarget(const PreviewLineInfo& previewLineInfo) const;

    void onEnter() override;
    void onExit() override;
    void onChangingAimDirection() override;

private:
    const PreviewLineInfo& preview() const;
    Vec3 getTargetPosition() const;
    Vec3 getTargetDirection() const;
    bool isPreviewLineTouchingCorrectBall() const;
    void follow(bool turnEvenly);
    void hideCue(bool hide);

    Pivot turnsAround = Pivot::TargetBall;
    Tween tweener;
    Ref<Cue3DController> hiddenCue;
    PreviewLineInfo originalPreviewLine;  // when the view was entered or its pivot changed
};
