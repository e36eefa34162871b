// The fine aim: a close view from behind the ball that will be hit, on the way that it will take.
#pragma once
#include <memory>

#include "engine/motion/Tween.h"
#include "game/table/cameras/AimCameraSequence.h"
#include "game/table/cameras/Pivot.h"

struct PartialPoolPhysicsSimulationData;
struct PreviewLineInfo;

class TargetBallCameraSequence : public AimCameraSequence {
public:
    static void describe(TypeDescription<TargetBallCameraSequence>& type);
    TargetBallCameraSequence();
    ~TargetBallCameraSequence() override;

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
    void onChangingAimDirection(bool animateRotation);
    void initialize(Vec3 targetBallPosition, Vec3 targetBallHitDirection);
    Vec3 getTargetPosition() const;
    Vec3 getTargetDirection() const;
    void animatePosition(Vec3 finalPosition, Vec3 finalLookAt);
    void animate(Vec3 finalPosition, Vec3 finalLookAt);
    bool isPreviewLineTouchingCorrectBall() const;

    Pivot turnsAround = Pivot::TargetBall;
    Tween tweener;
    std::unique_ptr<PreviewLineInfo> originalPreviewLine;  // when the view was entered or its pivot changed
};
