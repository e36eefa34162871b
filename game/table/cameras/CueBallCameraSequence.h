// Aiming from behind the cue ball. It steps aside when the cue is raised, and back when the ball will return.
#pragma once
#include <optional>

#include "engine/math/Bounds.h"
#include "engine/motion/Tween.h"
#include "game/table/cameras/AimCameraSequence.h"

struct PartialPoolPhysicsSimulationData;

class CueBallCameraSequence : public AimCameraSequence {
public:
    static void describe(TypeDescription<CueBallCameraSequence>& type);

    Ref<Object> cueCamFollowTarget, cueCamLookAtTarget;  // the camera sits on one and looks at the other
    float cueCamAngle = 39;                              // degrees above the line of aim
    float cueCamDistance = 0.6f;
    float lookAtOffsetFromCueBall = 0.75f;
    float offsetDist = 0.08f;  // to the side of a raised cue

    struct CamProperties {
        float angle, distance, lookAtOffset;
    };
    CamProperties getCamProperties() const;
    Vec3 getAdjustedPosition(Vec3 cueBallPosition, Vec3 aimDirection) const;
    Vec3 getCueAimDirection() const;
    void updateCamera(Vec3 cueBallPosition, Vec3 aimDirection);
    // Will the shot bring the cue ball back behind where it lies?
    bool isProjectedCueBallSimLineBehindCueBall() const;
    float projectedSimLineDistance() const;
    float getBoundaryPointDistance(Vec3 origin, Vec3 direction) const;
    static float getPercentageBetweenRange(float min, float max, float value);

    void beforeEnter() override;
    void onChangingAimDirection() override;
    void setGameControllers(PoolEngineManager& engine) override;

protected:
    void onWake() override;
    void onFrame() override;

private:
    struct View {
        Vec3 target, direction;
        CamProperties properties;
        View mixedWith(const View& other, float share) const;
    };
    void show(const View& view);
    float durationOfChange(Vec3 aimDirection) const;
    void swingTo(Vec3 aimDirection);
    float roomAhead() const;
    float cueAngle() const;
    Vec3 cueBallPosition() const;
    const PartialPoolPhysicsSimulationData* currentLineSimData() const;

    float initialFov = 0;
    Bounds clothBounds;  // with a margin
    std::optional<View> shown;
    Tween moving, swinging;
    float lag = 0;  // degrees by which the view is still behind the aim
    std::optional<Vec3> previousUpdatedAimDirection;
    bool previousUpdatedZoomMode = false, exitingOrEnteringZoomMode = false;
};
