// Simulates the shot that the cue would play now, and lays the paths of cue ball, target ball and combo ball on the
// cloth. A newer simulation cancels the running one.
#pragma once
#include <array>

#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/table/physics/PartialPoolPhysicsSimulationData.h"
#include "game/table/shot/PreviewLine.h"
#include "game/table/shot/PreviewLineConfig.h"
#include "game/table/shot/VariableLineLength.h"

class NewCueStickController;
struct BallSetData;

class SimBasedPreviewLine : public Component {
public:
    static void describe(TypeDescription<SimBasedPreviewLine>& type);
    using Result = std::shared_ptr<const PartialPoolPhysicsSimulationData>;

    // None when nothing has changed since the last one, and when a newer one or `hide` came in between.
    Task<Result> simulatePreviewLine(FImpulse impulse, PreviewLineConfig config);
    void drawStandardLine(const Result& result);
    void hide();
    bool isActive() const { return isShown; }
    const Result& getCurrentLineSimData() const { return shown; }
    void setCueSliderValue(float value);  // the lines run faster with more power
    std::array<PreviewLine*, 3> lines() { return {&aimLine, &targetLine, &comboLine}; }

    // The longest that they may be, which changes with the player's cue ball.
    struct Lengths {
        VariableLineLength target, cueBall, kick, combo, carom, bank;
    };
    Lengths lengths;

    // Whether the ball leaves the cloth.
    static bool hasCurvature(std::span<const Vec3> positions);

protected:
    void onWake() override;
    void onFrame() override;

private:
    void setFadeOverride(bool fadeOn);
    void drawAimLine(const PartialPoolPhysicsSimulationData& result, bool isFoul);
    void drawTargetLines(const PartialPoolPhysicsSimulationData& result, bool isFoul);
    void setColor(const PartialPoolPhysicsSimulationData& result);
    bool isInvalidShot(const PartialPoolPhysicsSimulationData& result) const;
    void updateLines(float timestep);
    void onSwitchingView();

    PreviewLineSettings settings;
    std::shared_ptr<const BallSetData> ballLooks;
    PreviewLine aimLine, targetLine, comboLine;  // of 3, 2 and 1 pieces
    Ref<NewCueStickController> cueStickController;

    CancellationSource running;
    FImpulse simImpulse;
    PreviewLineConfig simConfig;
    std::array<std::shared_ptr<PartialPoolPhysicsSimulationData>, 2> results;  // one is shown, one is filled
    Result shown;
    float lineSpeedOffset = 0, lineSpeed = 0, lineSpeedTarget = 0;
    bool isShown = false, is3DCamera = false;
};
